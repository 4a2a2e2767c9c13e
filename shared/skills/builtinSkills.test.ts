// The figures go into claims. Each is worked out by hand from the article named, on the bounds where scales change.

import { expect, test } from 'vitest'
import { extractLawRefs } from '../library/lawRefSpans'
import { BUILTIN_SKILL_IDS, BUILTIN_SKILLS } from './builtinSkills'
import { runCalculator } from './runCalculator'
import { citeSkillLawRef, parseSkillLawRef } from './skillLawRefs'

/** The outputs by name, as the reader sees them. */
function run(id: string, given: Record<string, unknown>): Record<string, string> {
  const skill = BUILTIN_SKILLS.find((entry) => entry.id === id)
  const result = skill && runCalculator(skill, given)
  if (!result?.ok) throw new Error(result?.message ?? `No calculator ${id}`)
  return Object.fromEntries(result.outputs.map(({ name, value }) => [name, value]))
}

const scales = [
  {
    id: 'calc-court-fee',
    law: '诉讼费用交纳办法 13 (1)',
    given: {},
    output: 'fee',
    amounts: {
      '': '50',
      10000: '50',
      100000: '2,300',
      200000: '4,300',
      500000: '8,800',
      1000000: '13,800',
      2000000: '22,800',
      5000000: '46,800',
      10000000: '81,800',
      20000000: '141,800',
      30000000: '191,800',
    },
  },
  {
    id: 'calc-court-fee',
    law: '13 (2) 1, divorce',
    given: { caseType: 'divorce' },
    output: 'fee',
    amounts: { '': '300', 200000: '300', 500000: '1,800' },
  },
  {
    id: 'calc-court-fee',
    law: '13 (2) 2, rights of personality',
    given: { caseType: 'personality', pieceFee: 800 },
    output: 'fee',
    amounts: { '': '500', 50000: '500', 100000: '1,000', 200000: '1,500' },
  },
  {
    id: 'calc-court-fee',
    law: '13 (2) 3, whatever the piece fee',
    given: { caseType: 'other' },
    output: 'fee',
    amounts: { '': '100', 200000: '100' },
  },
  {
    id: 'calc-court-fee',
    law: '13 (3), at least 500',
    given: { caseType: 'ip' },
    output: 'fee',
    amounts: { '': '500', 100000: '2,300' },
  },
  {
    id: 'calc-court-fee',
    law: '13 (3), as the province sets it',
    given: { caseType: 'ip', pieceFee: 800 },
    output: 'fee',
    amounts: { '': '800' },
  },
  { id: 'calc-court-fee', law: '13 (4)', given: { caseType: 'labor' }, output: 'fee', amounts: { 100000: '10' } },
  { id: 'calc-court-fee', law: '15', given: { closing: 'settled' }, output: 'fee', amounts: { 1000000: '6,900' } },
  { id: 'calc-court-fee', law: '16', given: { closing: 'simple' }, output: 'fee', amounts: { 1000000: '6,900' } },
  {
    id: 'calc-preservation-fee',
    law: '14 (2)',
    given: {},
    output: 'fee',
    amounts: { 0: '30', 1000: '30', 100000: '1,020', 500000: '3,020', 896000: '5,000', 900000: '5,000' },
  },
  {
    id: 'calc-execution-fee',
    law: '14 (1) 2',
    given: {},
    output: 'fee',
    amounts: {
      10000: '50',
      500000: '7,400',
      1000000: '12,400',
      5000000: '52,400',
      10000000: '77,400',
      20000000: '87,400',
    },
  },
  {
    id: 'calc-lawyer-fee',
    law: '司发通〔2021〕87号',
    given: { mode: 'contingency' },
    output: 'contingencyCap',
    amounts: {
      1000000: '180,000',
      5000000: '780,000',
      10000000: '1,380,000',
      50000000: '4,980,000',
      60000000: '5,580,000',
    },
  },
]

for (const { id, law, given, output, amounts } of scales) {
  test(`${id} by ${law}`, () => {
    const computed = Object.keys(amounts).map((amount) => [amount, run(id, { ...given, amount })[output]])
    expect(Object.fromEntries(computed)).toEqual(amounts)
  })
}

