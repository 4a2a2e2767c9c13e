import { expect, test } from 'vitest'
import { extractLawRefs, splitLawRefSegments } from './lawRefSpans'

const SELF = '保险法'
const cases: { why: string; text: string; refs: string[] }[] = [
  {
    why: 'a list after a title',
    text: '《民法典》第五百七十七条、第五百七十八条和第584条',
    refs: ['《民法典》第五百七十七条 = 民法典 577', '第五百七十八条 = 民法典 578', '第584条 = 民法典 584'],
  },
  { why: 'a clause ends the list', text: '《民法典》第十条第二款、第十一条', refs: ['《民法典》第十条 = 民法典 10'] },
  {
    why: 'so do 以及 and 至',
    text: '《民法典》第五条以及第六条，《刑法》第五条至第十条',
    refs: ['《民法典》第五条 = 民法典 5', '《刑法》第五条 = 刑法 5'],
  },
  { why: 'a bracket parts title and article', text: '《民法典》（2020年）第十条', refs: ['《民法典》 = 民法典'] },
  {
    why: 'a name without marks',
    text: '依照中华人民共和国民法典第五百七十七条或者第五百七十八条',
    refs: [
      '中华人民共和国民法典第五百七十七条 = 中华人民共和国民法典 577',
      '第五百七十八条 = 中华人民共和国民法典 578',
    ],
  },
  { why: 'a bare name needs its article', text: '民法典 第十条，民法典第一编，保险法和民法典', refs: [] },
  {
    why: 'an inserted article is an article of its own',
    text: '刑法第二百八十七条之一',
    refs: ['刑法第二百八十七条之一 = 刑法 287001'],
  },
  {
    why: 'a longer name that ends with a common one',
    text: '农村土地承包经营纠纷调解仲裁法第十八条',
    refs: ['农村土地承包经营纠纷调解仲裁法第十八条 = 农村土地承包经营纠纷调解仲裁法 18'],
  },
  {
    why: 'the law itself',
    text: '依照本法第十条、第十一条',
    refs: ['本法第十条 = 保险法 10 self', '第十一条 = 保险法 11 self'],
  },
  {
    why: 'zero is no article, and an unread numeral cites the law',
    text: '《民法典》第0条，《民法典》第零条',
    refs: ['《民法典》第零条 = 民法典'],
  },
  {
    why: 'a title within a title',
    text: '《关于适用〈民法典〉的解释》第一条',
    refs: ['《关于适用〈民法典〉的解释》第一条 = 关于适用〈民法典〉的解释 1'],
  },
  {
    why: 'neither an older text nor the law of another country',
    text: '原《公司法》第二十条、第二十一条，2018年公司法第十六条，日本民法典第九十条；还原民法典第九十条',
    refs: ['民法典第九十条 = 民法典 90'],
  },
  {
    why: 'the version that is named before the law',
    text: '2018年修正的《公司法》第二十条，2018年10月26日第四次修正的公司法第十六条，2018年修正案和《公司法》第一条，新公司法第八十八条',
    refs: [
      '《公司法》第二十条 = 公司法（2018年） 20',
      '公司法第十六条 = 公司法（2018年） 16',
      '《公司法》第一条 = 公司法 1',
      '公司法第八十八条 = 公司法（新） 88',
    ],
  },
]
for (const { why, text, refs } of cases) {
  test(`citations in a text: ${why}`, () => {
    const found = extractLawRefs(text, SELF).map(({ text: label, lawTitle, articleNumber, isSelf }) =>
      [`${label} = ${lawTitle}`, articleNumber, isSelf && 'self'].filter(Boolean).join(' '),
    )
    expect(found).toEqual(refs)
    const pieces = splitLawRefSegments(text, SELF)
    expect(pieces.map((piece) => piece.text).join('')).toBe(text)
  })
}

test('without a law of its own a text has no references to itself', () => {
  expect(extractLawRefs('本法第十条')).toEqual([])
})
