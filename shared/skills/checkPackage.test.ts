// Packages from strangers: all faults are named at once, and nothing gets in that a page or a formula would stumble over.

import { expect, test } from 'vitest'
import { BUILTIN_SKILLS } from './builtinSkills'
import { validateSkillPackage } from './checkPackage'

/**
 * Computes a × 2, and so needs an input named `a`.
 */
const sum = { kind: 'expr', ast: { op: 'mul', left: { op: 'var', name: 'a' }, right: { op: 'num', value: 2 } } }
const input = { name: 'a', label: '金额', type: 'money', required: true }
const output = { name: 'double', label: '两倍', formula: sum, explain: '金额 × 2' }
const reads = (name: string) => ({ kind: 'expr', ast: { op: 'var', name } })

/**
 * The base of nearly every package below. Each test spreads it and replaces one part, so a message
 * that turns up must come from that part. It has to stay free of faults itself.
 */
const sound = {
  schemaVersion: 1,
  id: 'calc-double',
  name: '两倍计算',
  kind: 'calculator',
  summary: '算两倍。',
  scene: ['民商事'],
  lawRefs: ['诉讼费用交纳办法-0013'],
  body: { inputs: [input], outputs: [output] },
  version: '1.0.0',
  author: '某律师',
  license: 'CC-BY-4.0',
}
/**
 * Replaces single members of the body and keeps the rest: `calculator({ inputs: [] })` still has
 * the output that reads `a`.
 */
const calculator = (body: object) => ({ ...sound, body: { ...sound.body, ...body } })
/**
 * Swaps the kind together with the whole body, since the members of a calculator's body mean
 * nothing to the other kinds.
 */
const other = (kind: string, body: unknown) => ({ ...sound, kind, body })
/**
 * The source is 'import', the stricter one: formulas of kind `builtin` are refused.
 */
const errorsOf = (raw: unknown) => validateSkillPackage(raw, 'import').errors

test('a sound package is taken as it is, with members that nobody knows', () => {
  const raw = { ...sound, homepage: 'https://example.com' }
  // `toBe` compares identity. The validator hands back the very object it was given, so `homepage`
  // survives although no check reads it.
  expect(validateSkillPackage(raw, 'import').skill).toBe(raw)
})

test('every calculator of the program can be shared but the one that names code of the program', () => {
  // The filter does two jobs: it expects each skill to pass as one of the program's own, and keeps
  // those that fail once they come from outside.
  const refused = BUILTIN_SKILLS.filter((skill) => {
    expect(validateSkillPackage(skill, 'builtin').errors).toEqual([])
    // The round trip through JSON gives what a shared file would hold; members that are undefined
    // vanish on the way.
    return validateSkillPackage(JSON.parse(JSON.stringify(skill)), 'import').skill === null
  })
  // Its output uses the builtin `deadline_add`, which an imported package may not name. A new
  // calculator with a builtin formula has to be added to this list.
  expect(refused.map(({ id }) => id)).toEqual(['calc-deadline'])
})

test('all faults are named, in the order of the file', () => {
  const raw = {
    ...sound,
    schemaVersion: '1',
    id: 'Ab',
    name: ' ',
    version: ' ',
    kind: 'calc',
    scene: ['劳动', 3],
    lawRefs: [],
    body: {},
  }
  // The blank version yields two messages, as it counts as missing and also fails the x.y.z
  // pattern; only '' skips the pattern. The text '1' is refused although the message prints it
  // like the number. The empty body adds nothing, because the kind 'calc' selects no body check.
  expect(errorsOf(raw)).toEqual([
    '技能包版本不匹配（文件是 1，本版支持 1）：升级Kestrane后再装一次',
    'id 不合法：只能用小写字母、数字与连字符，3–48 字符，且以字母开头',
    '缺少必填字段 name',
    '缺少必填字段 version',
    'version 必须是 x.y.z 形式',
    'kind 只能是 calculator / playbook / template / prompt / routine',
    'scene 必须是字符串数组（适用场景，案件夹按案由推荐时要用）',
    'lawRefs 不能为空：没有法规出处的算法在法庭上没有价值',
  ])
})

test('a name is short, and looks like no other', () => {
  // One character over the limit of 60.
  expect(errorsOf({ ...sound, name: '长'.repeat(61) })).toEqual(['name 过长：最多 60 个字'])
  // U+202E turns the direction of the text after it, and the line break is a control character.
  // They fall under different halves of the same pattern.
  for (const name of ['诉讼费\u202e算计', '诉讼费\n计算']) {
    expect(errorsOf({ ...sound, name })).toEqual(['name 里有换行、控制字符或改变文字方向的符号'])
  }
})

