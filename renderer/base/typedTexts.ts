// What the user types where no record takes it up by itself: a new note, a question, an open dialog. It is stored a moment
// after each letter and comes back when its place is opened again, also after a lock, a crash or a restart. Each window has a
// text of its own there; what one leaves behind goes on in the next that opens the place.

import { useEffect } from 'react'
import { create } from 'zustand'
import { confirmDialog } from '../ui/ConfirmDialog'
import { isComposing, onComposing } from '../ui/composition'
import { errorMessage } from '../ui/errorMessage'
import { toast } from '../ui/toast'
import { collectWhenClosing, isPageLocked, onPageLock } from './autosave'
import { keepEqual } from './keepEqual'
import { forgetText, letGoText, storeText, takeText } from './keptTexts'

type Place = {
  /** Undefined while nothing was typed. */
  text?: { id: string; value: unknown }
  version: number
}

const usePlaces = create<Record<string, Place | undefined>>(() => ({}))
const EMPTY: Place = { version: 0 }
/** By place, how many components show it. */
const openCounts = new Map<string, number>()
/** By place, the question for what was typed there before. */
const openings = new Map<string, Promise<void>>()
/** By place, what will be stored in a moment. */
const timers = new Map<string, ReturnType<typeof setTimeout>>()
const STORE_DELAY_MS = 700

export type Typed<Value> = {
  value: Value
  /** Like a setter of `useState`. */
  type: (next: Value | ((old: Value) => Value)) => void
  isChanged: boolean
  /** Grows with what wasn't typed here: an editor that reads its text once is then drawn anew. */
  version: number
  /** The text has reached its record. */
  forget: () => void
  /** For a way out that throws the text away: it asks first, and stays when the user would rather keep it. */
  giveUp: (leave: () => void) => Promise<void>
}

/** In place of `useState`. `initial` is what stands there before anything is typed. */
export function useTyped<Value>(place: string, initial: Value): Typed<Value> {
  const { text, version } = usePlaces((places) => places[place]) ?? EMPTY
  useEffect(() => {
    void openPlace(place)
    return () => leavePlace(place)
  }, [place])
  const forget = () => typeText(place, undefined)
  function type(next: Value | ((old: Value) => Value)) {
    const old = (readText(place) as Value | undefined) ?? initial
    const value = next instanceof Function ? next(old) : next
    typeText(place, keepEqual(initial, value) === initial ? undefined : value)
  }
  return {
    value: text ? (text.value as Value) : initial,
    type,
    isChanged: text !== undefined,
    version,
    forget,
    async giveUp(leave) {
      if (text && !(await confirmGivingUp())) return
      forget()
      leave()
    },
  }
}

/** For what is written there by somebody else than the user: words that were begun elsewhere, or a result. */
export async function editText<Value>(place: string, edit: (old: Value | undefined) => Value): Promise<void> {
  // At once where the place is in sight.
  if (!openCounts.get(place) || openings.has(place)) await openPlace(place)
  else openCounts.set(place, (openCounts.get(place) ?? 0) + 1)
  typeText(place, edit(readText(place) as Value | undefined))
  showText(place, getPlace(place).text)
  leavePlace(place)
}

export function confirmGivingUp(): Promise<boolean> {
  return confirmDialog('放弃刚才写的内容？输入的文字不会保存。', '放弃')
}

export function readText(place: string): unknown {
  return getPlace(place).text?.value
}

/** Undefined when nothing is left to keep. */
export function typeText(place: string, value: unknown): void {
  const { text, version } = getPlace(place)
  if (value !== undefined) {
    usePlaces.setState({ [place]: { text: { id: text?.id ?? crypto.randomUUID(), value }, version } })
    if (!timers.has(place)) startTimer(place)
    return
  }
  usePlaces.setState({ [place]: { version } })
  stopTimer(place)
  if (text) forgetText(text.id).catch(tellFailure)
}

/** Until `leavePlace` no other window gets the text. */
export async function openPlace(place: string): Promise<void> {
  openCounts.set(place, (openCounts.get(place) ?? 0) + 1)
  if (readText(place) !== undefined) return
  const opening = openings.get(place) ?? takeUp(place)
  openings.set(place, opening)
  try {
    await opening
  } finally {
    if (openings.get(place) === opening) openings.delete(place)
  }
}

async function takeUp(place: string): Promise<void> {
  const taken = await takeText(place)
  if (!taken) return
  // Something was typed meanwhile, or the user has gone on. It waits for the next time.
  if (readText(place) !== undefined || !openCounts.get(place)) letGoText(taken.id)
  else showText(place, { id: taken.id, value: taken.value })
}

export function leavePlace(place: string): void {
  // A quick note leaves a place that it hasn't opened.
  openCounts.set(place, (openCounts.get(place) || 1) - 1)
  storeNow(place)
  // The field may only have moved to another part of the page.
  queueMicrotask(() => closePlace(place))
}

function closePlace(place: string): void {
  // A lock only hides the page.
  if (openCounts.get(place) || isPageLocked()) return
  const { text } = getPlace(place)
  usePlaces.setState({ [place]: undefined })
  // Whoever comes back asks anew, for what was typed since.
  openings.delete(place)
  if (text) letGoText(text.id)
}

function getPlace(place: string): Place {
  return usePlaces.getState()[place] ?? EMPTY
}

function showText(place: string, text: Place['text']): void {
  usePlaces.setState({ [place]: { text, version: getPlace(place).version + 1 } })
}

function storeNow(place: string): void {
  const { text } = getPlace(place)
  if (stopTimer(place) && text) storeText({ place, ...text }).catch(tellFailure)
}

function startTimer(place: string): void {
  const run = () => (isComposing() ? startTimer(place) : storeNow(place))
  timers.set(place, setTimeout(run, STORE_DELAY_MS))
}

function stopTimer(place: string): boolean {
  clearTimeout(timers.get(place))
  return timers.delete(place)
}

function tellFailure(error: unknown): void {
  toast(errorMessage(error, '刚才写的内容没有保存成功。检查磁盘空间后接着写，会再试一次。'), { tone: 'danger' })
}

function storeAllNow(): void {
  for (const place of [...timers.keys()]) storeNow(place)
}
onPageLock(storeAllNow)
onComposing(storeAllNow)
collectWhenClosing(storeAllNow)
