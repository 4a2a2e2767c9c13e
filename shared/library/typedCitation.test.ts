import { expect, test } from 'vitest'
import { readTypedCitation } from './typedCitation'

const typed: [string, string | null, number?][] = [
  ['民法典 577', '民法典', 577],
  ['民法典577条', '民法典', 577],
  ['《民法典》第５７７条', '民法典', 577],
  ['劳动合同法 第三十九条第二项', '劳动合同法', 39],
  ['中华人民共和国刑法第一百三十三条之一', '中华人民共和国刑法', 133001],
  ['公司法解释三第五条', '公司法解释三', 5],
  ['577条2款', '', 577],
  ['12a', '', 12],
  ['三年', null],
  ['第一百零七条的适用', null],
  ['合同', null],
]
test.each(typed)('%s names an article of %s', (query, lawTitle, articleNumber) => {
  const citation = readTypedCitation(query)
  expect(citation && [citation.lawTitle, citation.articleNumber]).toEqual(
    lawTitle === null ? null : [lawTitle, articleNumber],
  )
})
