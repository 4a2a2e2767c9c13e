// Formulas come from files: what they may do, what they refuse, and in which order they look.

import { expect, test } from 'vitest'
import { accumulateBrackets, collectVars, evaluate, type FormulaNode, type FormulaScope } from './formula'

/**
 * The entries are picked for the edge cases: number and text for the same kind of reading, an
 * empty choice, a text that JavaScript would take for 16, and a name that every object inherits.
 */
const scope: FormulaScope = new Map<string, number | string>([
  ['amount', 10],
  ['level', '5'],
  ['kind', 'property'],
  ['blank', ''],
  ['hex', '0x10'],
  ['constructor', 7],
])

const num = (value: number): FormulaNode => ({ op: 'num', value })
const read = (name: string): FormulaNode => ({ op: 'var', name })
/**
 * The operands are unknown on purpose, so this and the next two helpers can also build trees that
 * the types forbid.
 */
const pair = (op: string, left: unknown, right: unknown) => ({ op, left, right })
const table = (key: unknown, more = {}) => ({ op: 'table', key, entries: [{ match: '5', value: 18 }], ...more })
const when = (cond: unknown, yes: unknown = num(1), no: unknown = num(0)) =>
  Object.fromEntries([
    ['op', 'if'],
    ['cond', cond],
    ['then', yes],
    ['else', no],
  ])
/**
 * The number at the core counts as a level too: nested(24) has 25 levels and is the deepest tree
 * accepted here, nested(25) is refused.
 */
const nested = (levels: number) => {
  let node: FormulaNode = num(-1)
  for (let level = 0; level < levels; level += 1) node = { op: 'abs', arg: node }
  return node
}
/**
 * Throws as soon as it is evaluated, so a case that contains it and still passes proves that this
 * part was skipped.
 */
const broken = pair('div', num(1), num(0))
const unknown = read('nobody')

/**
 * Several cases pin down what is not looked at: the branch not taken, the items after a failed
 * "and", and the empty condition after an "or" that already holds. The table cases show that keys
 * are compared as text, so 10 / 2 finds the entry '5'.
 */
const values = [
  { why: 'a half goes up', node: { op: 'round', arg: num(2.5) }, value: 3 },
  { why: 'also below zero', node: { op: 'round', arg: num(-2.5) }, value: -2 },
  { why: 'down is away from zero here', node: { op: 'floor', arg: num(-0.5) }, value: -1 },
  { why: 'the least', node: { op: 'min', args: [num(3), read('amount'), num(2)] }, value: 2 },
  {
    why: 'the branch not taken may be broken',
    node: when({ cmp: 'gt', left: num(1), right: num(0) }, num(4), broken),
    value: 4,
  },
  { why: 'a number matches its text', node: when({ match: { name: 'amount', value: '10' } }), value: 1 },
  {
    why: 'any other logic is "or"',
    node: when({ logic: 'xor', items: [{ match: { name: 'level', value: '5' } }, {}] }),
    value: 1,
  },
  {
    why: '"and" stops at the first that fails',
    node: when({
      logic: 'and',
      items: [{ match: { name: 'level', value: '6' } }, { cmp: 'eq', left: broken, right: broken }],
    }),
    value: 0,
  },
  { why: 'a choice reads as a number', node: read('level'), value: 5 },
  { why: 'a choice left open is 0', node: read('blank'), value: 0 },
  { why: 'a variable may have any name', node: read('constructor'), value: 7 },
  { why: 'a table takes the text of a choice', node: table(read('level')), value: 18 },
  { why: 'and that of a result', node: table(pair('div', num(10), num(2))), value: 18 },
  { why: 'nothing found', node: table(num(6), { fallback: 0 }), value: 0 },
  { why: '25 levels', node: nested(24), value: 1 },
]

for (const { why, node, value } of values) {
  test(`${JSON.stringify(node).slice(0, 80)} is ${value}: ${why}`, () => {
    expect(evaluate(node as FormulaNode, scope)).toBe(value)
  })
}

/**
 * Where a node has two faults, the message shows which check comes first. A zero divisor is
 * reported before the unknown variable on the left, and an unknown variable before the unknown
 * comparison sign. A fallback that is a text counts as none, so the lookup fails as if it were
 * absent.
 */
