// A question's way from its words to the materials and the answer, with a model that is scripted.

import { expect, test, vi } from 'vitest'
import type { LawRef } from '../../shared/library/search'
import type { QaEvent } from '../../shared/questions/lawQuestion'
import { event, fail, say, sendPieces, startModelService } from '../ai/testService'
import type { QaMaterial } from '../library/retrieval'
import { executeLawQa, type LawQaOptions } from './lawQa'
import { fallbackKeywords, parseCoverageGap, parseQaExtraction } from './searchWords'

const material = (id: number, isNamed?: true): QaMaterial => {
  return { kind: 'article', targetId: `a${id}`, label: `《劳动合同法》第${id}条`, excerpt: '文'.repeat(100), isNamed }
}
const KEYWORDS = say('```json\n{"keywords":["试用期"],"articles":[]}\n```')
const SUFFICIENT = say('{"sufficient" : true}')
const answerWith = (text: string) => sendPieces([event(text), 'data: [DONE]\n\n'])

type Replies = Parameters<typeof startModelService>[0]

async function ask(replies: Replies, more: Partial<LawQaOptions> = {}) {
  const { baseUrl, asked } = await startModelService(replies)
  const events: QaEvent[] = []
  const retrieve = vi.fn((_keywords: string[], _refs: LawRef[], _wordings: string[]) => [material(1), material(2)])
  const run = executeLawQa({
    endpoint: { baseUrl, apiKey: '', model: 'small', provider: 'custom', sendFeature: false },
    question: '试用期最长可以约定多久？',
    retrieve,
    hasArticle: () => true,
    onEvent: (event) => events.push(event),
    tier: 'fast',
    ...more,
  })
  const stages = () => events.flatMap((event) => (event.kind === 'stage' ? [event.message] : []))
  const prompts = () => asked.map(({ body }) => JSON.stringify(body.messages))
  return { run, events, stages, prompts, asked, retrieve: more.retrieve ?? retrieve }
}

test('the answer comes with its materials, and those that it cites are marked', async () => {
  const { run, stages, prompts, retrieve } = await ask([
    KEYWORDS,
    SUFFICIENT,
    answerWith(' 不超过六个月【材料2、9】。 '),
  ])
  const answer = await run
  expect(retrieve).toHaveBeenCalledExactlyOnceWith(['试用期'], [], [])
  expect(answer).toMatchObject({
    answer: '不超过六个月【材料2、9】。',
    searchRounds: [{ keywords: ['试用期'], addedCount: 2 }],
  })
  expect(answer?.sources.map(({ ref, cited }) => [ref, cited])).toEqual([
    [1, false],
    [2, true],
  ])
  expect(stages().at(-1)).toBe('已找到 2 条相关材料，正在生成回答…')
  expect(prompts()[2]).toMatch(/【材料1】.*【材料2】.*问题：试用期最长/)
})

test('what the model thinks is no part of the answer though only the end of its thoughts is marked', async () => {
  const pieces = ['也许是', '【材料1】</thi', 'nk>\n\n', '看【材料2】。']
  const { run } = await ask([
    KEYWORDS,
    SUFFICIENT,
    sendPieces([...pieces.map((piece) => event(piece)), 'data: [DONE]\n\n']),
  ])
  const { answer, sources = [] } = (await run) ?? {}
  expect([answer, sources.map(({ cited }) => cited)]).toEqual(['看【材料2】。', [false, true]])
})

test('without an article’s number nothing speaks of this article', async () => {
  const { run, stages } = await ask([KEYWORDS, SUFFICIENT, answerWith('有')], { question: '相关的法条依据有哪些？' })
  expect((await run)?.followUpChips.join('')).not.toContain('这一条')
  expect(stages()[0]).toBe('正在检索相关法条与案例…')
})

test('an article that is named needs no keywords of a model; one that the library lacks does', async () => {
  const question = '劳动合同法第十九条呢'
  const context = { question: '民法典第577条是什么', answer: '违约责任【材料1】。' }
  const named = await ask([SUFFICIENT, answerWith('好')], { question, context })
  await named.run
  expect(named.retrieve).toHaveBeenCalledWith(expect.anything(), [{ lawTitle: '劳动合同法', articleNumber: 19 }], [])
  expect(named.prompts().at(-1)).toContain('违约责任。')

  const lacking = await ask([KEYWORDS, SUFFICIENT, answerWith('好')], { question, context, hasArticle: () => false })
  await lacking.run
  expect(lacking.retrieve).toHaveBeenCalledWith(['试用期'], [], [])
  expect(lacking.prompts()[0]).toContain('民法典第577条是什么\\n（追问）劳动合同法第十九条呢')
})

