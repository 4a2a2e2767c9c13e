// Finds anything from anywhere: one field over the whole library, or over the law that the window shows.

import { Search, X } from 'lucide-react'
import { type KeyboardEvent, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { featureFromRoute } from '../../../shared/app/features'
import type { Law } from '../../../shared/library/laws'
import { hasPage } from '../../base/pagePaths'
import { useAppStore } from '../../base/store'
import { recordFeatureDiscovery, trackEventSafe, useExperiment } from '../../base/usage'
import { useAnswer } from '../../base/useAnswer'
import { shelveCloudLaw } from '../../library/downloads'
import { useCurrentLawId } from '../../library/useCurrentLawId'
import { IconButton } from '../../ui/Button'
import { errorMessage } from '../../ui/errorMessage'
import { useLayer } from '../../ui/layers'
import { Backdrop } from '../../ui/Modal'
import { SegmentedControl } from '../../ui/SegmentedControl'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { useSearchInput } from '../../ui/useSearchInput'
import { PAGES } from '../sidebar/AppSidebar'
import { PaletteList, paletteOptionId } from './PaletteList'
import {
  cloudItems,
  defaultSearchScope,
  destinationOf,
  findCases,
  findForms,
  findPages,
  findSkills,
  type PaletteItem,
  quickActions,
  rankPaletteResults,
} from './paletteItems'
import { searchInLaw } from './searchInLaw'
import { useLibrarySearch } from './useLibrarySearch'
import { usePanelSize } from './usePanelSize'
import styles from './CommandPalette.module.css'

type Scope = 'law' | 'global'

const SCOPES = [
  { value: 'law', label: '本法' },
  { value: 'global', label: '全库' },
] as const

export function CommandPalette({ onClose }: { onClose: () => void }) {
  const panel = useRef<HTMLDivElement>(null)
  const [text, setText] = useState('')
  const [scope, setScope] = useState<Scope>('law')
  const { items, isWaiting, failure, isLawOpen, isInLaw } = usePaletteItems(text.trim(), scope)
  const choose = useChoose(onClose)
  const { selected, select, startOver, handleKey } = useSelection(items, isWaiting, choose)
  const input = useSearchInput(text, (value) => {
    setText(value)
    startOver()
  })
  useLayer('popover', panel, onClose)
  usePanelSize(panel)
  useSearchEvents(text.trim(), items.length)
  const skillEntry = useExperiment('exp-skill-entry')

  return (
    <Backdrop className={styles.backdrop} onClick={onClose}>
      <div ref={panel} role="dialog" aria-label="快速查找" className={styles.panel}>
        <div className={styles.field}>
          <Search aria-hidden="true" />
          <input
            type="text"
            role="combobox"
            aria-label="快速查找"
            aria-expanded={items.length > 0}
            aria-controls="palette-list"
            aria-activedescendant={items[selected] && paletteOptionId(selected)}
            placeholder={isInLaw ? '在本法内检索，或直接输条号如 577' : '快速打开法条、笔记或命令…'}
            // biome-ignore lint/a11y/noAutofocus: the palette is opened to type.
            autoFocus
            {...input}
            onKeyDown={handleKey}
          />
          {isLawOpen && <SegmentedControl label="检索范围" options={SCOPES} value={scope} onSelect={setScope} />}
          <IconButton icon={<X />} label="关闭" title="关闭 (Esc)" onClick={onClose} />
        </div>
        {failure && (
          <p role="alert" className={styles.empty}>
            {failure}
          </p>
        )}
        {text.trim() === '' && skillEntry.variant === 'palette_hint' && (
          <p className={styles.empty}>试试搜「诉讼费」「利息」——计算器和审查清单都能从这里直接打开。</p>
        )}
        <PaletteList
          items={items}
          query={text}
          selected={selected}
          isWaiting={isWaiting}
          onSelect={select}
          onChoose={choose}
        />
      </div>
    </Backdrop>
  )
}

function usePaletteItems(query: string, scope: Scope) {
  const { pathname } = useLocation()
  const lawId = useCurrentLawId(pathname)
  const articles = useAnswer(lawId ? 'listArticles' : null, lawId ?? '')
  const isInLaw = scope === 'law' && lawId !== null
  const library = useLibrarySearch(isInLaw ? '' : query)
  const forms = useAnswer('listFormTypes')

  const desk = useAnswer('listLaws')
  const cloud = useCloud(query, desk)
  const advancedSearch: PaletteItem = {
    id: 'act-advanced',
    type: 'action',
    title: isInLaw ? `在全库检索“${query}”` : `在高级检索中打开“${query}”`,
    subtitle: '更多筛选',
    path: `/search?q=${encodeURIComponent(query)}&type=${defaultSearchScope(pathname)}`,
  }
  const found = isInLaw ? searchInLaw(articles.value ?? [], query) : rankPaletteResults(library.hits, pathname)
  const isWaiting = isInLaw ? query !== '' && articles.isWaiting : library.isWaiting
  const offered = found.every(({ looseQuery }) => looseQuery) && !isWaiting ? cloud : []
  const skills = useAnswer('listSkills')
  const folders = useAnswer('listFolders')
  const cases = findCases(isInLaw ? [] : (folders.value ?? []), query)
  const pages = isInLaw
    ? []
    : [...findPages(PAGES, query), ...findSkills(skills.value ?? [], query), ...findForms(forms.value ?? [], query)]
  const items = query
    ? [...cases.meant, ...pages, ...found, ...cases.others, ...offered, advancedSearch]
    : quickActions(desk.value)
  return {
    items: items.filter((item) => item.type !== 'action' || hasPage(destinationOf(item).route)),
    isWaiting,
    failure: isInLaw && articles.error ? errorMessage(articles.error, '本法的条文没有读出来，请稍后再试。') : null,
    isLawOpen: lawId !== null,
    isInLaw,
  }
}

/** None before the desk is known: its own laws would be offered. */
function useCloud(query: string, desk: { value: Law[] | null; isWaiting: boolean }): PaletteItem[] {
  const cloudCatalog = useAppStore((state) => state.cloudCatalog)
  const regionTitles = useAppStore((state) => state.regionTitles)
  const localTitles = useMemo(() => new Set(desk.value?.map(({ title }) => title)), [desk.value])
  return query && !desk.isWaiting ? cloudItems(query, { cloudCatalog, regionTitles, localTitles }) : []
}

function useChoose(onClose: () => void) {
  const navigate = useNavigate()
  const [fetchTitles] = useAction(async () => {
    toast('正在取地方性法规目录')
    const result = await kestrane.fetchRegionTitles()
    if (result.status === 'ok') useAppStore.getState().setRegionTitles(result.laws)
    else toast(result.message, { tone: 'danger' })
  }, '暂时拉不到地方性法规目录，请检查网络后重试')
  const [shelve] = useAction(async ({ id, title, region }: PaletteItem) => {
    toast(`正在上架《${title}》`)
    if (!(await shelveCloudLaw({ lawId: id, title, region }))) return
    void navigate(`/law/${id}`)
    onClose()
  }, '上架失败：案头没有变化。检查网络后再试一次。')
  return (item: PaletteItem) => {
    // The palette stays until there is something to open.
    if (item.type === 'region-titles') return void fetchTitles()
    if (item.type === 'cloud') return void shelve(item)
    const { route, state } = destinationOf(item)
    const feature = featureFromRoute(route)
    if (feature) recordFeatureDiscovery(feature, 'palette')
    if (hasPage(route)) void navigate(route, { state })
    onClose()
  }
}

/**
 * Enter opens what belongs to the text as it stands: before the answer is here, it waits for it. Until then the entries
 * of an earlier text can't be selected either, or Enter would open whatever comes to stand in that place.
 */
function useSelection(items: PaletteItem[], isWaiting: boolean, choose: (item: PaletteItem) => void) {
  const [selected, setSelected] = useState(0)
  const [isEnterPending, setEnterPending] = useState(false)
  const openSelected = useEffectEvent(() => {
    setEnterPending(false)
    const item = items[selected]
    if (item) choose(item)
  })
  useEffect(() => {
    if (isEnterPending && !isWaiting) openSelected()
  }, [isEnterPending, isWaiting])

  function select(index: number) {
    if (!isWaiting) setSelected(index)
  }
  function handleKey(event: KeyboardEvent) {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    if (event.key === 'Enter') setEnterPending(true)
    else if (step && items.length > 0) select((selected + step + items.length) % items.length)
    else return
    event.preventDefault()
  }
  function startOver() {
    setSelected(0)
    setEnterPending(false)
  }
  return { selected: Math.min(selected, Math.max(0, items.length - 1)), select, startOver, handleKey }
}

const SEARCH_EVENT_DELAY_MS = 800

function useSearchEvents(query: string, hitCount: number) {
  const report = useEffectEvent(() => trackEventSafe('search', { scope: 'palette', hit_count: hitCount }))
  useEffect(() => {
    const timer = query ? setTimeout(() => report(), SEARCH_EVENT_DELAY_MS) : undefined
    return () => clearTimeout(timer)
  }, [query])
}
