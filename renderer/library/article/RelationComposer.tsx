// Draws a relation from an article, or from a passage of it, to another one that a search finds.

import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react'
import type { ArticleRelationType } from '../../../shared/library/laws'
import type { SearchResult } from '../../../shared/library/search'
import { useTyped } from '../../base/typedTexts'
import { Actions, Choice, Hint } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Chip, Chips } from '../../ui/Chips'
import { SearchField } from '../../ui/fields'
import { Row, Rows } from '../../ui/Rows'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { RELATION_TYPES } from '../reading/relationTypes'
import type { RelationDraft } from './readerPanel'
import styles from './RelationComposer.module.css'

type RelationComposerProps = {
  draft: RelationDraft
  /** From the article that is being read. */
  isFromHere: boolean
  onClose: () => void
  onSaved: () => void
}

export function RelationComposer({ draft, isFromHere, onClose, onSaved }: RelationComposerProps) {
  const { articleId, displayNumber, quote, startOffset, searchKey } = draft
  const { candidates, isSearching, search, dropSearch } = useCandidates(articleId)
  const [query, setQuery] = useState('')
  const [target, setTarget] = useState<SearchResult | null>(null)
  const [relationType, setRelationType] = useState<ArticleRelationType>('user_related')
  const { value: note, type: setNote, forget, giveUp } = useTyped(`relation ${articleId}`, '')

  // After a lock the choice that was made stands.
  const searchedKey = useRef(0)
  const searchQuote = useEffectEvent(() => {
    if (!quote || searchKey === searchedKey.current) return
    searchedKey.current = searchKey
    setQuery('')
    setTarget(null)
    search(quote, 0)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: each key asks for one search.
  useEffect(() => searchQuote(), [searchKey])

  function type(text: string) {
    setQuery(text)
    // With the field empty again, what was found for the quote stays.
    if (text.trim() === '' && quote) return dropSearch()
    setTarget(null)
    search(text, SEARCH_DELAY_MS)
  }
  function searchNow(event: KeyboardEvent) {
    if (event.key === 'Enter' && !event.nativeEvent.isComposing) search(query, 0)
  }
  const [save, isSaving] = useAction(async () => {
    if (!target) return
    const passage = { anchorText: quote, anchorStartOffset: startOffset }
    const targetArticleId = target.id
    await kestrane.createArticleRelation({
      sourceArticleId: articleId,
      targetArticleId,
      relationType,
      ...passage,
      note,
    })
    forget()
    toast('法条关联已保存')
    onSaved()
  }, '关联没有保存，请再试一次')

  return (
    <section className={styles.composer} aria-label="添加关联">
      <header>
        <h3>添加关联</h3>
        <Actions>
          <Button variant="quiet" isSmall onClick={() => void giveUp(onClose)}>
            取消
          </Button>
          <Button variant="primary" isSmall disabled={!target || isSaving} onClick={() => void save()}>
            保存关联
          </Button>
        </Actions>
      </header>
      <Hint>从{isFromHere ? '当前法条' : displayNumber}建立到目标法条的关系。</Hint>
      {quote && (
        <Choice title="已选引用文字">
          <blockquote>{quote}</blockquote>
        </Choice>
      )}
      {target && <ChosenTarget target={target} onClear={() => setTarget(null)} />}
      <Chips label="关联类型">
        {RELATION_TYPES.map(({ value, label }) => (
          <Chip key={value} label={label} isPressed={value === relationType} onToggle={() => setRelationType(value)} />
        ))}
      </Chips>
      <textarea
        rows={2}
        aria-label="关联说明"
        placeholder="关联说明，可选"
        value={note}
        onChange={(event) => setNote(event.target.value)}
      />
      <Choice title={`候选法条 · ${candidates ? describeCount(candidates.length) : '输入关键词'}`}>
        <SearchField
          label="搜索候选法条"
          placeholder="搜索条号、关键词或法律名称"
          value={query}
          onChange={type}
          onKeyDown={searchNow}
        />
        <Candidates {...{ candidates, isSearching, target }} onSelect={setTarget} />
      </Choice>
    </section>
  )
}

function describeCount(count: number): string {
  return `${count === MAX_CANDIDATES ? '前 ' : ''}${count} 条`
}

function ChosenTarget({ target, onClear }: { target: SearchResult; onClear: () => void }) {
  return (
    <Choice title="已选目标法条">
      <Rows>
        <Row
          name={target.title}
          place={target.snippet || target.subtitle}
          facts={
            <Button variant="quiet" isSmall onClick={onClear}>
              取消选择
            </Button>
          }
        />
      </Rows>
    </Choice>
  )
}

type CandidatesProps = {
  candidates: SearchResult[] | null
  isSearching: boolean
  target: SearchResult | null
  onSelect: (candidate: SearchResult) => void
}

function Candidates({ candidates, isSearching, target, onSelect }: CandidatesProps) {
  if (isSearching) return <Hint>检索中…</Hint>
  if (!candidates) return <Hint>搜索只会匹配候选法条。</Hint>
  if (candidates.length === 0) return <Hint>没找到匹配法条，换个关键词试试。</Hint>
  return (
    <Rows>
      {candidates.map((candidate) => (
        <Row
          key={candidate.id}
          name={candidate.title}
          place={candidate.snippet || candidate.subtitle}
          facts={candidate.id === target?.id ? '已选择' : '选择'}
          onSelect={() => onSelect(candidate)}
        />
      ))}
    </Rows>
  )
}

const MAX_CANDIDATES = 8
const SEARCH_DELAY_MS = 260

/** `candidates` is null before any search. Only the newest search may change them. */
function useCandidates(articleId: string) {
  const newest = useRef(0)
  const [candidates, setCandidates] = useState<SearchResult[] | null>(null)
  const [isSearching, setSearching] = useState(false)

  async function run(query: string, round: number): Promise<void> {
    const hits = await kestrane.search({ query, type: 'article' })
    if (newest.current === round) setCandidates(hits.filter(({ id }) => id !== articleId).slice(0, MAX_CANDIDATES))
  }
  function search(text: string, delayMs: number): void {
    newest.current += 1
    const round = newest.current
    const query = text.trim()
    setSearching(query !== '')
    if (!query) {
      setCandidates(null)
      return
    }
    setTimeout(() => {
      if (newest.current === round)
        void run(query, round).finally(() => newest.current === round && setSearching(false))
    }, delayMs)
  }
  function dropSearch(): void {
    newest.current += 1
    setSearching(false)
  }
  return { candidates, isSearching, search, dropSearch }
}
