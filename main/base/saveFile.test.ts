import fs from 'node:fs'
import path from 'node:path'
import { dialog } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import { saveFileForUser } from './saveFile'
import { makeTestFolder } from './testFolder'

vi.mock('electron', () => ({ dialog: { showSaveDialog: vi.fn() } }))

const request = {
  title: '导出',
  fileName: '合同.docx',
  filter: { name: 'Word', extensions: ['docx'] },
  failure: '没有保存成功',
}
let folder: string
let file: string

beforeEach(() => {
  folder = makeTestFolder()
  file = path.join(folder, '合同.docx')
  fs.writeFileSync(file, 'earlier')
  vi.mocked(dialog.showSaveDialog).mockResolvedValue({ canceled: false, filePath: file })
  vi.spyOn(console, 'error').mockReturnValue()
})

test('the finished file takes the place of the earlier one', async () => {
  expect(await saveFileForUser(request, async () => 'new')).toEqual({ status: 'success', path: file })
  expect(fs.readFileSync(file, 'utf8')).toBe('new')
})

test('a failure leaves the earlier file and nothing beside it', async () => {
  const fullDisk = Object.assign(new Error(`ENOSPC: no space left on device, write '${file}'`), { code: 'ENOSPC' })
  for (const [error, message] of [
    [fullDisk, '没有保存成功'],
    [new Error('图片太多'), '图片太多'],
  ] as const) {
    expect(await saveFileForUser(request, () => Promise.reject(error))).toEqual({ status: 'failed', message })
  }
  vi.spyOn(fs.promises, 'rename').mockRejectedValueOnce(new Error('EPERM'))
  expect(await saveFileForUser(request, () => 'new')).toMatchObject({ status: 'failed' })
  expect(fs.readdirSync(folder)).toEqual(['合同.docx'])
  expect(fs.readFileSync(file, 'utf8')).toBe('earlier')
})

test('where macOS allows only the chosen file, that one is written, once its content is whole', async () => {
  const refusal = () => Promise.reject(Object.assign(new Error('EPERM'), { code: 'EPERM' }))
  const open = vi.spyOn(fs.promises, 'open').mockImplementation(refusal)
  expect(await saveFileForUser(request, () => Promise.reject(new Error('图片太多')))).toMatchObject({
    status: 'failed',
  })
  expect(fs.readFileSync(file, 'utf8')).toBe('earlier')
  expect(await saveFileForUser(request, () => 'new')).toEqual({ status: 'success', path: file })
  open.mockRestore()
  expect(fs.readFileSync(file, 'utf8')).toBe('new')
  expect(fs.readdirSync(folder)).toEqual(['合同.docx'])
})

test('nothing is made before the user has chosen a place', async () => {
  vi.mocked(dialog.showSaveDialog).mockResolvedValue({ canceled: true, filePath: '' })
  const make = vi.fn()
  expect(await saveFileForUser(request, make)).toEqual({ status: 'canceled' })
  expect(make).not.toHaveBeenCalled()
})
