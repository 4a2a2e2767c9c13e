import { expect, test } from 'vitest'
import {
  CHECKLIST_FILE_KIND,
  detectFileKind,
  kestraneFileName,
  LAW_FILE_KIND,
  NOTES_FILE_KIND,
  wrongKindMessage,
} from './fileKinds'

const notes = { kind: 'kestrane-notes', version: 1 }

test('an import names the file that it was given and where it belongs', () => {
  expect(wrongKindMessage(notes, LAW_FILE_KIND)).toBe('这是Kestrane的笔记文件，请到笔记页导入')
  for (const raw of [notes, { kind: 'toString' }, {}, [], null, 'kestrane-law']) {
    expect(wrongKindMessage(raw, NOTES_FILE_KIND)).toBe('这不是Kestrane导出的笔记文件')
  }
  expect([notes, [notes], null].map(detectFileKind)).toEqual([NOTES_FILE_KIND, null, null])
})

test('a migration file carries the day of UTC in its name', () => {
  const morning = new Date('2025-03-02T07:30:00+08:00')
  expect(kestraneFileName(NOTES_FILE_KIND, morning)).toBe('kestrane-notes-2025-03-01.json')
  expect(kestraneFileName(CHECKLIST_FILE_KIND, morning, '买卖合同')).toBe('kestrane-checklist-买卖合同-2025-03-01.json')
})
