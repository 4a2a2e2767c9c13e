import { ArrowLeft } from 'lucide-react'
import { useNavigate } from 'react-router'
import { Button, IconButton } from '../../ui/Button'
import { confirmDialog } from '../../ui/ConfirmDialog'
import { Spinner } from '../../ui/LoadingScreen'
import { toast, toastExportResult } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { clearForm, exportForm, type FormDraft, hasOwnValues, useDraft } from '../formDrafts'
import { useReadSource } from './useReadSource'
import styles from './filling.module.css'

/** The form's name, how far it is, and what can be done with it. */
export function FormHeader({ draftId, backRoute }: { draftId: string; backRoute: string }) {
  const navigate = useNavigate()
  const name = useDraft(draftId, ({ session }) => session.schema.name)
  const status = useDraft(draftId, describeStatus)
  const errorCount = useDraft(draftId, countErrors) ?? 0
  const isReading = useDraft(draftId, ({ reading }) => reading !== undefined)
  const canClear = useDraft(draftId, () => hasOwnValues(draftId))
  const [read] = useReadSource(draftId)
  const [save, isSaving] = useAction(async () => {
    const result = await exportForm(draftId)
    if (!result) return
    toastExportResult(result)
    if (result.status === 'success' && result.remembered?.length) {
      toast(`${result.remembered.join('、')}已记进设置，以后同类文书自动填（设置 → 通用可改）`)
    }
  }, '文书没有保存成功，换个保存位置再试一次。')
  const [clear, isClearing] = useAction(async () => {
    const isSure = await confirmDialog('清空这份文书？手填的和从原文书读出的内容都会删除，案件夹和设置里的会重新带入。')
    if (isSure) await clearForm(draftId)
  }, '这份文书没有清空，请再试一次')
  return (
    <div className={styles.header}>
      <IconButton icon={<ArrowLeft />} label="返回" onClick={() => void navigate(backRoute)} />
      <div className={styles.name}>
        <h1>{name}</h1>
        <p>{status}</p>
      </div>
      <Button variant="quiet" disabled={!canClear || isReading || isClearing} onClick={() => void clear()}>
        清空
      </Button>
      <Button disabled={isReading} onClick={() => void read(false)}>
        {isReading && <Spinner />}
        {isReading ? '正在读原文书…' : '从已有文书填'}
      </Button>
      <Button
        variant="primary"
        disabled={errorCount > 0 || isSaving}
        title={errorCount > 0 ? `还有 ${errorCount} 项没过，先补齐` : '导出为 Word 文档'}
        onClick={() => void save()}
      >
        {isSaving ? '导出中…' : '导出 Word'}
      </Button>
    </div>
  )
}

function describeStatus({ session, origins }: FormDraft): string {
  const carriedCount = Object.values(origins).filter((origin) => origin === 'folder').length
  const parts = [
    `已填 ${session.filled}/${session.total}`,
    carriedCount > 0 && `案件夹带入 ${carriedCount} 项`,
    session.schema.category,
  ]
  return parts.filter(Boolean).join(' · ')
}

function countErrors({ session }: FormDraft): number {
  return session.issues.filter(({ severity }) => severity === 'error').length
}