/**
 * Edges that must stay open. The id pattern takes one letter and 2 to 47 further characters, hence
 * 3 to 48 in all, and doesn't ask for a letter or digit at the end.
 */
const accepted = [
  { why: 'the shortest id, ending in a hyphen', raw: { ...sound, id: 'ab-' } },
  { why: 'the longest id', raw: { ...sound, id: 'a'.repeat(48) } },
  { why: 'leading zeros in a version', raw: { ...sound, version: '01.2.3' } },
  { why: 'no scene', raw: { ...sound, scene: [] } },
  {
    why: 'a kind of node that this release lacks',
    raw: calculator({ outputs: [{ ...output, formula: { kind: 'expr', ast: { op: 'pow' } } }] }),
  },
  { why: 'a template without anything', raw: other('template', {}) },
  { why: 'a checklist', raw: other('playbook', { items: [{ title: '主体' }] }) },
]

for (const { why, raw } of accepted) {
  test(`accepted: ${why}`, () => expect(errorsOf(raw)).toEqual([]))
}

/**
 * Each entry breaks one thing and names the sentence expected for it. The sentence also serves as
 * the title of the test, so it should differ from entry to entry.
 */
const refused = [
  { raw: [sound], error: '这不是一个技能包文件：内容不是 JSON 对象' },
  { raw: { ...sound, id: 'a'.repeat(49) }, error: 'id 不合法：只能用小写字母、数字与连字符，3–48 字符，且以字母开头' },
  { raw: { ...sound, version: '1.2.3-beta' }, error: 'version 必须是 x.y.z 形式' },
  { raw: { ...sound, version: '' }, error: '缺少必填字段 version' },
  { raw: { ...sound, lawRefs: ['民法典-0'] }, error: '法规出处「民法典-0」格式不对：应形如 诉讼费用交纳办法-0013' },
  {
    raw: { ...sound, lawRefs: ['民法典-12345'] },
    error: '法规出处「民法典-12345」格式不对：应形如 诉讼费用交纳办法-0013',
  },
  { raw: { ...sound, lawRefs: ['-0013'] }, error: '法规出处「-0013」格式不对：应形如 诉讼费用交纳办法-0013' },
  { raw: { ...sound, body: [] }, error: '缺少 body' },
  {
    raw: calculator({ inputs: [], outputs: [{ ...output, formula: reads('a') }] }),
    error: '计算器必须声明至少一个输入项（body.inputs）',
  },
  { raw: calculator({ outputs: null }), error: '计算器必须声明至少一个输出项（body.outputs）' },
  { raw: calculator({ inputs: [input, null] }), error: '输入项缺少 name' },
  { raw: calculator({ inputs: [{ ...input, type: 'enum' }] }), error: '输入项 a 是枚举，必须给出 options' },
  { raw: calculator({ inputs: [{ ...input, type: 'enum', options: [null] }] }), error: '输入项 a 的 options 格式不对' },
  { raw: calculator({ inputs: [{ ...input, label: {} }] }), error: '输入项 a 的 label 格式不对' },
  { raw: calculator({ lets: [{ label: 'b' }] }), error: '中间量缺少 name' },
  { raw: calculator({ lets: [{ name: 'b', label: 'b' }] }), error: '中间量 b 缺少 formula' },
  {
    raw: calculator({ lets: [{ name: 'b', label: 'b', formula: reads('b') }] }),
    error: '中间量 b 用到了未声明的变量：b',
  },
  { raw: calculator({ outputs: [{ name: 'c' }] }), error: '输出项缺少 name 或 label' },
  {
    raw: calculator({ outputs: [{ ...output, explain: ' ' }] }),
    error: '输出项 double 缺少 explain：算出一个数字却不说怎么算的，等于没法核对',
  },
  {
    raw: calculator({ outputs: [output, { ...output, name: 'more', formula: reads('double') }] }),
    error: '输出项 more 用到了未声明的变量：double',
  },
  {
    raw: calculator({ outputs: [{ ...output, formula: { kind: 'js' } }] }),
    error: '输出项 double 的 formula.kind 只能是 expr 或 builtin',
  },
  {
    raw: calculator({ outputs: [{ ...output, formula: { kind: 'builtin', fn: 'deadline_add' } }] }),
    error: '输出项 double 用了内置公式（builtin）：只有随应用分发的技能可以，下载或导入的技能只能用表达式',
  },
  { raw: other('playbook', { items: [] }), error: '审查清单必须至少有一条检查项' },
  { raw: other('playbook', { items: [{}] }), error: '检查项缺少标题' },
  { raw: other('template', { slots: [null] }), error: 'body 的 slots 格式不对' },
  { raw: other('routine', { schedule: { hour: '9' } }), error: 'body 的 schedule 格式不对' },
  {
    raw: { ...sound, schemaVersion: { toString: 1 } },
    error: '技能包版本不匹配（文件是 {"toString":1}，本版支持 1）：升级Kestrane后再装一次',
  },
]

