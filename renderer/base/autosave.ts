// Typed text on its way to its record. It belongs to the window, not to a page: it is written a moment after the last
// letter, at once when its page or the window goes, and after a lock as soon as the program answers again.

import { useEffect, useEffectEvent, useLayoutEffect } from 'react'
import { create } from 'zustand'
import { errorMessage } from '../ui/errorMessage'
import { keepInPage } from '../ui/pageStorage'
import { toast } from '../ui/toast'

/** `isClosing`: the window goes, and only a request that is made at once still arrives. */
type Write<Value> = (value: Value, isClosing: boolean) => Promise<unknown>
type Draft = { value: unknown; write: Write<never>; hasFailed: boolean }

type Unsaved = {
  /** What isn't stored yet, by record. */
  drafts: Record<string, Draft | undefined>
  /** The records that are being written. */
  writes: Record<string, Promise<void> | undefined>
  isLocked: boolean
}
const useUnsaved = create<Unsaved>(() => ({ drafts: {}, writes: {}, isLocked: false }))

const WRITE_DELAY_MS = 700
/** Where text that couldn't be written before its window went waits for the next page that shows its record. */
const RESCUED_KEY = 'kestrane-unsaved-'

/**
 * `typed` is what the user has written since the last save, and undefined when all is stored: show it in place of the
 * loaded record, which no reload then touches. `key` names the record. A failed write is told, and tried again with the
 * next letter.
 */
export function useAutosave<Value>(key: string, write: Write<Value>) {
  const draft = useUnsaved(({ drafts }) => drafts[key])
  const type = (value: Value) => setDraft(key, { value, write, hasFailed: false })

  const takeUp = useEffectEvent(() => {
    const rescued = localStorage.getItem(RESCUED_KEY + key)
    if (rescued !== null && !draft) type(JSON.parse(rescued))
  })
  useEffect(() => {
    takeUp()
    return () => void save(key)
  }, [key])
  useEffect(() => {
    const timer = draft && !draft.hasFailed ? setTimeout(() => save(key), WRITE_DELAY_MS) : undefined
    return () => clearTimeout(timer)
  }, [key, draft])

  return {
    typed: draft?.value as Value | undefined,
    hasFailed: draft?.hasFailed ?? false,
    type,
    /** Answers whether all is stored. */
    save: () => save(key).then(() => useUnsaved.getState().drafts[key] === undefined),
  }
}

/** For what a task brings and nobody types, such as a summary: written at once, and again after a lock or a failure
 *  like typed text. */
export function keepSaved<Value>(key: string, value: Value, write: Write<Value>): void {
  keepUnsaved(key, value, write)
  saveUnsaved(key)
}

/** Called by the frame, which a lock ends: meanwhile nothing is written, since the main process would refuse it. */
export function useSavingWhileOpen(): void {
  // A layout effect runs before the pages ask for their data, so they read the saved text.
  useLayoutEffect(() => {
    useUnsaved.setState({ isLocked: false })
    for (const key of Object.keys(useUnsaved.getState().drafts)) void save(key)
    return () => useUnsaved.setState({ isLocked: true })
  }, [])
}

/** For a store whose text outlives its page, such as a draft that is still being written: it holds the text here, and has it
 *  written when it is time. `isClosing` is told to `write` as above. */
export function keepUnsaved<Value>(key: string, value: Value, write: Write<Value>): void {
  setDraft(key, { value, write, hasFailed: false })
}

export function saveUnsaved(key: string): void {
  void save(key)
}

/** Whether the text differs from what is stored, as far as this window knows. */
export function hasUnsaved(key: string): boolean {
  return useUnsaved.getState().drafts[key] !== undefined
}

/** What isn't stored yet of the records whose keys begin so. */
export function listUnsaved<Value>(prefix: string): Value[] {
  const drafts = Object.entries(useUnsaved.getState().drafts)
  return drafts.flatMap(([key, draft]) => (draft && key.startsWith(prefix) ? [draft.value as Value] : []))
}

/** Writes what an earlier window could not of the records whose keys begin so: the program was locked when it closed, or the
 *  disk was full. */
export function saveRescued<Value>(prefix: string, writeFor: (key: string) => Write<Value>): void {
  const start = RESCUED_KEY + prefix
  for (const name of Object.keys(localStorage).filter((name) => name.startsWith(start))) {
    const key = name.slice(RESCUED_KEY.length)
    // Windows that come back together all find the text: it belongs to the first until it is stored.
    void navigator.locks.request(name, { ifAvailable: true }, async (lock) => {
      const rescued = localStorage.getItem(name)
      if (!lock || rescued === null || hasUnsaved(key)) return
      keepSaved(key, JSON.parse(rescued) as Value, writeFor(key))
      await waitUntilStored(key)
    })
  }
}

function waitUntilStored(key: string): Promise<void> {
  return new Promise((resolve) => {
    const stop = useUnsaved.subscribe(({ drafts }) => {
      if (drafts[key]) return
      stop()
      resolve()
    })
  })
}

function setDraft(key: string, draft: Draft | undefined): void {
  useUnsaved.setState(({ drafts }) => ({ drafts: { ...drafts, [key]: draft } }))
}

/** Ends when all is stored, or couldn't be. One write follows another, so that the last text wins. */
function save(key: string): Promise<void> {
  const setWrite = (write?: Promise<void>) =>
    useUnsaved.setState(({ writes }) => ({ writes: { ...writes, [key]: write } }))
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
  if (!draft || isLocked) return
  const hasFailed = await draft.write(draft.value as never, false).then(() => false, tellFailure)
  if (!hasFailed) localStorage.removeItem(RESCUED_KEY + key)
  if (useUnsaved.getState().drafts[key] !== draft) return writeAll(key)
  setDraft(key, hasFailed ? { ...draft, hasFailed } : undefined)
}

function tellFailure(error: unknown): true {
  toast(errorMessage(error, '没有保存成功。检查磁盘空间后再试一次。'), { tone: 'danger' })
  return true
}

const collectors: (() => void)[] = []

/** For text that a store of its own holds until the window goes: `collect` hands it in before all is written. A listener of
 *  its own might run too late, since those of a window run in the order in which they came. */
export function collectWhenClosing(collect: () => void): void {
  collectors.push(collect)
}

// A reload loses requests made at `pagehide`.
window.addEventListener('beforeunload', () => {
  for (const collect of collectors) collect()
  const { drafts, isLocked } = useUnsaved.getState()
  for (const [key, draft] of Object.entries(drafts)) {
    if (draft && !isLocked) void draft.write(draft.value as never, true)
    if (draft && (isLocked || draft.hasFailed)) keepInPage(RESCUED_KEY + key, JSON.stringify(draft.value))
  }
})
