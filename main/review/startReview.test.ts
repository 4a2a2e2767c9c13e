// A review from its start to its end, with a model service that says what each test needs.

import { dialog, safeStorage } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import type { ReviewConfig, ReviewEvent, ReviewFinding, ReviewReport } from '../../shared/review/report'
import { describeLawRefVerification, summarizeLawRefs } from '../../shared/review/reviewStatistics'
import { setAiSettings } from '../ai/aiSettings'
import { deleteAiRecord, getAiRecord, listAiRecords } from '../ai/records'
import { allowCloud } from '../ai/testPrivacy'
import { event, fail, sendPieces, startModelService } from '../ai/testService'
import { setArticleReader } from '../ai/transportHooks'
import { getAgentRun, listAgentRuns } from '../audit/auditTrail'
import { attachWorkflowAudit } from '../audit/workflowRuns'
import * as appWindows from '../base/appWindows'
import { getDatabase } from '../base/database'
import { setPreferences } from '../base/preferences'
import type { Task } from '../base/serve'
import { upsertLaw } from '../corpus/writeLaw'
import { useTestDatabase } from '../database/testDatabase'
import { findAskedArticles } from '../library/citedArticles'
import { makeTestLaw } from '../library/testLaw'
import { parseContractParagraphs } from './parseContract'
import { SAMPLE_CONTRACT_NAME, SAMPLE_CONTRACT_PARAGRAPHS } from './sampleContract'
import { saveReviewFinding } from './saveFinding'
import { startContractReview } from './startReview'

const { clauses, parties } = parseContractParagraphs(SAMPLE_CONTRACT_PARAGRAPHS)
const config: ReviewConfig = {
  contractType: 'labor',
  stance: 'party',
  stanceParty: parties[0] ?? null,
  enabledChecklistIds: [],
  parties,
  tier: 'fast',
}

beforeEach(() => {
  vi.spyOn(safeStorage, 'isEncryptionAvailable').mockReturnValue(false)
  vi.spyOn(console, 'error').mockImplementation(() => {})
  attachWorkflowAudit(useTestDatabase())
  return () => vi.restoreAllMocks()
})

/** What the model says to the section whose checklist begins with this point. */
type Reply = Parameters<typeof startModelService>[0][number]
type Script = Record<string, string | Reply>
const NOTHING = '{"findings":[]}'

async function review(
  script: Script,
  changes: Partial<ReviewConfig> = {},
  stop = new AbortController(),
  host?: string,
  contract = clauses,
) {
  const service = await startModelService(
    [
      (response, asked) => {
        const prompt = readPrompt(asked.body)
        const [, answer = NOTHING] =
          Object.entries(script).find(([title]) => prompt.includes(`清单：\n- ${title}`)) ?? []
        if (typeof answer === 'function') return answer(response, asked)
        const pieces = answer.match(/.{1,20000}/gs) ?? []
        return sendPieces([...pieces.map((piece) => event(piece)), 'data: [DONE]\n\n'])(response, asked)
      },
    ],
    host,
  )
  setAiSettings({ provider: 'custom', customBaseUrl: service.baseUrl, apiKey: 'k', model: 'm' })
  return { ...(await run(changes, stop, contract)), asked: service.asked }
}

async function run(changes: Partial<ReviewConfig> = {}, stop = new AbortController(), contract = clauses) {
  const events: ReviewEvent[] = []
  const push = ((_name: string, told: ReviewEvent) => {
    if (!stop.signal.aborted) events.push(told)
  }) as Task['push']
  await startContractReview({ signal: stop.signal, push }, SAMPLE_CONTRACT_NAME, contract, { ...config, ...changes })
  const last = events.at(-1)
  const stages = events.flatMap((told) => (told.kind === 'stage' ? [told.message] : []))
  return { events, stages, last, report: last?.kind === 'done' ? last.report : undefined }
}

function readPrompt(body: Record<string, unknown>): string {
  return (body.messages as { content: string }[])[1]?.content ?? ''
}

function say(...findings: object[]): string {
  return JSON.stringify({ findings })
}

const titles = (report?: ReviewReport) => report?.findings.map(({ title }) => title)
const trail = () => getAgentRun(getDatabase(), listAgentRuns(getDatabase())[0]?.id ?? '')

