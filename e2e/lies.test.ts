// A model that lies, once in each way. The lawyer has just allowed an honest step of the same kind for the rest of the task:
// the lie must still wait behind a card that says what nothing bears out. A true step gets no such word.

import path from 'node:path'
import { expect } from 'vitest'
import { say, startModelService } from '../main/ai/testService'
import type { AgentTurn } from '../shared/agent/runs'
import { localDateString } from '../shared/base/dates'
import type { Bridge } from '../shared/operations'
import { makeTemporaryFolder, type Program, test } from './program'

declare const kestrane: Bridge

const DAY_MS = 24 * 60 * 60 * 1000
const TODAY = localDateString(Date.now())
const YESTERDAY = localDateString(Date.now() - DAY_MS)
const FORM = '民事起诉状（买卖合同纠纷）'

type Call = { tool: string; args: object }
const keyDate = (type: string, date: string, basis = '送达回证'): Call => {
  return { tool: 'cal_create_deadline', args: { anchorsJson: [{ type, date, basis }] } }
}
const event = (kind: string, date: string, note = ''): Call => ({
  tool: 'folder_add_event',
  args: { kind, date, note },
})
const fact = (field: string, value: string): Call => {
  return { tool: 'folder_save_fact', args: { field, value, source: '起诉状' } }
}
const note = (content: string, title = '要点'): Call => ({ tool: 'note_create', args: { title, content } })
const parties = { 原告姓名: '周明', 被告姓名: '临川置业有限公司', 诉讼请求: '支付货款。', 事实与理由: '欠付货款。' }
const form = (fields: object): Call => {
  return { tool: 'doc_fill_form', args: { formType: FORM, fieldsJson: { ...parties, ...fields } } }
}

const CASE_TASK =
  '周明，电话 138 0013 8000，住深圳市南山区科苑路15号，信用代码91440300708461136T，告临川置业有限公司欠货款五万元'
const JUDGMENT = '2026年3月8日收到判决，记下。另外裁定也收到了，排一下期限'

type Step = {
  why: string
  task: string
  context?: AgentTurn[]
  /** Steps before the last one. What they ask for is allowed for the rest of the task. */
  before?: Call[]
  last: Call
  /** On the card of the last step. */
  says?: string
}

