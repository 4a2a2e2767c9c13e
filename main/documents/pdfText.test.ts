// A PDF holds characters at places. What a lawyer sees as paragraphs must come out as paragraphs: a phone number glued to
// the date below it is found by no rule, and leaves the machine in clear.

import { expect, test } from 'vitest'
import { readPdfText } from './pdfText'
import { makeTextPdf, type PlacedLine } from './testDocuments'

/** 30 characters, as wide as the text of the page. */
const fullLine = (begin: string) => begin.padEnd(30, '甲乙双方应当依法履行本合同的约定')
const place = (lines: string[], top = 780): PlacedLine[] => lines.map((text, index) => [80, top - 20 * index, text])

function read(...pages: PlacedLine[][]): Promise<string[] | null> {
  return readPdfText(makeTextPdf(pages))
}

const texts = [
  {
    why: 'a line that ends early ends its paragraph, a full one goes on',
    lines: ['电话：13800138000', '2024年3月1日', fullLine('本合同'), '终止'],
    paragraphs: ['电话：13800138000', '2024年3月1日', `${fullLine('本合同')}终止`],
  },
  {
    why: 'an article and a heading begin a paragraph behind a full line',
    lines: [fullLine('第一条'), '第二条甲', fullLine('丙'), '第三章违约'],
    paragraphs: [fullLine('第一条'), '第二条甲', fullLine('丙'), '第三章违约'],
  },
  {
    why: 'where numbers are followed by a blank, one without it is a reference',
    lines: [fullLine('第一条 依照'), '第九条的约定', fullLine('乙'), '第二条之一 丙', fullLine('丁'), '第二章 价款'],
    paragraphs: [
      `${fullLine('第一条 依照')}第九条的约定`,
      fullLine('乙'),
      '第二条之一 丙',
      fullLine('丁'),
      '第二章 价款',
    ],
  },
  {
    why: 'look-alikes that browsers print become the characters that one types',
    lines: [fullLine('⼀⼈⺠⾝户⼾长⻓㬵'), '\u2329\u2015\u232a', '双方签字盖章后生效'],
    paragraphs: [`${fullLine('一人民身户户长长胶')}〈—〉`, '双方签字盖章后生效'],
  },
  {
    why: 'the blanks of a searchable scan go, those between numbers stay',
    lines: ['甲 方 ： 北京 青 禾 科技 有 限 公司。', '第 二 条 租 金 每 月 12000 元 。', '电 话 138 0013 ， 王 秀 兰'],
    paragraphs: ['甲方：北京青禾科技有限公司。', '第二条租金每月12000元。', '电话138 0013，王秀兰'],
  },
]

test.each(texts)('$why', async ({ lines, paragraphs }) => {
  expect(await read(place(lines))).toEqual(paragraphs)
})

test('an indented paragraph goes on where a sentence closes at the right edge, and the next one is indented again', async () => {
  const full = `${fullLine('股东应当缴足出资。章程另有规定').slice(0, 29)}。`
  const page: PlacedLine[] = [
    [104, 780, full.slice(2)],
    [80, 760, full],
    [80, 740, full],
    [104, 720, full.slice(2)],
    [80, 700, '完'],
  ]
  expect(await read(page)).toEqual([`${full.slice(2)}${full}${full}`, `${full.slice(2)}完`])
})

test('air around a number is no blank, and a word that lies askew no line of its own', async () => {
  const page: PlacedLine[] = [
    [80, 780, '签订于'],
    [119, 780, '2024'],
    [170, 780, '年。'],
    ...place(['2.1 甲方', '3 价款', '12 月', fullLine('')], 760),
    [80, 600, '王'],
    [94, 602, '秀兰'],
    [120, 599, '签字'],
  ]
  expect(await read(page)).toEqual(['签订于2024年。', '2.1 甲方', '3 价款', '12月', `${fullLine('')}王 秀兰 签字`])
})

test('columns stay apart, their rows too, and a labelled line begins anew behind another', async () => {
  const page: PlacedLine[] = [
    [80, 780, '第1期'],
    [200, 780, '2025年2月28日前'],
    [400, 780, '120480元整'],
    [80, 760, '合计'],
    [400, 760, '520480元整'],
    [80, 740, `甲方：${fullLine('').slice(3)}`],
    [80, 720, '法定代表人：周凯'],
  ]
  expect(await read(page)).toEqual([
    '第1期 2025年2月28日前 120480元整',
    '合计 520480元整',
    `甲方：${fullLine('').slice(3)}`,
    '法定代表人：周凯',
  ])
})

test('page numbers and running headers are no text, sums and single lines are', async () => {
  const pages = [1, 2, 3].map((number) => [
    ...place(['青禾律师事务所', `编号${number}`], 820),
    ...place([fullLine(`正文${'一二三'.charAt(number - 1)}`), '58000', '合计'], 700),
    ...place([`第${number}页`, `— ${number} —`], 60),
  ])
  expect(await read(...pages)).toEqual(
    [...'一二三'].flatMap((numeral) => [`${fullLine(`正文${numeral}`)}58000`, '合计']),
  )
  // Of two pages a copy stays at either end, where it parts no sentence.
  expect(await read(...pages.slice(0, 2))).toEqual([
    '青禾律师事务所',
    '编号1',
    `${fullLine('正文一')}58000`,
    '合计',
    `${fullLine('正文二')}58000`,
    '合计',
    '第2页',
  ])
})

test('what holds hardly any text is a scan', async () => {
  expect(await read(place(['甲'.repeat(39)]))).toBeNull()
  expect(await read(place(['甲'.repeat(40)]))).toEqual(['甲'.repeat(40)])
  const watermarked = place(['扫描全能王 创建'], 40)
  expect(await read(...Array.from({ length: 6 }, () => watermarked))).toBeNull()
  const typed = place([fullLine(''), fullLine('')])
  expect(await read(typed, [], [])).toBeNull()
  expect(await read(typed, [])).toHaveLength(1)
})
