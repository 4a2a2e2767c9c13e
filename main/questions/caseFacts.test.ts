// A search by facts always searches: with what a model made of them, or with the words that the facts themselves hold.

import { expect, test, vi } from 'vitest'
import type { ChatEndpoint, ChatRequest } from '../ai/chatRequest'
import { executeCaseSearch, fallbackFactsKeywords, parseCaseSearchPlan } from './caseFacts'

const DISMISSAL = '张某入职后约定试用期六个月，期满前公司以不符合录用条件为由解除劳动合同，未支付经济补偿……'

const texts = [
  {
    why: 'long pieces are no search words',
    facts: DISMISSAL,
    words: ['入职', '约定试用期六个月', '期满前', '支付经济补偿……'],
  },
  {
    why: 'dates and amounts are noise, but better than nothing',
    facts: ' 2024年3月5日，10000元',
    words: ['2024年3月5'],
  },
  { why: 'single characters are no search words', facts: '甲以及乙', words: ['甲以及乙'] },
  {
    why: 'a word counts once, and eight are enough',
    facts: '押金 押金 甲乙 丙丁 戊己 庚辛 壬癸 子丑 寅卯 辰巳',
    words: ['押金', '甲乙', '丙丁', '戊己', '庚辛', '壬癸', '子丑', '寅卯'],
  },
  { why: 'there is nothing to search', facts: '  ', words: [] },
]
for (const { why, facts, words } of texts) {
  test(`facts are cut into words: ${why}`, () => expect(fallbackFactsKeywords(facts)).toEqual(words))
}

const issue = (name: string, keywords: unknown = ['违约金']) => ({ issue: name, keywords })
const replies = [
  {
    why: 'a fence and prose around it',
    reply: '好的：\n```json\n{"issues":[{"issue":" 违约 ","keywords":[" 违约金 ",3,""]}]}\n```\n以上。',
    names: ['违约'],
  },
  {
    why: 'unusable issues don’t take the place of usable ones',
    reply: JSON.stringify({
      issues: [
        issue('长'.repeat(41)),
        issue('无词', ['词'.repeat(21)]),
        null,
        ...[1, 2, 3, 4, 5, 6].map((n) => issue(`焦点${n}`)),
      ],
    }),
    names: ['焦点1', '焦点2', '焦点3', '焦点4', '焦点5'],
  },
  { why: 'JSON without issues', reply: '{"answer":1}', names: undefined },
  { why: 'braces the wrong way round', reply: '} 无法改写 {', names: undefined },
]
for (const { why, reply, names } of replies) {
  test(`a model's plan is read: ${why}`, () =>
    expect(parseCaseSearchPlan(reply)?.map((one) => one.issue)).toEqual(names))
}

const endpoint: ChatEndpoint = {
  baseUrl: 'http://127.0.0.1:1/v1',
  apiKey: '',
  model: 'small',
  provider: 'custom',
  sendFeature: false,
}
const retrieve = vi.fn((_keywords: string[]) => ({ articles: [], cases: [] }))

test('the hits belong to the issues of the model; when it fails, the search goes on without it and says why', async () => {
  const search = (complete: (request: ChatRequest) => Promise<string>, signal = new AbortController().signal) =>
    executeCaseSearch({ facts: DISMISSAL, retrieve, model: { endpoint, complete }, signal })
  const complete = vi.fn(async (_request: ChatRequest) => JSON.stringify({ issues: [issue('违约金过高的调整')] }))
  expect(await search(complete)).toEqual({
    mode: 'ai',
    model: 'small',
    issues: [{ ...issue('违约金过高的调整'), articles: [], cases: [] }],
  })
  expect(retrieve).toHaveBeenLastCalledWith(['违约金'])
  expect(complete.mock.lastCall?.[0]).toMatchObject({ feature: '案例检索', temperature: 0, maxTokens: 500 })

  expect(await search(async () => '我不清楚')).toMatchObject({ fallbackReason: '模型未能把案情改写成检索式' })
  const fail = () => Promise.reject(new Error('no answer'))
  const fallback = {
    mode: 'fallback',
    fallbackReason: expect.stringMatching(/^模型改写失败（.+）$/),
    issues: [{ issue: '关键词检索' }],
  }
  expect(await search(fail)).toMatchObject(fallback)
  // Overtaken by a newer search: nobody waits for this one's hits.
  await expect(search(fail, AbortSignal.abort())).rejects.toThrow('no answer')
})
