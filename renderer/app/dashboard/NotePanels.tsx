// The latest notes, and an older one to look at again.

import { useState } from 'react'
import type { Note } from '../../../shared/notes/notes'
import { Hint } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Entry } from '../../ui/Entry'
import { formatLocalDate } from '../../ui/localTime'
import { MarkdownView } from '../../ui/MarkdownView'
import { Panel, PanelHeading } from '../../ui/Panel'
import { existingPage } from '../pagePaths'
import { destinationOf } from '../palette/paletteItems'
import styles from './DashboardPage.module.css'

export function RecentNotesPanel({ notes }: { notes: Note[] }) {
  return (
    <Panel>
      <PanelHeading title="最近笔记" />
      {notes.length === 0 && <Hint>暂无笔记；划选法条文字即可开始记录。</Hint>}
      <ul>
        {notes.map((note) => (
          <NoteCard key={note.id} note={note} />
        ))}
      </ul>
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
        <NoteCard note={note} />
      </ul>
    </Panel>
  )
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

function NoteCard({ note }: { note: Note }) {
  const { id, title, content, updatedAt, linkedArticleIds } = note
  const { route, state } = destinationOf({ id, type: 'note', title, targetArticleId: linkedArticleIds[0] })
  return (
    <Entry
      isLarge
      to={existingPage(route)}
      state={state}
      title={title || '未命名笔记'}
      time={formatLocalDate(updatedAt)}
    >
      <MarkdownView text={content} className={styles.clamp} />
    </Entry>
  )
}
