import { Star } from 'lucide-react'
import { memo } from 'react'
import type { Note } from '../../../shared/notes/notes'
import { Entry } from '../../ui/Entry'
import { notePreviewText } from '../noteText'
import { formatNoteTime } from '../noteTime'

type NoteListEntryProps = {
  note: Note
  /** Of the articles on which there are notes, by id. */
  labels: ReadonlyMap<string, string>
  isCurrent: boolean
  onSelect: (noteId: string) => void
}

const SHOWN_LINKS = 2
const SHOWN_TAGS = 3
const TITLE_LENGTH = 30

/** Memo: a key in the filter draws only what changed of thousands. */
export const NoteListEntry = memo(function NoteListEntry({ note, labels, isCurrent, onSelect }: NoteListEntryProps) {
  const preview = notePreviewText(note.content)
  return (
    <Entry
      isTopLevel
      title={note.title.trim() || preview.slice(0, TITLE_LENGTH) || '（无标题）'}
      mark={note.isStarred && <Star aria-label="已星标" />}
      time={formatNoteTime(note.updatedAt)}
      text={preview}
      place={describeLinks(note, labels)}
      isCurrent={isCurrent}
      onSelect={() => onSelect(note.id)}
    />
  )
})

function describeLinks({ linkedArticleIds, archivedLinks, tags }: Note, labels: ReadonlyMap<string, string>): string {
  const links = [
    ...linkedArticleIds.flatMap((id) => labels.get(id) ?? []),
    ...archivedLinks.map(({ lawTitle, displayNumber }) => `${lawTitle} ${displayNumber}（已删除）`),
  ]
  const more = links.length > SHOWN_LINKS ? [`+${links.length - SHOWN_LINKS}`] : []
  const marks = tags.slice(0, SHOWN_TAGS).map((tag) => `#${tag}`)
  return [...links.slice(0, SHOWN_LINKS), ...more, marks.join(' ')].filter(Boolean).join(' · ')
}
