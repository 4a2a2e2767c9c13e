// Which notes the library shows, and in what order.

import type { Note } from '../../../shared/notes/notes'

export type NoteFilter = {
  /** What the user searches for; the main process finds it. */
  text: string
  scope: 'all' | 'linked' | 'standalone'
  sort: 'updated' | 'created' | 'oldest' | 'title'
  tag: string | null
  isStarred?: boolean
}

export const NO_FILTER: NoteFilter = { text: '', scope: 'all', sort: 'updated', tag: null }

const COMPARISONS: Record<NoteFilter['sort'], (one: Note, other: Note) => number> = {
  updated: (one, other) => compare(other.updatedAt, one.updatedAt),
  created: (one, other) => compare(other.createdAt, one.createdAt),
  oldest: (one, other) => compare(one.createdAt, other.createdAt),
  title: (one, other) => CHINESE.compare(one.title, other.title),
}
const CHINESE = new Intl.Collator('zh-CN')

/** Equal notes keep their order. `found` holds the ids of the notes with the text, or null while none is searched for. */
export function filterNotes(
  notes: readonly Note[],
  filter: Omit<NoteFilter, 'text'>,
  found: ReadonlySet<string> | null,
): Note[] {
  const { scope, tag, isStarred = false, sort } = filter
  return notes
    .filter((note) => {
      const isLinked = note.linkedArticleIds.length > 0
      if ((isStarred && !note.isStarred) || (scope === 'linked' && !isLinked)) return false
      if ((scope === 'standalone' && isLinked) || (tag !== null && !note.tags.includes(tag))) return false
      return found === null || found.has(note.id)
    })
    .sort(COMPARISONS[sort])
}

/** The most used first. */
export function countTags(notes: readonly Note[]): [tag: string, count: number][] {
  const counts = new Map<string, number>()
  for (const tag of notes.flatMap(({ tags }) => tags)) counts.set(tag, (counts.get(tag) ?? 0) + 1)
  return [...counts].sort(([tag, count], [other, others]) => others - count || CHINESE.compare(tag, other))
}

function compare(one: string, other: string): number {
  return one < other ? -1 : one > other ? 1 : 0
}
