import { expect, test } from 'vitest'
import { cleanPastedHtml } from './pastedHtml'

test.each([
  {
    why: 'a spreadsheet, with a line break and an empty cell',
    html: '<table><col><tr><td>货款<br>含税</td><td><b>1286400</b></td><td></td><td>2025-9-30</td></tr><tr><td>利息</td></tr></table>',
    lines: ['货款 含税 <b>1286400</b> 2025-9-30', '利息'],
  },
  {
    why: 'an empty cell before a number, which could be read as that of another column',
    html: '<tr><td>二期</td><td>5000</td><td>&nbsp;</td><td></td><td>5,000.00</td><td></td></tr>',
    lines: ['二期 5000 — — 5,000.00'],
  },
  {
    why: 'a text document, whose cells hold paragraphs, and a table within a cell',
    html: '<table><caption>清单</caption><tr><td><p>甲</p><p>乙</p></td><td><table><tr><td>1</td><td>2</td></tr></table></td></tr></table>',
    lines: ['清单', '甲 乙 1 2'],
  },
  { why: 'rows without their table', html: '<tr><td>1</td><td>2</td></tr>', lines: ['1 2'] },
  {
    why: 'figures side by side, without a table',
    html: '<p style="display: flex"><span style="color: red">1000</span><span style="color: red">2015-03-01</span></p><p><b style="display: inline-block">5</b>6</p>',
    lines: [
      '<span style="color: red">1000 </span><span style="color: red">2015-03-01 </span>',
      '<b style="display: inline-block">5 </b>6',
    ],
  },
  {
    why: 'a figure in two formats',
    html: '<p><span style="color: red">1</span><b>000</b>元</p>',
    lines: ['<span style="color: red">1</span><b>000</b>元'],
  },
  { why: 'footnotes and powers', html: '<p>500000<sup>1</sup>元，90m<sup>2</sup></p>', lines: ['500000¹元，90m²'] },
  {
    why: 'the line below a link, which is no underlining',
    html: '<p>见<a style="text-decoration: underline">《民法典》</a><a><u>第五条</u></a></p>',
    lines: ['见<a style="">《民法典》</a><a>第五条</a>'],
  },
  {
    why: 'hidden text',
    html: '<p>货款<span style="display: none; mso-hide: all">底价80万</span>100元</p>',
    lines: ['货款100元'],
  },
])('$why', ({ html, lines }) => {
  const written = cleanPastedHtml(html).matchAll(/<p(?: style="[^"]*")?>(.*?)<\/p>/g)
  expect(Array.from(written, ([, text = '']) => text.replace(/\s+/g, ' ').trim())).toEqual(lines)
})
