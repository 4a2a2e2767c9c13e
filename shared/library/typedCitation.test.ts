/*
 * Runs a table of queries through readTypedCitation and compares title and article numbers with
 * what each row expects.
 */
import { expect, test } from 'vitest'
import { readTypedCitation } from './typedCitation'

const CONTRACTS = '最高人民法院关于适用《中华人民共和国民法典》合同编通则若干问题的解释'
/**
 * A row holds the query, the title and the article numbers. An empty title stands for a query that
 * names no law, null for one that must not be read as a citation. 133条之1 is expected as 133001,
 * which keeps it apart from 133.
 */
const typed: [string, string | null, ...number[]][] = [
  ['民法典 577', '民法典', 577],
  ['民法典577条', '民法典', 577],
  ['民法典§577', '民法典', 577],
  ['“民法典”：第577条', '民法典', 577],
  ['《民法典》第５７７条', '民法典', 577],
  ['劳动合同法 第三十九条第二项', '劳动合同法', 39],
  ['《劳动合同法》第38条第1款第(2)、（三）项，', '劳动合同法', 38],
  ['中华人民共和国刑法第一百三十三条之一', '中华人民共和国刑法', 133001],
  ['刑法133条之1', '刑法', 133001],
  ['公司法解释三第五条', '公司法解释三', 5],
  ['公司法解释三', null],
  ['民法典第692、693条', '民法典', 692, 693],
  ['公司法232条、233条', '公司法', 232, 233],
  ['民法典第1062-1064条', '民法典', 1062, 1063, 1064],
  ['民法典第五百八十五条至第五百八十七条、第五百九十条', '民法典', 585, 586, 587, 590],
  ['依照《刑法》第二百六十六条、第六十七条第三款、《监狱法》第三条之规定', '刑法', 266, 67],
  ['《民法典》（以下简称《法典》）第七条', '民法典', 7],
  ['《民法典》总则编第一百四十三条', '民法典总则编', 143],
  [`${CONTRACTS}第20条`, CONTRACTS, 20],
  [`《${CONTRACTS}》第20条`, CONTRACTS, 20],
  ['民法典807条工程款优先', '民法典', 807],
  ['577条2款', '', 577],
  ['12a', '', 12],
  ['三年', null],
  ['刑拘37天', null],
  ['第一百零七条的适用', null],
  ['公司三条红线', null],
  ['合同', null],
]
test.each(typed)('%s names an article of %s', (query, lawTitle, ...numbers) => {
  const citation = readTypedCitation(query)
  // A null citation passes through && and is compared as null.
  expect(citation && [citation.lawTitle, citation.articleNumber, ...citation.furtherNumbers]).toEqual(
    lawTitle === null ? null : [lawTitle, ...numbers],
  )
})
