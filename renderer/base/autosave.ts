// Typed text on its way to its record. It belongs to the window, not to a page: it is written a moment after the last
// letter, at once when its page or the window goes, and after a lock as soon as the program answers again. Whatever can't be
// written yet is kept as a copy meanwhile, which the next window writes if this one is lost.

import { useEffect, useEffectEvent, useLayoutEffect } from 'react'
import { create } from 'zustand'
import { isComposing, onComposing } from '../ui/composition'
import { errorMessage } from '../ui/errorMessage'
import { toast } from '../ui/toast'
import { forgetText, letGoText, storeText, takeTexts } from './keptTexts'
import { useAppStore } from './store'

/** `isClosing`: the window goes, and only a request that is made at once still arrives. */
type Write<Value> = (value: Value, isClosing: boolean) => Promise<unknown>
/** What was typed while `written` was on its way is made from that, and no more from the text before it. */
type Follow<Value> = (newer: Value, written: Value) => Value
type Draft = {
  value: unknown
  write: Write<never>
  follow?: (newer: never, written: never) => unknown
  /** When the first letter came that waits for the timer. */
  since: number
  /** It waits for `saveUnsaved`. */
  isHeld?: boolean
  hasFailed?: boolean
}

type Unsaved = {
  /** What isn't stored yet, by record. */
  drafts: Record<string, Draft | undefined>
  /** The records that are being written. */
  writes: Record<string, Promise<void> | undefined>
  isLocked: boolean
}
const useUnsaved = create<Unsaved>(() => ({ drafts: {}, writes: {}, isLocked: false }))

const WRITE_DELAY_MS = 700
/** Who writes without a pause is not to lose a page. */
const LONGEST_DELAY_MS = 1500
const timers = new Map<string, ReturnType<typeof setTimeout>>()

/** The places of the copies begin so, followed by the record's key. */
const COPY_PLACE = 'unsaved '
/** By the record's key. */
const copyIds = new Map<string, string>()

/**
 * `typed` is what the user has written since the last save, and undefined when all is stored: show it in place of the
 * loaded record, which no reload then touches. `key` names the record. A failed write is told, and tried again with the
 * next letter.
 */
export function useAutosave<Value>(key: string, write: Write<Value>, follow?: Follow<Value>) {
  const draft = useUnsaved(({ drafts }) => drafts[key])
  const takeUp = useEffectEvent(() => void saveRescued(key, () => write))
  useEffect(() => {
    takeUp()
    return () => void save(key)
  }, [key])
  return {
    typed: draft?.value as Value | undefined,
    hasFailed: draft?.hasFailed ?? false,
    type: (value: Value) => setDraft(key, value, { write, follow }),
    /** Answers whether all is stored. */
    save: () => save(key).then(() => useUnsaved.getState().drafts[key] === undefined),
  }
}

/** What `type` does, for a store. */
export function saveSoon<Value>(key: string, value: Value, write: Write<Value>, follow?: Follow<Value>): void {
  setDraft(key, value, { write, follow })
}

/** For what is complete in itself, such as a summary or a choice: written at once, and again after a lock or a failure like
 *  typed text. */
export function keepSaved<Value>(key: string, value: Value, write: Write<Value>): void {
  setDraft(key, value, { write })
  saveUnsaved(key)
}

/** Called by the frame, which a lock ends: meanwhile nothing is written, since the main process would refuse it. */
export function useSavingWhileOpen(): void {
  // A layout effect runs before the pages ask for their data, so they read the saved text.
  useLayoutEffect(() => {
    useUnsaved.setState({ isLocked: false })
    for (const [key, draft] of listDrafts()) if (!draft.isHeld) void save(key)
    return () => {
      useUnsaved.setState({ isLocked: true })
      for (const [key] of listDrafts()) keepCopy(key)
    }
  }, [])
}

/** Behind a lock pages are hidden, and what they show stays. */
export function isPageLocked(): boolean {
  return useUnsaved.getState().isLocked
}

export function onPageLock(run: () => void): void {
  useUnsaved.subscribe(({ isLocked }, old) => isLocked && !old.isLocked && run())
}

/** For text that its user has yet to store or take back, such as that of an open editor. It is written by `saveUnsaved`, and
 *  when the window goes. `isClosing` is told to `write` as above. */
export function keepUnsaved<Value>(key: string, value: Value, write: Write<Value>, follow?: Follow<Value>): void {
  setDraft(key, value, { write, follow, isHeld: true })
}

export function saveUnsaved(key: string): void {
  const draft = useUnsaved.getState().drafts[key]
  if (draft?.isHeld) putDraft(key, { ...draft, isHeld: undefined })
  void save(key)
}

/** The user has taken it back. */
export function dropUnsaved(key: string): void {
  putDraft(key, undefined)
  stopTimer(key)
  dropCopy(key)
}

/** Whether the text differs from what is stored, as far as this window knows. */
export function hasUnsaved(key: string): boolean {
  return useUnsaved.getState().drafts[key] !== undefined
}

export function waitUntilStored(key: string): Promise<void> {
  if (!hasUnsaved(key)) return Promise.resolve()
  return new Promise((resolve) => {
    const stop = useUnsaved.subscribe(({ drafts }) => {
      if (drafts[key]) return
      stop()
      resolve()
    })
  })
}

/** What isn't stored yet of the records whose keys begin so. */
export function listUnsaved<Value>(prefix: string): Value[] {
  return listDrafts().flatMap(([key, { value }]) => (key.startsWith(prefix) ? [value as Value] : []))
}

