import { Search } from 'lucide-react'
import { type FormEvent, useEffect, useState } from 'react'
import type { FoundFolder } from '../../../shared/folders/folders'
import {
  KIND_LIMITS,
  SEARCH_KINDS,
  SEARCH_LIMIT,
  type SearchKind,
  type SearchResult,
} from '../../../shared/library/search'
import { useAnswer } from '../../base/useAnswer'
import { Choice, Choices } from '../../ui/arrangement'
import { Beside } from '../../ui/Beside'
import { Button } from '../../ui/Button'
import { Chip, Chips } from '../../ui/Chips'
import { EmptyState } from '../../ui/EmptyState'
import { errorMessage } from '../../ui/errorMessage'
import { SearchField } from '../../ui/fields'
import { HighlightMatch } from '../../ui/HighlightMatch'
import { LoadingScreen } from '../../ui/LoadingScreen'
import { Panel, PanelHeading } from '../../ui/Panel'
import { Row, Rows } from '../../ui/Rows'
import { say } from '../../ui/toast'
import { useSettled } from '../../ui/useSettled'
import { SEARCH_KIND_LABELS } from '../searchHits'
import { CloudSuggestions } from './CloudSuggestions'
import { LawFilterFields } from './LawFilterFields'
import { SearchHits } from './SearchHits'
import { useSearchHits } from './useSearchHits'
import type { SearchState, SearchView } from './useSearchView'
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
  const { hits, shown, error, searchAgain } = useSearchHits(query, filter, kind)
  const folders = useAnswer(query.trim() && kind === 'all' ? 'findFolders' : null, query)
  const exact = shown.filter(({ looseQuery }) => !looseQuery)
  const loose = shown.filter(({ looseQuery }) => looseQuery)
  const found = [
    (exact.length > 0 || loose.length === 0) && `${isCut(exact, shown) ? '前' : '找到'} ${exact.length} 条相关内容`,
    loose.length > 0 && `${isCut(loose, shown) ? '列出前' : exact.length > 0 ? '另有' : '找到'} ${loose.length} 条近似`,
  ]
    .filter(Boolean)
    .join('，')
  const count = useSettled(hits && query.trim() ? found : '')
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
          {folders.value && folders.value.length > 0 && (
            <Panel>
              <PanelHeading title={`案件夹 ${folders.value.length}`} />
              <FolderHits key={query} folders={folders.value} query={query} onOpen={open} />
            </Panel>
          )}
          {(Boolean(error) || exact.length > 0 || loose.length === 0) && (
            <Panel>
              {query.trim() && hits && !error && <PanelHeading title={found} />}
              {Boolean(error) && <p role="alert">{errorMessage(error, '检索没有完成，请再试一次')}</p>}
              {!hits && !error && <LoadingScreen label="正在检索…" />}
              {exact.length > 0 && (
                <FirstHits key={query} hits={exact} isShort={loose.length > 0} query={query} onOpen={open} />
              )}
              {hits && !error && !folders.isWaiting && shown.length === 0 && (
                <NoHits
                  view={view}
                  elsewhere={hits.length}
                  hasFolders={!folders.value || folders.value.length > 0}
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
const SHORT_LIST = 3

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

type FolderHitsProps = { folders: readonly FoundFolder[]; query: string; onOpen: SearchState['open'] }

/** Whoever takes on a client looks here first whether the other side is known. */
function FolderHits({ folders, query, onOpen }: FolderHitsProps) {
  const [isWhole, setWhole] = useState(false)
  const isFolded = !isWhole && folders.length > SHORT_LIST + 1
  return (
    <>
      <Rows>
        {folders.slice(0, isFolded ? SHORT_LIST : undefined).map(({ id, name, description, matches }) => (
          <Row
            key={id}
            name={<HighlightMatch text={name} query={query} />}
            place={matches.length > 0 ? <HighlightMatch text={matches.join('、')} query={query} /> : description}
            onSelect={() => onOpen({ route: `/folder/${id}` })}
          />
        ))}
      </Rows>
      {isFolded && (
        <Button variant="quiet" className={styles.more} onClick={() => setWhole(true)}>
          显示其余 {folders.length - SHORT_LIST} 个
        </Button>
      )}
    </>
  )
}

type NoHitsProps = {
  view: SearchView
  /** The hits of all kinds. */
  elsewhere: number
  hasFolders: boolean
  onOpen: SearchState['open']
}

function NoHits({ view, elsewhere, hasFolders, onOpen }: NoHitsProps) {
  const query = view.query.trim()
  if (!query) {
    return (
      <EmptyState
        icon={<Search />}
        title="输入关键词进行检索"
        hint="Kestrane已支持全文搜索，可以快速查找法律条文、笔记正文以及你设的标签。"
      />
    )
  }
  return (
    <>
      <EmptyState icon={<Search />} {...describeNothing(view, elsewhere, hasFolders)} />
      <CloudSuggestions query={query} onOpen={onOpen} />
    </>
  )
}

/** Says only where it was looked for: the answer may decide whether a lawyer takes on a client. */
function describeNothing({ query, kind, filter }: SearchView, elsewhere: number, hasFolders: boolean) {
  const nothing = `没有匹配“${query.trim()}”的内容`
  const isFiltered = Object.keys(filter).length > 0 && kind !== 'note' && kind !== 'case'
  const place = KINDS.find(({ value }) => value === kind)?.place
  if (kind !== 'all') {
    const hint = elsewhere > 0 ? `别的类型里有 ${elsewhere} 条，见「全部结果」。` : '别的类型和案件夹见「全部结果」。'
    return { title: `${isFiltered ? '当前筛选下，' : ''}${place}里${nothing}`, hint }
  }
  if (isFiltered) return { title: `当前筛选下${nothing}`, hint: '点「清除」去掉法规筛选再看。' }
  if (hasFolders) return { title: `案件夹之外${nothing}` }
  return { title: `本机${nothing}`, hint: '查过法规、笔记、案例引用和案件夹；文书、审查报告和卷宗文件的正文不在其中。' }
}
