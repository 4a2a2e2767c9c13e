// The notes of one article on their own, to stand beside another window.

import { useState } from 'react'
import { useNavigate, useParams } from 'react-router'
import { useAnswer } from '../base/useAnswer'
import { changedNotes, type NoteChange } from '../notes/changedNotes'
import { NoteComposer, type NoteDraftAnchor } from '../notes/NoteComposer'
import { NoteTimeline } from '../notes/NoteTimeline'
import { Button } from '../ui/Button'
import { PageHeader } from '../ui/PageHeader'
import { PageScroll } from '../ui/PageScroll'
import { Panel } from '../ui/Panel'
import { useComposeSignal } from './article/readerAddress'

export function ArticleNotesWindowPage() {
  const { articleId = '' } = useParams()
  const navigate = useNavigate()
  const { value: article } = useAnswer('getArticle', articleId)
  const notes = useAnswer('notesForArticle', articleId)
  const [composed, setComposed] = useState<NoteDraftAnchor | null>(null)
  const displayNumber = article?.displayNumber ?? ''
  const compose = () => setComposed({ articleId, displayNumber, text: null, startOffset: null })
  useComposeSignal(compose)

  const change: NoteChange = (noteId, note) => notes.replace((old) => changedNotes(old, noteId, note))
  return (
    <PageScroll width="reading">
      <PageHeader title={displayNumber || '笔记'} subtitle={article?.lawTitle}>
        <Button onClick={() => navigate(`/article/${articleId}`)}>查看法条</Button>
        {!composed && <Button onClick={compose}>新建笔记</Button>}
      </PageHeader>
      <Panel>
        {composed && (
          <NoteComposer
            draftAnchor={composed}
            onCancel={() => setComposed(null)}
            onSaved={(note) => {
              setComposed(null)
              change(note.id, note)
            }}
          />
        )}
        {notes.value && <NoteTimeline notes={notes.value} onChanged={change} />}
      </Panel>
    </PageScroll>
  )
}
