// What leaves for another machine, and who was asked before. 127.0.0.2 counts as the cloud.

import { beforeEach, expect, test, vi } from 'vitest'
import type { EgressDecision, EgressPreview, MaskAudit } from '../../shared/privacy/egress'
import { setPreferences } from '../base/preferences'
import { approveEgress } from '../privacy/egressApprover'
import { clearEgressEntries, listEgressEntries } from '../privacy/egressLedger'
import type { MaskRules } from '../privacy/maskTerms'
import type { ChatRequest } from './chatRequest'
import { event, say, sendPieces, startModelService } from './testService'
import { completeChat, streamChat } from './transport'
import { setMaskAuditRecorder, setMaskRules } from './transportHooks'

vi.mock('../privacy/egressApprover', () => ({ approveEgress: vi.fn() }))

const TEXT = '原告王海涛与北京鼎川机电有限公司签约，密级甲一。'

let rules: MaskRules
let audits: MaskAudit[]
let previews: EgressPreview[]
let decide: (round: number) => EgressDecision

beforeEach(() => {
  rules = { force: [], redact: ['密级甲一'], isStatuteVocabulary: () => false }
  ;[audits, previews, decide] = [[], [], () => 'send']
  clearEgressEntries()
  setMaskRules(() => rules)
  setMaskAuditRecorder((audit) => audits.push(audit))
  vi.mocked(approveEgress).mockImplementation(async (preview) => decide(previews.push(preview)))
})

function ask(baseUrl: string, more: Partial<ChatRequest> = {}): ChatRequest {
  return { baseUrl, apiKey: '', model: 'm', messages: [{ role: 'user', content: TEXT }], ...more }
}

test('names leave as pseudonyms and come back as names; a hidden word stays hidden', async () => {
  const { baseUrl, asked } = await startModelService(
    [
      (response, { body }) => say((body.messages as { content: string }[])[0]?.content)(response, { body } as never),
      sendPieces([event('王某'), event('甲欠甲'), event('公司款')]),
    ],
    '127.0.0.2',
  )
  const onMaskStats = vi.fn()
  expect(await completeChat(ask(baseUrl, { onMaskStats }))).toBe(TEXT.replace('密级甲一', '【已隐去1】'))
  expect(asked[0]?.body.messages).toEqual([{ role: 'user', content: '原告王某甲与甲公司签约，【已隐去1】。' }])
  const masked = { 当事人: 2, 永不发送: 1 }
  expect(onMaskStats.mock.calls).toEqual([[masked]])
  expect(listEgressEntries()).toMatchObject([{ masked, isLocal: false }])
  expect(previews).toMatchObject([{ host: new URL(baseUrl).host, payload: '原告王某甲与甲公司签约，【已隐去1】。' }])
  expect(audits).toMatchObject([{ counters: masked }])

  let answer = ''
  await streamChat(ask(baseUrl), (piece) => {
    answer += piece
  })
  expect(answer).toBe('王海涛欠北京鼎川机电有限公司款')
})

test('the model is asked to call nobody else by a pseudonym, where there is one', async () => {
  const { baseUrl, asked } = await startModelService([say('好'), say('好')], '127.0.0.2')
  const send = (content: string) =>
    completeChat(
      ask(baseUrl, {
        messages: [
          { role: 'system', content: '你是律师。' },
          { role: 'user', content },
        ],
      }),
    )
  await send('王海涛欠款')
  await send('电话13800138000')
  const instructions = asked.map(({ body }) => (body.messages as { content: string }[])[0]?.content)
  expect(instructions).toEqual([expect.stringMatching(/^你是律师。\n\n材料中的当事人已换成代称/), '你是律师。'])
})

test('nothing is missed where nothing leaves', async () => {
  const { baseUrl, asked } = await startModelService([say('好')])
  const messages = [{ role: 'user', content: '刘总，11010519491231002X' }] as const
  await completeChat(ask(baseUrl, { messages: [...messages] }))
  expect(asked[0]?.body.messages).toEqual(messages)
  expect(audits).toMatchObject([{ isLocal: true, risks: [] }])
})

