import { expect, test } from 'vitest'
import { extractSseDeltas, normalizeUsage } from './sseReader'

const event = (content: unknown) => `data:{"choices":[{"delta":{"content":${JSON.stringify(content)}}}]}`

test('complete events are taken, and the unfinished one waits', () => {
  const parts = [{ type: 'text', text: '乙' }]
  const { deltas, rest, isDone } = extractSseDeltas(`${event('甲')}\n\n${event(parts)}\n\n${event('丙')}`)
  expect({ deltas, rest, isDone }).toEqual({ deltas: ['甲', '乙'], rest: event('丙'), isDone: false })
})

test('an event counts as complete at the end of its data, too', () => {
  const { deltas, rest } = extractSseDeltas(`${event('甲')}\n${event('乙')}\n\n${event('丙')}\n${event('丁')}`)
  expect({ deltas, rest }).toEqual({ deltas: ['甲', '乙', '丙'], rest: event('丁') })
})

test('what stands behind [DONE] is read too; what is no event is not', () => {
  const usage = 'data: {"code":0,"message":"success","model":"m","usage":{"prompt_tokens":1}}'
  const found = extractSseDeltas(`event: x\ndata: {half\n\ndata:  [DONE] \n\n${usage}\n\ndata: {"usage":null}\n\n`)
  expect(found).toMatchObject({
    deltas: [],
    rest: '',
    isDone: true,
    error: false,
    usage: { model: 'm', promptTokens: 1 },
  })
})

const usages = [
  {
    why: 'hits inside the details',
    told: { prompt_tokens: 1000, prompt_tokens_details: { cached_tokens: 600 } },
    counted: { cacheHitTokens: 600, cacheMissTokens: 400, totalTokens: 1000 },
  },
  {
    why: 'a told zero counts',
    told: { prompt_tokens: 10, prompt_cache_hit_tokens: 0, prompt_tokens_details: { cached_tokens: 6 } },
    counted: { cacheHitTokens: 0, cacheMissTokens: 10 },
  },
  { why: 'a total alone tells nothing', told: { total_tokens: 5 }, counted: null },
]
for (const { why, told, counted } of usages) {
  test(`usage: ${why}`, () => {
    const usage = normalizeUsage('m', told)
    if (counted) expect(usage).toMatchObject(counted)
    else expect(usage).toBeNull()
  })
}
