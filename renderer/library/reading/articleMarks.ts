// The user's marks on an article's text: highlights, and the passages that notes and relations are about. Places count
// UTF-16 code units of the article's text, a line break as one.

import type { ArticleRelationItem } from '../../../shared/library/laws'
import type { Highlight, Note } from '../../../shared/notes/notes'

export type LineMark = { id: string; text: string; startOffset: number } & (
  | { kind: 'note' }
  | { kind: 'relation'; targetTitle: string; targetDisplayNumber: string }
  | { kind: 'highlight'; color: string }
)

type Anchored = { anchorText: string | null; anchorStartOffset: number | null }

export function noteMarks(notes: readonly Note[], text: string): LineMark[] {
  return notes.flatMap((note) => {
    const place = findPassage(text, note)
    return place ? { kind: 'note', id: note.id, ...place } : []
  })
}

export function relationMarks(outgoing: readonly ArticleRelationItem[], text: string): LineMark[] {
  return outgoing.flatMap((relation) => {
    const place = findPassage(text, relation)
    const { lawTitle: targetTitle, displayNumber: targetDisplayNumber } = relation.article
    return place ? { kind: 'relation', id: relation.id, ...place, targetTitle, targetDisplayNumber } : []
  })
}

export function highlightMarks(highlights: readonly Highlight[], text: string): LineMark[] {
  return highlights.flatMap(({ id, color, text: anchorText, startOffset: anchorStartOffset }) => {
    const place = findPassage(text, { anchorText, anchorStartOffset })
    return place ? { kind: 'highlight', id, color, ...place } : []
  })
}

/** Where the marked words stand now. An amendment keeps an article's id and moves or drops its words: then the nearest same
 *  words are meant, and none are marked that nobody marked. */
function findPassage(text: string, { anchorText, anchorStartOffset }: Anchored) {
  const passage = anchorText?.trim()
  if (!passage || anchorStartOffset === null || anchorStartOffset < 0) return null
  // A passage is stored with one blank for each line end and row of blanks. It may begin within an earlier find.
  const words = passage.split(/\s+/).map((word) => word.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'))
  const places = [...text.matchAll(new RegExp(`(?=(${words.join('\\s+')}))`, 'g'))]
  const distance = (place: RegExpExecArray) => Math.abs(place.index - anchorStartOffset)
  const [nearest] = places.sort((left, right) => distance(left) - distance(right))
  return nearest?.[1] ? { text: nearest[1], startOffset: nearest.index } : null
}

/** `marks` are those that lie on all of the piece, the outermost first. */
type LinePiece = { start: number; end: number; marks: LineMark[] }

/** A line, cut wherever a mark begins or ends: marks may overlap, and run on over the ends of lines. The shorter one lies within
 *  the longer, of which a rest can still be pressed. */
export function splitAtMarks(marks: readonly LineMark[], lineStart: number, lineEnd: number): LinePiece[] {
  const onLine = marks.filter((mark) => mark.startOffset < lineEnd && endOf(mark) > lineStart).sort(compareDepth)
  const cuts = onLine.flatMap((mark) => [Math.max(lineStart, mark.startOffset), Math.min(lineEnd, endOf(mark))])
  const places = [...new Set([lineStart, ...cuts, lineEnd])].sort((left, right) => left - right)
  return places.slice(1).map((end, index) => {
    const start = places[index] ?? lineStart
    return { start, end, marks: onLine.filter((mark) => mark.startOffset <= start && endOf(mark) >= end) }
  })
}

function endOf({ startOffset, text }: LineMark): number {
  return startOffset + text.length
}

/** On the same words the highlight is innermost: notes and relations can also be opened below the text. */
const KIND_ORDER = ['note', 'relation', 'highlight']

function compareDepth(left: LineMark, right: LineMark): number {
  return right.text.length - left.text.length || KIND_ORDER.indexOf(left.kind) - KIND_ORDER.indexOf(right.kind)
}
