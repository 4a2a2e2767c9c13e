// What a lawyer has asked, and has paid for, is neither lost nor stored twice.

import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import type { AiRecord } from '../../shared/ai/records'
import type { CatalogLaw } from '../../shared/corpus/lawData'
import type { Bridge } from '../../shared/operations'
import type { QaAnswer, QaEvent } from '../../shared/questions/lawQuestion'
import { stubBridge } from '../app/testBridge'
import { useAppStore } from '../base/store'
import { LawQaPage } from './LawQaPage'
import { useQuestions } from './questionStore'
import { describeContext, groupQaThreads } from './threads'

const makeAnswer = (question: string, more: object = {}): QaAnswer => ({
  question,
  answeredAt: '2026-12-23T02:42:00.000Z',
  model: 'm',
  answer: '退还【材料1】【材料7】。',
  sources: [{ kind: 'article', targetId: 'a', label: '《条例》第一条', excerpt: '押金', ref: 1, cited: true }],
  searchRounds: [],
  followUpChips: ['还有呢？'],
  ...more,
})

let records: AiRecord[]
let askLawQuestion: ReturnType<typeof vi.fn<Bridge['askLawQuestion']>>
let push: ReturnType<typeof stubBridge>
let endCall: (hasEnded: boolean) => void

beforeEach(() => {
  records = []
  askLawQuestion = vi.fn<Bridge['askLawQuestion']>(() => new Promise((resolve) => (endCall = resolve)))
  push = stubBridge({
    askLawQuestion,
    saveAiRecord: async (_kind, _title, payload) => store(payload as QaAnswer),
    cancelLawQuestion: vi.fn(async () => {}),
    deleteQaThread: vi.fn(async () => {}),
    listAiRecords: async () => records,
    listLaws: async () => [],
    resolveLawRefs: async () => [],
    getAiSettings: async () => ({ hasApiKey: true }) as never,
    getPreferences: async () => ({}) as never,
  })
})

function store(payload: QaAnswer): AiRecord {
  const record: AiRecord = {
    ...{ id: `r${records.length}`, kind: 'qa', title: payload.question, payload },
    createdAt: new Date().toISOString(),
  }
  records = [record, ...records]
  return record
}

const open = () =>
  render(
    <MemoryRouter>
      <LawQaPage />
    </MemoryRouter>,
  )

async function ask(question: string) {
  fireEvent.change(await screen.findByLabelText('输入法律问题'), { target: { value: question } })
  const asked = askLawQuestion.mock.calls.length
  const button = screen.getByRole('button', { name: '提问' })
  await waitFor(() => expect(button).toHaveProperty('ariaDisabled', null))
  fireEvent.click(button)
  await waitFor(() => expect(askLawQuestion).toHaveBeenCalledTimes(asked + 1))
}

async function tell(...events: QaEvent[]) {
  const id = askLawQuestion.mock.lastCall?.[4]?.questionId ?? ''
  await act(async () => {
    for (const event of events) push.onQaProgress(event, id)
  })
}

/** As the main process does it: stored first, in the talk that was named with the question. */
async function answer(question: string, more: object = {}) {
  const threadId = askLawQuestion.mock.lastCall?.[4]?.threadId
  const answer = makeAnswer(question, { threadId, ...more })
  await tell({ kind: 'done', answer, recordId: store(answer).id })
}

const readField = () => (screen.getByLabelText('输入法律问题') as HTMLTextAreaElement).value
const lastToast = () => useAppStore.getState().toasts.at(-1)?.message

