// A note on the selected passage, written without leaving the text.

import { type KeyboardEvent, type RefObject, useState } from 'react'
import { clipExcerpt } from '../../../shared/base/clipText'
import { isNoteDocEmpty, type NoteDoc } from '../../../shared/notes/noteDocument'
import { noteDocToMarkdown } from '../../../shared/notes/noteMarkdown'
import type { WholeNote } from '../../../shared/notes/notes'
import { waitForImages } from '../../notes/insertNoteImages'
import { NoteRichEditor } from '../../notes/NoteRichEditor'
import { Actions } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { shortcutLabel } from '../../ui/platform'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import type { SelectionCapture } from './selection'
import styles from './SelectionPopover.module.css'

type QuickNoteProps = {
  passage: SelectionCapture
  /** What it holds; null for nothing. */
  written: RefObject<NoteDoc | null>
  onWrite: (words: NoteDoc | null) => void
  onSaved: (note: WholeNote) => void
  onCancel: () => void
  /** Goes on in the notes tab. */
  onExpand: () => void
}

export function QuickNote({ passage, written, onWrite, onSaved, onCancel, onExpand }: QuickNoteProps) {
  const [initialDoc] = useState(written.current ?? undefined)
  const [save] = useAction(async () => {
    await waitForImages()
    const doc = written.current
    if (!doc) return
    const note = await kestrane.createNote({
      title: '',
      content: noteDocToMarkdown(doc),
      contentRich: JSON.stringify(doc),
      anchorText: passage.text,
      anchorStartOffset: passage.startOffset,
      tags: [],
      articleIds: [passage.articleId],
    })
    onSaved(note)
    toast('笔记已保存')
  }, '笔记没有保存，请再试一次')

  /** Before the editor takes the key for a line break. */
  function handleKey(event: KeyboardEvent) {
    if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey) || event.nativeEvent.isComposing) return
    event.preventDefault()
    event.stopPropagation()
    void save()
  }
  return (
    <div className={styles.note} onKeyDownCapture={handleKey}>
      <NoteRichEditor
        placeholder={`写对“${clipExcerpt(passage.text, 12)}”的笔记`}
        initialDoc={initialDoc}
        onChange={(doc) => onWrite(isNoteDocEmpty(doc) ? null : doc)}
      />
      <Actions>
        <Button isSmall variant="primary" onClick={() => save()}>
          保存 {shortcutLabel('↩')}
        </Button>
        <Button isSmall variant="quiet" onClick={onCancel}>
          取消
        </Button>
        <Button isSmall variant="quiet" title="继续在完整的笔记面板里写，草稿会带过去" onClick={onExpand}>
          展开编辑
        </Button>
      </Actions>
    </div>
  )
}
