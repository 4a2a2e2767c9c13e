// Questions from several windows, and what they are about.

import { safeStorage } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import type { QaAnswer, QaEvent } from '../../shared/questions/lawQuestion'
import { setAiSettings } from '../ai/aiSettings'
import { listAiRecords, saveAiRecord } from '../ai/records'
import { event, say, sendPieces, startModelService } from '../ai/testService'
import { attachWorkflowAudit } from '../audit/workflowRuns'
import type { Task } from '../base/serve'
import { useTestDatabase } from '../database/testDatabase'
import { makeTestLaw, storeTestLaw } from '../library/testLaw'
import { answerLawQuestion, awaitLawQuestion } from './askLawQuestion'
import { countQaThread, deleteQaThread } from './qaThreads'

const SUFFICIENT = say('{"sufficient":true}')
const ANSWER = sendPieces([event('退还【材料1】。'), 'data: [DONE]\n\n'])
let db: ReturnType<typeof useTestDatabase>

beforeEach(() => {
  vi.spyOn(safeStorage, 'isEncryptionAvailable').mockReturnValue(false)
  db = useTestDatabase()
  attachWorkflowAudit(db)
  storeTestLaw(db, makeTestLaw('lease', '示例市租赁条例', [1, 2]))
  return () => vi.restoreAllMocks()
})

async function connect(replies: Parameters<typeof startModelService>[0]) {
  const service = await startModelService(replies)
  setAiSettings({ provider: 'custom', customBaseUrl: service.baseUrl, apiKey: 'k', model: 'm' })
  return service
}

function ask(asked: Partial<Parameters<typeof answerLawQuestion>[1]>) {
  const told: QaEvent[] = []
  const push = ((_name: string, news: QaEvent) => told.push(news)) as unknown as Task['push']
  const task = { signal: new AbortController().signal, push }
  return { told, run: answerLawQuestion(task, { question: '押金退不退', tier: 'fast', ...asked }) }
}

const readRuns = () => db.prepare('SELECT title, status, message FROM agent_runs ORDER BY started_at, rowid').all()

test('the next question ends the one before, but one that may not be asked does not', async () => {
  const service = await connect([() => {}, say('{"keywords":["内容"]}'), SUFFICIENT, ANSWER])
  const first = ask({})
  await vi.waitFor(() => expect(service.asked).toHaveLength(1), 10_000)
  const blank = ask({ question: ' ' })
  expect(await blank.run).toBe(true)
  expect(blank.told).toEqual([{ kind: 'error', message: '请输入问题' }])

  const second = ask({ question: '租赁条例怎么说' })
  expect(await first.run).toBe(false)
  expect(await second.run).toBe(true)
  expect(first.told.every(({ kind }) => kind === 'stage')).toBe(true)
  expect(second.told.at(-1)).toMatchObject({ kind: 'done', answer: { sources: [{ cited: true }, { cited: false }] } })
  expect(readRuns()).toEqual([
    { title: '押金退不退', status: 'canceled', message: '' },
    { title: '租赁条例怎么说', status: 'done', message: '引用 1 条材料' },
  ])
})

test('beside an article its earlier text is a material of its own', async () => {
  const law = makeTestLaw('company', '中华人民共和国公司法', [1])
  for (const [date, text] of [
    ['2018-10-26', '股东不得滥用权利。'],
    ['2023-12-29', '公司股东不得滥用股东权利。'],
  ] as const) {
    const articles = law.articles.map((article) => ({ ...article, text }))
    storeTestLaw(db, { ...law, articles, promulgationDate: date, effectiveDate: date })
  }
  await connect([SUFFICIENT, ANSWER])
  const { run, told } = ask({ articleId: 'company-0001', question: '旧公司法第一条怎么写的？' })
  await run
  const excerpts = ['公司股东不得滥用股东权利。', expect.stringMatching(/^股东不得滥用权利。/)]
  expect(told.at(-1)).toMatchObject({ answer: { sources: excerpts.map((excerpt) => ({ excerpt })) } })
})

