import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { dialog, shell } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getDatabase } from '../base/database'
import { useTestDatabase } from '../database/testDatabase'
import { createNote } from '../notes/notes'
import { folderHandlers } from './handlers'
import { refreshFolderWatchers } from './watchers'

vi.mock('./watchers', () => ({ refreshFolderWatchers: vi.fn() }))
vi.mock('electron', () => ({
  app: { getPath: () => root },
  dialog: { showSaveDialog: vi.fn(), showOpenDialog: vi.fn() },
  shell: { showItemInFolder: vi.fn() },
}))

let root: string
let folderId: string

beforeEach(() => {
  vi.clearAllMocks()
  root = fs.mkdtempSync(path.join(os.tmpdir(), 'kestrane-'))
  useTestDatabase()
  folderId = folderHandlers.createFolder({ name: 'A/B:C' }).id
})
afterEach(() => {
  fs.rmSync(root, { recursive: true, force: true })
})

test('the open deadlines and coming hearings of a folder are saved as a calendar file', async () => {
  const file = path.join(root, 'deadlines.ics')
  const events = folderHandlers.addFolderAnchor(folderId, { anchorType: 'admin_act_known', date: '2026-01-10' })
  folderHandlers.addFolderAnchor(folderId, { anchorType: 'hearing', date: '2025-01-10' })
  folderHandlers.addFolderAnchor(folderId, { anchorType: 'hearing', date: '2999-01-10', basis: '第三法庭' })
  folderHandlers.updateFolderDeadline(folderId, events[1]?.id ?? '', { status: 'done' })
  chooseFile(file)

  expect(await folderHandlers.exportFolderIcs(folderId)).toEqual({ status: 'success', path: file })
  expect(dialog.showSaveDialog).toHaveBeenCalledWith({
    title: '导出期限到日历',
    defaultPath: 'A_B_C-期限.ics',
    filters: [{ name: '日历', extensions: ['ics'] }],
  })
  const calendar = fs.readFileSync(file, 'utf8')
  expect(calendar.match(/^DTSTART.*$/gm)).toEqual(['DTSTART;VALUE=DATE:20260710', 'DTSTART;VALUE=DATE:29990110'])
  expect(calendar).toContain('SUMMARY:开庭 · A/B:C')
  expect(calendar).toContain(`UID:${events[2]?.id}@`)
})

test('without an open deadline, a chosen place or a writable one there is no calendar file', async () => {
  folderHandlers.addFolderAnchor(folderId, { anchorType: 'hearing', date: '2025-01-10' })
  expect(await folderHandlers.exportFolderIcs(folderId)).toMatchObject({
    status: 'failed',
    message: expect.stringContaining('这个案件夹还没有期限'),
  })
  expect(dialog.showSaveDialog).not.toHaveBeenCalled()

  folderHandlers.addFolderAnchor(folderId, { anchorType: 'judgment_served', date: '2026-01-10' })
  vi.mocked(dialog.showSaveDialog).mockResolvedValue({ canceled: true, filePath: '' })
  expect(await folderHandlers.exportFolderIcs(folderId)).toEqual({ status: 'canceled' })

  vi.spyOn(console, 'error').mockImplementation(() => {})
  chooseFile(path.join(root, 'gone', 'deadlines.ics'))
  expect(await folderHandlers.exportFolderIcs(folderId)).toEqual({
    status: 'failed',
    message: '日历文件没有保存成功，换个保存位置再试一次。',
  })
})

test('a copy with pseudonyms has them in the name that the dialog offers', async () => {
  const { id } = folderHandlers.createFolder({ name: '王海涛诉鼎川' })
  folderHandlers.addFolderSubject(id, { value: '王海涛' })
  vi.mocked(dialog.showSaveDialog).mockResolvedValue({ canceled: true, filePath: '' })
  expect(await folderHandlers.exportFolderAnonymized(id, 'docx')).toEqual({ status: 'canceled' })
  expect(dialog.showSaveDialog).toHaveBeenLastCalledWith({
    title: '导出化名版案件夹',
    defaultPath: '王某甲诉甲公司-化名版.docx',
    filters: [{ name: 'DOCX', extensions: ['docx'] }],
  })

  const note = createNote(getDatabase(), { title: '王海涛来电', content: '王海涛', tags: [], articleIds: [] })
  await folderHandlers.exportNotesAnonymized([note.id], 'pdf')
  expect(dialog.showSaveDialog).toHaveBeenLastCalledWith({
    title: '导出化名版笔记',
    defaultPath: '王某甲来电-化名版.pdf',
    filters: [{ name: 'PDF', extensions: ['pdf'] }],
  })
  expect(await folderHandlers.exportNotesAnonymized([], 'pdf')).toMatchObject({ message: '没有可导出的笔记' })
})

test('the watchers follow every change of the bound directories', async () => {
  vi.mocked(dialog.showOpenDialog).mockResolvedValueOnce({ canceled: true, filePaths: [] })
  expect(await folderHandlers.bindFolderDir(folderId)).toBeNull()
  vi.mocked(dialog.showOpenDialog).mockResolvedValueOnce({ canceled: false, filePaths: [root] })
  expect(await folderHandlers.bindFolderDir(folderId)).toMatchObject([{ path: root }])
  await folderHandlers.unbindFolderDir(folderId, root)
  await folderHandlers.deleteFolder(folderId)
  expect(refreshFolderWatchers).toHaveBeenCalledTimes(4)
})

test('a scan by hand counts what it found and names a directory that is gone, and nothing that is gone is shown', async () => {
  for (const name of ['a', 'b']) {
    const dirPath = path.join(root, name)
    fs.mkdirSync(dirPath)
    vi.mocked(dialog.showOpenDialog).mockResolvedValueOnce({ canceled: false, filePaths: [dirPath] })
    await folderHandlers.bindFolderDir(folderId)
  }
  fs.rmSync(path.join(root, 'a'), { recursive: true })
  fs.writeFileSync(path.join(root, 'b', 'new.pdf'), '')
  const gone = path.join(root, 'a')
  expect(await folderHandlers.rescanFolderDirs(folderId)).toMatchObject({ added: 1, missingPaths: [gone] })
  expect(await folderHandlers.rescanFolderDirs(folderId)).toMatchObject({ added: 0, missingPaths: [gone] })

  for (const target of ['', gone]) {
    expect(() => folderHandlers.revealFolderPath(target)).toThrow('这个位置已经不在了')
  }
  folderHandlers.revealFolderPath(path.join(root, 'b'))
  expect(shell.showItemInFolder).toHaveBeenCalledExactlyOnceWith(path.join(root, 'b'))
})

function chooseFile(filePath: string): void {
  vi.mocked(dialog.showSaveDialog).mockResolvedValue({ canceled: false, filePath })
}
