// What a court gets to see.

import { strFromU8, unzipSync } from 'fflate'
import { expect, test } from 'vitest'
import { DRAFT_TEMPLATES } from '../../shared/drafts/builtinTemplates'
import { applyBlankEdit, assembleDraft, type DraftEdits } from '../../shared/drafts/draftSlots'
import { draftToDocxBuffer } from './draftDocument'

async function readParagraphs(markdown: string): Promise<string[]> {
  const xml = strFromU8(unzipSync(await draftToDocxBuffer(markdown))['word/document.xml'] ?? new Uint8Array())
  return [...xml.matchAll(/<w:p>(.*?)<\/w:p>/gs)].map(([, paragraph = '']) => paragraph)
}

/** Each paragraph as its alignment and text. Bold text stands in asterisks, red text in exclamation marks. */
async function readLines(markdown: string): Promise<string[]> {
  return (await readParagraphs(markdown)).map((paragraph) => {
    const [, alignment = 'left'] = /<w:jc w:val="(\w+)"/.exec(paragraph) ?? []
    const runs = [...paragraph.matchAll(/<w:r>(.*?)<\/w:r>/gs)].map(([, run = '']) => {
      const text = run.replace(/<[^>]+>/g, '')
      const mark = run.includes('C0392B') ? '!' : run.includes('<w:b/>') ? '*' : ''
      return mark + text + mark
    })
    return `${alignment}: ${runs.join('')}`
  })
}

test('title, headings, body and signature stand where they belong', async () => {
  const markdown = [
    '# 民事起诉状',
    '## 一、诉讼请求',
    '1. 还款【待补充：金额】；\n\n2. 承担诉讼费。',
    '二、事实与理由',
    '### （一）借款经过',
    '**日期为【待补充：日期】**的借条；号码 138****1234，【已隐去1】、【待补充：**连带**保证人】。',
    '律师事务所出具的函\u000b由被告签收。',
    '　　从网页粘贴的一段。',
    '一、二审裁判均认定为借款，案号【待补充：案号】，应当参照。',
    '三、利率【待补充：利率】',
    '此致：云州市江北区人民法院',
    '答辩人：张三',
    '年 月 日',
  ].join('\n\n')
  expect((await readLines(markdown)).filter((line) => !line.endsWith(': '))).toEqual([
    'center: *民事起诉状*',
    'left: *一、诉讼请求*',
    'left: 1. 还款!【待补充：金额】!；',
    'left: 2. 承担诉讼费。',
    'left: *二、事实与理由*',
    'both: *（一）借款经过*',
    'both: *日期为*!【待补充：日期】!的借条；号码 138****1234，!【已隐去1】!、!【待补充：连带保证人】!。',
    'both: 律师事务所出具的函',
    'both: 由被告签收。',
    // Its first line is indented already.
    'both: 从网页粘贴的一段。',
    'both: 一、二审裁判均认定为借款，案号!【待补充：案号】!，应当参照。',
    'left: *三、利率*!【待补充：利率】!',
    'right: 此致：云州市江北区人民法院',
    'right: 答辩人：张三',
    'right: 年 月 日',
  ])
})

test('points below a point stand under its text, since their numbers begin anew', async () => {
  const paragraphs = await readParagraphs('1. 判令甲公司：\n   1. 还款；\n   2. 付息。\n2. 判令乙担保。')
  expect(paragraphs.map((paragraph) => /w:left="(\d+)"/.exec(paragraph)?.[1])).toEqual([
    undefined,
    '640',
    '640',
    undefined,
  ])
})

test('every template ends with its signature at the right, and nothing else stands there', async () => {
  for (const template of Object.values(DRAFT_TEMPLATES)) {
    const facts = '日期为2024年4月1日的借条一张。'
    const sections = Object.fromEntries(template.slots.map((slot) => [slot.kind === 'ai' ? slot.id : '', facts]))
    const edits: DraftEdits = applyBlankEdit({ sections }, 'signer', '张三')
    const lines = await readLines(assembleDraft(template, edits).markdown)
    const right = lines.filter((line) => line.startsWith('right: ') && !line.endsWith(': '))
    expect(right).toHaveLength(3)
    expect(right).toEqual(lines.filter((line) => !line.endsWith(': ')).slice(-3))
  }
})

test('a table of evidence is a table, with each cell that a row has', async () => {
  const lines = await readLines('| 序号 | 证据 |\n|---|---|\n| 1 | 借条【待补充：原件】 | 5万元 |')
  expect(lines).toEqual([
    'left: *序号*',
    'left: *证据*',
    'left: ',
    'left: 1',
    'left: 借条!【待补充：原件】!',
    'left: 5万元',
  ])
})

test('a wide table breaks no sum: its columns are as wide as their numbers', async () => {
  const row = (cells: string[]) => `| ${cells.join(' | ')} |`
  const sums = [
    '2024-03-15',
    '1,286,400.50',
    '500,000.00',
    '786,400.50',
    '12,345.67',
    '98,765.43',
    '897,511.60',
    '备注',
  ]
  const file = unzipSync(await draftToDocxBuffer([row(sums), row(sums.map(() => '---')), row(sums)].join('\n')))
  const xml = strFromU8(file['word/document.xml'] ?? new Uint8Array())
  const size = Number(/<w:sz w:val="(\d+)"/.exec(xml)?.[1])
  const widths = Array.from(xml.matchAll(/<w:gridCol w:w="(\d+)"/g), ([, width]) => Number(width))
  // A figure is half as wide as high, and a half point has ten twentieths.
  for (const [index, sum] of sums.entries()) expect(widths[index]).toBeGreaterThan(sum.length * 5 * size)
  expect(widths.reduce((total, width) => total + width, 0)).toBeLessThanOrEqual(8845)
})

test('a letter’s signature is a block with whatever stands below a name, just as it was typed', async () => {
  const sections = Object.fromEntries(
    DRAFT_TEMPLATES.letter.slots.map((slot) => [slot.kind === 'ai' ? slot.id : '', '文字']),
  )
  const firm = '某某律师事务所\n地址：某路1号*3*单元\n- 5万元 ~~以内~~ <u>不含税</u>\n\n1. 楼【待补充：室】'
  const edits = applyBlankEdit({ sections }, 'sign-firm', firm)
  const { markdown } = assembleDraft(DRAFT_TEMPLATES.letter, edits, { hasLiterals: true })
  const lines = (await readLines(markdown)).filter((line) => !line.endsWith(': '))
  expect(lines.slice(-6)).toEqual([
    'right: 律师：!【待补充：姓名】!',
    'right: 律师事务所：某某律师事务所',
    'right: 地址：某路1号*3*单元',
    'right: - 5万元 ~~以内~~ &lt;u&gt;不含税&lt;/u&gt;',
    'right: 1. 楼!【待补充：室】!',
    'right: 日期：!【待补充：年 月 日】!',
  ])
})

test('only the last item before the signature moves to its page', async () => {
  const paragraphs = await readParagraphs(
    '## 三、证据\n\n1. 合同；\n2. 发票；\n3. 对账单。\n\n此致：法院\n\n日期：今日',
  )
  const kept = paragraphs.filter((paragraph) => paragraph.includes('<w:keepNext/>'))
  expect(kept.map((paragraph) => paragraph.replace(/<[^>]+>/g, '')).filter(Boolean)).toEqual([
    '三、证据',
    '3. 对账单。',
    '此致：法院',
  ])
})
