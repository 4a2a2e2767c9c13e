// The notes on an article, as they begin, below its text. A code may have thousands: they are drawn when their card comes near
// the view.

import { Star } from 'lucide-react'
import { clipExcerpt } from '../../../shared/base/clipText'
import type { Article } from '../../../shared/library/laws'
import type { Note } from '../../../shared/notes/notes'
import { notePreviewText } from '../../notes/noteText'
import { formatNoteTime } from '../../notes/noteTime'
import { Button, IconButton } from '../../ui/Button'
import { useIsNear } from '../../ui/useIsNear'
import type { CardActions } from './ArticleReadingCard'
import { stopThen } from './stopThen'
import styles from './InlineNotes.module.css'

type InlineNotesProps = {
  item: Article
  hasDraft: boolean
  notes: readonly Note[]
  areNotesVisible: boolean
  actions: CardActions
}

export function InlineNotes({ item, notes, hasDraft, areNotesVisible, actions }: InlineNotesProps) {
  // The card around it.
  const isNear = useIsNear(() => document.getElementById(item.id))
  if (!isNear || (!hasDraft && notes.length === 0)) return null
  return (
    <>
      {hasDraft && (
        <p className={styles.folded}>
          这里有一条没写完的笔记。
          <Button variant="quiet" isSmall onClick={stopThen(() => actions.onCompose(item))}>
            接着写
          </Button>
        </p>
      )}
      {!areNotesVisible && notes.length > 0 && <p className={styles.folded}>{notes.length} 条笔记已收起</p>}
      {areNotesVisible &&
        notes.map((note) => (
          <InlineNote key={note.id} note={note} onOpen={actions.onOpenNote} onToggleStar={actions.onToggleNoteStar} />
        ))}
    </>
  )
}

type InlineNoteProps = { note: Note; onOpen: (noteId: string) => void; onToggleStar: (noteId: string) => void }

function InlineNote({ note, onOpen, onToggleStar }: InlineNoteProps) {
  return (
    // biome-ignore lint/a11y: it holds a star of its own; its title is the button.
    <section className={styles.note} title="打开这条笔记" onClick={stopThen(() => onOpen(note.id))}>
      <header>
        <h3>
          <button type="button" onClick={stopThen(() => onOpen(note.id))}>
            {note.title.trim() || '未命名笔记'}
          </button>
        </h3>
        {note.anchorText && <q>{clipExcerpt(note.anchorText, 14)}</q>}
        <time>{formatNoteTime(note.updatedAt)}</time>
        <IconButton
          icon={<Star />}
          isSmall
          isActive={note.isStarred}
          className={styles.star}
          label={note.isStarred ? '取消星标' : '设为星标'}
          onClick={stopThen(() => onToggleStar(note.id))}
        />
      </header>
      <p>{notePreviewText(note.content)}</p>
      {note.tags.length > 0 && <small>{note.tags.map((tag) => `#${tag}`).join(' ')}</small>}
    </section>
  )
}
