import fc from 'fast-check'
import { expect, test } from 'vitest'
import { measureCpu } from '../../main/base/testCpu'
import {
  completeStreamingMarkdown,
  type MarkdownBlock,
  type MarkdownSpan,
  parseDisplayMarkdown,
  parseMarkdown,
  spansToMarkdown,
  stripMarkdown,
} from './markdown'

/** Each run as its text behind its formats: "粗" in bold is "bold:粗". */
function show(spans: MarkdownSpan[]): string[] {
  return spans.map(({ text, color, ...format }) => {
    const formats = Object.entries(format).flatMap(([name, isSet]) => (isSet ? [name] : []))
    return [...formats, ...(color ? [color] : []), text].join(':')
  })
}

function showBlock(block: MarkdownBlock): unknown {
  if ('items' in block) return { ...block, items: block.items.map(show) }
  if ('spans' in block) return { [block.kind]: show(block.spans) }
  return block.kind === 'table'
    ? { header: block.header.map(show), rows: block.rows.map((row) => row.map(show)) }
    : block
}

const inline = [
  {
    why: 'each mark',
    text: '***a*** **b** *c* ~~d~~ <u>e</u>',
    runs: 'bold:italic:a| |bold:b| |italic:c| |strike:d| |underline:e',
  },
  { why: 'a colour inside bold', text: '**<c blue>重点</c>**', runs: 'bold:blue:重点' },
  { why: 'bold inside a colour, with text around', text: '前<c red>中**后**</c>', runs: '前|red:中|bold:red:后' },
  { why: 'an empty tag leaves nothing', text: 'a<c red></c><u></u>b', runs: 'a|b' },
  { why: 'marks that never close', text: '**a ~~b <u>c', runs: '**a ~~b <u>c' },
  { why: 'other tags and colours', text: '<b>a</b> <c pink>b</c>', runs: '<b>a</b> <c pink>b</c>' },
  { why: 'a mark around nothing is no mark', text: '~~~~', runs: '~~~~' },
  { why: 'an image within a line', text: '见![图](kestrane-att://a1)', runs: '见![图](kestrane-att://a1)' },
  {
    why: 'products',
    text: '100000*4*15.4%，100*（1+5%）*3，5 * 4 * 3',
    runs: '100000*4*15.4%，100*（1+5%）*3，5 * 4 * 3',
  },
  { why: 'a masked number in bold', text: '**电话138****1234**', runs: 'bold:电话138****1234' },
  { why: 'marks beside a digit', text: '5**甲**6、**100**元', runs: '5|bold:甲|6、|bold:100|元' },
  { why: 'leading blanks are kept', text: '  缩进', runs: '  缩进' },
]
for (const { why, text, runs } of inline) {
  test(`inline marks: ${why}`, () => {
    expect(parseMarkdown(text).map(showBlock)).toEqual([{ paragraph: runs.split('|') }])
  })
}

const blocks = [
  {
    why: 'quotes stay apart, and a line break may be Windows’ own',
    text: '> 一\r\n>二\n> 3月\n>500万元的部分',
    blocks: [{ quote: ['一'] }, { quote: ['二'] }, { quote: ['3月'] }, { paragraph: ['>500万元的部分'] }],
  },
  { why: 'an empty line is a paragraph', text: '一\n', blocks: [{ paragraph: ['一'] }, { paragraph: [] }] },
  {
    why: 'bullets of any kind are one list',
    text: '- 一\n • 二\n— 三\n-四',
    blocks: [{ kind: 'bullet', items: [['一'], ['二'], ['三']] }, { paragraph: ['-四'] }],
  },
  {
    why: 'points below points keep their level, and deep blanks alone make none',
    text: '- 一\n  - 甲\n      - 子\n  - 乙\n- 二\n\n     - 三',
    blocks: [
      { kind: 'bullet', items: [['一']] },
      { kind: 'bullet', level: 1, items: [['甲']] },
      { kind: 'bullet', level: 2, items: [['子']] },
      { kind: 'bullet', level: 1, items: [['乙']] },
      { kind: 'bullet', items: [['二']] },
      { paragraph: [] },
      { paragraph: ['     - 三'] },
    ],
  },
  {
    why: 'a number that skips others stays, and so do the parts of a date',
    text: '3. 一\n4、 二\n7） 三\n2025. 3. 12 签约\n2025. 4. 20 交货\n1. 5 付款\n1. 20 验收',
    blocks: [
      { kind: 'ordered', start: 3, items: [['一'], ['二']] },
      { kind: 'ordered', start: 7, items: [['三']] },
      { paragraph: ['2025. 3. 12 签约'] },
      { paragraph: ['2025. 4. 20 交货'] },
      { kind: 'ordered', start: 1, items: [['5 付款']] },
      { kind: 'ordered', start: 1, items: [['20 验收']] },
    ],
  },
  {
    why: 'where each item has the number 1, they are counted',
    text: '1. 一\n1. 二\n1. 三',
    blocks: [{ kind: 'ordered', start: 1, items: [['一'], ['二'], ['三']] }],
  },
  {
    why: 'wide blanks begin a paragraph, and no point below a point',
    text: '1. 一\n　　另查明。\n　　2. 二\n　　3. 三',
    blocks: [
      { kind: 'ordered', start: 1, items: [['一']] },
      { paragraph: ['　　另查明。'] },
      { kind: 'ordered', start: 2, items: [['二'], ['三']] },
    ],
  },
  { why: 'a list starts at 1 at the least', text: '0. 一', blocks: [{ kind: 'ordered', start: 1, items: [['一']] }] },
  {
    why: 'a number at another depth is not counted on',
    text: '1. 一\n  1. 甲\n  2. 乙\n2. 二',
    blocks: [
      { kind: 'ordered', start: 1, items: [['一']] },
      { kind: 'ordered', start: 1, level: 1, items: [['甲'], ['乙']] },
      { kind: 'ordered', start: 2, items: [['二']] },
    ],
  },
  {
    why: 'a wrapped item gets a blank between Latin words only',
    text: '- see the\n  annex\n- 第一，\n     **第二**\n  ',
    blocks: [
      {
        kind: 'bullet',
        items: [
          ['see the', ' ', 'annex'],
          ['第一，', 'bold:第二'],
        ],
      },
      { paragraph: ['  '] },
    ],
  },
  {
    why: 'a text that ends in a separator is whole',
    text: '- 一\u2028二',
    blocks: [{ kind: 'bullet', items: [['一\u2028二']] }],
  },
  {
    why: 'images with and without a width',
    text: '![收据](kestrane-att://a-1 =320x)  \n![](kestrane-att://b2)',
    blocks: [
      { kind: 'image', attachmentId: 'a-1', alt: '收据', width: 320 },
      { kind: 'image', attachmentId: 'b2', alt: '' },
    ],
  },
]
for (const { why, text, blocks: expected } of blocks) {
  test(`blocks: ${why}`, () => {
    expect(parseMarkdown(text).map(showBlock)).toEqual(expected)
  })
}

