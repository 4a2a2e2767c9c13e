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