const loan = { principal: 100_000, lpr: 3.1, days: 365 }
const injury = { type: 'disability', income: 50_000, age: 60, level: '1' }
const cases = [
  { id: 'calc-delay-interest', given: { principal: 100_000, days: 100 }, results: { interest: '1,750' } },
  {
    id: 'calc-lpr-interest',
    given: { principal: 100_000, annualRate: '3.1', days: 90 },
    results: { interest: '764.38' },
  },
  {
    id: 'calc-private-lending-cap',
    given: { ...loan, agreedRate: 15 },
    results: { cap: '12.4', protectedInterest: '12,400', excessInterest: '2,600' },
  },
  {
    id: 'calc-private-lending-cap',
    given: { ...loan, agreedRate: 10 },
    results: { cap: '12.4', protectedInterest: '10,000', excessInterest: '0' },
  },
  {
    id: 'calc-penalty-adjust',
    given: { loss: 100_000, penalty: 150_000 },
    results: { line: '130,000', excess: '20,000' },
  },
  { id: 'calc-penalty-adjust', given: { loss: 100_000, penalty: 120_000 }, results: { line: '130,000', excess: '0' } },
  {
    id: 'calc-lawyer-fee',
    given: { hourlyRate: 2000, hours: 10 },
    results: { hourlyTotal: '20,000', contingencyCap: '0' },
  },
  { id: 'calc-child-support', given: { monthlyIncome: 10_000 }, results: { low: '2,000', high: '3,000' } },
  {
    id: 'calc-child-support',
    given: { monthlyIncome: 10_000, childCount: 2 },
    results: { low: '2,000', high: '5,000' },
  },
  {
    id: 'calc-personal-injury',
    given: { ...injury, age: 65, level: '' },
    results: { disabilityCompensation: '75,000', deathCompensation: '0', funeralCost: '0' },
  },
  {
    id: 'calc-personal-injury',
    given: { type: 'death', income: 50_000, age: 65, monthlyWage: 8_000 },
    results: { disabilityCompensation: '0', deathCompensation: '750,000', funeralCost: '48,000' },
  },
  {
    id: 'calc-personal-injury',
    given: { type: 'death', income: 50_000, age: 65 },
    results: { disabilityCompensation: '0', deathCompensation: '750,000', funeralCost: '没有算' },
  },
]

for (const { id, given, results } of cases) {
  test(`${id} of ${JSON.stringify(given)}`, () => expect(run(id, given)).toEqual(results))
}

test('the years of compensation shrink from 60 on and end at five', () => {
  const years = [60, 61, 74, 75, 90].map(
    (age) => run('calc-personal-injury', { ...injury, income: 1, age }).disabilityCompensation,
  )
  expect(years).toEqual(['20', '19', '6', '5', '5'])
})

test('each level of disability has its months, its share of the wage and its coefficient', () => {
  const levels = Array.from({ length: 10 }, (_, index) => String(index + 1))
  const work = levels.map((level) => run('calc-work-injury', { level, wage: 1 }))
  expect(work.map(({ subsidy }) => subsidy)).toEqual(['27', '25', '23', '21', '18', '16', '13', '11', '9', '7'])
  expect(work.map(({ allowance }) => allowance)).toEqual([
    '0.9',
    '0.85',
    '0.8',
    '0.75',
    '0.7',
    '0.6',
    '0',
    '0',
    '0',
    '0',
  ])
  const tort = levels.map(
    (level) => run('calc-personal-injury', { ...injury, income: 1, level }).disabilityCompensation,
  )
  expect(tort).toEqual(['20', '18', '16', '14', '12', '10', '8', '6', '4', '2'])
})

test('no calculator takes the place of another', () => {
  expect(BUILTIN_SKILL_IDS.size).toBe(BUILTIN_SKILLS.length)
})

test('each legal basis leads to its own article, also when its title names another law', () => {
  // A notice is cited by its number alone.
  const articles = BUILTIN_SKILLS.flatMap(({ lawRefs }) => lawRefs).filter((ref) => ref !== '司发通〔2021〕87号')
  for (const ref of articles) {
    const text = citeSkillLawRef(ref)
    const { articleNumber } = parseSkillLawRef(ref) ?? {}
    expect(extractLawRefs(text)).toEqual([expect.objectContaining({ text, articleNumber })])
  }
})

test('a legal basis is read from its last hyphen on', () => {
  expect(parseSkillLawRef('A-B-0013')).toEqual({ lawTitle: 'A-B', articleNumber: 13 })
  expect(parseSkillLawRef('民法典 -0013')).toEqual({ lawTitle: '民法典', articleNumber: 13 })
  expect(['民法典', '-0013', ' -0013', '民法典-0', '民法典-x'].map(parseSkillLawRef)).toEqual(Array(5).fill(null))
  expect(citeSkillLawRef('民法典-0470', '第四百七十条')).toBe('《民法典》第四百七十条')
  expect(citeSkillLawRef('民法典')).toBe('民法典')
})
