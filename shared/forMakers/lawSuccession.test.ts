/*
 * Checks that successions are read from the repeal clause of a code, and that a clause which has
 * moved or changed stops the work with an error instead of giving an empty answer.
 */
import { expect, test } from 'vitest'
import type { ProcessedLaw } from '../library/laws'
import { buildSuccessionMap } from './lawSuccession'

/**
 * Must be the very title in `REPEAL_CLAUSES`, since the code is looked up by it.
 */
const CODE = '中华人民共和国生态环境法典'

/**
 * Without a clause the law has no articles at all. The number 1242 is the one that the table
 * names.
 */
function makeLaw(id: string, title: string, clause?: string): ProcessedLaw {
  const article = { id: `${id}-1242`, articleNumber: 1242, displayNumber: '第一千二百四十二条', path: [], order: 1 }
  return {
    id,
    title,
    officialId: '',
    category: '',
    issuingAuthority: '',
    promulgationDate: '',
    effectiveDate: '',
    status: '',
    articleCount: 0,
    sectionCount: 0,
    sections: [],
    articles: clause ? [{ ...article, text: clause }] : [],
  }
}

test('a repealed law is followed by the law whose clause names it', () => {
  // 甲法 stands twice but counts once, 乙法 is repealed but not among the laws given, and 丙法 stands
  // after the semicolon in a sentence that repeals nothing.
  const clause = '本法典自某日起施行。《甲法》、《 乙法 》、《甲法》同时废止；《丙法》继续有效。'
  const laws = [makeLaw('a', '甲法'), makeLaw('c', '丙法'), makeLaw('code', CODE, clause)]
  expect([...buildSuccessionMap(laws)]).toEqual([
    ['a', { supersededBy: 'code', supersededByTitle: CODE, basis: `《${CODE}》第一千二百四十二条` }],
  ])
  // Without the code among the laws its row is skipped, and nothing is thrown.
  expect(buildSuccessionMap(laws.slice(0, 2)).size).toBe(0)
})

test('a code that no longer has its clause there is reported', () => {
  expect(() => buildSuccessionMap([makeLaw('code', CODE)])).toThrow('没有第1242条，废止清单口径已失效')
  // Here the article exists but has no sentence with 废止, so the other error is due.
  const kept = makeLaw('code', CODE, '《甲法》继续有效。')
  expect(() => buildSuccessionMap([kept])).toThrow('第1242条没解析出废止名单，先核对正文')
})