test('an image line that is not quite one is text', () => {
  for (const line of [
    '![](kestrane-att://a =1x)',
    '![](kestrane-att://a =12345x)',
    ' ![](kestrane-att://a)',
    '![](a.png)',
  ]) {
    expect(parseMarkdown(line).map(showBlock)).toEqual([{ paragraph: [line] }])
  }
})

test('runs written as Markdown read as the same runs', () => {
  const formats = [0, 1, 2, 3].map((bits) => ({ bold: bits > 1, italic: bits % 2 === 1 }))
  const pairs = formats.flatMap((left) => formats.filter((right) => right !== left).map((right) => [left, right]))
  for (const [left, right] of pairs) {
    for (const text of ['100', '甲', '5%']) {
      const spans = [left, right].map((format) => ({ text, bold: false, italic: false, ...format }))
      expect(parseMarkdown(spansToMarkdown(spans))).toEqual([{ kind: 'paragraph', spans }])
    }
  }
})

test('whatever signs were typed, and in whatever formats, they are read again', () => {
  const text = fc.string({ unit: fc.constantFrom('张', '李', '、', ' ', '5', '（', '*', '*', '~', '\\'), minLength: 1 })
  const span = fc.record({ text, bold: fc.boolean(), italic: fc.boolean(), color: fc.constantFrom('red', undefined) })
  fc.assert(
    fc.property(fc.array(span), (typed) => {
      // What begins a line may be an item.
      const spans = [{ text: '原告', bold: false, italic: false }, ...typed]
      const [block] = parseMarkdown(spansToMarkdown(spans as MarkdownSpan[]))
      const read = block && 'spans' in block ? block.spans : []
      expect(read.map((one) => one.text).join('')).toBe(spans.map((one) => one.text).join(''))
    }),
    { numRuns: 2000 },
  )
})

test('a long text of unclosed marks is read at once', () => {
  const text = '<u>**a ~~'.repeat(50_000)
  expect(measureCpu(() => expect(stripMarkdown(text).length).toBeGreaterThan(50_000))).toBeLessThan(5000)
})

test('a long answer of blanks or empty lines is read at once', () => {
  const blanks = ' '.repeat(200_000)
  const time = measureCpu(() => {
    expect(parseDisplayMarkdown(`| 甲 |\n-|${blanks}乙`)).toHaveLength(2)
    expect(parseDisplayMarkdown(`\`\`\`${blanks}甲 乙`)).toHaveLength(1)
    expect(parseDisplayMarkdown('\n'.repeat(200_000))).toHaveLength(200_001)
  })
  expect(time).toBeLessThan(5000)
})

test('the plain text holds what a reader sees, and of images the description', () => {
  const note = '**要点**\n\n- 一\n- *二*\n> 引文\n![收据](kestrane-att://a1)\n![](kestrane-att://b2)'
  expect(stripMarkdown(note)).toBe('要点\n一\n二\n引文\n收据')
})

