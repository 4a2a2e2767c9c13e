// What the maker's data host has for a word that the library doesn't know, and the way onto the desk.

import { useMemo, useState } from 'react'
import { searchCloudCatalog } from '../../../shared/corpus/cloudCatalog'
import type { CatalogLaw, RegionTitleEntry } from '../../../shared/corpus/lawData'
import { isCurrentLawStatus } from '../../../shared/library/lawStatus'
import { useAppStore } from '../../base/store'
import { useAnswer } from '../../base/useAnswer'
import { Actions, Hint, toneClass } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Spinner } from '../../ui/LoadingScreen'
import { Row, Rows } from '../../ui/Rows'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { shelveCloudLaw } from '../downloads'
import { lawStatusLabel } from '../lawStatus'
import type { Destination } from '../searchHits'
import styles from './search.module.css'

type CloudLaw = CatalogLaw | RegionTitleEntry
type CloudSuggestionsProps = { query: string; onOpen: (destination: Destination) => void }

export function CloudSuggestions({ query, onOpen }: CloudSuggestionsProps) {
  const { suggestions, total } = useSuggestions(query)
  const [shelvedId, setShelvedId] = useState<string | null>(null)
  async function shelve({ lawId, title, region }: CloudLaw) {
    setShelvedId(lawId)
    const isThere = await shelveCloudLaw({ lawId, title, region })
    setShelvedId(null)
    if (isThere) onOpen({ route: `/law/${lawId}` })
  }
  if (suggestions.length === 0) return <WaysOn onOpen={onOpen} />
  return (
    <div className={styles.cloud}>
      <Hint>
        {total > suggestions.length ? `云端有 ${total} 部，先列 ${suggestions.length} 部` : '云端有这几部'}
        ，点一下就放进案头：
      </Hint>
      <Rows>
        {suggestions.map((law) => (
          <Row
            key={law.lawId}
            name={<span title={law.title}>{law.title}</span>}
            place={<Particulars law={law} />}
            facts={
              <Button isSmall disabled={shelvedId !== null} onClick={() => void shelve(law)}>
                {law.lawId === shelvedId && <Spinner />}
                {law.lawId === shelvedId ? '上架中' : '上架'}
              </Button>
            }
          />
        ))}
      </Rows>
    </div>
  )
}

/** Laws in force need no word about it. */
function Particulars({ law: { status, region } }: { law: CloudLaw }) {
  return (
    <>
      {!isCurrentLawStatus(status) && <span className={toneClass('warning')}>{lawStatusLabel(status)} </span>}
      {region}
    </>
  )
}

function WaysOn({ onOpen }: Pick<CloudSuggestionsProps, 'onOpen'>) {
  const hasTitles = useAppStore((state) => state.regionTitles !== null)
  const [fetchTitles, isFetching] = useAction(async () => {
    const result = await kestrane.fetchRegionTitles()
    if (result.status === 'ok') useAppStore.getState().setRegionTitles(result.laws)
    else toast(result.message, { tone: 'danger' })
  }, '暂时拉不到地方性法规目录，请检查网络后重试')
  return (
    <Actions className={styles.waysOn}>
      {!hasTitles && (
        <Button disabled={isFetching} onClick={() => void fetchTitles()}>
          {isFetching && <Spinner />}
          {isFetching ? '正在取地方性法规目录' : '联网搜地方性法规'}
        </Button>
      )}
      <Button onClick={() => onOpen({ route: '/laws?view=catalog' })}>到法律库目录找</Button>
    </Actions>
  )
}

/** None before the desk is known: its own laws would be offered. */
function useSuggestions(query: string): { suggestions: CloudLaw[]; total: number } {
  const cloudCatalog = useAppStore((state) => state.cloudCatalog)
  const regionTitles = useAppStore((state) => state.regionTitles)
  const { value: laws } = useAnswer(cloudCatalog || regionTitles ? 'listLaws' : null)
  return useMemo(() => {
    if (!laws) return { suggestions: [], total: 0 }
    const localTitles = new Set(laws.map(({ title }) => title))
    // Provinces that were opened stand in both.
    const find = (limit?: number) => {
      const found = [cloudCatalog, regionTitles].flatMap((catalog: readonly CloudLaw[] | null) =>
        searchCloudCatalog(query, localTitles, catalog ?? [], limit),
      )
      return [...new Map(found.map((law) => [law.lawId, law])).values()]
    }
    return { suggestions: find(), total: find(Number.POSITIVE_INFINITY).length }
  }, [query, laws, cloudCatalog, regionTitles])
}
