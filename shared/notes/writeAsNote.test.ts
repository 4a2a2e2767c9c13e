import { expect, test } from 'vitest'
import { writeAsNote } from './writeAsNote'

const written = [
  '# 诉讼费计算',
  '',
  '---',
  '1. 受理费',
  '   1. 减半',
  '2. **保全费**',
  '| 项目 | 金额 |',
  '|---|---:|',
  '| 受理费 | 11,800元 |',
  '```',
  'a | b',
  '```',
]
const note = [
  '**诉讼费计算**',
  '',
  '1. 受理费',
  '   1. 减半',
  '2. **保全费**',
  '**项目**｜**金额**',
  '受理费｜11,800元',
  'a | b',
].join('\n')

test('what a model wrote becomes lines that a note can show, and stays so', () => {
  expect(writeAsNote(written.join('\n'))).toBe(note)
  expect(writeAsNote(note)).toBe(note)
})