const display = [
  {
    why: 'code keeps its markup, and text goes on after it',
    text: '前\n```JSON\n**a**\n```\n后',
    blocks: [{ paragraph: ['前'] }, { kind: 'code', lang: 'json', text: '**a**' }, { paragraph: ['后'] }],
  },
  { why: 'an unclosed block goes to the end', text: '~~~\na\nb', blocks: [{ kind: 'code', lang: '', text: 'a\nb' }] },
  { why: 'an answer wrapped whole in a bare fence', text: '\n```\n**a**\n```\n', blocks: [{ paragraph: ['bold:a'] }] },
  {
    why: 'an answer wrapped whole in a language’s fence is code',
    text: '```json\n{}\n```',
    blocks: [{ kind: 'code', lang: 'json', text: '{}' }],
  },
  {
    why: 'a Markdown fence is dropped, code within it stays',
    text: '```markdown\n- 一\n```js\nx\n```\n- 二\n```\n后',
    blocks: [
      { kind: 'bullet', items: [['一']] },
      { kind: 'code', lang: 'js', text: 'x' },
      { kind: 'bullet', items: [['二']] },
      { paragraph: ['后'] },
    ],
  },
  {
    why: 'short rows of a table are filled up',
    text: '| 甲 | **乙** | 丙 |\n|---|:-:|---|\n| 1 | 2 |\n|1|2|3|4|\n后',
    blocks: [
      {
        header: [['甲'], ['bold:乙'], ['丙']],
        rows: [
          [['1'], ['2'], []],
          [['1'], ['2'], ['3'], ['4']],
        ],
      },
      { paragraph: ['后'] },
    ],
  },
  {
    why: 'the tag for a line break parts lines, and words in a cell',
    text: '一、付款<br>二、交货\n| 意见 |\n|---|\n| **认可**<br/>见票据 |',
    blocks: [
      { paragraph: ['一、付款'] },
      { paragraph: ['二、交货'] },
      { header: [['意见']], rows: [[['bold:认可', ' 见票据']]] },
    ],
  },
  {
    why: 'a bar behind a backslash is a sign in its cell',
    text: '| 甲\\|乙 | 丙 |\n|---|---|\n| 1 | **2\\|3** \\||',
    blocks: [{ header: [['甲|乙'], ['丙']], rows: [[['1'], ['bold:2|3', ' |']]] }],
  },
  { why: 'no backslash stands before a sign', text: '签字：\\_\\_ 2\\*3', blocks: [{ paragraph: ['签字：__ 2*3'] }] },
  {
    why: 'what a bank has hidden in names and numbers stays hidden',
    text: '李*明、王*芳（*建国）转给张**、赵**，尾号0017*、0023*。**合计**，*另计*',
    blocks: [
      {
        paragraph: ['李*明、王*芳（*建国）转给张**、赵**，尾号0017*、0023*。', 'bold:合计', '，', 'italic:另计'],
      },
    ],
  },
  { why: 'a table row without its second line', text: '| 甲 |', blocks: [{ paragraph: ['| 甲 |'] }] },
  { why: 'a heading is a bold line', text: '## 一、结论', blocks: [{ paragraph: ['bold:一、结论'] }] },
  { why: 'a heading that is bold already', text: '### **结论** 与理由', blocks: [{ paragraph: ['bold:结论 与理由'] }] },
]
for (const { why, text, blocks: expected } of display) {
  test(`an answer: ${why}`, () => {
    expect(parseDisplayMarkdown(text).map(showBlock)).toEqual(expected)
  })
}

const streaming = [
  { why: 'a citation being written', received: '依据【法', shown: '依据' },
  {
    why: 'a bracket that is no citation',
    received: '依据【中华人民共和国民法典第',
    shown: '依据【中华人民共和国民法典第',
  },
  { why: 'a finished citation', received: '依据【1】', shown: '依据【1】' },
  { why: 'the marker of a list item to come', received: '一\n 2.', shown: '一' },
  { why: 'the marker of a heading to come', received: '##', shown: '' },
  { why: 'open bold text', received: '**重', shown: '**重**' },
  { why: 'bold text that is half closed', received: '**重点*', shown: '**重点**' },
  { why: 'a masked number', received: '电话138***1234', shown: '电话138***1234' },
  { why: 'the beginning of a mark', received: '重点*', shown: '重点' },
  { why: 'a table row in progress', received: '| 甲 |\n|---|\n| 1 |\n| 2', shown: '| 甲 |\n|---|\n| 1 |\n' },
  { why: 'the beginning of a fence', received: '一\n``', shown: '一\n' },
  { why: 'an open code block', received: '```js\nx', shown: '```js\nx\n```' },
  { why: 'a closed code block', received: '```js\nx\n```', shown: '```js\nx\n```' },
]
for (const { why, received, shown } of streaming) {
  test(`while an answer arrives: ${why}`, () => {
    expect(completeStreamingMarkdown(received)).toBe(shown)
  })
}
