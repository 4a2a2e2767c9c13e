// What lawyers type, what the calculators make of it, and how the figures read.

import { expect, test, vi } from 'vitest'
import { hasBuiltinFormula } from './builtinFormulas'
import { BUILTIN_SKILLS } from './builtinSkills'
import { defineCalculator } from './defineCalculator'
import type { FormulaNode } from './formula'
import { runCalculator } from './runCalculator'
import type { CalculatorBody, CalculatorInput, SkillPackage } from './skills'

// A part of a year's notice: the program's own table changes every year. No other year is verified here.
vi.mock('../folders/holidayArrangements', () => ({
  HOLIDAY_ARRANGEMENTS: [
    {
      year: 2025,
      verified: true,
      holidays: [1, 2, 3, 4, 5, 6, 7, 8].map((day) => `2025-10-0${day}`),
      workdays: ['2025-09-28', '2025-10-11'],
    },
  ],
}))

/**
 * Follows the reason whenever computing itself throws. Inputs refused beforehand get their
 * sentence without it, so an expected text also tells at which stage the run stopped.
 */
const ADVICE = '这次没有算出结果，法规与笔记不受影响。改一下输入再试，或到技能页重新安装这个计算器。'

function calculator(body: CalculatorBody): SkillPackage {
  return defineCalculator({ id: 'calc-test', name: '试算', summary: '试算', scene: [], lawRefs: [], body })
}

/** A calculator that answers with its one input. */
function echo(input: Partial<CalculatorInput>, precision?: number): SkillPackage {
  // `input` is spread last, so a case can replace any member of the field, even its name. Without
  // a precision the member is absent and the default of two decimals holds.
  return calculator({
    inputs: [{ name: 'x', label: '金额', type: 'money', required: true, ...input }],
    outputs: [
      {
        name: 'y',
        label: '结果',
        formula: { kind: 'expr', ast: { op: 'var', name: 'x' } },
        explain: '原样',
        ...(precision !== undefined && { precision }),
      },
    ],
  })
}

/**
 * One string stands for success and failure alike: the first output's value, or the message.
 */
function answer(skill: SkillPackage, raw: Record<string, unknown>): string | undefined {
  const result = runCalculator(skill, raw)
  return result.ok ? result.outputs[0]?.value : result.message
}

/**
 * The values are texts, while a case below hands in the number 2: it is turned into "2" before the
 * options are compared. The label 二级 is not accepted in place of its value.
 */
const choice = {
  type: 'enum',
  options: [
    { value: '1', label: '一级' },
    { value: '2', label: '二级' },
  ],
}
/**
 * Full-width commas and the wide space are normalized and then dropped, like ordinary separators.
 * A lone comma leaves an empty text, which is refused and not read as 0. The default 'abc' skips
 * the checks for typed input and fails only when the formula reads it, hence the advice in its
 * message. An optional number left blank counts as 0, and a result of 0 that has read it is shown
 * as 没有算, while a given 0 stays 0.
 */
const inputs = [
  { field: {}, given: '1,000,000', result: '1,000,000' },
  { field: {}, given: '1，000，000', result: '1,000,000' },
  { field: {}, given: '1 000\u3000000', result: '1,000,000' },
  { field: {}, given: 0, result: '0' },
  { field: {}, given: '10万', result: '「金额」要填数字：这次没有计算，去掉单位或多余符号再算一次。' },
  { field: {}, given: '0x10', result: '「金额」要填数字：这次没有计算，去掉单位或多余符号再算一次。' },
  { field: {}, given: ',', result: '「金额」要填数字：这次没有计算，去掉单位或多余符号再算一次。' },
  { field: {}, given: { toString: 1 }, result: '「金额」要填数字：这次没有计算，去掉单位或多余符号再算一次。' },
  { field: {}, given: -5, result: '「金额」不能是负数：这次没有计算，改好再算一次。' },
  { field: { type: 'integer' }, given: '2.5', result: '「金额」要填整数：这次没有计算，改好再算一次。' },
  { field: {}, given: ' ', result: '还缺「金额」：填上它才能算，其它已填的不会丢。' },
  { field: { default: 3 }, given: null, result: '3' },
  { field: { default: 'abc' }, given: '', result: `变量 x 不是有效数字：abc：${ADVICE}` },
  { field: { required: false }, given: undefined, result: '没有算' },
  { field: choice, given: 2, result: '2' },
  { field: choice, given: '二级', result: '「金额」只能选 一级、二级：这次没有计算，重选一项即可。' },
  {
    field: { type: 'date' },
    given: '2026-2-3',
    result: '「金额」要填成 2026-11-09 这样的日期：这次没有计算，改好再算一次。',
  },
]

