// How a reply, the lawyer's words and a template become one document.

import { expect, test } from 'vitest'
import { DRAFT_TEMPLATES, draftTypesByCategory } from './builtinTemplates'
import { deriveTemplate, freezableSections, tellsOfCase } from './deriveTemplate'
import {
  adoptSectionText,
  applyBlankEdit,
  applySectionEdit,
  assembleDraft,
  countGaps,
  type DraftEdits,
  draftProgress,
  EMPTY_EDITS,
  extractDraftSections,
  findOpenSection,
  resolveSlots,
  revertSectionEdit,
  settleStreamingPlaceholders,
} from './draftSlots'
import { aiSlotsOf, readDraftTemplate } from './draftTemplate'

const { complaint, letter } = DRAFT_TEMPLATES

test('the types stand in their groups, and each leaves its sections to the model', () => {
  expect(draftTypesByCategory().map(({ label, items }) => [label, ...items.map((item) => item.label)])).toEqual([
    ['一审', '民事起诉状', '民事答辩状'],
    ['二审与再审', '民事上诉状', '民事再审申请书'],
    ['仲裁', '仲裁申请书'],
    ['非诉', '律师函', '法律意见书'],
  ])
  const sections = Object.values(DRAFT_TEMPLATES).map((template) =>
    aiSlotsOf(template)
      .map(({ id }) => id)
      .join(' '),
  )
  expect(sections).toEqual([
    'claims facts evidence',
    'position reasons evidence',
    'requests grounds',
    'requests grounds',
    'requests facts evidence',
    'mandate facts law demand consequence',
    'scope facts analysis conclusion',
  ])
  for (const template of Object.values(DRAFT_TEMPLATES)) expect(readDraftTemplate(template)).toEqual(template)
})

const replies = [
  {
    why: 'markers of one to four hashes',
    reply: '#claims\n甲\n ####  facts \n乙',
    sections: { claims: '甲', facts: '乙' },
  },
  {
    why: 'a title in brackets behind the id, and a line between the sections',
    reply: '### claims（诉讼请求）\n甲\n\n---\n\n### facts (事实)\n乙\n---',
    sections: { claims: '甲', facts: '乙' },
  },
  {
    why: 'markers in bold or as code',
    reply: '### **claims**\n甲\n`### facts`\n乙\n**### evidence（证据）**\n丙',
    sections: { claims: '甲', facts: '乙', evidence: '丙' },
  },
  { why: 'a reply in a code fence', reply: '```markdown\n### claims\n甲\n```', sections: { claims: '甲' } },
  {
    why: 'line breaks in HTML, and a line within the section',
    reply: '### claims\n甲<br>乙<br />\n\n---\n\n丙\n| 借条<br/>收条 | 原件 |',
    sections: { claims: '甲\n乙\n\n丙\n| 借条 收条 | 原件 |' },
  },
  { why: 'words before the first marker', reply: '好的。\n### claims\n甲', sections: { claims: '甲' } },
  {
    why: 'headings of the text itself',
    reply: '### claims\n## 一、诉讼请求\n甲',
    sections: { claims: '## 一、诉讼请求\n甲' },
  },
  { why: 'a later text replaces an earlier one', reply: '# a\n甲\n# a\n乙', sections: { a: '乙' } },
  { why: 'an empty one replaces none', reply: '# a\n甲\n# a\n', sections: { a: '甲' } },
  { why: 'no marker at all', reply: '原告要求还款。', sections: {} },
  { why: 'stopped within the next marker', reply: '### claims\n甲\n##', sections: { claims: '甲' } },
]
for (const { why, reply, sections } of replies) {
  test(`reply: ${why}`, () => expect(extractDraftSections(reply)).toEqual(sections))
}

