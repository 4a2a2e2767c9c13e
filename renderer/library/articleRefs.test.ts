import { expect, test } from 'vitest'
import type { Article } from '../../shared/library/laws'
import { findArticleByRef } from './articleRefs'

const articles = [
  { articleNumber: 1, displayNumber: '第一条' },
  { articleNumber: 12, displayNumber: '第十二条' },
  { articleNumber: 133, displayNumber: '第一百三十三条' },
  { articleNumber: 133001, displayNumber: '第一百三十三条之一' },
  { articleNumber: 577, displayNumber: '第五百七十七条' },
  { articleNumber: 578, displayNumber: '附则' },
  // Only these two fields are read.
] as Article[]

test.each([
  ['577', '第五百七十七条'],
  [' 第577条 ', '第五百七十七条'],
  ['第 ５７７ 条', '第五百七十七条'],
  ['五百七十七', '第五百七十七条'],
  ['第五百七十七条', '第五百七十七条'],
  ['12a', '第十二条'],
  ['十二', '第十二条'],
  ['第一条之一', '第一条'],
  ['第一百三十三条之一', '第一百三十三条之一'],
  ['一百三十三之一', '第一百三十三条之一'],
  ['第133条之1', '第一百三十三条之一'],
  ['第133条', '第一百三十三条'],
  ['附则', '附则'],
  ['附', undefined],
  ['零', undefined],
  ['999', undefined],
  ['  ', undefined],
])('%j means %s', (ref, displayNumber) => {
  expect(findArticleByRef(articles, ref)?.displayNumber).toBe(displayNumber)
})