test('an answer that comes after its page has gone is there, and its talk goes on', async () => {
  const page = open()
  await ask('押金退吗')
  await tell({ kind: 'stage', message: '正在检索' }, { kind: 'stage', message: '正在检索' })
  expect(screen.getAllByText('正在检索')).toHaveLength(1)
  page.unmount()
  await answer('押金退吗')
  endCall(true)

  open()
  // The seventh material doesn't exist.
  await screen.findByText(/【材料7】/)
  fireEvent.click(await screen.findByRole('button', { name: '还有呢？' }))
  const [question, context] = askLawQuestion.mock.lastCall ?? []
  expect([question, context?.question]).toEqual(['还有呢？', '押金退吗'])
  await answer('还有呢？')
  expect(screen.getAllByText(/【材料7】/)).toHaveLength(2)
  expect(groupQaThreads(records, [])).toMatchObject([{ title: '押金退吗', entries: [{}, {}] }])
})

test('a question without an answer comes back with its file, whoever has ended it', async () => {
  open()
  await screen.findByLabelText('输入法律问题')
  const attachment = { name: '租约.docx', text: '约' }
  act(() => useQuestions.setState({ attachment }))
  await ask('一')
  expect(askLawQuestion.mock.lastCall?.[2]).toEqual(attachment)
  await tell({ kind: 'error', message: '服务忙' })
  expect([readField(), lastToast(), useQuestions.getState().attachment]).toEqual(['一', '服务忙', attachment])

  await ask('二')
  fireEvent.change(screen.getByLabelText('输入法律问题'), { target: { value: '三' } })
  fireEvent.click(screen.getByRole('button', { name: '停止' }))
  expect([readField(), lastToast()]).toEqual(['二\n三', '已停止回答'])

  await ask('四')
  await act(async () => endCall(false))
  expect([readField(), lastToast()]).toEqual(['四', expect.stringContaining('另一个新的提问')])
})

test('an answer that could not be stored stays in sight until it is', async () => {
  open()
  await ask('押金退吗')
  await tell({ kind: 'done', answer: makeAnswer('押金退吗') })
  fireEvent.click(await screen.findByRole('button', { name: '再存一次' }))
  await waitFor(() => expect(screen.queryByRole('button', { name: '再存一次' })).toBeNull())
  expect(records).toHaveLength(1)
  expect(screen.getAllByText('回答引用了 1 条材料（点击查看原文）')).toHaveLength(1)
})

test('asked again, the model answers anew and from the same point of the talk', async () => {
  store(makeAnswer('一', { threadId: 't' }))
  open()
  fireEvent.click(await screen.findByRole('button', { name: '重新回答' }))
  const [question, context, , , options] = askLawQuestion.mock.lastCall ?? []
  expect([question, context, options?.isFresh]).toEqual(['一', null, true])
})

test('a question beside an article is asked again with the file that was added', async () => {
  const askArticleQuestion = vi.fn<Bridge['askArticleQuestion']>(async () => false)
  Object.assign(kestrane, { askArticleQuestion })
  store(makeAnswer('关于《条例》第一条：怎么理解', { articleId: 'a' }))
  open()
  const attachment = { name: '租约.docx', text: '约' }
  act(() => useQuestions.setState({ attachment }))
  fireEvent.click(await screen.findByRole('button', { name: '重新回答' }))
  expect(askArticleQuestion.mock.lastCall).toEqual(expect.arrayContaining(['a', attachment]))
  await waitFor(() => expect(useQuestions.getState().running.talk).toBeUndefined())
  act(() => useQuestions.setState({ attachment: null }))
})

test('asked again for the second time, it is no follow-up of its own earlier answer', async () => {
  for (const [index, question] of ['一', '二', '二'].entries()) {
    store(makeAnswer(question, { threadId: 't' })).createdAt = `2026-11-09T10:0${index}:00Z`
  }
  open()
  fireEvent.click(await screen.findByRole('button', { name: '重新回答' }))
  expect(askLawQuestion.mock.lastCall?.slice(0, 2)).toMatchObject(['二', { question: '一' }])
})

