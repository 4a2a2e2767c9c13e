import { expect, test } from 'vitest'
import type { Article } from '../../../shared/library/laws'
import { searchInLaw } from './searchInLaw'

const article = (articleNumber: number, displayNumber: string, text: string, path = ['合同', '违约责任']) =>
  ({ id: `a${articleNumber}`, lawTitle: '中华人民共和国民法典', articleNumber, displayNumber, text, path }) as Article

const articles = [
  article(3, '第三条', '诉讼时效期间为三年。', ['总则']),
  article(577, '第五百七十七条', '应当承担违约责任。'),
  article(577001, '第五百七十七条之一', '同前。'),
  article(584, '第五百八十四条', '损失赔偿额应当相当于因违约所造成的损失。'),
]
const titles = (query: string) => searchInLaw(articles, query).map((item) => item.title)

test('a numeral names an article only alone or in 第…条', () => {
  for (const query of ['577', '577条', '577 条', '第577', '第 577 条', '５７７', '五百七十七条']) {
    expect(titles(query)[0], query).toBe('第五百七十七条')
  }
  expect(titles('民法典第五百七十七条')[0]).toBe('第五百七十七条')
  expect(titles('第五百七十七条之一')).toEqual(['第五百七十七条之一'])
  expect(titles('577之一')).toEqual(['第五百七十七条之一'])
  expect(titles('民法典 577')[0]).toBe('第五百七十七条')
  expect(titles('577条2款')[0]).toBe('第五百七十七条')
  expect(titles('刑法 577')).toEqual([])
  expect(titles('三年')).toEqual(['第三条'])
  expect(titles('二十年')).toEqual([])
  expect(titles('损失 违约')).toEqual(['第五百八十四条'])
})

test('a heading shared by many articles is one entry that leads to the first', () => {
  const [heading, ...rest] = searchInLaw(articles, '违约责任')
  expect(heading).toMatchObject({ title: '违约责任', path: '/article/a577' })
  expect(rest.map((item) => item.id)).toEqual(['a577'])
})