test('without a reply the document is its skeleton, and while one comes it says so', () => {
  const { markdown, matched } = assembleDraft(complaint)
  expect(matched).toBe(0)
  expect(markdown.split('\n\n')).toEqual([
    '# 民事起诉状',
    '原告：【待补充：原告信息】',
    '被告：【待补充：被告信息】',
    '## 一、诉讼请求',
    '【待补充：诉讼请求（未生成）】',
    '## 二、事实与理由',
    '【待补充：事实与理由（未生成）】',
    '## 三、证据与证据来源',
    '【待补充：证据与证据来源（未生成）】',
    '此致：【待补充：受诉法院】',
    '具状人：【待补充：签名】',
    '日期：【待补充：年 月 日】',
  ])
  const streaming = assembleDraft(complaint, { claims: '一' }, { isStreaming: true })
  expect(streaming.matched).toBe(1)
  expect(streaming.markdown).toContain('*（正在生成：事实与理由…）*')
  expect(settleStreamingPlaceholders(streaming.markdown)).toBe(assembleDraft(complaint, { claims: '一' }).markdown)
  expect(findOpenSection('### claims\n甲\n### facts\n')).toBe('facts')
})

test("the model's first text comes back, however often the lawyer has changed it", () => {
  const written: DraftEdits = { sections: { claims: '原文' } }
  const twice = applySectionEdit(applySectionEdit(written, 'claims', '一改'), 'claims', '二改 ')
  expect(twice).toEqual({ sections: { claims: '二改 ' }, aiOriginal: { claims: '原文' } })
  expect(revertSectionEdit(twice, 'claims')).toEqual(written)
  expect(applySectionEdit(twice, 'claims', ' 原文\n')).toEqual(written)
  expect(revertSectionEdit(written, 'claims')).toBe(written)
})

test('of a section that was written later, or first by hand, the text that was adopted first comes back', () => {
  for (const before of [EMPTY_EDITS, applySectionEdit(EMPTY_EDITS, 'claims', '手写')]) {
    const adopted = adoptSectionText(before, 'claims', '后来生成')
    const edited = adoptSectionText(applySectionEdit(adopted, 'claims', '手改'), 'claims', '再次生成')
    expect(revertSectionEdit(edited, 'claims')).toEqual({ sections: { claims: '后来生成' } })
  }
})

test('what is still missing is counted, also within sections', () => {
  const typed = applySectionEdit(EMPTY_EDITS, 'claims', '支付【待补充：金额】，【已隐去1】除外')
  const filled = applyBlankEdit(applyBlankEdit(typed, 'plaintiff', ' 张三 '), 'defendant', '  ')
  expect(filled.blanks).toEqual({ plaintiff: '张三' })
  const slots = resolveSlots(complaint, filled)
  expect(draftProgress(slots)).toEqual({ pending: 6, edited: 1, total: 8 })
  expect(countGaps(slots)).toBe(8)
  expect(applyBlankEdit(filled, 'plaintiff', '')).toEqual(typed)
})

test('a template takes the structure along, and of the case only what was frozen', () => {
  const edits = {
    sections: { facts: '甲公司欠款。', law: '  ', demand: '本函以快递送达。' },
    blanks: { addressee: '乙公司' },
  }
  expect(freezableSections(letter, edits).map(({ id }) => id)).toEqual(['facts', 'demand'])
  const derived = deriveTemplate({ base: letter, edits, title: ' ', freezeSectionIds: ['law', 'demand'] })
  expect(derived.title).toBe('律师函')
  expect(aiSlotsOf(derived).map(({ id }) => id)).toEqual(['mandate', 'facts', 'law', 'consequence'])
  expect(JSON.stringify(derived)).toContain('本函以快递送达。')
  expect(JSON.stringify(derived)).not.toMatch(/甲公司|乙公司/)

  expect(tellsOfCase('1. 本函以快递送达。', edits, [])).toBe(false)
  expect(tellsOfCase('请于 3 日内付款。', edits, [])).toBe(true)
  expect(tellsOfCase('请乙公司付款。', edits, [])).toBe(true)
  expect(tellsOfCase('请李四付款。', edits, ['李四'])).toBe(true)
})

test('a damaged template is none', () => {
  const slot = { kind: 'blank', id: 'a', label: '甲' }
  expect(readDraftTemplate({ title: '函', category: 'letter', slots: [slot] })?.category).toBe('advisory')
  for (const slots of [undefined, [null], [{ kind: 'ai', id: 'a' }], [slot, slot]]) {
    expect(readDraftTemplate({ title: '函', category: 'advisory', slots })).toBeNull()
  }
})
