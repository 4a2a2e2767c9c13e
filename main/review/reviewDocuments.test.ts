// What the lawyer hands on: the report, the contract with comments, the revised contract.

import fs from 'node:fs'
import path from 'node:path'
import { dialog } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import type { ReviewFinding, ReviewReport } from '../../shared/review/report'
import { readSuggestion } from '../../shared/review/suggestions'
import { setPreferences } from '../base/preferences'
import { makeTestFolder } from '../base/testFolder'
import { useTestDatabase } from '../database/testDatabase'
import { reviewReportToAnnotatedDocxBuffer } from './annotatedContract'
import { exportReviewReport } from './exportReview'
import { reviewReportToHtml } from './reportHtml'
import { reviewReportToDocxBuffer } from './reportWord'
import { reviewReportToRevisedDocxBuffer } from './revisedContract'
import { makeFinding, readPart } from './testReviews'

const TEXT = '第二条 付款\n甲方应于收到发票后九十日内付款。收货后10日内验收，验收后10日内提出异议。'

function makeReport(findings: Partial<ReviewFinding>[], changes: Partial<ReviewReport> = {}): ReviewReport {
  return {
    fileName: '采购合同.终稿.docx',
    contractType: 'sales',
    stance: 'party_b',
    reviewedAt: new Date(2026, 2, 1, 8, 5).toISOString(),
    model: 'm',
    summary: '共提出 1 条审查意见。',
    clauseCount: 2,
    findings: findings.map(makeFinding),
    clauses: [
      { index: 0, heading: '合同头部', text: '甲方：青屿建材有限公司\n乙方：林晓雯' },
      { index: 1, heading: '第二条 付款', text: TEXT },
    ],
    ...changes,
  }
}

const shorter = { originalText: '九十日', suggestedText: '三十日' }

const annotated: [why: string, findings: Partial<ReviewFinding>[], clause: string][] = [
  [
    'a suggestion is a change at the words that it is about',
    [shorter],
    '第二条 付款¶甲方应于收到发票后‹0 [-九十日-][+三十日+] 0›内付款。收货后10日内验收，验收后10日内提出异议。',
  ],
  [
    'without a suggestion the words are only commented',
    [{ originalText: '提出异议' }],
    '第二条 付款¶甲方应于收到发票后九十日内付款。收货后10日内验收，验收后10日内‹0 提出异议 0›。',
  ],
  [
    'words that stand twice, are gone or overlap a suggestion: the comment is on the clause',
    [
      { originalText: '10日内', suggestedText: '5日内' },
      { originalText: '六十日' },
      { originalText: '发票后九十日' },
      shorter,
    ],
    '‹1 ‹2 ‹3 第二条 付款¶甲方应于收到发票后‹0 [-九十日-][+三十日+] 0›内付款。收货后10日内验收，验收后10日内提出异议。 1› 2› 3›',
  ],
]

test.each(annotated)('in the annotated contract: %s', async (_why, findings, clause) => {
  const file = await reviewReportToAnnotatedDocxBuffer(makeReport(findings))
  expect(readPart(file).at(-1)).toBe(clause)
})

test('comments count on from those without a clause, and tell rule, reason and law', async () => {
  const lawRefs = [
    { lawTitle: '民法典', displayNumber: '第六百二十八条', articleId: 'a' },
    { lawTitle: '某法', displayNumber: '第一条', articleId: null },
  ]
  const file = await reviewReportToAnnotatedDocxBuffer(
    makeReport([
      { ...shorter, analysis: '太长', lawRefs },
      { userState: 'dismissed', title: '不采纳' },
      { clauseIndex: null, source: 'rule', severity: 'medium', title: '缺少争议解决约定' },
    ]),
  )
  expect(readPart(file)).toContain('‹0 · 缺少争议解决约定 0›')
  expect(readPart(file, 'comments')).toEqual([
    '[中风险]（规则校验） 缺少争议解决约定',
    '[高风险] 账期过长',
    '太长',
    '依据：《民法典》第六百二十八条；《某法》第一条（未核实）',
  ])
})

