import { expect, test, vi } from 'vitest'
import { createThoughtFilter } from './thoughtFilter'

const cases = [
  {
    why: 'an answer without thoughts stays as it is',
    reply: '　　原告 <b>王某</b>\n',
    answer: '　　原告 <b>王某</b>\n',
  },
  {
    why: 'thoughts and the space behind them go',
    reply: '\n<think>\n看 {"a"} [1]</thin>\n</think>\n\n好。',
    answer: '好。',
  },
  { why: 'so do thoughts that go on', reply: '<think></think>\n<thinking>再想</thinking>{"a":1}', answer: '{"a":1}' },
  { why: 'so do those with other marks', reply: '[THINK]看[/THINK]甲', answer: '甲' },
  { why: 'thoughts that never end are no answer', reply: '<think>先看第五百七十七条', answer: '' },
  { why: 'another mark belongs to the answer', reply: '<table>', answer: '<table>' },
  { why: 'so does a beginning of one', reply: '<th', answer: '<th' },
  { why: 'and what stands in mid-sentence', reply: '写作 <think> 的', answer: '写作 <think> 的' },
]
for (const { why, reply, answer } of cases) {
  test(`${why}, whole and in pieces`, () => {
    for (const length of [reply.length, 3, 1]) {
      let text = ''
      const filter = createThoughtFilter((piece) => {
        text += piece
      })
      for (let start = 0; start < reply.length; start += length) filter.push(reply.slice(start, start + length))
      filter.finish()
      expect(text).toBe(answer)
    }
  })
}

test('a whole reply that begins within its thoughts loses them, and those between two parts of the answer', () => {
  const emit = vi.fn()
  createThoughtFilter(emit).push('先看 {"a"}\n</think>\n甲。<think>再看</think>乙。')
  expect(emit.mock.calls).toEqual([['甲。乙。']])
})
