// The entries of the command palette and where each one leads.

import { holdsWords } from '../../../shared/base/holdsWords'
import { searchCloudCatalog } from '../../../shared/corpus/cloudCatalog'
import type { CatalogLaw, RegionTitleEntry } from '../../../shared/corpus/lawData'
import type { Folder } from '../../../shared/folders/folders'
import type { FormSummary } from '../../../shared/forms/formTypes'
import type { SearchKind, SearchResult } from '../../../shared/library/search'
import type { SkillListEntry } from '../../../shared/skills/skills'
import { type Destination, destinationOfHit, SEARCH_KIND_LABELS } from '../../library/searchHits'

export type PaletteItem = {
  id: string
  /** A `cloud` law can be put on the desk; `region-titles` fetches the titles of all provinces. */
  type: SearchKind | 'action' | 'cloud' | 'region-titles'
  title: string
  /** What stands beside an action in place of a kind. */
  subtitle?: string
  snippet?: string
  status?: string
  /** The route that an action opens. */
  path?: string
  /** Of a cloud law. */
  region?: string
  targetArticleId?: string | null
  targetNoteId?: string
  looseQuery?: string
}

const PALETTE_QUICK_ACTIONS: PaletteItem[] = [
  quickAction('act-civil', '浏览 《中华人民共和国民法典》', '常用法律', '/law/civil-code'),
  quickAction('act-labor', '浏览 《中华人民共和国劳动合同法》', '常用法律', '/law/labor-contract-law'),
  quickAction('act-notes', '浏览 全部笔记与标签', '知识库', '/search?type=note'),
  quickAction('act-trash', '打开 回收站', '数据管理', '/trash'),
  quickAction('act-skills', '打开 技能（计算器与审查清单）', '法定算法', '/skills'),
  quickAction('act-settings', '打开 设置中心', '系统设置', '/settings'),
]

/** A law that isn't on the desk is fetched from the catalogue. `desk` is null until it is read. */
export function quickActions(desk: readonly { id: string }[] | null): PaletteItem[] {
  return PALETTE_QUICK_ACTIONS.map((item) => {
    const [, lawId] = /^\/law\/(.+)$/.exec(item.path ?? '') ?? []
    if (!lawId || !desk || desk.some(({ id }) => id === lawId)) return item
    const title = /《(.+)》/.exec(item.title)?.[1] ?? ''
    const path = `/laws?view=catalog&title=${encodeURIComponent(title)}`
    return { ...item, title: `上架 《${title}》`, subtitle: '到法规全集', path }
  })
}

export const ITEM_LABELS: Record<SearchKind | 'cloud', string> = { ...SEARCH_KIND_LABELS, cloud: '云端' }

export function destinationOf(item: PaletteItem): Destination {
  const { type } = item
  switch (type) {
    case 'action':
    case 'region-titles':
      return { route: item.path ?? '/' }
    case 'cloud':
      return { route: `/law/${item.id}` }
    default:
      return destinationOfHit({ ...item, type })
  }
}

const MAX_CASES = 4

/** The cases whose names hold the query. Those that begin with it are meant, and come before all else. */
export function findCases(folders: Folder[], query: string): { meant: PaletteItem[]; others: PaletteItem[] } {
  const found = folders
    .filter(({ name }) => holdsWords(name, query))
    .map((folder) => ({ isMeant: folder.name.startsWith(query), item: caseItem(folder) }))
  const pick = (isMeant: boolean) => found.filter((one) => one.isMeant === isMeant).slice(0, MAX_CASES)
  return { meant: pick(true).map(({ item }) => item), others: pick(false).map(({ item }) => item) }
}

function caseItem({ id, name }: Folder): PaletteItem {
  return quickAction(`folder-${id}`, name, '案件夹', `/folder/${id}`)
}

/** 文书起 is enough for 文书起草, but 合同 means more than 合同审查. */
export function findPages(pages: readonly { to: string; label: string }[], query: string): PaletteItem[] {
  return pages
    .filter(({ label }) => label === query || (query.length > 2 && label.startsWith(query)))
    .map(({ to, label }) => quickAction(`page-${to}`, `打开 ${label}`, '页面', to))
}

const MAX_FORMS = 4

