// Laws that an answer names and the desk lacks. On the desk they take part in the next search.

import { useEffect, useMemo, useState } from 'react'
import { create } from 'zustand'
import { missingCitedTitles, suggestCloudLaws } from '../../../shared/corpus/cloudCatalog'
import type { CatalogLaw, RegionTitleEntry } from '../../../shared/corpus/lawData'
import { citedTitleCandidates } from '../../../shared/library/lawCitations'
import { isCurrentLawStatus } from '../../../shared/library/lawStatus'
import { useAppStore } from '../../base/store'
import { shelveCloudLaw } from '../../library/downloads'
import { lawStatusLabel, lawStatusTone } from '../../library/lawStatus'
import { Badge } from '../../ui/Badge'
import { Button } from '../../ui/Button'
import { Spinner } from '../../ui/LoadingScreen'
import styles from './answers.module.css'

type CloudLaw = CatalogLaw | RegionTitleEntry

type MissingLawShelfPromptProps = {
  /** The question and its answer. */
  sourceText: string
  /** Null before the desk is known: its own laws would be offered, and take the place of the user's corrections. */
  localTitles: ReadonlySet<string> | null
}

export function MissingLawShelfPrompt({ sourceText, localTitles }: MissingLawShelfPromptProps) {
  const suggestions = useSuggestions(sourceText, localTitles)
  const [shelvedId, setShelvedId] = useState<string | null>(null)
  async function shelve({ lawId, title, region }: CloudLaw) {
    setShelvedId(lawId)
    await shelveCloudLaw({ lawId, title, region }, SHELVING_WORDS)
    setShelvedId(null)
  }
  if (suggestions.length === 0) return null
  return (
    <div className={styles.shelf}>
      提到的法规不在案头，可一键上架：
      {suggestions.map((law) => (
        <Button
          key={law.lawId}
          isSmall
          disabled={shelvedId !== null}
          title={law.title}
          onClick={() => void shelve(law)}
        >
          {law.lawId === shelvedId && <Spinner />}
          {law.title.replace('中华人民共和国', '')}
          {!isCurrentLawStatus(law.status) && (
            <Badge tone={lawStatusTone(law.status)}>{lawStatusLabel(law.status)}</Badge>
          )}
        </Button>
      ))}
    </div>
  )
}

const SHELVING_WORDS = {
  done: (title: string) => `已上架《${title}》，重新提问即可纳入检索`,
  notStored: (title: string) => `没能把《${title}》存进本地法库，已有法规不受影响。稍后在法律库页再试一次。`,
  failed: '没能连上云端目录，本地法库照常可用。检查网络后再试一次。',
}

const NONE: CloudLaw[] = []

function useSuggestions(sourceText: string, localTitles: ReadonlySet<string> | null): CloudLaw[] {
  const cloudCatalog = useAppStore((state) => state.cloudCatalog)
  const regionTitles = useAppStore((state) => state.regionTitles)
  const missing = useMemo(
    () => (localTitles ? missingCitedTitles(sourceText, localTitles) : []),
    [sourceText, localTitles],
  )
  const isUnknown = useMemo(() => {
    const known = new Set(cloudCatalog?.map(({ title }) => title))
    return missing.some((title) => !citedTitleCandidates(title).some((candidate) => known.has(candidate)))
  }, [missing, cloudCatalog])

  useEffect(() => {
    if (missing.length > 0 && !cloudCatalog) void askOnce('catalog', loadCatalog)
    if (cloudCatalog && isUnknown && !regionTitles) void askOnce('titles', loadRegionTitles)
  }, [missing, isUnknown, cloudCatalog, regionTitles])

  return useMemo(
    () =>
      localTitles && cloudCatalog && missing.length > 0
        ? suggestCloudLaws<CloudLaw>(missing, localTitles, [...cloudCatalog, ...(regionTitles ?? [])])
        : NONE,
    [missing, localTitles, cloudCatalog, regionTitles],
  )
}

/** A talk of twenty answers asks the data host once, and without a network not again for a while. */
const useAskedAt = create<Record<string, number>>(() => ({}))
const ASK_AGAIN_MS = 600_000

async function askOnce(what: string, load: () => Promise<void>): Promise<void> {
  if (Date.now() - (useAskedAt.getState()[what] ?? 0) < ASK_AGAIN_MS) return
  useAskedAt.setState({ [what]: Date.now() })
  // Whoever didn't ask needs no word of a failure.
  await load().catch(() => {})
}

async function loadCatalog(): Promise<void> {
  const result = await kestrane.checkLawDataUpdates()
  if (result.status === 'ok') useAppStore.getState().setCloudCatalog(result.catalog)
}

async function loadRegionTitles(): Promise<void> {
  const result = await kestrane.fetchRegionTitles()
  if (result.status === 'ok') useAppStore.getState().setRegionTitles(result.laws)
}