/** Writes what a lost window could not of the records whose keys begin so. Of windows that come back together each text goes
 *  to one. */
export async function saveRescued<Value>(prefix: string, writeFor: (key: string) => Write<Value>): Promise<void> {
  const texts = await takeTexts(COPY_PLACE + prefix)
  for (const { id, place, value } of texts) {
    const write = writeFor(place.slice(COPY_PLACE.length))
    const hasFailed = await write(value as Value, false).then(() => false, tellFailure)
    if (hasFailed) letGoText(id)
    else void forgetText(id)
  }
  // Whatever is on the screen was read before.
  if (texts.length > 0) useAppStore.getState().markDataChanged()
}

function listDrafts(): [string, Draft][] {
  return Object.entries(useUnsaved.getState().drafts).flatMap(([key, draft]) => (draft ? [[key, draft]] : []))
}

type Way<Value> = { write: Write<Value>; follow?: Follow<Value>; isHeld?: true }

function setDraft<Value>(key: string, value: Value, way: Way<Value>): void {
  const old = useUnsaved.getState().drafts[key]
  const since = (timers.has(key) && old?.since) || Date.now()
  putDraft(key, { value, since, ...way, hasFailed: old?.hasFailed })
  startTimer(key, Math.min(WRITE_DELAY_MS, since + LONGEST_DELAY_MS - Date.now()))
}

function startTimer(key: string, delayMs: number): void {
  stopTimer(key)
  const run = () => (isComposing() ? startTimer(key, WRITE_DELAY_MS) : storeNow(key))
  timers.set(key, setTimeout(run, delayMs))
}

function storeNow(key: string): void {
  if (!useUnsaved.getState().drafts[key]?.isHeld) return void save(key)
  stopTimer(key)
  keepCopy(key)
}

function putDraft(key: string, draft: Draft | undefined): void {
  useUnsaved.setState(({ drafts }) => ({ drafts: { ...drafts, [key]: draft } }))
}

function stopTimer(key: string): void {
  clearTimeout(timers.get(key))
  timers.delete(key)
}

/** Ends when all is stored, or couldn't be. One write follows another, so that the last text wins. */
function save(key: string): Promise<void> {
  const setWrite = (write?: Promise<void>) =>
    useUnsaved.setState(({ writes }) => ({ writes: { ...writes, [key]: write } }))
  stopTimer(key)
  const { writes, drafts } = useUnsaved.getState()
  const running = writes[key]
  if (running) return running
  // A write that finds nothing would swallow the next call.
  if (!drafts[key]) return Promise.resolve()
  const started = writeAll(key).finally(() => setWrite())
  setWrite(started)
  return started
}

async function writeAll(key: string): Promise<void> {
  const { drafts, isLocked } = useUnsaved.getState()
  const draft = drafts[key]
  if (!draft || draft.isHeld) return
  if (isLocked) return keepCopy(key)
  sent.set(key, draft.value)
  const hasFailed = await draft.write(draft.value as never, false).then(() => false, tellFailure)
  const newer = useUnsaved.getState().drafts[key]
  if (newer !== draft) {
    if (newer) putDraft(key, { ...newer, hasFailed, ...(!hasFailed && { value: valueNow(key, newer) }) })
    sent.delete(key)
    // Whoever is still writing waits for nothing: a long text that is written after each letter would slow him down.
    if (timers.has(key)) return
    // What has come since may be letters of a word that is being composed.
    return isComposing() ? startTimer(key, WRITE_DELAY_MS) : writeAll(key)
  }
  sent.delete(key)
  putDraft(key, hasFailed ? { ...draft, hasFailed } : undefined)
  if (hasFailed) keepCopy(key)
  else dropCopy(key)
}

/** By key, what is on its way to its record. */
const sent = new Map<string, unknown>()

function valueNow(key: string, { value, follow }: Draft): never {
  const written = sent.get(key)
  return (follow && written !== undefined ? follow(value as never, written as never) : value) as never
}

function tellFailure(error: unknown): true {
  toast(errorMessage(error, '没有保存成功。检查磁盘空间后再试一次。'), { tone: 'danger' })
  return true
}

function keepCopy(key: string): void {
  const id = copyIds.get(key) ?? crypto.randomUUID()
  copyIds.set(key, id)
  const value = useUnsaved.getState().drafts[key]?.value
  // Where there is no room for a copy, the record's own write has told so, or will.
  storeText({ id, place: COPY_PLACE + key, value }).catch(() => {})
}

function dropCopy(key: string): void {
  const id = copyIds.get(key)
  if (id === undefined) return
  copyIds.delete(key)
  forgetText(id).catch(() => {})
}

onComposing(() => {
  for (const key of [...timers.keys()]) storeNow(key)
})

const collectors: (() => void)[] = []

/** For text that a store of its own holds until the window goes: `collect` hands it in before all is written. A listener of
 *  its own might run too late, since those of a window run in the order in which they came. */
export function collectWhenClosing(collect: () => void): void {
  collectors.push(collect)
}

// A reload loses requests made at `pagehide`.
window.addEventListener('beforeunload', () => {
  for (const collect of collectors) collect()
  const { isLocked } = useUnsaved.getState()
  for (const [key, draft] of listDrafts()) {
    if (!isLocked) void draft.write(valueNow(key, draft), true)
    if (isLocked || draft.hasFailed) keepCopy(key)
    else dropCopy(key)
  }
})
