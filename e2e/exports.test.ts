// What leaves the program as a file, in the real program: the worker thread, the hidden window and the disk take part.

import fs from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'
import type { Bridge } from '../shared/operations'
import { makeTemporaryFolder, startProgram } from './program'

declare const kestrane: Bridge

const unchanged = { addedArticleCount: 0, updatedArticleCount: 0, missingArticleCount: 0 }

test('a law leaves as a Word file and a PDF, comes back unchanged, and nothing of it stays behind', async () => {
  const folder = makeTemporaryFolder()
  const temporaryFolder = path.join(folder, 'temporary')
  fs.mkdirSync(temporaryFolder)
  const program = startProgram({ env: { TMPDIR: temporaryFolder } })
  const page = await program.page()
  const [law] = await page.evaluate(() => kestrane.listLaws())
  const { id: lawId = '', title = '' } = law ?? {}
  for (const [format, start] of [
    ['docx', 'PK'],
    ['pdf', '%PDF'],
  ] as const) {
    const file = path.join(folder, `${title}.${format}`)
    program.control({ answer: 'showSaveDialog', value: { canceled: false, filePath: file } })
    const exported = page.evaluate(([id, wanted]) => kestrane.exportLaw(id, wanted), [lawId, format] as const)
    expect(await exported).toEqual({ status: 'success', path: file })
    expect(fs.readFileSync(file, 'latin1').startsWith(start)).toBe(true)
    const read = await page.evaluate((path) => kestrane.previewLawImport(path), file)
    expect(read).toMatchObject({ preview: { existingLawId: lawId, existingDiff: unchanged } })
  }
  expect(fs.readdirSync(temporaryFolder).filter((name) => name.startsWith('kestrane-'))).toEqual([])
  expect((await program.state()).windows).toHaveLength(1)
})

test('a copy with pseudonyms names no party and holds no images, which the program says', async () => {
  const folder = makeTemporaryFolder()
  const program = startProgram()
  const page = await program.page()
  const ids = await page.evaluate(async () => {
    const { id: folderId } = await kestrane.createFolder({ name: '王海涛诉鼎川' })
    await kestrane.addFolderSubject(folderId, { value: '王海涛' })
    await kestrane.addFolderSubject(folderId, { value: '北京鼎川机电有限公司' })
    const image = '![欠条](kestrane-att://3f1d0000-0000-4000-8000-a13812345678)'
    const content = `王海涛与北京鼎川机电有限公司，电话13800138000\n\n${image}`
    const note = await kestrane.createNote({ title: '王海涛来电', content, tags: [], articleIds: [] })
    await kestrane.addFolderItem(folderId, 'note', note.id)
    return { folderId, noteId: note.id }
  })
  const exports = [
    () => page.evaluate(({ folderId }) => kestrane.exportFolderAnonymized(folderId, 'docx'), ids),
    () => page.evaluate(({ noteId }) => kestrane.exportNotesAnonymized([noteId], 'docx'), ids),
  ]
  for (const [index, save] of exports.entries()) {
    const file = path.join(folder, `${index}.docx`)
    program.control({ answer: 'showSaveDialog', value: { canceled: false, filePath: file } })
    const message = '图片不能化名，1 张没有收入'
    expect(await save()).toEqual({ status: 'success', path: file, message })
    const read = await page.evaluate((path) => kestrane.importNoteDocuments([path]), file)
    const text = JSON.stringify(read)
    expect(text).toContain('王某甲与甲公司，电话【手机号1】')
    expect(text).toContain('［图片未收入化名版：欠条］')
    expect(text).not.toMatch(/王海涛|鼎川机电|13800138000/)
  }
})
