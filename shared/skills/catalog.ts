// The skills catalogue of the maker's data channel, and which installed skills it has in a newer version.

import { isRecord } from '../base/asRecord'
import type { SkillListEntry } from './skills'

/** Other members of an entry pass through unread. */
export type SkillCatalogEntry = {
  id: string
  version: string
  name?: unknown
  /** Where the package lies on the data channel. */
  path?: unknown
}

export type SkillCatalog = { generatedAt: string; skills: SkillCatalogEntry[] }
export type SkillUpdate = { id: string; name: string; from: string; to: string }

/** `error` is a sentence for the user. A catalogue without skills is a sound one. */
export function parseSkillCatalog(raw: unknown): { catalog: SkillCatalog } | { catalog: null; error: string } {
  if (typeof raw !== 'object' || raw === null) {
    return { catalog: null, error: '技能目录读不出来：这次没有改动任何已装的技能，稍后重试。' }
  }
  if (!('skills' in raw) || !Array.isArray(raw.skills)) {
    return { catalog: null, error: '技能目录格式不对：这次没有改动任何已装的技能，稍后重试。' }
  }
  const generatedAt = 'generatedAt' in raw && typeof raw.generatedAt === 'string' ? raw.generatedAt : ''
  return { catalog: { generatedAt, skills: raw.skills.filter(isCatalogEntry) } }
}

/** The installed skills that the catalogue has in a newer version. Those that ship with the program come with it. */
export function findSkillUpdates(installed: readonly SkillListEntry[], catalog: SkillCatalog): SkillUpdate[] {
  return catalog.skills.flatMap(({ id, version, name }) => {
    const entry = installed.find(({ skill, source }) => skill.id === id && source !== 'builtin')
    if (!entry || compareVersions(version, entry.skill.version) <= 0) return []
    const shownName = typeof name === 'string' ? name : entry.skill.name
    return { id, name: shownName, from: entry.skill.version, to: version }
  })
}

/** Below 0 when `a` is the older. The first three numbers count. */
export function compareVersions(a: string, b: string): number {
  const [left, right] = [a, b].map((version) => version.split('.').map((part) => Number(part) || 0))
  for (const index of [0, 1, 2]) {
    const difference = (left?.[index] ?? 0) - (right?.[index] ?? 0)
    if (difference !== 0) return difference
  }
  return 0
}

function isCatalogEntry(entry: unknown): entry is SkillCatalogEntry {
  return isRecord(entry) && typeof entry.id === 'string' && typeof entry.version === 'string'
}