for (const { raw, error } of refused) {
  test(`refused: ${error}`, () => {
    const errors = errorsOf(raw)
    // Whatever remains is a second complaint about the same mistake, which the last expectation
    // rules out save for the one known case.
    const others = errors.filter((message) => message !== error)
    expect(errors).toContain(error)
    // Without inputs the output's variable is undeclared too.
    expect(others).toEqual(error.includes('body.inputs') ? ['输出项 double 用到了未声明的变量：a'] : [])
  })
}

test('a formula of the wrong shape is refused before it computes anything', () => {
  // None of these trees reads a variable, so a complaint about undeclared names can't mix with the
  // one about the shape. Each breaks a single node: a number given as text, a missing operand, a
  // list that is none.
  const trees = [
    { op: 'num', value: '5' },
    { op: 'add', left: { op: 'num', value: 1 } },
    { op: 'min', args: {} },
    { op: 'if', cond: { match: null } },
    { op: 'if', cond: { logic: 'and', items: 'all' } },
    { op: 'bracket', value: { op: 'num', value: 1 }, base: '50' },
    { op: 'bracket', value: { op: 'num', value: 1 }, base: 50, tiers: [{ upTo: '1', rate: 1 }] },
    { op: 'table', key: { op: 'num', value: 1 }, entries: [{ match: 1, value: 1 }] },
  ]
  for (const ast of trees) {
    const errors = errorsOf(calculator({ outputs: [{ ...output, formula: { kind: 'expr', ast } }] }))
    // The pattern goes on to 公式节点, so a refusal for depth would not satisfy it. The tree is passed
    // as the message to show which one failed.
    expect(errors, JSON.stringify(ast)).toEqual([expect.stringMatching(/^输出项 double 算不了：公式节点/)])
  }
})

test('a file can neither exhaust the program by its nesting nor flood the screen with its words', () => {
  // Builds from the inside out in a loop, so that the helper itself can't run out of stack at
  // 20,000 levels.
  const nest = (levels: number, wrap: (inner: unknown) => unknown) => {
    let value: unknown = { op: 'num', value: 1 }
    for (let level = 0; level < levels; level += 1) value = wrap(value)
    return value
  }
  const formula = (levels: number) => ({ kind: 'expr', ast: nest(levels, (inner) => ({ op: 'min', args: [inner] })) })
  // 24 wrappers put the number at depth 24, the last one allowed. In the file each wrapper costs
  // two levels, the node and its list, so the number lies 5 + 2 × 24 = 53 levels down, still
  // within the 64 of the package.
  expect(errorsOf(calculator({ outputs: [{ ...output, formula: formula(24) }] }))).toEqual([])
  // One wrapper more lies at 55 levels and passes the package's limit too, so it is the formula
  // check that answers here.
  expect(errorsOf(calculator({ outputs: [{ ...output, formula: formula(25) }] }))).toEqual([
    '输出项 double 算不了：公式嵌套过深',
  ])
  // Far beyond 64 levels the package is turned away before any recursive check of the formula
  // starts, hence the single, different message.
  expect(errorsOf(calculator({ outputs: [{ ...output, formula: formula(20_000) }] }))).toEqual([
    '技能包嵌套过深：最多 64 层',
  ])
  // `notes` is a member that no check knows; the nesting is measured over all members, known or
  // not.
  expect(errorsOf({ ...sound, notes: nest(4_000, (inner) => [inner]) })).toEqual(['技能包嵌套过深：最多 64 层'])
  // The message quotes the reference, a million characters here, and is cut to 300 and an
  // ellipsis.
  expect(errorsOf({ ...sound, lawRefs: ['长'.repeat(1_000_000)] })[0]?.length).toBeLessThan(400)
})
