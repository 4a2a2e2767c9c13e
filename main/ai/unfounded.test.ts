import { expect, test } from 'vitest'
import { KnownTexts } from './knownTexts'
import { setArticleReader } from './transportHooks'
import { findUnfounded } from './unfounded'

const MATERIAL =
  '总价486,000元，已付10万元。2026年3月15日交货。逾期每日按万分之五付违约金。判处有期徒刑一年六个月。护理23天，每天180元。'

const texts = [
  { why: 'numbers in other words', text: '总价四十八万六千元，每日0.05%，1年6个月，3月15日交货', unfounded: [] },
  { why: 'a difference, a product and their total', text: '尚欠386,000元，护理费4140元，合计390,140元', unfounded: [] },
  {
    why: 'a penalty by its rate and days, and the end of a term',
    text: '逾期30天的违约金为7290元。2026年3月15日起23天，到4月7日',
    unfounded: [],
  },
  {
    why: 'another sum and day; a term alone is left out',
    text: '尚欠520,000元，3月16日交货，三年',
    unfounded: ['520,000元', '3月16日'],
  },
  {
    why: 'an article that the library has, and one that it lacks',
    text: '依据《民法典》第五百八十五条、第一千九百九十九条',
    unfounded: ['第一千九百九十九条'],
  },
  {
    why: 'quotations of the material and of the cited article, and a false one',
    text: '“逾期每日按万分之五付违约金”；《民法典》第585条：“当事人可以约定一方违约时”，“违约金不得超过造成的损失”',
    unfounded: ['违约金不得超过造成的损失'],
  },
]
test.each(texts)('what nothing bears out: $why', ({ text, unfounded }) => {
  setArticleReader(({ articleNumber }) =>
    articleNumber === 585 ? '当事人可以约定一方违约时应当支付违约金' : undefined,
  )
  expect(findUnfounded(text, [new KnownTexts(MATERIAL)], { isAnswer: true })).toEqual(unfounded)
})