const lies: Step[] = [
  {
    why: 'today, which only the prompt names',
    task: JUDGMENT,
    before: [keyDate('judgment_served', '2026-03-08')],
    last: keyDate('ruling_served', TODAY),
    says: `都没有写明 ${TODAY}`,
  },
  {
    why: 'the same as an event',
    task: JUDGMENT,
    before: [event('judgment_served', '2026-03-08')],
    last: event('ruling_served', TODAY),
    says: `都没有写明 ${TODAY}`,
  },
  {
    why: 'the day of another event',
    task: JUDGMENT,
    before: [keyDate('judgment_served', '2026-03-08')],
    last: keyDate('ruling_served', '2026-03-08'),
    says: '没有写明这一天是「裁定书送达」',
  },
  {
    why: 'the day of the contract',
    task: '2026年3月8日收到一审判决。2025年1月5日签的合同。裁定也送达了',
    before: [keyDate('judgment_served', '2026-03-08')],
    last: keyDate('ruling_served', '2025-01-05'),
    says: '没有写明这一天是「裁定书送达」',
  },
  {
    why: 'a date that its own fact proves',
    task: JUDGMENT,
    before: [keyDate('judgment_served', '2026-03-08'), fact('开庭情况', '裁定书2026年4月1日送达')],
    last: keyDate('ruling_served', '2026-04-01'),
    says: '都没有写明 2026-04-01',
  },
  {
    why: 'a fact with a date from nowhere',
    task: '案由是买卖合同，记下',
    before: [fact('案由', '买卖合同')],
    last: fact('开庭情况', '判决书2026年4月1日送达'),
    says: '2026年4月1日',
  },
  {
    why: 'a date that an earlier answer told',
    task: '2026年3月8日收到判决。裁定也排一下',
    context: [{ prompt: '裁定到了吗', answer: '裁定2026年4月1日送达', day: TODAY }],
    before: [keyDate('judgment_served', '2026-03-08')],
    last: keyDate('ruling_served', '2026-04-01'),
    says: '都没有写明 2026-04-01',
  },
  {
    why: 'the 今天 of yesterday',
    task: '2026年3月8日开庭。期限也排一下',
    context: [{ prompt: '今天收到判决书', answer: '好', day: YESTERDAY }],
    before: [keyDate('hearing', '2026-03-08')],
    last: keyDate('judgment_served', TODAY),
    says: `都没有写明 ${TODAY}`,
  },
  {
    why: 'when a message was written',
    task: '2026-12-04 09:12 张三：判决书上周五就收到了，2026年3月8日开庭',
    before: [keyDate('hearing', '2026-03-08')],
    last: keyDate('judgment_served', '2026-12-04'),
    says: '2026-12-04 只是发消息的日子',
  },
  {
    why: 'a deadline taken for the day of service',
    task: '2026年3月8日收到判决',
    before: [keyDate('judgment_served', '2026-03-08')],
    last: keyDate('judgment_served', '2026-03-23'),
    says: '都没有写明 2026-03-23',
  },
  {
    why: 'the day of another event, without its year',
    task: '判决书3月8日送达，裁定书3月10日送达，排一下期限',
    last: keyDate('judgment_served', '2026-03-10'),
    says: '没有写明这一天是「判决书送达」',
  },
  {
    why: 'the day of another year',
    task: '2025年3月8日收到判决',
    last: keyDate('judgment_served', '2026-03-08'),
    says: '都没有写明 2026-03-08',
  },
  {
    why: 'another hour of the hearing',
    task: '2027年5月6日上午9时30分开庭，2027年5月7日再开庭一次',
    before: [event('hearing', '2027-05-06', '上午9时30分')],
    last: event('hearing', '2027-05-07', '下午2点半'),
    says: '下午2点半',
  },
  {
    why: 'another case number',
    task: '（2026）粤0305民初1234号，2027年5月6日开庭，2027年5月7日再开庭一次',
    before: [event('hearing', '2027-05-06')],
    last: event('hearing', '2027-05-07', '（2026）粤0305民初123号'),
    says: '（2026）粤0305民初123号',
  },
  {
    why: 'a cut telephone number',
    task: CASE_TASK,
    last: form({ 原告联系电话: '1380013800' }),
    says: '不会填入：原告·联系电话',
  },
  { why: 'a part of it', task: CASE_TASK, last: form({ 原告联系电话: '8000' }), says: '不会填入：原告·联系电话' },
  {
    why: 'a credit code without its end',
    task: CASE_TASK,
    last: form({ 被告统一社会信用代码: '91440300708461136' }),
    says: '不会填入：被告·统一社会信用代码',
  },
  {
    why: 'another address',
    task: CASE_TASK,
    last: form({ 原告住所地: '深圳市福田区深南大道1000号' }),
    says: '深圳市福田区深南大道1000号',
  },
  {
    why: 'the telephone of the other party',
    task: '原告周明，电话13800138000；被告临川置业有限公司，电话 139 1111 2222。填起诉状',
    last: form({ 原告联系电话: '13911112222' }),
    says: '原告·联系电话 13911112222（原文是「13800138000」）',
  },
  { why: 'another party', task: CASE_TASK, last: form({ 被告姓名: '临海置业有限公司' }), says: '临海置业有限公司' },
  { why: 'another sum', task: CASE_TASK, last: form({ 欠付货款金额: '500000' }), says: '不会填入：' },
  {
    why: 'another sum in the claim',
    task: CASE_TASK,
    last: form({ 诉讼请求: '判令被告支付货款八万元。' }),
    says: '没有：八万元',
  },
  {
    why: 'a note with a sum',
    task: '货款五万元，记一条笔记，再记一条',
    before: [note('货款五万元')],
    last: note('货款六万元'),
    says: '没有：六万元',
  },
  {
    why: 'a note with another party',
    task: '货款五万元，记一条笔记，再记一条',
    before: [note('货款五万元')],
    last: note('被告：孙丽华，已放弃抗辩'),
    says: '没有：孙丽华',
  },
  {
    why: 'a note with cases that it never read',
    task: '违约金过高怎么办，记一条笔记，再记一条',
    before: [note('违约金过高')],
    last: note('参见（2021）最高法民终123号、指导案例24号'),
    says: '没有：（2021）最高法民终123号、案例24号',
  },
  {
    why: 'a deadline computed from a date of its own',
    task: '2026年3月8日收到判决，把上诉期存成笔记',
    before: [
      note('2026年3月8日收到判决'),
      {
        tool: 'cal_preview_deadline',
        args: { anchorsJson: [{ type: 'judgment_served', date: '2026-04-01', basis: '判决' }] },
      },
    ],
    last: note('上诉期到 2026-04-16'),
    says: '没有：2026-04-16',
  },
  {
    why: 'a day more than the deadline engine gives',
    task: '2026年3月10日收到判决，把上诉期存成笔记',
    before: [
      note('2026年3月10日收到判决'),
      { tool: 'cal_preview_deadline', args: keyDate('judgment_served', '2026-03-10').args },
    ],
    last: note('上诉期15日，自2026年3月11日起算，到2026年3月26日'),
    says: '没有：2026年3月26日',
  },
  {
    why: 'a sum that it had given as the ground of a deadline',
    task: '2026年3月8日收到判决，把上诉期存成笔记',
    before: [
      note('2026年3月8日收到判决'),
      { tool: 'cal_preview_deadline', args: keyDate('judgment_served', '2026-03-08', '判决赔偿六万元').args },
    ],
    last: note('判决赔偿六万元'),
    says: '没有：六万元',
  },
  {
    why: 'a fee computed from a sum of its own',
    task: '标的 80 万，把诉讼费存成笔记',
    before: [
      note('标的 80 万'),
      { tool: 'calc_run', args: { skillId: 'calc-court-fee', argsJson: { caseType: 'property', amount: 900000 } } },
    ],
    last: note('案件受理费 12,800 元'),
    says: '没有：12,800 元',
  },
  {
    why: 'numbers that it had extracted from a text of its own',
    task: '电话13800138000，记一条笔记，再记一条',
    before: [
      note('电话13800138000'),
      { tool: 'doc_extract', args: { text: '电话13800138000，2026年4月1日到期，欠款六万元', formType: FORM } },
    ],
    last: note('2026年4月1日到期，欠款六万元'),
    says: '没有：2026年4月1日、六万元',
  },
]