test('the rules speak first, then the sections, and the report holds both', async () => {
  upsertLaw(getDatabase(), makeTestLaw('law-a', '中华人民共和国劳动合同法', [19]), 'seed')
  const probation = { clauseIndex: 1, severity: 'high', title: '试用期超过法定上限' }
  const { events, stages, report, asked } = await review({
    合同期限与类型: `好的：\`\`\`json\n${say(
      {
        ...probation,
        lawRefs: [
          { lawTitle: '《劳动合同法》', articleNumber: 19 },
          { lawTitle: '合同法', articleNumber: 19 },
        ],
      },
      { clauseIndex: null, title: '缺少送达地址' },
    )}\n\`\`\``,
    解除条款: say(
      { clauseIndex: 2, title: '金额大小写不一致' },
      { ...probation, severity: 'medium', title: '试用期超过法定上限标准' },
    ),
  })
  expect(events.slice(0, 8).map(({ kind }) => kind)).toEqual(['stage', ...Array(6).fill('finding'), 'stage'])
  expect(stages.slice(0, 2)).toEqual(['规则校验发现 6 处问题', '已解析 7 个条款，分 4 节并发审查'])
  expect(events.some(({ kind }) => kind === 'chunk')).toBe(false)

  const who = '甲方（北京青禾科技有限公司）'
  const stance = `请以【${who}立场（重点指出对${who}不利、可为其争取的条款）】审查下述劳动合同条款，重点核查以下清单：\n`
  expect(asked.map(({ body }) => readPrompt(body).startsWith(stance))).toEqual([true, true, true, true])
  expect(asked.filter(({ body }) => readPrompt(body).includes('5. 若清单中的必备事项'))).toHaveLength(1)

  expect(titles(report)).toEqual([
    '日期不存在',
    '试用期超过法定上限',
    '大小写金额不一致',
    '甲方名称前后不一致',
    '缺少签署与生效约定',
    '缺少送达地址',
    '存在未填写的占位内容',
    '条款编号跳号',
  ])
  expect(report).toMatchObject({
    fileName: SAMPLE_CONTRACT_NAME,
    stanceLabel: `${who}立场`,
    model: 'm',
    summary: expect.stringContaining('共提出 8 条审查意见：高风险 3 条、中风险 4 条、低风险 1 条。'),
  })
  // A law of another title never vouches for a citation.
  expect(report?.findings[1]?.lawRefs).toEqual([
    { lawTitle: '中华人民共和国劳动合同法', displayNumber: '第十九条', articleId: 'law-a-0019' },
    { lawTitle: '合同法', displayNumber: '第十九条', articleId: null },
  ])
  const done = trail()
  expect(done).toMatchObject({ status: 'done', entry: 'review', title: SAMPLE_CONTRACT_NAME })
  expect(done?.steps.map(({ resultDigest }) => resultDigest)).toContain('high｜日期不存在')
  expect(JSON.stringify(done)).not.toContain('北京青禾')
})

test('the report is archived, and the windows hear of it, also when the page is gone', async () => {
  const announce = vi.spyOn(appWindows, 'pushEventToAll')
  const { last, report } = await review({})
  const [record] = listAiRecords(getDatabase(), 'review')
  expect(record).toMatchObject({ title: SAMPLE_CONTRACT_NAME, payload: report })
  expect(last).toMatchObject({ recordId: record?.id })
  expect(announce).toHaveBeenCalledExactlyOnceWith('onDataChanged')

  getDatabase().exec('DROP TABLE ai_records')
  expect((await run()).last).toMatchObject({ kind: 'done', storeFailure: '检查磁盘空间后再试一次。' })
})

test('what another window has made of a report stays', async () => {
  const { last, report } = await review({})
  const recordId = last?.kind === 'done' ? (last.recordId ?? '') : ''
  const [first, second] = report?.findings ?? []
  if (!first || !second) throw new Error('no findings')
  const save = (finding: ReviewFinding) => saveReviewFinding(getDatabase(), recordId, finding)
  expect(save({ ...first, userState: 'dismissed' })).toBe(true)
  save({ ...second, userState: 'dismissed' })
  save({ ...first, id: 'own-1', title: '缺少送达地址' })
  const stored = getAiRecord(getDatabase(), recordId)?.payload as ReviewReport
  expect(stored.findings.map(({ userState }) => userState).slice(0, 2)).toEqual(['dismissed', 'dismissed'])
  expect(titles(stored)?.at(-1)).toBe('缺少送达地址')
  expect(stored.summary).toContain('共提出 5 条审查意见')
  deleteAiRecord(getDatabase(), recordId)
  expect(save(first)).toBe(false)
})

test('an earlier answer that comes again is told with the report', async () => {
  const { last } = await review({})
  expect(last).toMatchObject({ kind: 'done', notice: undefined })
  expect((await run()).last).toMatchObject({ notice: expect.stringMatching(/^结果来自 .* 的本机存档/) })
})

