// Stands above text that was read from a scan, and offers the model service where this machine had trouble.

import { ScanText } from 'lucide-react'
import type { OcrSummary } from '../../shared/documents/documents'
import { Hint } from '../ui/arrangement'
import { Button } from '../ui/Button'
import { Spinner } from '../ui/LoadingScreen'
import { SettingLine } from '../ui/SettingLine'
import styles from './OcrScanNotice.module.css'

type CloudOfferProps = {
  /** The main process's own sentence: it says that the images would leave the machine. */
  suggestion?: string
  /** Reads the same file again by the model service (`cloudOcrDocumentPath`). */
  onCloudRetry?: () => void
  /** A recognition is running. */
  busy?: boolean
  /** The page knows where the file is. */
  canRetry?: boolean
}

export function OcrScanNotice({ ocr, ...offer }: CloudOfferProps & { ocr?: OcrSummary }) {
  if (!ocr) return null
  const { engine, confidence, pagesDone, pagesTotal, truncated } = ocr
  const accuracy = confidence >= 0 ? ` · 准确度 ${Math.round(confidence * 100)}%` : ''
  return (
    <aside className={styles.notice}>
      <ScanText aria-hidden="true" />
      <Hint>
        {`这份是扫描件，文字由${engine === 'cloud-vlm' ? '云端' : '本机'}识别得来（已识 ${pagesDone}/${pagesTotal} 页${accuracy}）。`}
        引用金额、日期、证件号前请对照原件。
        {truncated && `后面的页没有识别（一次最多 ${pagesDone} 页），这些页的内容不在下面的文本里。`}
      </Hint>
      <CloudOcrOffer {...offer} />
    </aside>
  )
}

/** Alone below the message of a scan that could not be read at all. */
export function CloudOcrOffer({ suggestion, onCloudRetry, busy = false, canRetry = true }: CloudOfferProps) {
  if (!suggestion || !onCloudRetry) return null
  return (
    <div className={styles.offer}>
      <SettingLine label={<Hint>{suggestion}</Hint>}>
        <Button title="每一页都会先摆给你遮盖确认再发出" disabled={busy || !canRetry} onClick={onCloudRetry}>
          {busy ? <Spinner /> : <ScanText />}
          云端识别
        </Button>
      </SettingLine>
    </div>
  )
}