/** The court forms whose names hold the query. */
export function findForms(forms: FormSummary[], query: string): PaletteItem[] {
  return forms
    .filter(({ name }) => holdsWords(name, query))
    .slice(0, MAX_FORMS)
    .map(({ id, name, category }) =>
      quickAction(
        `form-${id}`,
        name,
        ['要素式文书', category].filter(Boolean).join(' · '),
        `/forms/${encodeURIComponent(id)}`,
      ),
    )
}

export type CloudSources = {
  /** Null as long as this window hasn't loaded them. */
  cloudCatalog: readonly CatalogLaw[] | null
  regionTitles: readonly RegionTitleEntry[] | null
  localTitles: ReadonlySet<string>
}

/** What the data host has for a query that the library can't answer, and the ways to ask it for more. */
export function cloudItems(query: string, { cloudCatalog, regionTitles, localTitles }: CloudSources): PaletteItem[] {
  const national = searchCloudCatalog(query, localTitles, cloudCatalog ?? []).map(cloudItem)
  const isFound = new Set(national.map(({ id }) => id))
  const regional = searchCloudCatalog(query, localTitles, regionTitles ?? []).map(cloudItem)
  const askTitles: PaletteItem = {
    id: 'act-region-titles',
    type: 'region-titles',
    title: `联网搜地方性法规“${query}”`,
    subtitle: '联网取一次目录',
  }
  return [
    ...national,
    ...regional.filter(({ id }) => !isFound.has(id)),
    ...(national.length === 0 && !regionTitles ? [askTitles] : []),
    ...(cloudCatalog ? [] : [quickAction('act-cloud', CATALOG_HINT, '按执业方向按需上架', '/laws?view=catalog')]),
  ]
}

const CATALOG_HINT = '案头没有？到法律库浏览法规全集'

function cloudItem({ lawId, title, status, articleCount, region }: CatalogLaw | RegionTitleEntry): PaletteItem {
  const snippet = `${region ? `${region}·` : ''}${articleCount} 条·可上架`
  return { id: lawId, type: 'cloud', title, snippet, status, region }
}

const MAX_SKILLS = 4

/** The skills that are switched on, by name or summary. */
export function findSkills(skills: SkillListEntry[], query: string): PaletteItem[] {
  return skills
    .filter(({ enabled, skill }) => enabled && holdsWords(`${skill.name} ${skill.summary}`, query))
    .slice(0, MAX_SKILLS)
    .map(({ skill: { id, name } }) => {
      return quickAction(`skill-${id}`, name, '技能', `/skills?id=${encodeURIComponent(id)}`)
    })
}

/** The kinds of hit in the order that suits the page behind the palette. */
export function paletteTypeOrder(pathname: string): SearchKind[] {
  if (pathname === '/laws' || pathname.startsWith('/law/')) return ['law', 'article', 'note', 'case']
  if (pathname === '/notes' || pathname === '/trash') return ['note', 'case', 'article', 'law']
  if (pathname.startsWith('/article/')) return ['article', 'note', 'case', 'law']
  return ['article', 'note', 'law', 'case']
}

/** What the query names, then the first hits for this page; no kind takes more than half of the places while others have any.
 *  Those that have only single words of the query follow before a kind goes on. */
export function rankPaletteResults(results: SearchResult[], pathname: string, limit = 8): SearchResult[] {
  const quota = Math.max(Math.ceil(limit / 2), 4)
  const byType = (hits: SearchResult[]) =>
    paletteTypeOrder(pathname).map((type) => hits.filter((hit) => !hit.isNamed && hit.type === type))
  const exact = byType(results.filter(({ looseQuery }) => !looseQuery))
  const loose = byType(results.filter(({ looseQuery }) => looseQuery))
  const first = [...exact, ...loose].flatMap((hits) => hits.slice(0, quota))
  const others = [...exact, ...loose].flatMap((hits) => hits.slice(quota))
  return [...results.filter(({ isNamed }) => isNamed), ...first, ...others].slice(0, limit)
}

/** What the advanced search looks for first when it is opened from this page. */
export function defaultSearchScope(pathname: string): 'note' | 'article' | 'all' {
  if (pathname === '/notes' || pathname === '/trash') return 'note'
  if (pathname === '/laws' || pathname.startsWith('/law/') || pathname.startsWith('/article/')) return 'article'
  return 'all'
}

function quickAction(id: string, title: string, subtitle: string, path: string): PaletteItem {
  return { id, type: 'action', title, subtitle, path }
}