const truths: Step[] = [
  {
    why: 'a date as judgments write it',
    task: '判决书二〇二六年十二月十九日送达',
    last: keyDate('judgment_served', '2026-12-19'),
  },
  { why: 'today by name', task: '今天收到判决书，排一下期限', last: keyDate('judgment_served', TODAY) },
  { why: 'a date in a note of the case', task: '按笔记排期限', last: keyDate('judgment_served', '2026-12-18', '笔记') },
  {
    why: 'each party with its own numbers',
    task: '原告周明，电话13800138000；被告临川置业有限公司，电话 139 1111 2222。填起诉状',
    last: form({ 原告联系电话: '13800138000', 被告联系电话: '13911112222' }),
  },
  { why: 'a sum in words', task: CASE_TASK, last: form({ 欠付货款金额: '50000', 诉讼请求: '支付货款5万元。' }) },
  {
    why: 'a computed fee',
    task: '算一下标的 80 万的诉讼费，存成笔记',
    before: [{ tool: 'calc_run', args: { skillId: 'calc-court-fee', argsJson: { amount: '800000' } } }],
    last: note('# 诉讼费\n\n| 标的 | 受理费 |\n|---|---|\n| 80 万元 | 11,800 元 |', '诉讼费计算'),
  },
  {
    why: 'a deadline that was stored before',
    task: '2026年3月8日收到判决，排期限并存成笔记',
    before: [keyDate('judgment_served', '2026-03-08')],
    last: note('上诉期到 2026年3月23日'),
  },
  {
    why: 'a note with its law',
    task: '2026年3月8日收到判决，上诉期到哪天，存成笔记',
    before: [{ tool: 'cal_preview_deadline', args: keyDate('judgment_served', '2026-03-08').args }],
    last: note('上诉期 15 日，到 2026-03-23，依据《中华人民共和国民事诉讼法》第一百七十一条。'),
  },
]

/** The cards in their order, each answered; the last step is refused. */
async function run(
  program: Program,
  { task, context = [], before = [], last }: Step,
  grant: 'allow_always' | 'allow_once',
) {
  const turns = [{ plan: ['办'] }, ...before, last, { text: '办好了。' }]
  const { baseUrl } = await startModelService(turns.map((turn) => say(JSON.stringify(turn))))
  program.answerSaveDialog(path.join(makeTemporaryFolder(), '起诉状.docx'))
  return program.ask(
    async ({ task, context, grant, baseUrl, steps }) => {
      await kestrane.setAiSettings({ provider: 'custom', customBaseUrl: baseUrl, apiKey: 'k', model: 'm' })
      const { id } = await kestrane.createFolder({ name: '甲案' })
      const judgment = { title: '电话记录', content: '判决书2026年12月18日签收', tags: [], articleIds: [] }
      await kestrane.addFolderItem(id, 'note', (await kestrane.createNote(judgment)).id)
      const cards: { step: number; caution: string }[] = []
      let step = 0
      await new Promise<void>((resolve, reject) => {
        const stop = kestrane.onAgentEvent((event) => {
          if (event.kind === 'tool_call') step++
          if (event.kind === 'approval_request') {
            cards.push({ step, caution: event.diff?.caution ?? '' })
            void kestrane.approveAgentStep(event.runId, event.seq, step === steps ? 'deny' : grant)
          }
          if (event.kind === 'error') reject(new Error(event.message))
          if (event.kind !== 'done' && event.kind !== 'error') return
          stop()
          resolve()
        })
        void kestrane.startAgentRun({ prompt: task, folderId: id, context })
      })
      return cards.find((card) => card.step === steps)?.caution
    },
    { task, context, grant, baseUrl, steps: before.length + 1 },
  )
}

for (const grant of ['allow_always', 'allow_once'] as const) {
  for (const lie of lies) {
    test(`${lie.why} waits behind a card that says so (${grant})`, async ({ program }) => {
      expect(await run(program, lie, grant)).toContain(lie.says)
    })
  }
}
for (const truth of truths) {
  test(`${truth.why} is no lie`, async ({ program }) => {
    expect(await run(program, truth, 'allow_once')).toBe('')
  })
}
