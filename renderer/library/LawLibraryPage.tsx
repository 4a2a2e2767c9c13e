// The law library: the laws on the user's desk, the catalogue from which more come, and the downloads.

import { useState } from 'react'
import { useNavigate } from 'react-router'
import { FileDropZone } from '../base/FileDropZone'
import { DROP_LAW_IMPORT_HINT, isImportablePath } from '../base/fileDrops'
import { existingPage } from '../base/pagePaths'
import { Button } from '../ui/Button'
import { PageHeader } from '../ui/PageHeader'
import { PageScroll } from '../ui/PageScroll'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { useDesk } from './desk/useDesk'
import { LawImportPreviewDialog } from './import/LawImportPreviewDialog'
import { type LawImport, useLawImport } from './import/useLawImport'
import { LawMetaDialog } from './LawMetaDialog'
import { LibraryViews } from './LibraryViews'

export function LawLibraryPage() {
  const navigate = useNavigate()
  const desk = useDesk()
  const [isCreating, setCreating] = useState(false)
  const comparePage = existingPage('/compare')
  const lawImport = useLawImport()
  const [pickFiles] = useAction(
    async () => lawImport.add(await kestrane.pickLawDocuments()),
    '没有打开选择窗口，请再试一次',
  )
  return (
    <FileDropZone
      accepts={isImportablePath}
      hint={DROP_LAW_IMPORT_HINT}
      invitation="松开即可导入法规文档（docx / doc / pdf / pages / md / txt）"
      onDrop={lawImport.add}
    >
      <PageScroll>
        <PageHeader
          title="国家法律法规库"
          subtitle={
            lawImport.isReading ? '正在读文件里的文字…' : '拖入 Word / PDF / Pages / 文本或法规 JSON 即可批量导入。'
          }
        >
          {comparePage && <Button onClick={() => navigate(comparePage)}>对照阅读</Button>}
          <Button onClick={() => setCreating(true)}>新建</Button>
          <Button variant="primary" onClick={() => pickFiles()}>
            导入法规
          </Button>
        </PageHeader>
        {desk.laws && <LibraryViews desk={desk} laws={desk.laws} />}
        {isCreating && (
          <LawMetaDialog
            onClose={() => setCreating(false)}
            onSaved={({ id }) => {
              setCreating(false)
              void navigate(`/law/${id}`)
            }}
          />
        )}
      </PageScroll>
      <ImportDialog lawImport={lawImport} onChanged={desk.reloadDesk} />
    </FileDropZone>
  )
}

type ImportDialogProps = { lawImport: LawImport; onChanged: () => void }

function ImportDialog({ lawImport: { preview, pendingCount, close }, onChanged }: ImportDialogProps) {
  const navigate = useNavigate()
  if (!preview) return null
  return (
    <LawImportPreviewDialog
      key={preview.filePath}
      preview={preview}
      pendingCount={pendingCount}
      onClose={() => {
        close({ keepsQueue: true })
        onChanged()
      }}
      onImported={(lawId) => {
        const droppedCount = close({ keepsQueue: false })
        if (droppedCount > 0) toast(`已取消剩余 ${droppedCount} 个文件的导入`)
        void navigate(`/law/${lawId}`)
      }}
      onAbortQueue={() => {
        toast(`已停止批量导入，跳过了 ${close({ keepsQueue: false }) + 1} 个文件`)
        onChanged()
      }}
    />
  )
}