test('a suggested wording that no change shows stands in its comment', async () => {
  const twice = { originalText: '10日内', suggestedText: '5日内' }
  const missing = { clauseIndex: null, suggestedText: '提交仲裁。' }
  const file = await reviewReportToAnnotatedDocxBuffer(makeReport([shorter, twice, missing]))
  expect(readPart(file, 'comments').filter((line) => line.startsWith('建议：'))).toEqual([
    '建议：提交仲裁。',
    '建议：5日内',
  ])
})

test('the revised contract takes over what can be placed, and lists what is to be added', async () => {
  const report = makeReport([
    shorter,
    // A comment on the same words doesn't keep the suggestion out.
    { originalText: '收到发票后九十日' },
    { originalText: '10日内', suggestedText: '5日内' },
    { ...shorter, userState: 'dismissed' },
    { clauseIndex: null, title: '争议解决', suggestedText: '提交仲裁。' },
  ])
  const lines = readPart(await reviewReportToRevisedDocxBuffer(report))
  expect(lines).toContain(TEXT.replace('九十日', '三十日').replace('\n', '¶'))
  expect(lines).toContain('1. 争议解决：提交仲裁。')
  expect(lines[lines.indexOf('没有合入的修改建议（请自行改到条文里）') + 1]).toMatch(/：5日内$/)
  expect(lines.at(-1)).toBe('共采纳 1 处条文修改，另有 1 条建议补充条款。')
})

const remarks: [remark: string, isListed: boolean][] = [
  ['建议明确付款期限。', true],
  ['建议将“九十日”改为“三十日”', true],
  ['将该条的“九十日”修改为“三十日”', true],
  ['九十日改为三十日', true],
  ['将九十日缩短为三十日', true],
  ['删除“收到发票后”', true],
  ['在“九十日”前增加“验收合格后”', true],
  ['删除后半句', true],
  ['应明确付款期限', true],
  ['新增一款：逾期付款的，按日支付违约金。', true],
  ['三十日（建议不超过四十五日）', true],
  ['三十日【已隐去1】', true],
  ['三十日内付款……10日内提出异议。', true],
  ['三十日，其余内容不变', true],
  ['【已隐去1】验收后三十日', true],
  ['三十日（注：账期过长）', true],
  ['三十日。理由：账期过长。', true],
  ['三十日[依据：民法典第五百七十九条]', true],
  ['三十日。修改说明：账期过长。', true],
  ['该条款对甲方不利，应当修改为：三十日', true],
  ['三十日（新增）', true],
  ['方案一：三十日；方案二：六十日', true],
  ['三十日；或者：六十日', true],
  ['核实账期后填写', true],
  ['无需修改', false],
  ['无', false],
  ['无修改建议', false],
  ['保留该条款', false],
  ['该条款有效，可不作修改。', false],
]

test.each(remarks)('%j takes the place of no words of the contract', async (suggestedText, isListed) => {
  const report = makeReport([{ ...shorter, suggestedText }])
  expect(readPart(await reviewReportToAnnotatedDocxBuffer(report)).at(-1)).not.toContain('[-')
  const lines = readPart(await reviewReportToRevisedDocxBuffer(report))
  expect(lines).toContain(TEXT.replace('\n', '¶'))
  expect(lines.includes(`1. 账期过长：${suggestedText}`)).toBe(isListed)
})

test('a contract that changes another one is written like advice, and so is its new wording', () => {
  const [originalText, suggestedText] = ['将付款期限延长至九十日', '将付款期限延长至六十日']
  expect(readSuggestion({ originalText, suggestedText })).toBe(suggestedText)
})

test.each([
  '变更本合同须经双方书面同意。',
  '增加的费用由乙方承担。',
  '补充协议与本合同具有同等效力。',
  '第五条 乙方应明确告知甲方。',
  '核对无误后三十日内付款。',
  '该条件成就后三十日内付款。',
  '保留所有权的货物由乙方保管。',
  '九十日（建议零售价不变）',
])('%j is a wording, though it begins like advice', (suggestedText) =>
  expect(readSuggestion({ originalText: '', suggestedText })).toBe(suggestedText),
)

