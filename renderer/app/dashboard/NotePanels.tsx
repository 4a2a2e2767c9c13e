// The latest notes, and an older one to look at again.

import { useState } from 'react'
import { useNavigate } from 'react-router'
import type { Note } from '../../../shared/notes/notes'
import { LawRefsProvider } from '../../library/LawRefText'
import type { NoteChange } from '../../notes/changedNotes'
import { NoteContentView } from '../../notes/NoteContentView'
import { NoteTimeline } from '../../notes/NoteTimeline'
import { noteFirstLine } from '../../notes/noteText'
import { Button } from '../../ui/Button'
import { Entry } from '../../ui/Entry'
import { formatLocalDate } from '../../ui/localTime'
import { Panel, PanelHeading } from '../../ui/Panel'
import styles from './DashboardPage.module.css'

export function RecentNotesPanel({ notes, onChanged }: { notes: Note[]; onChanged: NoteChange }) {
  const navigate = useNavigate()
  return (
    <Panel>
      <PanelHeading title="最近笔记" />
      <NoteTimeline
        notes={notes}
        onNoteClick={(note) => {
          const target = noteTarget(note)
          if (target) void navigate(target.to, target)
        }}
        onChanged={onChanged}
      />
    </Panel>
  )
}

/** Goes through the notes in random order. */
export function RandomNoteReview({ notes }: { notes: Note[] }) {
  const [index, setIndex] = useState(0)
  const [places] = useState(() => new Map<string, number>())
  const note = shuffle(notes, places)[index % notes.length]
  if (!note) return null
  return (
    <Panel>
      <PanelHeading title="随机回顾">
        <Button variant="quiet" isSmall onClick={() => setIndex(index + 1)}>
          换一条
        </Button>
      </PanelHeading>
      <ul>
        <Entry
          isLarge
          title={note.title.trim() || noteFirstLine(note.content) || '未命名笔记'}
          time={formatLocalDate(note.updatedAt)}
          {...noteTarget(note)}
        >
          <LawRefsProvider writtenOn={note.updatedAt}>
            <NoteContentView content={note.content} className={styles.clamp} />
          </LawRefsProvider>
        </Entry>
      </ul>
    </Panel>
  )
}

/** The first article that the note is about, opened on the note. */
function noteTarget({ id, linkedArticleIds }: Note): { to: string; state: unknown } | undefined {
  const [articleId] = linkedArticleIds
  return articleId === undefined ? undefined : { to: `/article/${articleId}`, state: { focusNoteId: id } }
}

/** `places` keeps each note's place in the random order, so that a new reading of the notes doesn't shuffle them. */
function shuffle(notes: Note[], places: Map<string, number>): Note[] {
  function placeOf({ id }: Note): number {
    const place = places.get(id) ?? Math.random()
    places.set(id, place)
    return place
  }
  return [...notes].sort((left, right) => placeOf(left) - placeOf(right))
}