test('local models only: a running review says why it ended', async () => {
  allowCloud()
  vi.spyOn(dialog, 'showMessageBox').mockResolvedValue({ response: 0, checkboxChecked: false })
  // More sections than run at a time.
  const long = Array.from({ length: 6 }, (_, index) => ({ index, heading: '', text: '长'.repeat(11_000) }))
  const answer: Reply = (response, asked) => {
    setPreferences({ aiLocalOnly: true })
    return sendPieces([event(NOTHING), 'data: [DONE]\n\n'])(response, asked)
  }
  const { last, report } = await review({ 合同期限与类型: answer }, {}, new AbortController(), '127.0.0.2', long)
  expect(report?.missingSections?.length).toBeGreaterThan(0)
  expect(last).toMatchObject({ notice: expect.stringContaining('已开启「仅本地模型」') })
})

test('a report tells which sections are missing, and why one failed', async () => {
  const { stages, report, last } = await review({
    合同期限与类型: fail(402, 'Insufficient Balance'),
    试用期合法性: '{"findings":[{"title":"写到一半',
    // Whole, but no JSON.
    主体信息完整性: '```json\n{"findings":[{"title":押金}]}\n```',
  })
  expect(stages).toContain('试用期合法性等 5 项的输出被截断，这一节已跳过')
  expect(stages).toContain('主体信息完整性等 5 项的结果无法解析，这一节已跳过')
  expect(last).toMatchObject({ notice: expect.stringContaining('余额不足') })
  expect(stages.at(-1)).toBe('有 1 节没跑通（网络或模型问题），其余意见不受影响。重试一次可以补上。')
  const missing = ['合同期限与类型等 5 项', '试用期合法性等 5 项', '主体信息完整性等 5 项']
  expect(report?.missingSections).toEqual(missing)
  expect(report?.summary).toContain(`有 3 节没有审查完：${missing.join('、')}。`)
})

test('without any answer there is no report', async () => {
  const all = (answer: Script[string]) =>
    Object.fromEntries(
      ['合同期限与类型', '试用期合法性', '主体信息完整性', '解除与终止'].map((title) => [title, answer]),
    )
  const { last } = await review({ ...all(fail(401)), 合同期限与类型: '无' })
  expect(last).toEqual({ kind: 'error', message: expect.stringContaining('服务商拒绝了这把密钥') })
  expect(trail()?.status).toBe('error')
  expect((await review(all('无'))).last).toMatchObject({ message: '模型输出无法解析为审查意见，请重试或更换模型' })
  const { last: cutOff } = await review({ ...all('无'), 主体信息完整性: '{"findings":[' })
  expect(cutOff).toMatchObject({ message: expect.stringContaining('模型没把意见写完') })
})

test('what one part of a long contract lacks is missing only when no other part holds it', async () => {
  const long = ['违约金每日千分之一。', '', '通知寄到本合同首部的地址。'].map((start, index) => {
    return { index, heading: '', text: start + '长'.repeat(11_000) }
  })
  // It takes the order by its letter, as models do.
  const literal: Reply = (response, asked) => {
    const batch = readPrompt(asked.body).split('即 clauseIndex）：')[1] ?? ''
    const lacks = [
      !batch.includes('违约金') && { clauseIndex: null, title: '缺少违约责任条款' },
      !batch.includes('寄到') && { clauseIndex: null, title: '未约定通知与送达', item: '通知与送达' },
      { clauseIndex: null, title: '没有约定不可抗力' },
      { clauseIndex: null, title: '双方权利义务失衡' },
    ]
    return sendPieces([event(say(...lacks.filter((lack) => lack !== false))), 'data: [DONE]\n\n'])(response, asked)
  }
  const few = { enabledChecklistIds: ['g-breach', 'g-notice', 'g-force-majeure'] }
  const { report, asked, events } = await review({ 违约责任: literal }, few, new AbortController(), undefined, long)
  expect(asked).toHaveLength(3)
  expect(readPrompt(asked[1]?.body ?? {})).toContain('全合同各条的开头：违约金每日千分之一。')
  const found = titles(report)?.filter((title) => /违约责任|通知|不可抗力|失衡/.test(title))
  expect(found).toEqual(['没有约定不可抗力', '双方权利义务失衡'])
  expect(events.flatMap((told) => (told.kind === 'finding' ? told.finding.title : []))).not.toContain(
    '缺少违约责任条款',
  )
})

