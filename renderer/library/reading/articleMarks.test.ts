import { expect, test } from 'vitest'
import type { Note } from '../../../shared/notes/notes'
import { type LineMark, mergeLineMarks, noteMarks } from './articleMarks'

const note = (anchorText: string, anchorStartOffset: number | null) =>
  ({ id: 'note', anchorText, anchorStartOffset }) as Note

const passages = [
  { why: 'where it was marked', text: '甲乙丙乙丙', passage: '乙丙', at: 3, found: 3 },
  { why: 'the nearest same words after an amendment', text: '第一款。乙丙。乙丙', passage: '乙丙', at: 0, found: 4 },
  { why: 'over a line break', text: '甲乙\n丙丁', passage: '乙 丙', at: 1, found: 1 },
  {
    why: 'over an empty line and two blanks',
    text: '甲\n\n乙\u3000\u3000丙（1）',
    passage: '乙 丙（1）',
    at: 3,
    found: 3,
  },
  { why: 'the words are gone', text: '国家鼓励公司参与', passage: '滥用公司法人独立地位', at: 2, found: undefined },
  { why: 'the note is about the heading', text: '甲乙', passage: '甲', at: -1, found: undefined },
  { why: 'the note is about the whole article', text: '甲乙', passage: '甲', at: null, found: undefined },
]
for (const { why, text, passage, at, found } of passages) {
  test(`a marked passage is drawn: ${why}`, () => {
    expect(noteMarks([note(passage, at)], text)[0]?.startOffset).toBe(found)
  })
}

const mark = (kind: 'note' | 'highlight', startOffset: number, length: number) =>
  ({ id: `${kind} ${startOffset}`, kind, startOffset, text: '字'.repeat(length) }) as LineMark

test('of marks that overlap the first wins, and on its own line alone', () => {
  const drawn = (...marks: LineMark[]) => mergeLineMarks(marks, 0, 20).map(({ id }) => id)
  expect(drawn(mark('note', 5, 2), mark('highlight', 2, 10))).toEqual(['highlight 2'])
  expect(drawn(mark('highlight', 2, 10), mark('note', 2, 2))).toEqual(['note 2'])
  expect(drawn(mark('highlight', 2, 3), mark('note', 5, 2), mark('note', 20, 2))).toEqual(['highlight 2', 'note 5'])
})
