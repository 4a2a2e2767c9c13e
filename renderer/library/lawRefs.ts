// Where the citations in a text lead. An answer, a finding or a card asks for its own; what is drawn together goes to the
// main process together, since each request reads the titles of the whole library.

import { useEffect } from 'react'
import { create } from 'zustand'
import { type LawRef, MAX_LAW_REFS_PER_REQUEST, type ResolvedLawRef } from '../../shared/library/search'
import { keepEqual } from '../base/keepEqual'
import { useAppStore } from '../base/store'

type Answer = { ref: ResolvedLawRef | null; dataVersion: number }
const useResolvedRefs = create<Record<string, Answer | undefined>>(() => ({}))
const waiting = new Map<string, LawRef>()

/** The cited law or article. Undefined until it is known, null while the library lacks it. */
export function useLawRef(
  lawTitle: string,
  articleNumber?: number,
  citedOn?: string,
): ResolvedLawRef | null | undefined {
  const key = keyOf({ lawTitle, articleNumber, citedOn })
  const dataVersion = useAppStore((state) => state.dataVersion)
  useEffect(() => {
    if (useResolvedRefs.getState()[key]?.dataVersion === dataVersion) return
    if (waiting.size === 0) setTimeout(askForAll)
    waiting.set(key, { lawTitle, articleNumber, ...(citedOn && { citedOn }) })
  }, [key, lawTitle, articleNumber, citedOn, dataVersion])
  return useResolvedRefs((answers) => answers[key]?.ref)
}

async function askForAll(): Promise<void> {
  const asked = [...waiting]
  waiting.clear()
  for (let start = 0; start < asked.length; start += MAX_LAW_REFS_PER_REQUEST) {
    await askFor(new Map(asked.slice(start, start + MAX_LAW_REFS_PER_REQUEST)))
  }
}

async function askFor(refs: Map<string, LawRef>): Promise<void> {
  const { dataVersion } = useAppStore.getState()
  const resolved = await kestrane.resolveLawRefs([...refs.values()])
  const found = new Map(resolved.map((ref) => [keyOf(ref), ref]))
  const known = useResolvedRefs.getState()
  const answers = Array.from(refs.keys(), (key) => {
    const ref = keepEqual(known[key]?.ref, found.get(key) ?? null)
    return [key, { ref, dataVersion }] as const
  })
  useResolvedRefs.setState(Object.fromEntries(answers))
}

/** The main process answers with trimmed titles. */
function keyOf({ lawTitle, articleNumber, citedOn }: LawRef): string {
  return `${lawTitle.trim()} ${articleNumber ?? ''} ${citedOn ?? ''}`
}