test('words that only look like a law are no law', async () => {
  const { run, retrieve } = await ask([KEYWORDS, SUFFICIENT, answerWith('好')], {
    question: '公司违法解除劳动合同怎么办',
  })
  await run
  expect(retrieve).toHaveBeenCalledWith(['试用期'], [], [])
})

test('an article that the model asks for by number finds a place among sixteen materials', async () => {
  const first = [material(0, true), ...Array.from({ length: 15 }, (_, index) => material(index + 1))]
  const retrieve = vi
    .fn()
    .mockReturnValueOnce(first)
    .mockReturnValue([material(0, true), material(99, true), material(98)])
  const gap = say('{"sufficient":false,"keywords":[],"articles":[{"lawTitle":"民法典","articleNumber":99}]}')
  const { run, stages } = await ask([KEYWORDS, gap, SUFFICIENT, answerWith('好')], { retrieve })
  const answer = await run
  const ids = answer?.sources.map(({ targetId }) => targetId) ?? []
  expect(ids).toHaveLength(16)
  expect([ids[0], ids.at(-2), ids.at(-1)]).toEqual(['a0', 'a14', 'a99'])
  expect(stages()).toEqual(expect.arrayContaining(['材料不足，补充检索：指定法条', '已补充 1 条材料']))
})

test('a failed model is no empty library', async () => {
  const nothing = { retrieve: () => [] }
  await expect((await ask([fail(401)], nothing)).run).rejects.toThrow('401')
  const empty = await ask([KEYWORDS], nothing)
  expect(await empty.run).toBeNull()
  expect(empty.events.at(-1)).toMatchObject({ kind: 'error', message: expect.stringContaining('本地法库里没有检索到') })
  const unread = await ask([say('{"keywords":["试')], nothing)
  expect(await unread.run).toBeNull()
  expect(unread.events.at(-1)).toMatchObject({ message: expect.stringContaining('模型没有给出能用的检索词') })
})

test('whoever refuses to send one request is not asked about the next', async () => {
  const endpoint = { baseUrl: 'http://127.0.0.2:9/v1', apiKey: '', model: 'm', provider: 'custom', sendFeature: false }
  const refused = await ask([], { endpoint: endpoint as LawQaOptions['endpoint'] })
  await expect(refused.run).rejects.toThrow('未发送')
  expect(refused.stages()).toHaveLength(1)
})

test('an answer without an end is cut off, and a cancelled question says nothing more', async () => {
  const endless = sendPieces([event('字'.repeat(60_001))], { isOpen: true })
  const long = await ask([KEYWORDS, SUFFICIENT, endless])
  expect((await long.run)?.answer.slice(-13)).toBe('字\n\n（输出过长，已截断）')

  const stop = new AbortController()
  const cancelled = await ask([KEYWORDS, () => stop.abort()], { signal: stop.signal })
  expect(await cancelled.run).toBeNull()
  expect(cancelled.asked).toHaveLength(2)
  expect(cancelled.events.every(({ kind }) => kind === 'stage')).toBe(true)
})

const cut = [
  { question: '试用期最长可以约定多久？', words: ['试用期', '约定'] },
  { question: '可以吗？', words: ['可以吗？'] },
  { question: ' ', words: [] },
]
for (const { question, words } of cut) {
  test(`「${question}」 is searched for by its own words`, () => expect(fallbackKeywords(question)).toEqual(words))
}

test('a reply of a model is read as far as it can be', () => {
  const named = { lawTitle: '民法典', articleNumber: 1 }
  const raw = JSON.stringify({
    keywords: [' 押金 ', '', 3, '词'.repeat(21)],
    articles: [named, { lawTitle: '刑法' }, { lawTitle: '刑法', articleNumber: '第二百八十七条之二' }],
    wordings: ['租期届满，押金应当\n返还。', '。'],
  })
  const refs = [named, { lawTitle: '刑法', articleNumber: 287_002 }]
  expect(parseQaExtraction(`好的：${raw}。`)).toEqual({
    keywords: ['押金'],
    refs,
    wordings: ['租期届满押金应当返还'],
  })
  expect(parseQaExtraction('{"keywords":[]}')).toBeNull()
  expect(parseCoverageGap('{"sufficient":false}')).toBeNull()
})
