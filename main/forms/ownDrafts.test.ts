// What the program has drafted and exported fills the court form of the same kind.

import fs from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'
import { extractByRules } from '../../shared/documents/extraction'
import { DRAFT_TEMPLATES, type DraftDocType } from '../../shared/drafts/builtinTemplates'
import { assembleDraft, type DraftEdits } from '../../shared/drafts/draftSlots'
import { makeTestFolder } from '../base/testFolder'
import { extractDocxParagraphs } from '../documents/docxText'
import { draftToDocxBuffer } from '../drafts/draftDocument'
import { getFormSchema } from './formCatalogue'
import { mapExtractionToSlots } from './formMatching'

const LOWER = '青州市海堤区人民法院'
const HIGHER = '青州市中级人民法院'
const NUMBER = '（2026）青0105民初123号'
const MAN = '张三，男，汉族，1987年5月6日出生，住青州市海堤区青屿路5号，电话13800138000'
const COMPANY = '青屿建材有限公司，住所地青州市江南大道8号，法定代表人：李四，经理'

/**
 * Takes a draft the whole way round: template, docx file, paragraphs, facts, form fields. The
 * result is keyed by label, so the expectations don't depend on slot keys.
 */
async function readDraft(type: DraftDocType, formId: string, blanks: Record<string, string>) {
  const template = DRAFT_TEMPLATES[type]
  // Each section names its own title, so text that lands in the wrong field shows. The empty line
  // between the two items is there to be lost on the way; see `section`.
  const sections = Object.fromEntries(
    template.slots.flatMap((slot) =>
      slot.kind === 'ai' ? [[slot.id, `1. ${slot.title}甲；\n\n2. 证据不足，见乙。`]] : [],
    ),
  )
  // The caller's blanks come last and may replace the signer or the day.
  const edits: DraftEdits = { sections, blanks: { signer: '张三', 'sign-date': '2026年5月6日', ...blanks } }
  const file = path.join(makeTestFolder(), '草稿.docx')
  fs.writeFileSync(file, await draftToDocxBuffer(assembleDraft(template, edits, { hasLiterals: true }).markdown))
  const text = extractDocxParagraphs(file, true).join('\n')
  const schema = getFormSchema(formId)
  if (!schema) throw new Error(`No such form: ${formId}`)
  const { values } = mapExtractionToSlots(schema, text, extractByRules(text))
  // Fields without a value are left out. Since the tests compare with toEqual, a field filled by
  // mistake fails them as much as a missing one.
  return Object.fromEntries(schema.slots.flatMap(({ key, label }) => (values[key] ? [[label, values[key]]] : [])))
}

/**
 * What the form should make of MAN: one line of text split into six fields, with 1987年5月6日 turned
 * into 1987-05-06.
 */
const party = (role: string) => ({
  [`${role}·姓名（名称）`]: '张三',
  [`${role}·性别`]: '男',
  [`${role}·民族`]: '汉族',
  [`${role}·出生日期`]: '1987-05-06',
  [`${role}·住所地`]: '青州市海堤区青屿路5号',
  [`${role}·联系电话`]: '13800138000',
})
/**
 * The counterpart for COMPANY; the head's name and post stay together in one field.
 */
const opponent = (role: string) => ({
  [`${role}·姓名（名称）`]: '青屿建材有限公司',
  [`${role}·法定代表人（主要负责人）及职务`]: '李四，经理',
  [`${role}·住所地`]: '青州市江南大道8号',
})
/**
 * As readDraft wrote it, but with a single line break between the items.
 */
const section = (title: string) => `1. ${title}甲；\n2. 证据不足，见乙。`

test('a complaint', async () => {
  const blanks = { plaintiff: MAN, defendant: COMPANY, court: LOWER }
  expect(await readDraft('complaint', '民事起诉状（通用）', blanks)).toEqual({
    ...party('原告'),
    ...opponent('被告'),
    诉讼请求: section('诉讼请求'),
    事实与理由: section('事实与理由'),
    证据·证据和证据来源: section('证据与证据来源'),
    受诉人民法院: LOWER,
  })
})

// Two sections of the draft share one field here, joined in their order by a line break. The
// single blank `cause` has to come apart into 案由 and 案号, without 一案. The opponent has one field
// for everything, so only the name in it is checked.
test('a defence, whose answer and reasons stand apart', async () => {
  const blanks = { respondent: MAN, claimant: COMPANY, cause: `买卖合同纠纷一案${NUMBER}`, court: LOWER }
  expect(await readDraft('defense', '民事答辩状', blanks)).toEqual({
    ...party('答辩人'),
    对方当事人·身份和住所情况: expect.stringContaining('青屿建材有限公司'),
    案件·案号: NUMBER,
    案件·案由: '买卖合同纠纷',
    答辩意见: `${section('答辩意见')}\n${section('事实与理由')}`,
    证据·证据和证据来源: section('证据与证据来源'),
    受诉人民法院: LOWER,
  })
})

// Two courts occur: the one inside `original` belongs to the first instance, the one in `court` to
// the second, and they mustn't change places. `original` also yields the case number.
test('an appeal', async () => {
  const original = `${LOWER}${NUMBER}民事判决，买卖合同纠纷一案`
  const blanks = { appellant: MAN, appellee: COMPANY, original, court: HIGHER }
  expect(await readDraft('appeal', '民事上诉状', blanks)).toEqual({
    ...party('上诉人'),
    ...opponent('被上诉人'),
    原审·原审人民法院: LOWER,
    原审·原审案号: NUMBER,
    上诉请求事项: section('上诉请求'),
    上诉理由: section('上诉理由'),
    二审人民法院: HIGHER,
  })
})
