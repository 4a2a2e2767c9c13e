// Contract review: a contract goes in, and a report of what it risks comes out.

import { ArrowLeft } from 'lucide-react'
import { useEffect, useState } from 'react'
import type { ContractPreview, ContractPreviewResult } from '../../shared/review/contract'
import { ModelRequiredRoute } from '../ai/ModelRequiredRoute'
import { FileDropZone } from '../base/FileDropZone'
import { DROP_DOCUMENT_HINT, isDocumentPath, listFileNames } from '../base/fileDrops'
import { useAppStore } from '../base/store'
import { useAnswer } from '../base/useAnswer'
import { tellUnread } from '../documents/tellUnread'
import { Actions, Hint } from '../ui/arrangement'
import { Beside } from '../ui/Beside'
import { Button } from '../ui/Button'
import { PageHeader } from '../ui/PageHeader'
import { PageScroll } from '../ui/PageScroll'
import { Sheet } from '../ui/Sheet'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { ChecklistEditor } from './parts/ChecklistEditor'
import { ContractPanel } from './parts/ContractPanel'
import { LiveFindings } from './parts/LiveFindings'
import { ReviewReportView } from './parts/ReviewReportView'
import { ReviewStart } from './parts/ReviewStart'
import {
  chooseContractType,
  closeReport,
  putContract,
  readReportAgain,
  saveRescuedChanges,
  useReviewDesk,
} from './parts/reviewDesk'
import styles from './parts/review.module.css'

const TITLE = '合同审查'
/** Names take time to read. */
const UNOPENED_MS = 12_000

export function ContractReviewPage() {
  return (
    <ModelRequiredRoute feature={TITLE} kind="review">
      <ReviewPage />
    </ModelRequiredRoute>
  )
}

function ReviewPage() {
  const preview = useReviewDesk((desk) => desk.preview)
  const shown = useReviewDesk((desk) => desk.shown)
  const isRunning = useReviewDesk((desk) => desk.run !== null)
  const { load, isReading, progress } = useContractFile()
  useEffect(saveRescuedChanges, [])
  async function trySample() {
    await load(() => kestrane.parseSampleContract())
    chooseContractType('labor')
  }
  async function drop([path = '', ...others]: string[]) {
    if (others.length) {
      toast(`一次审查一份合同，这 ${others.length} 份没有打开：${listFileNames(others)}`, { duration: UNOPENED_MS })
    }
    await load(() => kestrane.parseContractPath(path))
  }
  // The card that tells the assistant of a contract goes with it.
  useEffect(() => {
    if (!preview) useAppStore.getState().refreshAssistantMaterial('review-bot', null)
  }, [preview])
  return (
    <FileDropZone
      accepts={isDocumentPath}
      hint={DROP_DOCUMENT_HINT}
      invitation="松开即可解析合同（docx / doc / pdf / pages / md / txt）"
      onDrop={(paths) => void drop(paths)}
    >
      <PageScroll>
        <PageHeader title={TITLE} subtitle="合同在本机解析，条款发给你选的模型审查；AI 意见供参考。" />
        {preview && <ContractReview preview={preview} />}
        {!preview && (shown || isRunning) && (
          <Sheet hasText>
            {shown && (
              <Actions className={styles.back}>
                <Button variant="quiet" onClick={closeReport}>
                  <ArrowLeft />
                  返回审查存档
                </Button>
                <Hint>{shown.report.fileName}</Hint>
              </Actions>
            )}
            <ReviewResult />
          </Sheet>
        )}
        {!preview && !shown && (
          <ReviewStart
            {...{ isReading, progress }}
            onPick={() => void load(() => kestrane.pickContractFile())}
            onTrySample={() => void trySample()}
          />
        )}
      </PageScroll>
    </FileDropZone>
  )
}

/** Puts a contract on the desk. What lies there stays when the file can't be read. */
function useContractFile() {
  const [progress, setProgress] = useState('')
  const [load, isReading] = useAction(async (read: () => Promise<ContractPreviewResult>) => {
    setProgress('正在读取合同…')
    const unsubscribe = kestrane.onDocumentOcrProgress(({ page, total }) =>
      setProgress(`正在识别扫描件，第 ${page}/${total} 页…`),
    )
    try {
      let result = await read()
      const scanPath = result.status === 'failed' ? await tellUnread(result) : null
      if (scanPath) result = await kestrane.parseContractPath(scanPath, 'cloud')
      if (result.status === 'ok') putContract(result.preview)
      else if (scanPath && result.status === 'failed') await tellUnread(result)
    } finally {
      unsubscribe()
    }
  }, '没能读出这份合同，请再试一次')
  return { load, isReading, progress }
}

function ContractReview({ preview }: { preview: ContractPreview }) {
  const contractType = useReviewDesk((desk) => desk.contractType)
  const disabledIds = useReviewDesk((desk) => desk.disabledIds)
  const hasResult = useReviewDesk((desk) => desk.run !== null || desk.shown !== null)
  const { value: checklist, reload } = useAnswer('getReviewChecklist', contractType)
  const [isChecklistOpen, setChecklistOpen] = useState(false)
  const items = checklist ?? []
  return (
    <Beside leads>
      <ContractPanel
        {...{ preview, isChecklistOpen }}
        checklist={items}
        onToggleChecklist={() => setChecklistOpen(!isChecklistOpen)}
      />
      <div className={styles.results}>
        {isChecklistOpen && <ChecklistEditor {...{ contractType, disabledIds }} checklist={items} onReload={reload} />}
        <Sheet hasText>{hasResult ? <ReviewResult /> : <ContractText preview={preview} />}</Sheet>
      </div>
    </Beside>
  )
}

function ReviewResult() {
  const { shown, run } = useReviewDesk()
  const dataVersion = useAppStore((state) => state.dataVersion)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another version of the data may have another report.
  useEffect(() => void readReportAgain(), [dataVersion])
  if (run) return <LiveFindings run={run} />
  return shown && <ReviewReportView key={shown.report.reviewedAt} shown={shown} />
}

/** How the contract was split. */
function ContractText({ preview: { clauses } }: { preview: ContractPreview }) {
  return clauses.map(({ index, text }) => (
    <p key={index} className={styles.clause}>
      {text}
    </p>
  ))
}
