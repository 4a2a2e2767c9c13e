import type { Database } from 'better-sqlite3'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ArticleRelationInput } from '../../shared/library/laws'
import { openTestDatabase } from '../database/testDatabase'
import { toggleArticleFavorite } from './favorites'
import { articleRelations, articleRelationsForLaw, createArticleRelation } from './relations'
import { makeTestLaw, storeTestLaw } from './testLaw'

let db: Database

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-01-01T00:00:00.000Z') })
  db = openTestDatabase()
  storeTestLaw(db, makeTestLaw('lease', '租赁条例', [1, 2, 3]))
  storeTestLaw(db, makeTestLaw('sale', '买卖条例', [1]))
})

afterEach(() => {
  vi.useRealTimers()
})

test('saving the same pair and type again keeps the relation and takes the new anchor and note', () => {
  const first = relate('lease-0001', 'sale-0001', { note: '见买卖', anchorText: ' 租赁\n合同 ', anchorStartOffset: 3 })
  vi.setSystemTime(new Date('2026-01-02T00:00:00.000Z'))
  const second = relate(' lease-0001', 'sale-0001 ', { anchorStartOffset: 2.5 })
  const other = relate('lease-0001', 'sale-0001', { relationType: 'similar' })

  expect(first).toMatchObject({ note: '见买卖', anchorText: '租赁 合同', anchorStartOffset: 3, sourceType: 'user' })
  expect(second).toEqual({
    ...first,
    note: '',
    anchorText: null,
    anchorStartOffset: null,
    updatedAt: '2026-01-02T00:00:00.000Z',
  })
  expect(other.id).not.toBe(first.id)
})

test('what cannot be related is refused', () => {
  const refusals = [
    { input: { relationType: 'cites' }, message: 'Invalid article relation type' },
    { input: { targetArticleId: ' lease-0001 ' }, message: 'Invalid article relation input' },
    { input: { targetArticleId: ' ' }, message: 'Invalid article relation input' },
    { input: { targetArticleId: 'lease-0009' }, message: 'Article relation target not found' },
  ]
  for (const { input, message } of refusals) {
    expect(() => relate('lease-0001', 'sale-0001', input as Partial<ArticleRelationInput>)).toThrow(message)
  }
  expect(articleRelations(db, 'lease-0001')).toEqual({ outgoing: [], incoming: [] })
})

test('the relations of a law stand under each of its articles, the one saved last first', () => {
  relate('lease-0001', 'lease-0002')
  vi.setSystemTime(new Date('2026-01-02T00:00:00.000Z'))
  relate('lease-0001', 'lease-0003')
  relate('lease-0001', 'sale-0001')
  toggleArticleFavorite(db, 'sale-0001')

  const lists = articleRelationsForLaw(db, 'lease')

  expect(Object.keys(lists).sort()).toEqual(['lease-0001', 'lease-0002', 'lease-0003'])
  expect(lists['lease-0001']?.outgoing.map((item) => item.article.id)).toEqual([
    'sale-0001',
    'lease-0003',
    'lease-0002',
  ])
  expect(lists['lease-0001']?.outgoing[0]).toMatchObject({ direction: 'outgoing', article: { isFavorite: true } })
  expect(lists['lease-0002']?.incoming).toMatchObject([{ direction: 'incoming', article: { id: 'lease-0001' } }])
  expect(articleRelations(db, 'lease-0001')).toEqual(lists['lease-0001'])
})

function relate(sourceArticleId: string, targetArticleId: string, fields: Partial<ArticleRelationInput> = {}) {
  return createArticleRelation(db, { sourceArticleId, targetArticleId, relationType: 'references', ...fields })
}
