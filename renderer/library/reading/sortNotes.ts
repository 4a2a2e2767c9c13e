import type { Article } from '../../../shared/library/laws'
import type { Note } from '../../../shared/notes/notes'

/** In one of the orders of `NOTE_SORT_OPTIONS`; an unknown one is that of the text. `articles` stand in reading order. */
export function sortNotes(notes: readonly Note[], articles: readonly Article[], order = 'position'): Note[] {
  const newestFirst = (left: Note, right: Note) => compare(right.updatedAt, left.updatedAt)
  const oldestFirst = (left: Note, right: Note) => compare(left.createdAt, right.createdAt)
  const starredFirst = (left: Note, right: Note) => Number(right.isStarred) - Number(left.isStarred)
  if (order === 'newest') return notes.toSorted(newestFirst)
  if (order === 'oldest') return notes.toSorted(oldestFirst)
  if (order === 'starred') return notes.toSorted((left, right) => starredFirst(left, right) || newestFirst(left, right))

  const places = new Map(articles.map(({ id }, index) => [id, index]))
  const placeOf = (note: Note) => Math.min(...note.linkedArticleIds.map((id) => places.get(id) ?? Infinity))
  const rows = notes.map((note) => ({ note, place: placeOf(note), offset: note.anchorStartOffset ?? Infinity }))
  const inOrder = rows.sort(
    (left, right) =>
      compare(left.place, right.place) ||
      compare(left.offset, right.offset) ||
      oldestFirst(left.note, right.note) ||
      newestFirst(left.note, right.note),
  )
  return inOrder.map(({ note }) => note)
}

/** Infinity minus itself would be no number. */
function compare<Value extends string | number>(left: Value, right: Value): number {
  return left < right ? -1 : left > right ? 1 : 0
}
