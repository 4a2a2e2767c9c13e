// Which requests the user sees before they leave, and that no answer meant for one of them sends another.

import { EventEmitter } from 'node:events'
import type { BrowserWindow } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Preferences } from '../../shared/app/app'
import type { EgressDecision, EgressPreview, HeldPreview } from '../../shared/privacy/egress'

type Program = Awaited<ReturnType<typeof startProgram>>
let program: Program
/** What the pages were asked, the latest last. */
let asked: HeldPreview[]
let closed: string[]
let mainWindow: EventEmitter

/** A newly started one: nothing is approved yet. */
async function startProgram() {
  vi.resetModules()
  const { addAppWindow } = await import('../base/appWindows')
  const { approveEgress } = await import('./egressApprover')
  const { reviewImageBeforeSend } = await import('./imageReview')
  const { privacyHandlers } = await import('./handlers')
  const preferences = await import('../base/preferences')
  return { addAppWindow, approveEgress, reviewImageBeforeSend, ...privacyHandlers, ...preferences }
}

function openWindow(name = 'main') {
  const send = (channel: string, payload: HeldPreview | string) => {
    if (typeof payload === 'string') closed.push(payload)
    else asked.push({ ...payload, at: `${name} ${channel}` })
  }
  const window = Object.assign(new EventEmitter(), {
    webContents: { isDestroyed: () => false, send },
    isDestroyed: () => false,
    isFocused: () => false,
  })
  program.addAppWindow(window as unknown as BrowserWindow)
  return window
}

const choose = (choices: Partial<Preferences>) => program.setPreferences(choices)
const wait = () => new Promise<void>((resolve) => setImmediate(resolve))

beforeEach(async () => {
  asked = []
  closed = []
  program = await startProgram()
  mainWindow = openWindow()
  choose({ aiFirstEgressPreviewed: true })
})

const request: EgressPreview = {
  at: '2026-12-23T08:00:00.000Z',
  feature: '合同审查',
  counters: { 当事人: 2 },
  risks: [],
  categories: [],
  payload: '甲公司向乙公司供货。',
  materialStart: 0,
  hasImage: false,
  host: 'api.example.cn',
}
const withRisks = (...words: string[]): EgressPreview => ({
  ...request,
  risks: words.map((text) => ({ text, reason: '疑似姓名', canAddTerm: true })),
})

/** Not asked about before. */
const first = { isReworked: false }

/** Null for a request that leaves unseen, else why it was held. The user answers `decision`. */
async function send(preview: EgressPreview, decision: EgressDecision = 'send', isReworked = false) {
  const count = asked.length
  const answer = program.approveEgress(preview, { isReworked })
  await wait()
  const held = asked[count]
  if (held) program.respondEgressPreview(held.id, decision)
  expect(await answer).toBe(held ? decision : 'send')
  return held?.heldFor ?? null
}

test('a feature is shown once a run, all its steps as one', async () => {
  choose({ aiPreviewBeforeSend: true })
  expect(await send({ ...request, feature: '法库问答·检索分析' }, 'cancel')).toBe('always')
  expect(await send({ ...request, feature: '法库问答·检索分析' })).toBe('always')
  expect(await send({ ...request, feature: '法库问答·作答' })).toBeNull()
  // The assistant goes by the same name.
  expect(await send({ ...request, feature: '法库问答', askedBy: 'assistant' })).toBe('always')
  expect(await send(request)).toBe('always')
})

test('a set of suspected names is confirmed once, in any order, and one name fewer is another set', async () => {
  expect(await send(withRisks('刘总', '明德科技'))).toBe('risks')
  expect(await send({ ...withRisks('明德科技', '刘总'), feature: '速记整理' })).toBeNull()
  // A copy for others is read by somebody else.
  expect(await send({ ...withRisks('明德科技', '刘总'), host: '' })).toBe('risks')
  expect(await send({ ...withRisks('明德科技', '刘总'), host: '' })).toBeNull()
  expect(await send(withRisks('刘总'), 'cancel')).toBe('risks')
  choose({ aiHoldOnRisks: false, aiPreviewBeforeSend: true })
  expect(await send({ ...withRisks('王律'), feature: '案例检索' })).toBe('always')
  choose({ aiHoldOnRisks: true })
  expect(await send({ ...withRisks('王律'), feature: '案例检索' })).toBeNull()
})

test('the first text of the user is shown until one was sent, an image is not', async () => {
  choose({ aiFirstEgressPreviewed: false })
  expect(await send({ ...request, hasImage: true })).toBeNull()
  expect(await send({ ...request, feature: '连接测试', isWithoutMaterial: true })).toBeNull()
  expect(await send(request, 'cancel')).toBe('first')
  expect(program.getPreferences().aiFirstEgressPreviewed).toBe(false)
  expect(await send(request)).toBe('first')
  expect(program.getPreferences().aiFirstEgressPreviewed).toBe(true)
  expect(await send(request)).toBeNull()
})

