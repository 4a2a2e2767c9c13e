// Which notes the library shows, and in what order.

import type { Note } from '../../../shared/notes/notes'

export type NoteFilter = {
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

/** Equal notes keep their order. */
export function filterNotes(notes: readonly Note[], filter: NoteFilter): Note[] {
  const { scope, tag, isStarred = false, sort } = filter
  const wanted = filter.text.trim().toLowerCase()
  return notes
    .filter((note) => {
      const isLinked = note.linkedArticleIds.length > 0
      if ((isStarred && !note.isStarred) || (scope === 'linked' && !isLinked)) return false
      if ((scope === 'standalone' && isLinked) || (tag !== null && !note.tags.includes(tag))) return false
      return !wanted || searchedText(note).includes(wanted)
    })
    .sort(COMPARISONS[sort])
}

/** The most used first. */
export function countTags(notes: readonly Note[]): [tag: string, count: number][] {
  const counts = new Map<string, number>()
  for (const tag of notes.flatMap(({ tags }) => tags)) counts.set(tag, (counts.get(tag) ?? 0) + 1)
  return [...counts].sort(([tag, count], [other, others]) => others - count || CHINESE.compare(tag, other))
}

const searchedTexts = new WeakMap<Note, string>()

/** Made once a note: thousands are searched at each letter. */
function searchedText(note: Note): string {
  const known = searchedTexts.get(note)
  if (known !== undefined) return known
  const text = [note.title, note.content, note.tags.join(' ')].join('\n').toLowerCase()
  searchedTexts.set(note, text)
  return text
}

function compare(one: string, other: string): number {
  return one < other ? -1 : one > other ? 1 : 0
}
