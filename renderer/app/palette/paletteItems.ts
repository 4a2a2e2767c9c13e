// The entries of the command palette and where each one leads.

import type { SearchKind, SearchResult } from '../../../shared/library/search'
import type { SkillListEntry } from '../../../shared/skills/skills'

export type PaletteItem = {
  id: string
  type: SearchKind | 'action'
  title: string
  /** What stands beside an action in place of a kind. */
  subtitle?: string
  snippet?: string
  status?: string
  /** The route that an action opens. */
  path?: string
  targetArticleId?: string | null
  targetNoteId?: string
}

export const PALETTE_QUICK_ACTIONS: PaletteItem[] = [
  quickAction('act-civil', '浏览 《中华人民共和国民法典》', '常用法律', '/law/civil-code'),
  quickAction('act-labor', '浏览 《中华人民共和国劳动合同法》', '常用法律', '/law/labor-contract-law'),
  quickAction('act-notes', '浏览 全部笔记与标签', '知识库', '/search?type=note'),
  quickAction('act-trash', '打开 回收站', '数据管理', '/trash'),
  quickAction('act-skills', '打开 技能（计算器与审查清单）', '法定算法', '/skills'),
  quickAction('act-settings', '打开 设置中心', '系统设置', '/settings'),
]

export const ITEM_LABELS: Record<SearchKind, string> = { article: '法条', law: '法律', case: '案例', note: '笔记' }

export type Destination = { route: string; state?: { focusNoteId: string } }

export function destinationOf(item: PaletteItem): Destination {
  switch (item.type) {
    case 'action':
      return { route: item.path ?? '/' }
    case 'law':
      return { route: `/law/${item.id}` }
    case 'article':
      return { route: `/article/${item.id}` }
    case 'note':
    case 'case': {
      const noteId = item.type === 'note' ? item.id : item.targetNoteId
      if (!item.targetArticleId || !noteId) return { route: '/notes' }
      return { route: `/article/${item.targetArticleId}`, state: { focusNoteId: noteId } }
    }
  }
}

const MAX_SKILLS = 4

/** The skills that are switched on, by name or summary. */
export function findSkills(skills: SkillListEntry[], query: string): PaletteItem[] {
  return skills
    .filter(({ enabled, skill }) => enabled && (skill.name.includes(query) || skill.summary.includes(query)))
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

/** The first hits for this page; no kind takes more than half of the places while others have any. */
export function rankPaletteResults(results: SearchResult[], pathname: string, limit = 8): SearchResult[] {
  const order = paletteTypeOrder(pathname)
  const quota = Math.max(Math.ceil(limit / 2), 4)
  const byType = order.map((type) => results.filter((result) => result.type === type))
  const first = byType.flatMap((hits) => hits.slice(0, quota))
  const overflow = byType.flatMap((hits) => hits.slice(quota))
  return [...first, ...overflow].slice(0, limit)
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
