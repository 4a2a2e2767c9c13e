import { useEffect, useEffectEvent, useState } from 'react'
import { isNoteDocEmpty, type NoteDoc } from '../../../shared/notes/noteDocument'
import { noteDocToMarkdown } from '../../../shared/notes/noteMarkdown'
import type { WholeNote } from '../../../shared/notes/notes'
import { useAppStore } from '../../base/store'
import { Button } from '../../ui/Button'
import { keepCursor } from '../../ui/keepCursor'
import { toast } from '../../ui/toast'
import type { NoteEdit } from '../saveNoteEdit'
import { NoteFields } from './NoteFields'
import { noteEditorDoc } from './noteExtensions'
import type { useNoteEdit } from './useNoteEdit'
import styles from './NoteEditForm.module.css'

type NoteEditFormProps = {
  /** As it was stored when writing began. */
  note: WholeNote
  edit: ReturnType<typeof useNoteEdit>
  onClose: () => void
}

export function NoteEditForm({ note, edit, onClose }: NoteEditFormProps) {
  const [written, setWritten] = useState<NoteEdit>(() => edit.typed ?? beginFrom(note))
  const [newerDoc, setNewerDoc] = useState<NoteDoc>()
  const dataVersion = useAppStore((state) => state.dataVersion)
  const showNewer = useEffectEvent(async () => {
    const stored = await edit.readNewer(written).catch(() => null)
    if (!stored) return
    const newer = beginFrom(stored)
    // A comma that the user has just typed stays: his next word is another tag.
    newer.tags += /[,，]\s*$/.exec(written.tags)?.[0] ?? ''
    keepCursor(written.title, newer.title)
    keepCursor(written.tags, newer.tags)
    setWritten(newer)
    // A star alone must not move the cursor.
    if (stored.content !== noteDocToMarkdown(written.doc).trim()) setNewerDoc(newer.doc)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: with another version of the data the note may be another.
  useEffect(() => void showNewer(), [dataVersion])
  const isEmpty = isNoteDocEmpty(written.doc)
  function change(changes: Partial<NoteEdit>) {
    const next = { ...written, ...changes }
    setWritten(next)
    edit.type(next)
  }
  async function finish() {
    if (!(await edit.save())) return
    if (isEmpty) toast('请先输入笔记内容', { tone: 'danger' })
    else toast('笔记已更新')
    onClose()
  }
  return (
    <>
      <NoteFields written={written} newerDoc={newerDoc} onChange={change} />
      <div className={styles.end}>
        <span role="status">{describeState(edit, isEmpty)}</span>
        <Button variant="primary" onClick={() => void finish()}>
          完成
        </Button>
      </div>
    </>
  )
}

function beginFrom({ title, tags, contentRich, content, updatedAt }: WholeNote): NoteEdit {
  const text = { title, tags: tags.join(', '), doc: noteEditorDoc(contentRich, content) }
  return { ...text, basedOn: updatedAt, base: text }
}

function describeState({ typed, hasFailed }: ReturnType<typeof useNoteEdit>, isEmpty: boolean): string {
  if (hasFailed) return '还没有保存'
  if (isEmpty) return '空白的笔记不会保存'
  return typed ? '保存中…' : '已自动保存'
}