for (const { field, given, result } of inputs) {
  test(`${JSON.stringify(given)} in ${JSON.stringify(field)}: ${result}`, () => {
    expect(answer(echo(field), { x: given, other: 'ignored' })).toBe(result)
  })
}

test('an input may be called like something that every object has', () => {
  // Read without an own-property check, the empty object would yield its prototype here, and the
  // message would complain of a wrong number, not of a missing one.
  expect(answer(echo({ name: '__proto__' }), {})).toBe('还缺「金额」：填上它才能算，其它已填的不会丢。')
})

/**
 * -0.001 becomes "-0.00", then "-0" once the zeros are dropped, and must end as "0". With 0
 * decimals nothing is dropped, or 100 would read 1. A precision of 101 makes `toFixed` throw a
 * RangeError, which is no FormulaError, so the general reason appears.
 */
const figures = [
  { value: 1234567.891, precision: 2, text: '1,234,567.89' },
  { value: 12.4, precision: 2, text: '12.4' },
  { value: 0.125, precision: 2, text: '0.13' },
  { value: 100, precision: 0, text: '100' },
  { value: 2.5, precision: 0, text: '3' },
  { value: -2.5, precision: 0, text: '-3' },
  { value: -1234.5, precision: 2, text: '-1,234.5' },
  { value: -0.001, precision: 2, text: '0' },
  { value: 1234.5678, precision: 4, text: '1,234.5678' },
  { value: 1e21, precision: 2, text: `算出来的数太大，写不出来：${ADVICE}` },
  { value: 5, precision: 101, text: `这个计算器的公式有问题：${ADVICE}` },
]

for (const { value, precision, text } of figures) {
  test(`${value} with ${precision} decimals reads ${text}`, () => {
    // The figure goes in as a default because a negative number that is typed in would be refused.
    expect(answer(echo({ default: value }, precision), {})).toBe(text)
  })
}

test('the steps show what lies between, and later outputs may read earlier ones', () => {
  const product: FormulaNode = { op: 'mul', left: { op: 'num', value: 0.26 }, right: { op: 'var', name: 'x' } }
  const read = (name: string) => ({ kind: 'expr' as const, ast: { op: 'var' as const, name } })
  const skill = calculator({
    inputs: [{ name: 'x', label: '金额', type: 'money' }],
    lets: [{ name: 'share', label: '份额', formula: { kind: 'expr', ast: product } }],
    outputs: [
      { name: 'first', label: '甲', unit: '元', formula: read('share'), explain: '份额' },
      { name: 'second', label: '乙', formula: read('first'), explain: '同甲' },
    ],
  })
  // 0.26 × 10,000 gives 2,600, which passes from `share` to `first` to `second` through the scope.
  // The strict comparison also demands that `second` has no `unit` member at all, not one that is
  // undefined.
  expect(runCalculator(skill, { x: 10_000 })).toStrictEqual({
    ok: true,
    steps: ['份额：2,600'],
    outputs: [
      { name: 'first', label: '甲', value: '2,600', raw: 2600, unit: '元', explain: '份额' },
      { name: 'second', label: '乙', value: '2,600', raw: 2600, explain: '同甲' },
    ],
  })
})

