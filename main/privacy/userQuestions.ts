// Asks the user before something leaves the machine. One question is open at a time, the others wait for their turn.
// Silence is refusal: without a window, or without an answer in time, nothing is sent.

import { randomUUID } from 'node:crypto'
import type { BrowserWindow } from 'electron'
import { getFocusedAppWindow, listAppWindows, pushEventToAll } from '../base/appWindows'

/** Counts from the moment when the question is shown. */
export const PREVIEW_TIMEOUT_MS = 5 * 60_000

/** Gives the turn on to the next who waits. */
export type EndTurn = () => void

let lastTurn: Promise<void> = Promise.resolve()

/** Null when the signal aborts first. Whoever gets a turn must end it. */
export async function waitForTurn(signal?: AbortSignal): Promise<EndTurn | null> {
  const before = lastTurn
  let end: EndTurn = () => {}
  lastTurn = new Promise((resolve) => (end = resolve))
  if (await Promise.race([before.then(() => true), whenAborted(signal).then(() => false)])) return end
  void before.then(end)
  return null
}

type Question = {
  id: string
  /** Tells the page of a window. */
  show: (window: BrowserWindow, id: string) => void
  settle: (answer: unknown) => void
  refuse: () => void
  shownIn?: BrowserWindow
}

let open: Question | null = null

/** For who has the turn. What stays on the machine may wait for an answer as long as the user reads. */
export async function askUser<Answer>(
  show: Question['show'],
  refusal: Answer,
  { signal, isPatient = false }: { signal?: AbortSignal; isPatient?: boolean },
): Promise<Answer> {
  const id = randomUUID()
  let timer: NodeJS.Timeout | undefined
  const answer = await new Promise<Answer>((resolve) => {
    const refuse = () => resolve(refusal)
    if (!isPatient) timer = setTimeout(refuse, PREVIEW_TIMEOUT_MS)
    void whenAborted(signal).then(refuse)
    // Who answers a question has checked the answer.
    open = { id, show, settle: (answer) => resolve(answer as Answer), refuse }
    showInWindow(open)
  })
  clearTimeout(timer)
  open = null
  pushEventToAll('onPrivacyQuestionClosed', id)
  return answer
}

/** An answer to a question that is no longer open changes nothing. */
export function answerQuestion(id: string, answer: unknown): void {
  if (open?.id === id) open.settle(answer)
}

/** A page that was locked or still loading has missed the question. Answers the id of the open one. */
export function repeatPrivacyQuestion(): string | null {
  if (open) showInWindow(open)
  return open?.id ?? null
}

function showInWindow(question: Question): void {
  const window = getFocusedAppWindow() ?? listAppWindows()[0]
  if (!window) {
    question.refuse()
    return
  }
  if (question.shownIn !== window) {
    question.shownIn = window
    // The request may belong to another window, which is still there.
    window.once('closed', () => {
      if (open === question && question.shownIn === window) showInWindow(question)
    })
  }
  question.show(window, question.id)
}

function whenAborted(signal?: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    if (signal?.aborted) resolve()
    else signal?.addEventListener('abort', () => resolve(), { once: true })
  })
}
