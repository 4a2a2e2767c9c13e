import fs from 'node:fs'
import path from 'node:path'
import { dialog } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import { makeTestFolder } from '../base/testFolder'
import { useTestDatabase } from '../database/testDatabase'
import { renderHtmlToPdf } from '../documents/printPdf'
import { exportLaw } from './exportLaw'
import { makeTestLaw, storeTestLaw } from './testLaw'

vi.mock('electron', () => ({ dialog: { showSaveDialog: vi.fn() } }))
vi.mock('../documents/printPdf', () => ({ renderHtmlToPdf: vi.fn() }))

beforeEach(() => storeTestLaw(useTestDatabase(), makeTestLaw('law-a', '租赁/条例', ['总则', 1])))

function chooseFile(filePath: string): void {
  vi.mocked(dialog.showSaveDialog).mockResolvedValue({ canceled: !filePath, filePath })
}

test('a law becomes a Word file, a PDF or the file that the program reads again', async () => {
  const file = path.join(makeTestFolder(), '条例')
  vi.mocked(renderHtmlToPdf).mockResolvedValue(Buffer.from('%PDF'))
  chooseFile(file)
  const starts = { docx: 'PK', pdf: '%PDF', json: '{\n  "kind": "kestrane-law"' } as const
  for (const format of ['docx', 'pdf', 'json'] as const) {
    expect(await exportLaw('law-a', format)).toEqual({ status: 'success', path: file })
    expect(fs.readFileSync(file, 'latin1').startsWith(starts[format])).toBe(true)
    expect(dialog.showSaveDialog).toHaveBeenLastCalledWith({
      title: '导出法规',
      defaultPath: `租赁 条例.${format}`,
      filters: [{ name: format.toUpperCase(), extensions: [format] }],
    })
  }
  expect(vi.mocked(renderHtmlToPdf).mock.calls[0]?.[0]).toContain('<h1>租赁/条例</h1>')
})

test('a failed export leaves the earlier file as it was, and nothing beside it', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const folder = makeTestFolder()
  const file = path.join(folder, '条例.pdf')
  fs.writeFileSync(file, 'earlier')
  vi.mocked(renderHtmlToPdf).mockRejectedValue(new Error('Printing failed'))
  const failed = { status: 'failed', message: '没能导出这部法规，本地法库没有变化。换一个保存位置再试一次。' }
  chooseFile(file)
  expect(await exportLaw('law-a', 'pdf')).toEqual(failed)
  chooseFile(path.join(file, '条例.json'))
  expect(await exportLaw('law-a', 'json')).toEqual(failed)
  fs.mkdirSync(path.join(folder, '文件夹'))
  chooseFile(path.join(folder, '文件夹'))
  expect(await exportLaw('law-a', 'docx')).toEqual(failed)
  expect(fs.readdirSync(folder).sort()).toEqual(['文件夹', '条例.pdf'].sort())
  expect(fs.readFileSync(file, 'utf8')).toBe('earlier')
})

test('without a place there is no file, and without a law no question', async () => {
  chooseFile('')
  expect(await exportLaw('law-a', 'json')).toEqual({ status: 'canceled' })
  vi.mocked(dialog.showSaveDialog).mockClear()
  await expect(exportLaw('unknown', 'json')).rejects.toThrow('Law not found: unknown')
  expect(dialog.showSaveDialog).not.toHaveBeenCalled()
})