test('only calculators compute, and only with formulas that exist', () => {
  const playbook: SkillPackage = { ...echo({}), kind: 'playbook', body: { items: [{ title: '主体' }] } }
  expect(answer(playbook, {})).toBe('技能「试算」不是计算器，没法直接算。')
  // Every object inherits `toString`, so a plain lookup by name would find a function here.
  const output = { name: 'y', label: '结果', formula: { kind: 'builtin' as const, fn: 'toString' }, explain: '?' }
  expect(answer(calculator({ inputs: [], outputs: [output] }), {})).toBe(`内置公式 toString 不存在：${ADVICE}`)
  expect([hasBuiltinFormula('deadline_add'), hasBuiltinFormula('toString')]).toEqual([true, false])
})

/**
 * The due date is the start plus the length, then moved past days off only where the year's notice
 * is known. 15 days from 2025-09-20 end on 10-05, inside the holiday of 1 to 8 October, so 10-09
 * is due. The mocked notice has no 2026, so 2026-11-21 stays although it is a Saturday.
 */
const periods = [
  { start: '2025-03-31', length: 6, unit: 'month', due: '2025-09-30', why: 'the last month is shorter' },
  {
    start: '2025-09-26',
    length: 15,
    unit: 'day',
    due: '2025-10-11',
    why: 'a Saturday on which the notice orders work',
  },
  { start: '2025-09-20', length: 15, unit: 'day', due: '2025-10-09', why: 'the last day lies in a holiday' },
  { start: '2026-11-09', length: 15, unit: 'day', due: '2026-11-24', why: 'the first day is not counted' },
  { start: '2026-11-09', length: 12, unit: 'day', due: '2026-11-21', why: 'a Saturday of a year without a notice' },
  {
    start: '2026-09-16',
    length: 15,
    unit: 'day',
    due: '2026-10-01',
    why: 'the earlier date where nobody knows the holiday',
  },
  { start: '2026-01-31', length: 1, unit: 'month', due: '2026-02-28', why: 'no such day in February' },
  { start: '2028-02-29', length: 1, unit: 'year', due: '2029-02-28', why: 'no leap day a year later' },
  { start: '2026-11-09', length: 0, unit: 'day', due: `期间长度要填一个正整数：${ADVICE}`, why: 'no period' },
  {
    start: '2026-11-09',
    length: 9000,
    unit: 'year',
    due: `期间太长，届满日超出了 9999 年：${ADVICE}`,
    why: 'beyond the calendar',
  },
  {
    start: '2026-11-09',
    length: 1e20,
    unit: 'day',
    due: `期间太长，届满日超出了 9999 年：${ADVICE}`,
    why: 'beyond all dates',
  },
]
const deadline = BUILTIN_SKILLS.find(({ id }) => id === 'calc-deadline') as SkillPackage

for (const { start, length, unit, due, why } of periods) {
  test(`${length} ${unit} from ${start}: ${why}`, () => {
    expect(answer(deadline, { startDate: start, length, unit })).toBe(due)
  })
}

test('a deadline tells how it moved, and what is not known', () => {
  // No unit is handed in, and the expected texts count in days.
  const explain = (startDate: string, length: number) => {
    const result = runCalculator(deadline, { startDate, length })
    return result.ok ? result.outputs[0]?.explain : result.message
  }
  // The output's own sentence comes first, closed by exactly one 。, and the formula's account
  // follows it. 2025-10-01 plus 7 days is 10-08, the last day of the holiday, so the date moves by
  // one.
  expect(explain('2025-10-01', 7)).toMatch(
    /^起算日不计入，自次日起算。起算日 2025-10-01 不计入，往后 7 日，届满日 2025-10-08（周三）；2025-10-08 是法定休假日，顺延至 2025-10-09；依据：.*」。$/,
  )
  // Without a notice the later Monday is only mentioned as possible; the value itself remains the
  // Saturday.
  expect(explain('2026-11-09', 12)).toMatch(
    /届满日 2026-11-21（周六）。2026-11-21 是休息日，可能顺延至 2026-11-23，以法院通知为准。本机没有该年度的放假安排.*以法院通知为准。$/,
  )
})