test('an article and a file that are asked about come first, and stand in the question once', async () => {
  const replies = [say('{"keywords":["内容"]}'), SUFFICIENT, ANSWER]
  await connect([...replies, ...replies])
  const attachment = { name: '租约.docx', text: ` ${'约'.repeat(6001)} ` }
  const about = { articleId: 'lease-0002', attachment }
  const answerOf = async ({ run, told }: ReturnType<typeof ask>): Promise<QaAnswer | undefined> => {
    await run
    const last = told.at(-1)
    return last?.kind === 'done' ? last.answer : undefined
  }
  const answer = await answerOf(ask(about))
  expect(answer?.question).toBe('关于附件《租约.docx》：关于《示例市租赁条例》第二条：押金退不退')
  expect(answer?.sources.map(({ targetId }) => targetId)).toEqual(['lease-0002', 'attachment:租约.docx', 'lease-0001'])
  expect(answer?.sources[1]).toMatchObject({ label: expect.stringContaining('后文未读'), excerpt: '约'.repeat(6000) })
  expect((await answerOf(ask({ ...about, question: answer?.question })))?.question).toBe(answer?.question)
})

test('an answer is stored with its talk and article, and a page that comes later hears of it', async () => {
  await connect([say('{"keywords":["内容"]}'), SUFFICIENT, ANSWER])
  const options = { questionId: 'q', threadId: 'qa-1' }
  const { told, run } = ask({ articleId: 'lease-0002', options })
  const later = vi.waitFor(async () => {
    const end = await awaitLawQuestion('q')
    expect(end).not.toBeNull()
    return end
  })
  await run
  const [record] = listAiRecords(db, 'qa')
  expect(record?.payload).toMatchObject({ threadId: 'qa-1', articleId: 'lease-0002', answer: '退还【材料1】。' })
  expect(told.at(-1)).toEqual({ kind: 'done', answer: record?.payload, recordId: record?.id })
  expect(await later).toEqual(told.at(-1))
  expect(awaitLawQuestion('another')).toBeNull()
})

test.each([
  ['amended', '已被修改'],
  ['pending', '尚未生效'],
])('an article of a law that is %s goes to the model as such', async (status, label) => {
  for (const table of ['laws', 'articles']) db.prepare(`UPDATE ${table} SET status = ?`).run(status)
  const service = await connect([say('{"keywords":["内容"]}'), SUFFICIENT, ANSWER])
  const { told, run } = ask({ articleId: 'lease-0002' })
  await run
  expect(JSON.stringify(service.asked.at(-1)?.body)).toContain(`【材料1】《示例市租赁条例》第二条（${label}）`)
  expect(told.at(-1)).toMatchObject({ answer: { question: '关于《示例市租赁条例》第二条：押金退不退' } })
})

test('an answer that can’t be stored is told all the same', async () => {
  await connect([say('{"keywords":["内容"]}'), SUFFICIENT, ANSWER])
  db.exec('DROP TABLE ai_records')
  const { told, run } = ask({})
  expect(await run).toBe(true)
  expect(told.at(-1)).toEqual({ kind: 'done', answer: expect.objectContaining({ answer: '退还【材料1】。' }) })
})

test('a deleted talk is gone with all its answers', () => {
  const first = saveAiRecord(db, 'qa', '一', { threadId: 'qa-1' })
  saveAiRecord(db, 'qa', '二', { threadId: 'qa-1' })
  const alone = saveAiRecord(db, 'qa', '三', {})
  saveAiRecord(db, 'qa', '四', { threadId: first.id })
  expect(countQaThread(db, 'qa-1')).toBe(2)
  deleteQaThread(db, 'qa-1')
  deleteQaThread(db, alone.id)
  expect(db.prepare('SELECT title FROM ai_records').pluck().all()).toEqual(['四'])
})
