import { useState } from 'react'
import type { Note } from '../../../shared/notes/notes'
import { useAnswer } from '../../base/useAnswer'
import { ArchivedBadge } from '../../library/ArchivedBadge'
import { Entry } from '../../ui/Entry'
import { AllCaseReferencesPanel } from '../AllCaseReferencesPanel'
import type { NoteChange } from '../changedNotes'
import { NoteCard } from '../NoteCard'
import styles from './ShownNote.module.css'

type ShownNoteProps = { note: Note; onChanged: NoteChange; onEditing: (isEditing: boolean) => void }

/** The chosen note on its sheet, and the articles that it is about. */
export function ShownNote({ note, onChanged, onEditing }: ShownNoteProps) {
  const [areCasesShown, setCasesShown] = useState(false)
  const hasLinks = note.linkedArticleIds.length > 0
  const { value: articles } = useAnswer(hasLinks ? 'listArticlesByIds' : null, note.linkedArticleIds)
  if (areCasesShown) return <AllCaseReferencesPanel note={note} onBack={() => setCasesShown(false)} />
  return (
    <div className={styles.note}>
      <NoteCard
        isLarge
        note={note}
        onChanged={onChanged}
        onEditing={onEditing}
        onViewAllCases={() => setCasesShown(true)}
      />
      {articles && articles.length > 0 && (
        <section>
          <h3>关联法条</h3>
          <ul title="在原文中打开">
            {articles.map(({ id, displayNumber, lawTitle, text, status }) => (
              <Entry
                key={id}
                to={`/article/${id}`}
                state={{ focusNoteId: note.id }}
                title={`${displayNumber}　${lawTitle}`}
                mark={<ArchivedBadge status={status} />}
                text={text}
              />
            ))}
          </ul>
        </section>
      )}
    </div>
  )
}
