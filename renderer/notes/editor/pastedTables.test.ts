import { expect, test } from 'vitest'
import { writeTablesAsLines } from './pastedTables'

test.each([
  {
    why: 'a spreadsheet, with a line break and an empty cell',
    html: '<table><col><tr><td>货款<br>含税</td><td><b>1286400</b></td><td></td><td>2025-9-30</td></tr><tr><td>利息</td></tr></table>',
    lines: ['货款 含税 <b>1286400</b> 2025-9-30', '利息'],
  },
  {
    why: 'a text document, whose cells hold paragraphs, and a table within a cell',
    html: '<table><caption>清单</caption><tr><td><p>甲</p><p>乙</p></td><td><table><tr><td>1</td><td>2</td></tr></table></td></tr></table>',
    lines: ['清单', '甲 乙 1 2'],
  },
  { why: 'rows without their table', html: '<tr><td>1</td><td>2</td></tr>', lines: ['1 2'] },
])('$why', ({ html, lines }) => {
  const written = writeTablesAsLines(html).matchAll(/<p>(.*?)<\/p>/g)
  expect(Array.from(written, ([, text = '']) => text.replace(/\s+/g, ' ').trim())).toEqual(lines)
})