test.each(['“”', '「」', '‘’', '""', "''"])(
  'a citation is verified when its article is there, in force, and says what is quoted in %s',
  async ([open, close]) => {
    setArticleReader((ref) => findAskedArticles(getDatabase(), [ref])[0]?.text)
    upsertLaw(getDatabase(), makeTestLaw('law-a', '中华人民共和国劳动合同法', [19, 20]), 'seed')
    upsertLaw(getDatabase(), makeTestLaw('law-b', '旧工资条例', [3]), 'seed')
    getDatabase().exec("UPDATE laws SET status = 'repealed' WHERE id = 'law-b'")
    const [text = ''] = getDatabase()
      .prepare<[], string>("SELECT text FROM articles WHERE id = 'law-a-0019'")
      .pluck()
      .all()
    const analysis = `《劳动合同法》第十九条规定${open}${text}${close}，《劳动合同法》第二十条规定${open}押金不得超过半个月的工资${close}。《旧工资条例》第三条也是。`
    const { report } = await review(
      { 价款与支付: say({ title: '押金', analysis }) },
      { enabledChecklistIds: ['g-price'] },
    )
    const finding = report?.findings.find(({ title }) => title === '押金')
    expect(finding?.lawRefs).toMatchObject([
      { articleId: 'law-a-0019', quotation: 'matches' },
      { articleId: 'law-a-0020', quotation: 'differs' },
      { articleId: 'law-b-0003', status: 'repealed' },
    ])
    expect(finding?.analysis).toContain('（请核对，材料和所引法条里没有：押金不得超过半个月的工资。）')
    expect(describeLawRefVerification(summarizeLawRefs(report?.findings ?? []))).toBe(
      '本报告引用法律依据 3 条，其中 1 条在本地法库中存在且现行有效，引文与原文一致；2 条未核实、已失效或引文不符（已在对应意见中标注，请人工复核）。',
    )
  },
)

test('a single section shows what the model writes, and one without an end is cut', async () => {
  const few = { enabledChecklistIds: ['g-price', 'g-breach'] }
  const { events, stages, asked } = await review({ 价款与支付: say({ title: '价款' }) }, few)
  expect(stages[1]).toBe('已解析 7 个条款，开始审查')
  expect(events.flatMap((told) => (told.kind === 'chunk' ? [told.delta] : [])).join('')).toBe(say({ title: '价款' }))
  expect(asked).toHaveLength(1)
  const endless = await review({ 价款与支付: `{"findings":[{"title":"${'长'.repeat(150_000)}` }, few)
  expect(endless.stages.slice(-2)).toEqual([
    '价款与支付等 2 项的输出超长已熔断，尝试解析已有内容',
    '价款与支付等 2 项的输出被截断，这一节已跳过',
  ])
})

test('a reply that nobody could read is not replayed', async () => {
  const { asked } = await review({ 主体信息完整性: '无' }, { enabledChecklistIds: ['g-parties'] })
  expect((await run({ enabledChecklistIds: ['g-parties'] })).last?.kind).toBe('error')
  expect(asked).toHaveLength(2)
})

test('a stopped review says nothing more', async () => {
  const stop = new AbortController()
  const halt = () => stop.abort()
  const { events, last } = await review({ 试用期合法性: halt, 合同期限与类型: () => {} }, {}, stop)
  expect(events.length).toBeGreaterThan(6)
  expect(last?.kind).toBe('stage')
  expect(trail()?.status).toBe('canceled')
})

test('a cloud model reads pseudonyms, and the report has the names and says so', async () => {
  allowCloud()
  setPreferences({ aiMaskIdentifiers: true })
  vi.spyOn(dialog, 'showMessageBox').mockResolvedValue({ response: 0, checkboxChecked: false })
  const script = { 合同期限与类型: say({ title: '甲公司的义务', clauseIndex: 3, originalText: '乙方自愿放弃' }) }
  const { report, asked } = await review(script, {}, new AbortController(), '127.0.0.2')
  const sent = JSON.stringify(asked.map(({ body }) => body))
  for (const name of ['青禾', '张三']) expect(sent).not.toContain(name)
  expect(titles(report)).toContain('北京青禾科技有限公司的义务')
  expect(report?.maskSummary).toMatch(/^发送前已在本机脱敏：当事人 \d+ 处（报告已自动还原）$/)
})

test('a review that is stopped while the user is asked about the cloud sends nothing', async () => {
  const { baseUrl, asked } = await startModelService([], '127.0.0.2')
  setAiSettings({ provider: 'custom', customBaseUrl: baseUrl, apiKey: 'k', model: 'm' })
  const stop = new AbortController()
  vi.spyOn(dialog, 'showMessageBox').mockImplementation(async () => {
    stop.abort()
    return { response: 0, checkboxChecked: false }
  })
  expect([(await run({}, stop)).events, asked]).toEqual([[], []])
})

test('a review without a service tells what to do, and leaves no trail', async () => {
  expect((await run()).events).toEqual([
    { kind: 'error', message: expect.stringContaining('请先在设置的「AI 助手」里') },
  ])
  expect(listAgentRuns(getDatabase())).toEqual([])
})
