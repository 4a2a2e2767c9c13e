import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { openTestDatabase } from '../database/testDatabase'
import {
  bindFolderDir,
  countNewFolderFiles,
  indexFolderDir,
  listFolderDirs,
  listIndexedFolderFiles,
  markFolderFilesSeen,
  newFolderFiles,
  searchFolderFiles,
  unbindFolderDir,
} from './directories'
import { getFolder } from './folderRows'
import { createFolder } from './folders'

let db: ReturnType<typeof openTestDatabase>
let folderId: string
let root: string

beforeEach(() => {
  db = openTestDatabase()
  folderId = createFolder(db, { name: '王某诉鼎川' }).id
  root = fs.mkdtempSync(path.join(os.tmpdir(), 'kestrane-'))
})
afterEach(() => {
  fs.rmSync(root, { recursive: true, force: true })
})

test('binding a directory indexes the names of its files, however deep they lie', async () => {
  writeFiles('起诉状.DOCX', 'README', '1/2/3/4/5/6/证据.pdf', '.hidden', '.git/config')
  fs.symlinkSync(path.join(root, 'README'), path.join(root, 'link.txt'))

  expect(await bindFolderDir(db, folderId, root)).toMatchObject([
    { path: root, watch: true, exists: true, fileCount: 3, unreadFolders: 0 },
  ])
  const files = newFolderFiles(db, folderId)
  expect(files.map(({ name, ext }) => `${name} ${ext}`).sort()).toEqual(['README ', '证据.pdf pdf', '起诉状.DOCX docx'])
  expect(files.find(({ ext }) => ext === 'pdf')).toMatchObject({
    path: path.join(root, '1/2/3/4/5/6/证据.pdf'),
    byteSize: 4,
    isNew: true,
  })
  for (const target of ['', path.join(root, 'gone'), path.join(root, 'README')]) {
    await expect(bindFolderDir(db, folderId, target)).rejects.toThrow(`这个路径不是一个能打开的文件夹：${target}。`)
  }
})

test('where there are too many files, the nearest are listed and the folders left out are counted', async () => {
  writeFiles('起诉状.docx', 'a/b/远.pdf', ...Array.from({ length: 5000 }, (_, index) => `a/${index}.jpg`))
  const [dir] = await bindFolderDir(db, folderId, root)
  expect(dir).toMatchObject({ fileCount: 5001, unreadFolders: 1 })
  expect(searchFolderFiles(db, '起诉状')).toHaveLength(1)
  // Whoever binds such a folder by itself keeps its files, whichever is scanned last.
  await bindFolderDir(db, folderId, path.join(root, 'a/b'))
  await indexFolderDir(db, folderId, root)
  expect(searchFolderFiles(db, '远.pdf')).toHaveLength(1)
})

test('of two bound directories, one within the other, each keeps its files when the other is unbound', async () => {
  writeFiles('合同.pdf', '证据/收条.pdf')
  const inner = path.join(root, '证据')
  const names = () => listIndexedFolderFiles(db, { folderId }).map(({ name }) => name)
  await bindFolderDir(db, folderId, root)
  await bindFolderDir(db, folderId, inner)
  expect(unbindFolderDir(db, folderId, inner)).toMatchObject([{ path: root, fileCount: 2 }])
  expect(names().sort()).toEqual(['合同.pdf', '收条.pdf'].sort())
  await bindFolderDir(db, folderId, inner)
  expect(unbindFolderDir(db, folderId, root)).toMatchObject([{ path: inner, fileCount: 1 }])
  expect(names()).toEqual(['收条.pdf'])
  expect(searchFolderFiles(db, '收条')).toHaveLength(1)
  expect(searchFolderFiles(db, '合同')).toHaveLength(0)
})

test('a scan finds what is new and forgets nothing, until the directory is unbound', async () => {
  writeFiles('a.pdf', 'b.pdf')
  await bindFolderDir(db, folderId, root)
  const [seen] = newFolderFiles(db, folderId)
  const otherFolder = createFolder(db, { name: '另案' })
  expect(markFolderFilesSeen(db, otherFolder.id, [seen?.id ?? ''])).toEqual([])
  expect(markFolderFilesSeen(db, folderId, [seen?.id ?? ''])).toHaveLength(1)

  fs.rmSync(path.join(root, 'a.pdf'))
  writeFiles('c.pdf')
  expect(await indexFolderDir(db, folderId, root)).toEqual({ indexed: 2, added: 1 })
  // The deleted file is known, and stands nowhere.
  expect(listIndexedFolderFiles(db, { folderId }).map(({ name }) => name)).toEqual(['c.pdf', 'b.pdf'])
  expect(searchFolderFiles(db, 'a.pdf')).toEqual([])
  expect(newFolderFiles(db, folderId)).toHaveLength(countNewFolderFiles(db, folderId))
  expect(listFolderDirs(db, folderId)).toMatchObject([{ fileCount: 2 }])
  expect(getFolder(db, folderId).fileCount).toBe(2)
  writeFiles('a.pdf')
  expect(await indexFolderDir(db, folderId, root)).toEqual({ indexed: 3, added: 0 })
  expect(searchFolderFiles(db, 'a.pdf')).toHaveLength(1)
  fs.rmSync(path.join(root, 'a.pdf'))
  expect(listIndexedFolderFiles(db, { folderId: otherFolder.id })).toEqual([])

  unbindFolderDir(db, folderId, root)
  expect(searchFolderFiles(db, 'pdf')).toEqual([])
  await bindFolderDir(db, folderId, root)
  expect(newFolderFiles(db, folderId).map(({ name }) => name)).toHaveLength(2)
  const scan = indexFolderDir(db, folderId, root)
  unbindFolderDir(db, folderId, root)
  expect(await scan).toEqual({ indexed: 0, added: 0 })
})

