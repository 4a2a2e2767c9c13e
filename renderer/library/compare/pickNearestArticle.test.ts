import { expect, test } from 'vitest'
import { pickNearestArticle } from './pickNearestArticle'

const law = (...names: string[]) =>
  names.map((name) => {
    const [number = 0, addition] = name.split('之').map(Number)
    return addition
      ? { articleNumber: number * 1000 + addition, displayNumber: `第${number}条之${addition}` }
      : { articleNumber: number, displayNumber: `第${number}条` }
  })

const cases = [
  { why: 'the same number', wanted: '10', others: ['9', '10', '11'], found: '第10条' },
  { why: 'a shorter law ends before', wanted: '10', others: ['1', '8'], found: '第8条' },
  { why: 'the number was left out', wanted: '10', others: ['9', '12', '15'], found: '第9条' },
  { why: 'the law begins later', wanted: '10', others: ['12', '15'], found: '第12条' },
  {
    why: 'an inserted article that the other law lacks',
    wanted: '133之1',
    others: ['133', '134', '505'],
    found: '第133条',
  },
  {
    why: 'the last one before is an inserted one',
    wanted: '134',
    others: ['133', '133之1', '200'],
    found: '第133条之1',
  },
  { why: 'a code with more than a thousand articles', wanted: '1001', others: ['1', '2', '505'], found: '第505条' },
  { why: 'nothing to find', wanted: '1', others: [], found: undefined },
]
for (const { why, wanted, others, found } of cases) {
  test(`第${wanted}条 in another law: ${why}`, () => {
    const [article] = law(wanted)
    expect(article && pickNearestArticle(law(...others), article)?.displayNumber).toBe(found)
  })
}
