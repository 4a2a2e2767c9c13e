import { type FormEvent, useEffect, useState } from 'react'
import {
  KIND_LIMITS,
  SEARCH_KINDS,
  SEARCH_LIMIT,
  type SearchKind,
  type SearchResult,
} from '../../../shared/library/search'
import { Choice, Choices } from '../../ui/arrangement'
import { Beside } from '../../ui/Beside'
import { Button } from '../../ui/Button'
import { Chip, Chips } from '../../ui/Chips'
import { errorMessage } from '../../ui/errorMessage'
import { SearchField } from '../../ui/fields'
import { LoadingScreen } from '../../ui/LoadingScreen'
import { Panel, PanelHeading } from '../../ui/Panel'
import { say } from '../../ui/toast'
import { useSettled } from '../../ui/useSettled'
import { SEARCH_KIND_LABELS } from '../searchHits'
import { CloudSuggestions } from './CloudSuggestions'
import { FoundPlaces, SHORT_LIST, useFoundBeside } from './FoundPlaces'
import { LawFilterFields } from './LawFilterFields'
import { NoHits } from './NoHits'
import { SearchHits } from './SearchHits'
import { useSearchHits } from './useSearchHits'
import type { SearchState } from './useSearchView'
import styles from './search.module.css'

type Kind = SearchKind | 'all'

const KINDS: readonly { value: Kind; label: string; place: string }[] = [
  { value: 'all', label: '全部', place: '全部结果' },
  { value: 'article', label: SEARCH_KIND_LABELS.article, place: '法律法规' },
  { value: 'note', label: SEARCH_KIND_LABELS.note, place: '个人笔记' },
  { value: 'case', label: SEARCH_KIND_LABELS.case, place: '案例引用' },
  { value: 'law', label: SEARCH_KIND_LABELS.law, place: '法律库' },
]

export function KeywordSearch({ search }: { search: SearchState }) {
  const { view, change, open } = search
  const { query, kind, filter } = view
  const { hits, shown, error: searchError, searchAgain } = useSearchHits(query, filter, kind)
  const isWide = query.trim() !== '' && kind === 'all'
  const beside = useFoundBeside(isWide ? query : null, hits?.every(({ looseQuery }) => looseQuery) ?? false)
  const error = searchError ?? beside.error
  const exact = shown.filter(({ looseQuery }) => !looseQuery)
  const loose = shown.filter(({ looseQuery }) => looseQuery)
  const found = [
    (exact.length > 0 || (loose.length === 0 && beside.lists.length === 0)) &&
      `${isCut(exact, shown) ? '前' : '找到'} ${exact.length} 条相关内容`,
    loose.length > 0 && `列出 ${loose.length} 条近似`,
  ]
    .filter(Boolean)
    .join('，')
  const told = [...beside.lists.map(({ title, places }) => `${title} ${places.length} 件`), found].filter(Boolean)
  const count = useSettled(hits && query.trim() ? told.join('，') : '')
  useEffect(() => say(count), [count])
  function submit(event: FormEvent) {
    event.preventDefault()
    searchAgain()
  }
  return (
    <>
      <form className={styles.line} onSubmit={submit}>
        <SearchField
          label="检索词"
          placeholder="例如：违约责任、民法典 577、劳动合同"
          value={query}
          onChange={(text) => change({ query: text })}
        />
        <select aria-label="结果类型" value={kind} onChange={(event) => change({ kind: event.target.value as Kind })}>
          {KINDS.map(({ value, label }) => (
            <option key={value} value={value}>
              {label}
            </option>
          ))}
        </select>
        <Button type="submit" variant="primary">
          搜索
        </Button>
      </form>
      <Beside leads>
        <Choices>
          <Choice title="内容类型">
            <Chips label="内容类型" isStacked>
              {KINDS.map(({ value, place }) => {
                const answered = (value === kind ? shown : hits) ?? []
                const ofThisKind = ofKind(answered, value)
                return (
                  <Chip
                    key={value}
                    label={place}
                    count={ofThisKind.length}
                    hasMore={isCut(ofThisKind, answered)}
                    isPressed={value === kind}
                    onToggle={() => change({ kind: value })}
                  />
                )
              })}
            </Chips>
          </Choice>
          <LawFilterFields filter={filter} onChange={(changed) => change({ filter: changed })} />
        </Choices>
        <div className={styles.found}>
          {beside.lists.map(({ title, places }) => (
            <FoundPlaces key={`${title} ${query}`} {...{ title, places, query }} onOpen={open} />
          ))}
          {(Boolean(error) || exact.length > 0 || loose.length === 0) && (
            <Panel>
              {query.trim() && hits && !error && found && <PanelHeading title={found} />}
              {Boolean(error) && <p role="alert">{errorMessage(error, '检索没有完成，请再试一次')}</p>}
              {!hits && !error && <LoadingScreen label="正在检索…" />}
              {exact.length > 0 && (
                <FirstHits key={query} hits={exact} isShort={loose.length > 0} query={query} onOpen={open} />
              )}
              {hits && !error && !beside.isWaiting && shown.length === 0 && (
                <NoHits
                  view={view}
                  kindName={KINDS.find(({ value }) => value === kind)?.place ?? ''}
                  hasOthers={hits.length > 0}
                  placesWithHits={beside.lists.map(({ title }) => title)}
                  onOpen={open}
                />
              )}
            </Panel>
          )}
          {loose.length > 0 && (
            <Panel>
              <PanelHeading title={`近似：不含完整的“${query.trim()}”，只有其中的词`} />
              <SearchHits hits={loose} query={query} onOpen={open} />
              {exact.length === 0 && <CloudSuggestions query={query.trim()} onOpen={open} />}
            </Panel>
          )}
        </div>
      </Beside>
    </>
  )
}

type FirstHitsProps = { hits: SearchResult[]; isShort: boolean; query: string; onOpen: SearchState['open'] }

/** A short list leaves the hits below it in sight. */
function FirstHits({ hits, isShort, query, onOpen }: FirstHitsProps) {
  const [isWhole, setWhole] = useState(false)
  const isFolded = isShort && !isWhole && hits.length > SHORT_LIST + 1
  return (
    <>
      <SearchHits hits={isFolded ? hits.slice(0, SHORT_LIST) : hits} query={query} onOpen={onOpen} />
      {isFolded && (
        <Button variant="quiet" className={styles.more} onClick={() => setWhole(true)}>
          显示其余 {hits.length - SHORT_LIST} 条
        </Button>
      )}
    </>
  )
}

/** Whether the library may have more of a kind than these, which are some or all of what a search has answered. */
function isCut(hits: readonly SearchResult[], answered: readonly SearchResult[]): boolean {
  return SEARCH_KINDS.some((kind) => {
    const count = ofKind(hits, kind).length
    return count >= (answered.length < SEARCH_LIMIT ? KIND_LIMITS[kind] : SEARCH_LIMIT / SEARCH_KINDS.length)
  })
}

function ofKind(hits: readonly SearchResult[], kind: Kind): readonly SearchResult[] {
  return kind === 'all' ? hits : hits.filter(({ type }) => type === kind)
}
