import { expect, test } from 'vitest'
import {
  activeExperiments,
  assignAll,
  assignVariant,
  BUILTIN_EXPERIMENTS,
  type ExperimentConfig,
  hashToUnit,
  sanitizeExperimentConfigs,
} from './experiments'

const experiment: ExperimentConfig = {
  id: 'exp-a',
  variants: ['one', 'two'],
  salt: 'salt',
  order: 1,
  active: true,
  baseline: 0.3,
  mde: 0.1,
}
const ids = Array.from({ length: 4000 }, (_, index) => `id-${index}`)
const share = (config: ExperimentConfig, variant: string | null) =>
  ids.filter((id) => assignVariant(id, config) === variant).length / ids.length

test('the hash is the one that the reports compute', () => {
  expect(hashToUnit('abc')).toBe(744983074 / 2 ** 32)
})

const shares = [
  { why: 'equal shares', config: {}, variant: 'one', expected: 0.5 },
  { why: 'weights', config: { weights: [3, 1] }, variant: 'one', expected: 0.75 },
  { why: 'a negative weight is none', config: { weights: [1, -1] }, variant: 'one', expected: 1 },
  { why: 'nobody', config: { weights: [0, 0] }, variant: null, expected: 1 },
  { why: 'a part of the users', config: { rollout: 0.5 }, variant: null, expected: 0.5 },
  { why: 'those spread over all variants', config: { rollout: 0.5 }, variant: 'two', expected: 0.25 },
]
for (const { why, config, variant, expected } of shares) {
  test(`users are shared out: ${why}`, () => {
    expect(Math.abs(share({ ...experiment, ...config }, variant) - expected)).toBeLessThan(0.03)
  })
}

test('of a group the first id takes an installation, whatever the order of the list', () => {
  const grouped = ['exp-b', 'exp-a'].map((id) => ({ ...experiment, id, exclusionGroup: 'entry' }))
  expect(Object.keys(assignAll('somebody', grouped))).toEqual(['exp-a'])
  expect(assignAll('', grouped)).toEqual({})
})

const refused = [
  { why: 'no list', list: { experiments: [] } },
  { why: 'two run at once', list: [experiment, { ...experiment, id: 'exp-b' }] },
  { why: 'one id twice', list: [experiment, { ...experiment, active: false }] },
  { why: 'a single variant', list: [{ ...experiment, variants: ['one'] }] },
  { why: 'too few weights', list: [{ ...experiment, weights: [1] }] },
  { why: 'weights that are null', list: [{ ...experiment, weights: null }] },
  { why: 'more than everybody', list: [{ ...experiment, rollout: 1.5 }] },
]
for (const { why, list } of refused) {
  test(`a configuration is refused whole: ${why}`, () => {
    expect(sanitizeExperimentConfigs(list)).toBeNull()
  })
}

test('a sound configuration keeps its fields and loses all others', () => {
  expect(sanitizeExperimentConfigs([{ ...experiment, rollout: 0.5, note: 'x' }])).toEqual([
    { ...experiment, rollout: 0.5 },
  ])
  expect(sanitizeExperimentConfigs([])).toEqual([])
  expect(sanitizeExperimentConfigs(BUILTIN_EXPERIMENTS)).toEqual(BUILTIN_EXPERIMENTS)
  expect(activeExperiments().map(({ id }) => id)).toEqual(['exp-deadline-trust'])
})
