// The user's own points go to another installation and come back, each once.

import fs from 'node:fs'
import path from 'node:path'
import { dialog } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import { getDatabase } from '../base/database'
import { makeTestFolder } from '../base/testFolder'
import { useTestDatabase } from '../database/testDatabase'
import { exportChecklist, getReviewChecklist, importChecklist, parseChecklistImport } from './checklistFiles'
import { createChecklistItem, listCustomChecklistItems } from './checklistItems'

let file: string

beforeEach(() => {
  useTestDatabase()
  file = path.join(makeTestFolder(), 'list.json')
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(dialog, 'showSaveDialog').mockImplementation(async () => ({ canceled: false, filePath: file }))
  vi.spyOn(dialog, 'showOpenDialog').mockImplementation(async () => ({ canceled: false, filePaths: [file] }))
  return () => vi.restoreAllMocks()
})

test("what the user has added to one type can be added to another's", async () => {
  createChecklistItem(getDatabase(), 'labor', '结算账期', '不超过 60 天')
  createChecklistItem(getDatabase(), 'labor', '发票', '')
  expect(
    getReviewChecklist(getDatabase(), 'labor')
      .slice(-3)
      .map(({ title }) => title),
  ).toEqual(['生效与签署', '结算账期', '发票'])
  expect(await exportChecklist('labor')).toEqual({ status: 'success', path: file })
  expect(JSON.parse(fs.readFileSync(file, 'utf8'))).toMatchObject({
    kind: 'kestrane-checklist',
    contractType: 'labor',
    items: [
      { title: '结算账期', description: '不超过 60 天' },
      { title: '发票', description: '' },
    ],
  })
  expect(await importChecklist('sales')).toMatchObject({ status: 'success', added: 2, message: '已导入 2 条审查点' })
  expect(await importChecklist('sales')).toMatchObject({
    added: 0,
    message: '没有新增：文件里的条目，清单里都有同名的了',
  })
  expect(listCustomChecklistItems(getDatabase(), 'sales')).toHaveLength(2)
})

test('a list without own points is not worth a file', async () => {
  expect(await exportChecklist('labor')).toMatchObject({ message: expect.stringContaining('只有你自己新增的条目') })
  expect(dialog.showSaveDialog).not.toHaveBeenCalled()
})

test('a file that is none of the program’s says so', async () => {
  fs.writeFileSync(file, '结算账期')
  expect(await importChecklist('sales')).toMatchObject({
    message: expect.stringContaining('这不是Kestrane导出的清单文件'),
  })
})

test('of a file only points with a new title are taken', () => {
  const kind = 'kestrane-checklist'
  const items = [{ title: ' 违约责任 ' }, { title: '账期', description: 7 }, { title: '账期' }, { title: ' ' }, 7, null]
  expect(parseChecklistImport({ kind, items }, ['违约责任'])).toEqual({ items: [{ title: '账期', description: '' }] })
  expect(parseChecklistImport({ kind }, []).error).toBe('这不是Kestrane导出的审查清单文件')
  expect(parseChecklistImport({ kind: 'kestrane-notes' }, []).error).toBe('这是Kestrane的笔记文件，请到笔记页导入')
})