test("the caller's parties take the first pseudonyms, and a longer found name is theirs", async () => {
  const { baseUrl, asked } = await startModelService([say('好')], '127.0.0.2')
  const maskTerms = [{ value: '鼎川机电有限公司', kind: 'company' as const }]
  const content = '甲方：蓝天科技有限公司，乙方：北京鼎川机电有限公司'
  await completeChat(ask(baseUrl, { maskTerms, messages: [{ role: 'user', content }] }))
  expect(asked[0]?.body.messages).toEqual([{ role: 'user', content: '甲方：乙公司，乙方：甲公司' }])
})

test('a number that was replaced once stays replaced, though nothing tells any more what it is', async () => {
  const { baseUrl, asked } = await startModelService([say('好'), say('【证件号1】的持有人')], '127.0.0.2')
  const send = (content: string) => completeChat(ask(baseUrl, { messages: [{ role: 'user', content }] }))
  await send('护照号：E12345678，发票号：300000')
  expect(await send('E12345678是谁的？欠款300000元，见附件AE12345678.pdf')).toBe('E12345678的持有人')
  expect(asked[1]?.body.messages).toEqual([
    { role: 'user', content: '【证件号1】是谁的？欠款300000元，见附件【编号1】.pdf' },
  ])
})

test('a model on this machine gets the text as it is, and nobody is asked', async () => {
  const { baseUrl, asked } = await startModelService([say('好')])
  await completeChat(ask(baseUrl))
  expect(asked[0]?.body.messages).toEqual([{ role: 'user', content: TEXT }])
  expect([previews, audits]).toMatchObject([[], [{ payload: TEXT, counters: {} }]])
})

test('a refusal leaves nothing behind, and a request is not shown for ever', async () => {
  const { baseUrl, asked } = await startModelService([say('好')], '127.0.0.2')
  decide = (round) => (round === 1 ? 'rework' : 'cancel')
  await expect(completeChat(ask(baseUrl))).rejects.toThrow('已取消：这一步的材料没有发送')
  expect(previews).toHaveLength(2)
  decide = () => 'rework'
  await expect(completeChat(ask(baseUrl))).rejects.toThrow('复核次数已达上限')
  expect(previews).toHaveLength(7)
  expect([asked, listEgressEntries(), audits]).toEqual([[], [], []])
})

test('rules that were changed in the preview hold for the next pass', async () => {
  const { baseUrl, asked } = await startModelService([say('好')], '127.0.0.2')
  decide = (round) => {
    rules.redact = ['签约']
    return round === 1 ? 'rework' : 'send'
  }
  await completeChat(ask(baseUrl))
  expect(JSON.stringify(asked[0]?.body)).toContain('王某甲与甲公司【已隐去1】，密级甲一')
})

test('the switch for local models also stops a request whose preview was open', async () => {
  const { baseUrl, asked } = await startModelService([say('好')], '127.0.0.2')
  decide = () => {
    setPreferences({ aiLocalOnly: true })
    return 'send'
  }
  await expect(completeChat(ask(baseUrl))).rejects.toThrow('已开启「仅本地模型」')
  await expect(completeChat(ask(baseUrl))).rejects.toThrow('已开启「仅本地模型」')
  expect([asked, listEgressEntries(), previews.length]).toEqual([[], [], 1])
})

test('a cancel during the preview sends nothing', async () => {
  const { baseUrl, asked } = await startModelService([say('好')], '127.0.0.2')
  const stop = new AbortController()
  decide = () => {
    stop.abort()
    return 'send'
  }
  await expect(completeChat(ask(baseUrl, { signal: stop.signal }))).rejects.toMatchObject({ name: 'AbortError' })
  expect([asked, listEgressEntries(), audits]).toEqual([[], [], []])
})