test('a clause that is to go keeps its number and its title, and says so', async () => {
  const [title = '', body = ''] = TEXT.split('\n')
  const sentences = body.split(/(?<=。)/)
  const report = makeReport(sentences.map((originalText) => ({ originalText, suggestedText: '删除' })))
  expect(readPart(await reviewReportToRevisedDocxBuffer(report))).toContain(`${title}¶（删除）`)
  const shorter = makeReport([{ originalText: sentences[0], suggestedText: '删除' }])
  expect(readPart(await reviewReportToRevisedDocxBuffer(shorter))).toContain(`${title}¶${sentences[1]}`)
})

test('a revised contract without any change says so', async () => {
  const lines = readPart(await reviewReportToRevisedDocxBuffer(makeReport([{ ...shorter, originalText: '六十日' }])))
  expect(lines.join()).toContain('条文与原合同相同')
  expect(lines.join()).not.toContain('已直接采纳')
})

test('the report counts what the lawyer kept and says who wrote it', async () => {
  const rule = { source: 'rule', title: '大小写金额不一致', analysis: '一\n二' } as const
  const report = makeReport([
    { userState: 'dismissed' },
    rule,
    { userState: 'edited', title: '<b>', suggestedText: '改' },
  ])
  const lines = readPart(await reviewReportToDocxBuffer(report))
  expect(lines.slice(1, 5)).toEqual([
    '采购合同.终稿.docx · 买卖合同 · 乙方立场 · 审查时间 2026-03-01 08:05 · 模型 m',
    '共提出 1 条审查意见。',
    '本报告未引用具体法条。',
    'AI 原始意见 1 条，律师修改 1 条，不采纳 1 条（未列入）。',
  ])
  expect(lines.slice(5)).toEqual([
    '1. [高风险] 大小写金额不一致（第二条 付款 · 规则校验）',
    '一¶二',
    '2. [高风险] &lt;b&gt;（第二条 付款）',
    '建议：改',
  ])
  const html = reviewReportToHtml(report)
  expect(html).toContain('<p>一<br>二</p>')
  expect(html).toContain('[高风险] &lt;b&gt;（第二条 付款）')
})

let target: string
beforeEach(() => {
  useTestDatabase()
  target = path.join(makeTestFolder(), '导出.docx')
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(dialog, 'showSaveDialog').mockImplementation(async () => ({ canceled: false, filePath: target }))
  return () => vi.restoreAllMocks()
})
const proposedName = () => vi.mocked(dialog.showSaveDialog).mock.lastCall?.at(-1)

test('a report without the contract still gives a report, and says why it gives no contract', async () => {
  const report = makeReport([shorter], { clauses: undefined })
  expect(await exportReviewReport(report, 'annotated')).toMatchObject({
    message: expect.stringContaining('无法生成批注版'),
  })
  expect(await exportReviewReport(report, 'revised')).toMatchObject({
    message: expect.stringContaining('无法生成修改稿'),
  })
  expect(fs.existsSync(target)).toBe(false)
  expect(await exportReviewReport(report, 'docx')).toEqual({ status: 'success', path: target })
  expect(proposedName()).toMatchObject({ defaultPath: '采购合同.终稿-审查报告.docx' })
})

test('a copy for others names no party, in its file name neither', async () => {
  setPreferences({ maskForceTerms: ['星海项目'], maskRedactTerms: ['底价表'] })
  const analysis = '保证人罗建平与青屿建材均未签字，林晓雯已付款，星海项目的底价表未附。'
  const report = makeReport([{ analysis }], { fileName: '青屿建材有限公司采购合同.docx' })
  expect(await exportReviewReport(report, 'anonymized')).toMatchObject({ status: 'success' })
  const text = readPart(fs.readFileSync(target)).join('\n')
  for (const name of ['青屿', '林晓雯', '罗建平', '星海', '底价表']) expect(text).not.toContain(name)
  expect(text).toContain('本件为匿名版')
  expect(proposedName()).toMatchObject({ defaultPath: '甲公司采购合同-匿名版.docx' })

  await exportReviewReport({ ...report, parties: [{ role: '丙方', name: '' }] }, 'anonymized')
  const warned = readPart(fs.readFileSync(target)).join('\n')
  expect(warned).toContain('没有认出丙方的名称')
  expect(warned).not.toContain('本件为匿名版')
})