test('a directory that came with a backup from Windows takes its files along when it is unbound', async () => {
  writeFiles('收条.pdf')
  await bindFolderDir(db, folderId, root)
  db.exec(`UPDATE folder_dirs SET path = 'D:\\案件'; UPDATE folder_files SET path = 'D:\\案件\\收条.pdf'`)
  expect(listFolderDirs(db, folderId)).toMatchObject([{ exists: false, fileCount: 1 }])
  unbindFolderDir(db, folderId, 'D:\\案件')
  expect(searchFolderFiles(db, '收条')).toEqual([])
})

test('a directory owns no file of a sibling whose name begins with its own', async () => {
  writeFiles('案件A/1.pdf', '案件A2/2.pdf', '案件A2/3.pdf', '100%_/4.pdf', '100xx/5.pdf')
  for (const name of ['案件A', '案件A2', '100%_', '100xx']) await bindFolderDir(db, folderId, path.join(root, name))
  expect(listFolderDirs(db, folderId).map(({ fileCount }) => fileCount)).toEqual([1, 2, 1, 1])
  unbindFolderDir(db, folderId, path.join(root, '案件A'))
  expect(unbindFolderDir(db, folderId, path.join(root, '100%_')).map(({ fileCount }) => fileCount)).toEqual([2, 1])
  expect(searchFolderFiles(db, 'pdf')).toHaveLength(3)
})

test('a directory bound again moves to the end of the list; one that is gone says so', async () => {
  writeFiles('a/1.pdf', 'b/2.pdf')
  const [first, second] = [path.join(root, 'a'), path.join(root, 'b')]
  await bindFolderDir(db, folderId, first)
  await bindFolderDir(db, folderId, second)
  expect((await bindFolderDir(db, folderId, first)).map((dir) => dir.path)).toEqual([second, first])
  fs.rmSync(second, { recursive: true })
  expect(listFolderDirs(db, folderId).map(({ exists }) => exists)).toEqual([false, true])
})

test('when unbinding fails half way, the directory stays bound with its files', async () => {
  writeFiles('a.pdf')
  const before = await bindFolderDir(db, folderId, root)
  db.exec(`CREATE TRIGGER full_disk BEFORE DELETE ON folder_files BEGIN SELECT RAISE(ABORT, 'disk full'); END`)
  expect(() => unbindFolderDir(db, folderId, root)).toThrow('disk full')
  expect(listFolderDirs(db, folderId)).toEqual(before)
  expect(searchFolderFiles(db, 'a.pdf')).toHaveLength(1)
})

const searches = [
  { query: ' 起诉状 ', found: ['起诉状100%.docx'], why: 'any part of the name' },
  { query: '诉状', found: ['起诉状100%.docx'], why: 'two characters, too few for the index' },
  { query: '0%', found: ['起诉状100%.docx'], why: 'no sign is a wildcard' },
  { query: '__', found: [], why: 'no sign is a wildcard' },
  { query: '"PDF"', found: ['合同.pdf'], why: 'without quotes, in any case' },
  { query: '"同"', found: [], why: 'one character' },
  { query: '合同 OR 起诉状', found: [], why: 'a text is no search expression' },
]

for (const { query, found, why } of searches) {
  test(`a search for ${query} finds ${found.length} file(s): ${why}`, async () => {
    writeFiles('起诉状100%.docx', '合同.pdf')
    await bindFolderDir(db, folderId, root)
    expect(searchFolderFiles(db, query).map(({ name }) => name)).toEqual(found)
  })
}

function writeFiles(...names: string[]): void {
  for (const name of names) {
    const file = path.join(root, name)
    fs.mkdirSync(path.dirname(file), { recursive: true })
    fs.writeFileSync(file, 'text')
  }
}