test('in a note each material has the number by which the answer cites it', async () => {
  const saveAsNote = vi.fn<Bridge['saveAsNote']>(async () => true)
  Object.assign(kestrane, { saveAsNote })
  const sources = ['甲', '乙', '丙'].map((label, index) => {
    return { kind: 'note', targetId: label, label, excerpt: '', ref: index + 1, cited: index > 0 }
  })
  store(makeAnswer('押金退吗', { answer: '退【材料2】，三日内【材料3】。', sources }))
  open()
  fireEvent.click(await screen.findByRole('button', { name: '存为笔记' }))
  await waitFor(() => expect(saveAsNote).toHaveBeenCalled())
  expect(saveAsNote.mock.lastCall?.[0].content).toMatch(/依据材料：【材料2】乙；【材料3】丙$/)
})

test('an answer says that a file was not read again, also when it follows the one that had read it', async () => {
  const question = '关于附件《租约.docx》：押金多少'
  const file = { kind: 'note', targetId: 'attachment:租约.docx', label: '', excerpt: '', ref: 1, cited: true }
  store(makeAnswer(question, { threadId: 't', sources: [file] }))
  store(makeAnswer('第三条呢', { threadId: 't', followUpOf: question }))
  open()
  expect(await screen.findAllByText(/^附件没有随这次提问发送/)).toHaveLength(1)
})

test('a cited law that the desk lacks is put there with one press, and the data host is asked once', async () => {
  const law = { lawId: 'x', title: '中华人民共和国担保法', status: 'repealed' } as CatalogLaw
  const checkLawDataUpdates = vi.fn(async () => ({ status: 'ok', catalog: [law] }) as never)
  const applyLawDataUpdates = vi.fn(async () => ({ status: 'ok', importedCount: 1, failedTitles: [] }) as never)
  Object.assign(kestrane, { checkLawDataUpdates, applyLawDataUpdates })
  for (const question of ['一', '二']) {
    store(makeAnswer(question, { answer: '见《担保法》。', threadId: 't' }))
  }
  open()
  const [button] = await screen.findAllByRole('button', { name: /担保法.*已废止/ })
  if (button) fireEvent.click(button)
  await waitFor(() => expect(lastToast()).toBe('已上架《中华人民共和国担保法》，重新提问即可纳入检索'))
  expect(checkLawDataUpdates).toHaveBeenCalledOnce()
})

test('of a long talk the model hears how it began and what was asked last', () => {
  const entries = Array.from({ length: 9 }, (_, index) => {
    return { answer: makeAnswer(`问${index}`), createdAt: '' }
  })
  expect(describeContext(entries)).toMatchObject({
    question: '问8',
    earlierQuestions: ['问0', '问4', '问5', '问6', '问7'],
  })
})

test.each([0, 1])('whoever opens the page writes at once, also above %i earlier talks', async (count) => {
  records = []
  if (count) store(makeAnswer('押金要退吗？'))
  open()
  const field = await screen.findByLabelText('输入法律问题')
  await waitFor(() => expect(document.activeElement).toBe(field))
})

test('the paperclip takes a photo too, and the question waits until it is read', async () => {
  let finish = (_result: never) => {}
  const readImageText = vi.fn(() => new Promise<never>((resolve) => (finish = resolve)))
  Object.assign(kestrane, { readImageText, getPathForFile: (file: File) => `/甲/${file.name}` })
  open()
  const picker = (await screen.findByLabelText('附件')) as HTMLInputElement
  expect(picker.accept.split(',')).toEqual(expect.arrayContaining(['.docx', '.jpg']))
  fireEvent.change(picker, { target: { files: [new File([], '借条.jpg')] } })
  const field = screen.getByLabelText('输入法律问题')
  fireEvent.change(field, { target: { value: '还能要回来吗' } })
  fireEvent.keyDown(field, { key: 'Enter' })
  expect(askLawQuestion).not.toHaveBeenCalled()
  finish({ status: 'ok', fileName: '借条.jpg', text: '今借到', charCount: 3 } as never)
  await screen.findByText('借条.jpg')
  fireEvent.keyDown(field, { key: 'Enter' })
  expect(readImageText).toHaveBeenCalledWith('/甲/借条.jpg')
  expect(askLawQuestion.mock.lastCall?.[2]).toMatchObject({ name: '借条.jpg' })
})
