import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { isNoteDocEmpty, type NoteDoc } from '../../../shared/notes/noteDocument'
import { noteDocToMarkdown } from '../../../shared/notes/noteMarkdown'
import type { WholeNote } from '../../../shared/notes/notes'
import { useAppStore } from '../../base/store'
import { Button } from '../../ui/Button'
import { keepCursor } from '../../ui/keepCursor'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { waitForImages } from '../insertNoteImages'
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
  const latestDoc = useRef(written.doc)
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
    show(newer)
    // A star alone must not move the cursor.
    if (stored.content !== noteDocToMarkdown(written.doc).trim()) setNewerDoc(newer.doc)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: with another version of the data the note may be another.
  useEffect(() => void showNewer(), [dataVersion])
  function show(next: NoteEdit) {
    latestDoc.current = next.doc
    setWritten(next)
  }
  function change(changes: Partial<NoteEdit>) {
    const next = { ...written, ...changes }
    show(next)
    edit.type(next)
  }
  const [finish, isFinishing] = useAction(async () => {
    await waitForImages()
    if (!(await edit.save())) return
    if (isNoteDocEmpty(latestDoc.current)) toast('请先输入笔记内容', { tone: 'danger' })
    else toast('笔记已更新')
    onClose()
  }, '笔记没有保存，请再试一次')
  return (
    <>
      <NoteFields written={written} newerDoc={newerDoc} onChange={change} />
      <div className={styles.end}>
        <span role="status">{isFinishing ? SAVING : describeState(edit, isNoteDocEmpty(written.doc))}</span>
        <Button variant="primary" aria-busy={isFinishing} onClick={() => finish()}>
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

const SAVING = '保存中…'

function describeState({ typed, hasFailed }: ReturnType<typeof useNoteEdit>, isEmpty: boolean): string {
  if (hasFailed) return '还没有保存'
  if (isEmpty) return '空白的笔记不会保存'
  return typed ? SAVING : '已自动保存'
}
