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

/** The chosen note on its sheet, and the articles that it is about. The list knows only how its text begins. */
export function ShownNote({ note: { id: noteId, linkedArticleIds }, onChanged, onEditing }: ShownNoteProps) {
  const { value: note, replace } = useAnswer('getNote', noteId)
  const [areCasesShown, setCasesShown] = useState(false)
  const hasLinks = linkedArticleIds.length > 0
  const { value: articles } = useAnswer(hasLinks ? 'listArticlesByIds' : null, linkedArticleIds)
  if (!note) return null
  if (areCasesShown) return <AllCaseReferencesPanel note={note} onBack={() => setCasesShown(false)} />
  return (
    <div className={styles.note}>
      <NoteCard
        isLarge
        note={note}
        onChanged={(id, changed) => {
          if (changed) replace((old) => ({ ...old, ...changed }))
          onChanged(id, changed)
        }}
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
