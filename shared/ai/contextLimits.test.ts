import { expect, test } from 'vitest'
import { estimateTokens, inputBudgetFor, outputBudgetFor } from './contextLimits'

test.each([
  ['', 0],
  ['你好', 2],
  ['abc', 1],
  ['𠮷𠮷', 2],
])('%j takes %i tokens', (text, tokens) => {
  expect(estimateTokens(text)).toBe(tokens)
})

test('a known model has budgets, an unknown one is never checked', () => {
  const model = ' qwen/qwen-2.5-72b-instruct '
  expect([inputBudgetFor(model), inputBudgetFor(model, 4000), inputBudgetFor(model, 99_999)]).toEqual([
    28_160, 28_256, 0,
  ])
  expect(inputBudgetFor('qwen-max', 4000)).toBeNull()
  expect(['deepseek-flash', model, 'qwen-max'].map((name) => outputBudgetFor(name, 24_000))).toEqual([
    24_000, 8192, 8000,
  ])
})