const refusals = [
  { node: null, message: '公式节点不合法' },
  { node: { op: 'constructor' }, message: '不认识的公式节点 constructor' },
  { node: { op: 'num', value: '5' }, message: '数字节点的值必须是有限数字' },
  { node: unknown, message: '公式用到了未声明的变量 nobody' },
  { node: read('toString'), message: '公式用到了未声明的变量 toString' },
  { node: read('kind'), message: '变量 kind 不是有效数字：property' },
  { node: read('hex'), message: '变量 hex 不是有效数字：0x10' },
  { node: pair('div', unknown, num(0)), message: '公式出现除以 0' },
  { node: { op: 'max', args: [] }, message: 'min/max 至少要有一个参数' },
  { node: when({ logic: 'and', items: [] }), message: 'and/or 至少要有一个条件' },
  { node: when({ cmp: 'between', left: num(1), right: num(2) }), message: '不认识的比较符 between' },
  { node: when({ cmp: 'between', left: unknown, right: num(2) }), message: '公式用到了未声明的变量 nobody' },
  { node: table(pair('add', num(0.1), num(0.2))), message: '查表没有「0.30000000000000004」这一项：可选值为 5' },
  { node: table(num(6), { fallback: '0' }), message: '查表没有「6」这一项：可选值为 5' },
  { node: nested(25), message: '公式嵌套过深' },
]

for (const { node, message } of refusals) {
  test(`refused: ${message}`, () => {
    // Built as a file may hold it.
    expect(() => evaluate(node as FormulaNode, scope)).toThrow(message)
  })
}

// With a text as base, + would join instead of add. The second call has no tiers at all, so the
// base must be checked even when there is nothing to add to it.
test('texts are never joined where numbers are added', () => {
  const tiers = [{ upTo: null, rate: '2' as unknown as number }]
  expect(() => accumulateBrackets(10, 1, tiers)).toThrow('Not a number')
  expect(() => accumulateBrackets(10, '1' as unknown as number, [])).toThrow('Not a number')
})

test('a scale charges each part at its own rate', () => {
  const tiers = [
    { upTo: 100, rate: 0 },
    { upTo: 200, rate: 0.5 },
  ]
  // Of 150, the first 100 are free and the other 50 cost 25, which with the base of 30 makes 55. A
  // negative value leaves the base, and 900 costs no more than 200 because this scale has no open
  // last tier.
  const totals = [-5, 100, 150, 200, 900].map((value) => accumulateBrackets(value, 30, tiers))
  expect(totals).toEqual([30, 30, 55, 80, 80])
  expect(accumulateBrackets(900, 30, [])).toBe(30)
})

test('a scale out of order is refused for every value', () => {
  // Three ways to break the order: a bound below the one before it, a first bound of 0, and a tier
  // after the open one. The value 0 would reach none of these tiers, so the refusal shows that the
  // whole scale is checked first.
  const unordered = [[100, 10], [0], [null, 100]].map((bounds) => bounds.map((upTo) => ({ upTo, rate: 0.1 })))
  for (const tiers of unordered) expect(() => accumulateBrackets(0, 0, tiers)).toThrow('分段档位必须按上限升序排列')
})

// The condition is walked before the two branches, and a name compared as text counts like one
// that is read. Names met again, here a and b, keep their first place.
test('the variables of a formula are those of all its branches, in the order met', () => {
  const conditions = {
    logic: 'and',
    items: [{ match: { name: 'a', value: '' } }, { cmp: 'eq', left: read('b'), right: read('a') }],
  }
  const node = when(conditions, { op: 'bracket', value: read('c') }, { op: 'min', args: [table(read('d')), read('b')] })
  expect([...collectVars(node)]).toEqual(['a', 'b', 'c', 'd'])
})

// Collecting doesn't throw where evaluating would: parts that aren't nodes or lists are passed
// over.
test('a malformed tree has no variables where it is broken', () => {
  const nodes = [
    null,
    { op: 'min', args: 5 },
    when({ match: null }, null, null),
    when({ logic: 'or', items: 'x' }, 1, 2),
  ]
  for (const node of nodes) expect([...collectVars(node)]).toEqual([])
})