test("only the user's material is sensitive, and it begins where the program's own words end", async () => {
  const { baseUrl } = await startModelService([say('好')], '127.0.0.2')
  const system = { role: 'system' as const, content: '可算：伤残等级' }
  await completeChat(ask(baseUrl, { messages: [system, { role: 'user', content: '他有前科' }] }))
  const { payload = '', materialStart, categories = [] } = audits[0] ?? {}
  expect(payload.slice(materialStart)).toBe('他有前科')
  expect(categories.map(({ category }) => category)).toEqual(['违法犯罪记录'])
})

test('with masking off the text goes out as it is, but for never-send words, and is told to be so', async () => {
  const { baseUrl, asked } = await startModelService([say('好')], '127.0.0.2')
  setPreferences({ aiMaskIdentifiers: false })
  await completeChat(ask(baseUrl))
  const payload = TEXT.replace('密级甲一', '【已隐去1】')
  expect(asked[0]?.body.messages).toEqual([{ role: 'user', content: payload }])
  expect(audits).toMatchObject([{ payload, isPlain: true, counters: { 永不发送: 1 } }])
  // A pseudonym would not be used.
  expect(audits[0]?.risks.filter(({ canAddTerm }) => canAddTerm)).toEqual([])
  expect(listEgressEntries()).toMatchObject([{ isPlain: true }])
})

test('who is never sent leaves by no short name, with masking or without', async () => {
  const { baseUrl, asked } = await startModelService([say('甲公司'), say('甲公司')], '127.0.0.2')
  rules.redact = ['王海涛']
  rules.force = [{ value: '王海涛', kind: 'person' }]
  const messages = [{ role: 'user' as const, content: '王海涛来电，海涛说鼎川公司没付款' }]
  for (const aiMaskIdentifiers of [true, false]) {
    setPreferences({ aiMaskIdentifiers })
    const answer = await completeChat(ask(baseUrl, { messages }))
    const company = aiMaskIdentifiers ? '甲公司' : '鼎川公司'
    const content = `【已隐去1】来电，【已隐去1】说${company}没付款`
    expect(asked.at(-1)?.body.messages).toEqual([{ role: 'user', content }])
    // Nobody has been called so where masking is off.
    expect(answer).toBe(company === '甲公司' ? '鼎川公司' : '甲公司')
  }
})

test('a word or a name of which a part is bold does not leave, with masking or without', async () => {
  const { baseUrl, asked } = await startModelService([say('好')], '127.0.0.2')
  rules.redact = ['蓝鲸计划', '目标公司']
  rules.force = [{ value: '王海涛', kind: 'person' }]
  const content = '**蓝鲸**计划由目标**公司**收购，王<u>海涛</u>**同意**'
  for (const isMasked of [true, false]) {
    setPreferences({ aiMaskIdentifiers: isMasked })
    await completeChat(ask(baseUrl, { messages: [{ role: 'user', content }] }))
    const sent = `**【已隐去1】**由【已隐去2】收购，${isMasked ? '王某甲' : '王<u>海涛</u>'}**同意**`
    expect(asked.at(-1)?.body.messages).toEqual([{ role: 'user', content: sent }])
  }
})

test('the ledger tells how a text left, also when the switch was changed while the user read it', async () => {
  const { baseUrl, asked } = await startModelService([say('好')], '127.0.0.2')
  for (const isMasked of [true, false]) {
    setPreferences({ aiMaskIdentifiers: isMasked })
    decide = () => {
      setPreferences({ aiMaskIdentifiers: !isMasked })
      return 'send'
    }
    await completeChat(ask(baseUrl, { noCache: true }))
    expect(JSON.stringify(asked.at(-1)?.body).includes('王海涛')).toBe(!isMasked)
    expect(listEgressEntries(1)).toMatchObject([{ isPlain: !isMasked }])
  }
})
