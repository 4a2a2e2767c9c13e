import { memo, useEffect, useRef, useState } from 'react'
import { OcrScanNotice } from '../../documents/OcrScanNotice'
import { Hint } from '../../ui/arrangement'
import { Pane } from '../../ui/Panes'
import { useDraft } from '../formDrafts'
import styles from './filling.module.css'

/** The document from which the form was filled. */
export function FormSourcePane({ draftId }: { draftId: string }) {
  const source = useDraft(draftId, ({ source }) => source)
  const isReading = useDraft(draftId, ({ isReading }) => isReading)
  const shownLine = useDraft(draftId, ({ shownLine }) => shownLine)
  const body = useRef<HTMLDivElement>(null)
  const progress = useRecognitionProgress()
  useEffect(() => {
    if (shownLine) body.current?.querySelector('[aria-current]')?.scrollIntoView({ block: 'center' })
  }, [shownLine])
  return (
    <Pane label="原文书" kind="fixed" head={<h2>原文书</h2>} bodyRef={body}>
      {isReading && progress && <Hint role="status">{progress}</Hint>}
      <OcrScanNotice ocr={source?.ocr} />
      {source ? (
        <SourceText text={source.text} shownLine={shownLine?.line} />
      ) : (
        <Hint>
          还没有原文书。点右上角「从已有文书填」，上传一份传统写法的起诉状，当事人、证件号、金额、日期会被认出来填进要素表。
          <br />
          扫描件也可以——没有文字层时会在本机做文字识别，图片不出网。
        </Hint>
      )}
    </Pane>
  )
}

/** A document may be a whole file of evidence: it isn't drawn again while the user types. */
const SourceText = memo(function SourceText({ text, shownLine }: { text: string; shownLine?: number }) {
  return text.split('\n').map((line, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the lines never change their places.
    <p key={index} className={styles.line} aria-current={index === shownLine || undefined}>
      {line}
    </p>
  ))
})

function useRecognitionProgress(): string {
  const [progress, setProgress] = useState('')
  useEffect(
    () =>
      kestrane.onDocumentOcrProgress(({ page, total }) =>
        setProgress(`这是扫描件，正在本机识别第 ${page}/${total} 页（图片不出网）`),
      ),
    [],
  )
  return progress
}
