import { ArrowDownUp } from 'lucide-react'
import { type ChangeEvent, useRef } from 'react'
import type { NotesExportFormat } from '../../../shared/documents/exportData'
import type { Note } from '../../../shared/notes/notes'
import { pathOf } from '../../base/fileDrops'
import { useAppStore } from '../../base/store'
import { ActionMenu } from '../../ui/ActionMenu'
import { LONG_TOAST_MS, toast, toastExportResult } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { exportNotesAnonymizedFile, exportNotesAsDocument, NOTES_EXPORT_FAILURE } from '../exportNotesAsDocument'

type ImportExportMenuProps = {
  /** Those that the list shows, in its order. */
  notes: readonly Note[]
  onImportDocuments: () => void
}

export function ImportExportMenu({ notes, onImportDocuments }: ImportExportMenuProps) {
  const file = useRef<HTMLInputElement>(null)
  const noteIds = notes.map(({ id }) => id)
  const [exportAs] = useAction(
    (format: NotesExportFormat) => exportNotesAsDocument(noteIds, format),
    NOTES_EXPORT_FAILURE,
  )
  const [exportAnonymized] = useAction(
    (format: NotesExportFormat) => exportNotesAnonymizedFile(noteIds, format),
    NOTES_EXPORT_FAILURE,
  )
  const [exportAll] = useAction(
    async () => toastExportResult(await kestrane.exportNotesJsonFile()),
    '迁移文件没有导出，请再试一次',
  )
  const [importFile] = useAction(async (chosen: File) => {
    const { importedCount, skippedCount, replacedCount } = await kestrane.importNotes(pathOf(chosen))
    // The note beside the list may be one of them.
    useAppStore.getState().markDataChanged()
    const counts = `已导入 ${importedCount} 条笔记，跳过 ${skippedCount} 条`
    if (replacedCount === 0) toast(counts)
    else toast(`${counts}；${replacedCount} 条换成了文件里的内容，原来的在回收站`, { duration: LONG_TOAST_MS })
  }, '导入没有完成，请再试一次')
  function takeFile({ target }: ChangeEvent<HTMLInputElement>) {
    const [chosen] = target.files ?? []
    if (chosen) void importFile(chosen)
    // The same file can be chosen again.
    target.value = ''
  }
  const count = notes.length
  return (
    <>
      <ActionMenu
        label="导入导出"
        icon={<ArrowDownUp />}
        width={300}
        items={[
          { label: '从文档导入（Word / PDF / Pages / 纯文本）', onSelect: onImportDocuments },
          { label: '导入迁移文件（JSON）', onSelect: () => file.current?.click() },
          { label: `导出 Word（${count} 条）`, onSelect: () => void exportAs('docx') },
          { label: `导出 PDF（${count} 条）`, onSelect: () => void exportAs('pdf') },
          { label: `导出化名版 Word（${count} 条）`, onSelect: () => void exportAnonymized('docx') },
          { label: `导出化名版 PDF（${count} 条）`, onSelect: () => void exportAnonymized('pdf') },
          { label: `导出 Markdown（${count} 条）`, onSelect: () => void exportAs('markdown') },
          { label: '导出迁移文件（JSON，全部笔记）', onSelect: () => void exportAll() },
        ]}
      />
      <input ref={file} type="file" accept=".json" hidden aria-label="笔记迁移文件" onChange={takeFile} />
    </>
  )
}