test('of a long text the beginning is shown, and the whole is there to be searched', async () => {
  choose({ aiPreviewBeforeSend: true })
  const payload = `${'甲'.repeat(20_000)}王`
  await send({ ...request, payload }, 'cancel')
  await send({ ...request, payload: payload.slice(1) }, 'cancel')
  const note = '\n……（后续 1 字已省略，发出的是完整内容）'
  expect(asked.map(({ shownPayload }) => shownPayload)).toEqual([payload.slice(0, -1) + note, payload.slice(1)])
  expect(asked[0]?.payload).toBe(payload)
})

test('requests are shown one after another, and each answer counts for those that wait', async () => {
  const answers = [withRisks('刘总'), withRisks('王律'), withRisks('刘总')].map((one) =>
    program.approveEgress(one, first),
  )
  await wait()
  expect(asked).toHaveLength(1)
  const id = asked[0]?.id ?? ''
  program.respondEgressPreview(id, 'send')
  // The second click of the user finds the request answered.
  program.respondEgressPreview(id, 'send')
  await wait()
  expect(asked.map(({ risks }) => risks[0]?.text)).toEqual(['刘总', '王律'])
  expect(closed).toEqual([id])
  // @ts-expect-error A page may send anything.
  program.respondEgressPreview(asked[1]?.id, 'yes')
  expect(await Promise.all(answers)).toEqual(['send', 'cancel', 'send'])
  expect(asked).toHaveLength(2)
})

test('a reworked request is seen again before all others, and those are masked by the new list too', async () => {
  const reworked = program.approveEgress(withRisks('刘总', '王律'), first)
  const waiting = program.approveEgress(withRisks('刘总'), first)
  await wait()
  program.addMaskTerm('maskForceTerms', '刘总')
  program.addMaskTerm('maskRedactTerms', '王律')
  program.respondEgressPreview(asked[0]?.id ?? '', 'rework')
  expect(await reworked).toBe('rework')
  await wait()
  expect(asked).toHaveLength(1)

  // Nothing is left that would hold it, but the user wants to see it.
  expect(await send(request, 'send', true)).toBe('always')
  expect(asked[1]?.isReworked).toBe(true)
  expect(await waiting).toBe('rework')
  expect(await program.approveEgress(request, { isReworked: true })).toBe('send')
  expect(asked).toHaveLength(2)
  expect(await send(withRisks('赵总'))).toBe('risks')
})

test('without a window or an answer in time nothing is sent', async () => {
  vi.useFakeTimers()
  const answers = [
    program.approveEgress(withRisks('刘总'), first),
    program.reviewImageBeforeSend('data:image/png;base64,', ''),
  ]
  await vi.advanceTimersByTimeAsync(299_999)
  expect(asked).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(1)
  expect(await answers[0]).toBe('cancel')
  // Its own five minutes begin when it is shown.
  await vi.advanceTimersByTimeAsync(299_999)
  expect(closed).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(1)
  expect(await answers[1]).toBeNull()
  // A long copy for others takes longer to read, and leaves for nowhere.
  const copy = program.approveEgress({ ...withRisks('刘总'), host: '' }, first)
  await vi.advanceTimersByTimeAsync(900_000)
  program.respondEgressPreview(asked.at(-1)?.id ?? '', 'send')
  expect(await copy).toBe('send')
  vi.useRealTimers()

  program = await startProgram()
  expect(await program.approveEgress(withRisks('刘总'), first)).toBe('cancel')
  expect(await program.reviewImageBeforeSend('data:image/png;base64,', '')).toBeNull()
})

test('a stopped task closes its dialog, or leaves the queue at once', async () => {
  const [shown, waiting] = [new AbortController(), new AbortController()]
  const answers = [shown, waiting].map(({ signal }) => program.approveEgress(withRisks('刘总'), { ...first, signal }))
  await wait()
  waiting.abort()
  expect(await answers[1]).toBe('cancel')
  const next = program.approveEgress(withRisks('王律'), first)
  shown.abort()
  expect(await answers[0]).toBe('cancel')
  await wait()
  expect(closed).toEqual([asked[0]?.id])
  expect(asked[1]?.risks[0]?.text).toBe('王律')
  program.respondEgressPreview(asked[1]?.id ?? '', 'send')
  expect(await next).toBe('send')
})

test('a question goes on in another window, and on a page that was locked when it came', async () => {
  const answer = program.reviewImageBeforeSend('data:image/png;base64,AA', 'api.example.cn')
  await wait()
  const id = asked[0]?.id ?? ''
  expect(program.repeatPrivacyQuestion()).toBe(id)
  openWindow('second')
  mainWindow.emit('closed')
  expect(asked.map(({ at }) => at)).toEqual(['main', 'main', 'second'].map((name) => `${name} privacy:imagePreview`))
  program.respondImagePreview(id, 'file:///etc/passwd')
  expect(await answer).toBeNull()
  expect(program.repeatPrivacyQuestion()).toBeNull()
})
