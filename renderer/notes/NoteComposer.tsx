// A new note: on a passage, on an article, or standing alone. What isn't saved yet waits for the next composer on the same
// article.

import type { KeyboardEvent } from 'react'
import { isNoteDocEmpty } from '../../shared/notes/noteDocument'
import { noteDocToMarkdown } from '../../shared/notes/noteMarkdown'
import type { WholeNote } from '../../shared/notes/notes'
import { Actions, Hint } from '../ui/arrangement'
import { Button } from '../ui/Button'
import { shortcutLabel } from '../ui/platform'
import { splitCommaList } from '../ui/text'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { NoteFields } from './editor/NoteFields'
import { waitForImages } from './insertNoteImages'
import { useNoteDraft } from './useNoteDraft'
import styles from './NoteComposer.module.css'

export type NoteDraftAnchor = {
  /** Empty for a note that stands alone. */
  articleId: string
  /** Of that article, for the head of the panel. */
  displayNumber: string
  /** The passage that the note is about, and where it begins in the article's text. */
  text: string | null
  startOffset: number | null
}

export const STANDALONE_ANCHOR: NoteDraftAnchor = { articleId: '', displayNumber: '', text: null, startOffset: null }

type NoteComposerProps = {
  draftAnchor: NoteDraftAnchor
  onCancel: () => void
  onSaved: (note: WholeNote) => void
}

/** For another article it is another composer: the first one's text isn't stored under the second. */
export function NoteComposer(props: NoteComposerProps) {
  return <Composer key={props.draftAnchor.articleId} {...props} />
}

function Composer({ draftAnchor, onCancel, onSaved }: NoteComposerProps) {
  const { articleId, text, startOffset } = draftAnchor
  const chosen = text === null ? undefined : { text, startOffset }
  const { draft, readDraft, version, change, forget, giveUp } = useNoteDraft(articleId, chosen)

  const [save, isSaving] = useAction(async () => {
    await waitForImages()
    const { title, tags, doc, passage } = readDraft()
    if (isNoteDocEmpty(doc)) return toast('请先输入笔记内容', { tone: 'danger' })
    const note = await kestrane.createNote({
      title,
      content: noteDocToMarkdown(doc),
      contentRich: JSON.stringify(doc),
      anchorText: passage?.text,
      anchorStartOffset: passage?.startOffset,
      tags: splitCommaList(tags),
      articleIds: articleId ? [articleId] : [],
    })
    forget()
    toast('笔记已保存')
    onSaved(note)
  }, '笔记没有保存，请再试一次')

  /** In the capture phase: the editor would take the key for a line break. */
  function handleKey(event: KeyboardEvent) {
    if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey) || event.nativeEvent.isComposing) return
    event.preventDefault()
    event.stopPropagation()
    void save()
  }
  return (
    <div className={styles.composer} onKeyDownCapture={handleKey}>
      {draft.passage && <blockquote>“{draft.passage.text}”</blockquote>}
      <NoteFields
        key={version}
        written={draft}
        onChange={change}
        isTall
        placeholder={
          articleId ? '写下对该法条的理解、办案思路或裁判观点…' : '写下办案思路、会议要点或任何想记下的东西…'
        }
      />
      <footer>
        <Hint>草稿自动保留 · {shortcutLabel('Enter')} 保存</Hint>
        <Actions>
          <Button onClick={() => void giveUp(onCancel)}>取消</Button>
          <Button variant="primary" aria-busy={isSaving} onClick={() => save()}>
            保存笔记
          </Button>
        </Actions>
      </footer>
    </div>
  )
}
