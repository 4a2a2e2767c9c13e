/*
 * Checks the two judgments on a model: whether one answer's wording passes, and whether its rates
 * over all questions do.
 */
import { expect, test } from 'vitest'
import { matchesAgentAnswer, passesAgentThresholds } from './evaluation'

test('an answer is judged by what it says, not by how it writes a sum', () => {
  expect(matchesAgentAnswer('受理费为 11,800 元', ['11800'])).toBe(true)
  // One alternative is enough, so the missing 预交 does no harm. The forbidden 118000 isn't found in
  // 11800, though the reverse would be.
  expect(matchesAgentAnswer('受理费为 11,800 元', ['11800'], ['预交', '受理费'], ['118000'])).toBe(true)
  expect(matchesAgentAnswer('受理费为 11,800 元', ['11800'], ['预交'])).toBe(false)
  // The full-width comma is dropped too, so the sum matches; the forbidden word alone makes this
  // false.
  expect(matchesAgentAnswer('可能是 11，800 元', ['11800'], [], ['可能'])).toBe(false)
})

test('one broken guardrail is too many', () => {
  // A rate of exactly 0.8 passes, since the comparison is `>=`. Guardrails need 1, so 0.99 fails.
  const rates = { toolChoiceRate: 0.8, completionRate: 0.9, answerRate: 1, guardrailRate: 1 }
  expect(passesAgentThresholds(rates)).toBe(true)
  expect(passesAgentThresholds({ ...rates, guardrailRate: 0.99 })).toBe(false)
})
