import { mergeTexts } from '../../shared/base/mergeTexts'
import { mergeNoteDocs } from '../../shared/notes/mergeNoteDocs'
import { markdownToNoteDoc, parseNoteDoc } from '../../shared/notes/noteDocument'
import { noteDocToMarkdown } from '../../shared/notes/noteMarkdown'
import type { NoteBase, NoteInput, WholeNote } from '../../shared/notes/notes'

/** What two have made of `base`. Null where both have rewritten the same words. */
export function joinEdits(base: NoteBase, stored: WholeNote, input: NoteInput): NoteInput | null {
  const isUnchanged = stored.title === base.title && stored.contentRich === base.contentRich
  if (isUnchanged && stored.tags.join() === base.tags.join()) return input
  const readDoc = ({ contentRich = null, content }: { contentRich?: string | null; content: string }) =>
    parseNoteDoc(contentRich) ?? markdownToNoteDoc(content)
  const from = parseNoteDoc(base.contentRich)
  const doc = from && mergeNoteDocs(from, readDoc(stored), readDoc(input))
  const title = mergeTexts(base.title, stored.title, input.title)
  if (!doc || title === null) return null
  const keptTags = stored.tags.filter((tag) => input.tags.includes(tag) || !base.tags.includes(tag))
  return {
    ...input,
    title,
    content: noteDocToMarkdown(doc),
    contentRich: JSON.stringify(doc),
    tags: [...new Set([...keptTags, ...input.tags.filter((tag) => !base.tags.includes(tag))])],
  }
}
