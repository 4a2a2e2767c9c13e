import { useState } from 'react'
import { describeUnreadPages, type OcrSummary } from '../../../shared/documents/documents'
import type { NoteDocumentImportResult } from '../../../shared/notes/notes'
import { noteTitle } from '../../../shared/notes/notes'
import { DialogButtons } from '../../ui/DialogButtons'
import { Modal } from '../../ui/Modal'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { notePreviewText } from '../noteText'
import styles from './NoteImportDialog.module.css'

type Documents = Extract<NoteDocumentImportResult, { status: 'ok' }>
type Draft = Documents['drafts'][number]

export function NoteImportDialog({ documents, onClose }: { documents: Documents; onClose: () => void }) {
  const { drafts, failures } = documents
  const [ticked, setTicked] = useState<ReadonlySet<Draft>>(() => new Set(drafts))
  const toggle = (draft: Draft) =>
    setTicked((old) => (old.has(draft) ? new Set([...old].filter((one) => one !== draft)) : new Set([...old, draft])))

  const [importNotes, isBusy] = useAction(async () => {
    let count = 0
    for (const draft of drafts) {
      if (!ticked.has(draft) || !draft.content.trim()) continue
      const { title, content, contentRich } = draft
      await kestrane.createNote({ title, content, contentRich, tags: [], articleIds: [] })
      // After a failure a second try doesn't make it twice.
      toggle(draft)
      count += 1
    }
    toast(`已导入 ${count} 条笔记`, { tone: 'success' })
    onClose()
  }, '导入没有完成，请再试一次')

  return (
    <Modal
      title="从文档导入笔记"
      width={600}
      onClose={onClose}
      footer={
        <DialogButtons
          onCancel={onClose}
          onConfirm={importNotes}
          label={`导入 ${ticked.size} 条笔记`}
          busyLabel="导入中…"
          isBusy={isBusy}
          isDisabled={ticked.size === 0}
        />
      }
    >
      {drafts.length === 0 && <p>没有可导入的内容。</p>}
      {drafts.map((draft) => (
        <label key={draft.fileName + draft.title} className={styles.draft}>
          <input type="checkbox" checked={ticked.has(draft)} onChange={() => toggle(draft)} />
          <span>
            <b>{noteTitle(draft)}</b>
            <small>
              {draft.fileName} · 约 {draft.content.length} 字
            </small>
            {draft.ocr && <small className={styles.warning}>{describeRecognition(draft.ocr)}</small>}
            <small className={styles.start}>{notePreviewText(draft.content)}</small>
          </span>
        </label>
      ))}
      {failures.length > 0 && (
        <div className={styles.failures}>
          <b>以下文件解析失败</b>
          {failures.map(({ fileName, message }) => (
            <p key={fileName}>
              {fileName}：{message}
            </p>
          ))}
        </div>
      )}
    </Modal>
  )
}

/** Below 0 the confidence is unknown. */
function describeRecognition(ocr: OcrSummary): string {
  const accuracy = ocr.confidence >= 0 ? ` · 准确度 ${Math.round(ocr.confidence * 100)}%` : ''
  const unread = describeUnreadPages(ocr)
  return `扫描件，文字由本机识别得来${accuracy}，引用金额、日期、证件号前请对照原件。${unread ? `${unread}。` : ''}`
}
