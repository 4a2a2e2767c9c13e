import { expect, test } from 'vitest'
import { stripMarkdown } from '../base/markdown'
import { DRAFT_TEMPLATES } from './builtinTemplates'
import { editPlace, mergeDraft, type PlaceChanges, placeText } from './mergeDraft'

const template = DRAFT_TEMPLATES.complaint
const payloadOf = (claims: string, plaintiff: string) => ({
  ...{ folderName: '甲案', docType: 'complaint', text: '', template },
  edits: { sections: { claims, facts: '事实。' }, blanks: { plaintiff } },
})

test('signs that the lawyer types are no marks, and the model’s marks stay', () => {
  const edits = { sections: { facts: '张三与**李四**签约。' } }
  const type = (from: typeof edits, text: string) => editPlace(template, from, 'facts', text)
  const typed = type(edits, '张**与**李四**、王*签约，赵*在场。')
  expect(typed.sections.facts).toBe('张\\*\\*与**李四**、王\\*签约，赵\\*在场。')
  expect(placeText(template, typed, 'facts')).toBe('张**与**李四**、王*签约，赵*在场。')
  const again = type(typed as typeof edits, '张**与**李四**、王*签约，赵**在场。')
  expect(stripMarkdown(again.sections.facts ?? '')).toBe('张**与李四、王*签约，赵**在场。')
  const rewritten = type({ sections: { facts: '尚欠**五万元**未付。' } }, '张**借给李**两笔钱。')
  expect(rewritten.sections.facts).toBe('张\\*\\*借给李\\*\\*两笔钱。')
  const moved = type(
    { sections: { facts: '**一**收货。\n\n**二**付款。\n\n**三**验收。' } },
    '**二**付款。\n\n**三**已验收。\n\n**一**收货。',
  )
  expect(moved.sections.facts).toBe('**二**付款。\n\n**三**已验收。\n\n**一**收货。')
  // Also where a long text was changed at both ends.
  const long = Array.from({ length: 300 }, (_, index) => `第${index}批**已经**送达。`).join('\n')
  const { facts } = type({ sections: { facts: long } }, `首先，${long}综上。`).sections
  expect(facts).toBe(`首先，${long}综上。`)
})

const cases: { why: string; own: [string, string]; changes: PlaceChanges; stored: [string, string] }[] = [
  {
    why: 'only what was changed here',
    own: ['旧请求', '张三'],
    changes: { plaintiff: ['甲'] },
    stored: ['新请求', '张三'],
  },
  { why: 'in place of what was known', own: ['我的', ''], changes: { claims: ['新请求'] }, stored: ['我的', '甲'] },
  {
    why: 'beside what nobody here has seen',
    own: ['我的', ''],
    changes: { claims: ['旧'] },
    stored: ['新请求\n\n我的', '甲'],
  },
  {
    why: 'a text that holds the other',
    own: ['新请求二', ''],
    changes: { claims: ['旧'] },
    stored: ['新请求二', '甲'],
  },
  { why: 'a finished section', own: ['写完了', ''], changes: { claims: null }, stored: ['写完了', '甲'] },
]
for (const { why, own, changes, stored } of cases) {
  test(`a window stores ${why}`, () => {
    const { edits, text } = mergeDraft(payloadOf('新请求', '甲'), payloadOf(...own), changes)
    expect([edits?.sections.claims, edits?.blanks?.plaintiff]).toEqual(stored)
    expect(text).toContain(stored[0])
  })
}
