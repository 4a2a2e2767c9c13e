import { expect, test } from 'vitest'
import type { Note } from '../../../shared/notes/notes'
import { type LineMark, noteMarks, splitAtMarks } from './articleMarks'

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

const overlaps = [
  {
    why: 'the shorter lies within the longer',
    marks: [mark('note', 2, 10), mark('highlight', 5, 2)],
    drawn: ['0-2', '2-5 note 2', '5-7 note 2 highlight 5', '7-12 note 2', '12-20'],
  },
  {
    why: 'each keeps its own end',
    marks: [mark('highlight', 2, 4), mark('note', 4, 4)],
    drawn: ['0-2', '2-4 highlight 2', '4-6 note 4 highlight 2', '6-8 note 4', '8-20'],
  },
  { why: 'one runs on over the next line', marks: [mark('highlight', 15, 9)], drawn: ['0-15', '15-20 highlight 15'] },
  { why: 'one comes from the line before', marks: [mark('highlight', -5, 9)], drawn: ['0-4 highlight -5', '4-20'] },
  { why: 'one ends with the line before', marks: [mark('highlight', -5, 4)], drawn: ['0-20'] },
]
for (const { why, marks, drawn } of overlaps) {
  test(`every mark is drawn on all of its words: ${why}`, () => {
    const pieces = splitAtMarks(marks, 0, 20)
    expect(pieces.map(({ start, end, marks }) => [`${start}-${end}`, ...marks.map(({ id }) => id)].join(' '))).toEqual(
      drawn,
    )
  })
}
