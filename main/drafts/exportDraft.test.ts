import fs from 'node:fs'
import path from 'node:path'
import { dialog } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import { makeTestFolder } from '../base/testFolder'
import { exportDraftDocx } from './exportDraft'

vi.mock('electron', () => ({ dialog: { showSaveDialog: vi.fn() } }))

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
})

const names = [
  { title: '民事起诉状 · 甲/乙', name: '民事起诉状 · 甲-乙.docx' },
  { title: '', name: '文书草稿.docx' },
  { title: '长'.repeat(80), name: `${'长'.repeat(60)}.docx` },
]
for (const { title, name } of names) {
  test(`the dialog proposes ${name.slice(0, 16)}`, async () => {
    vi.mocked(dialog.showSaveDialog).mockResolvedValue({ canceled: true, filePath: '' })
    expect(await exportDraftDocx(title, '')).toEqual({ status: 'canceled' })
    expect(vi.mocked(dialog.showSaveDialog).mock.lastCall?.at(-1)).toMatchObject({ defaultPath: name })
  })
}

test('the file is a Word document, and a failure tells what the system says', async () => {
  const filePath = path.join(makeTestFolder(), '诉状.docx')
  vi.mocked(dialog.showSaveDialog).mockResolvedValue({ canceled: false, filePath })
  expect(await exportDraftDocx('诉状', '# 诉状')).toEqual({ status: 'success', path: filePath })
  expect(fs.readFileSync(filePath, 'latin1').startsWith('PK')).toBe(true)

  vi.mocked(dialog.showSaveDialog).mockResolvedValue({ canceled: false, filePath: `${filePath}/x.docx` })
  expect(await exportDraftDocx('诉状', '# 诉状')).toMatchObject({
    status: 'failed',
    message: expect.stringMatching(/^ENOTDIR: [\w ]+$/),
  })
})
