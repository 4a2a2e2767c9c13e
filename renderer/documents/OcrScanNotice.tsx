// Stands above text that was read from a scan.

import type { OcrSummary } from '../../shared/documents/documents'
import { Hint } from '../ui/arrangement'

export function OcrScanNotice({ ocr }: { ocr?: OcrSummary }) {
  if (!ocr) return null
  const { confidence, pagesDone, pagesTotal, truncated } = ocr
  const accuracy = confidence >= 0 ? ` · 准确度 ${Math.round(confidence * 100)}%` : ''
  return (
    <Hint>
      这份是扫描件，文字由本机识别得来（已识 {pagesDone}/{pagesTotal} 页{accuracy}
      ）。引用金额、日期、证件号前请对照原件。
      {truncated && `后面的页没有识别（一次最多 ${pagesDone} 页），这些页的内容不在下面的文本里。`}
    </Hint>
  )
}
