import { memo, useEffect, useRef, useState } from 'react'
import { findMistypedNumbers } from '../../../shared/documents/mistypedNumbers'
import { useAnswer } from '../../base/useAnswer'
import { describeRecognition } from '../../documents/describeRecognition'
import { CloudOcrOffer, OcrScanNotice } from '../../documents/OcrScanNotice'
import { Hint, toneClass } from '../../ui/arrangement'
import { Pane } from '../../ui/Panes'
import { useDraft } from '../formDrafts'
import { useReadSource } from './useReadSource'
import styles from './filling.module.css'

/** The document from which the form was filled. */
export function FormSourcePane({ draftId }: { draftId: string }) {
  const source = useDraft(draftId, ({ source }) => source)
  const shownLine = useDraft(draftId, ({ shownLine }) => shownLine)
  const { value: hasLocalOcr } = useAnswer('hasLocalOcr')
  const body = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (shownLine) body.current?.querySelector('[aria-current]')?.scrollIntoView({ block: 'center' })
  }, [shownLine])
  return (
    <Pane label="原文书" kind="fixed" head={<h2>原文书</h2>} bodyRef={body}>
      <ScanNotices draftId={draftId} />
      {source?.text && <MistypedNumbers text={source.text} />}
      {source?.text && <SourceText text={source.text} shownLine={shownLine?.line} />}
      {!source && (
        <Hint>
          还没有原文书。点上方的「从已有文书填」，上传一份传统写法的起诉状，当事人、证件号、金额、日期会被认出来填进要素表。
          {hasLocalOcr !== null && <br />}
          {hasLocalOcr && '扫描件也可以——没有文字层时会在本机做文字识别，图片不出网。'}
          {hasLocalOcr === false &&
            '扫描件要用云端识别（会把图片发到你配置的模型服务）：这个系统上还没有本机文字识别。'}
        </Hint>
      )}
    </Pane>
  )
}

/** How far the recognition of a scan is, how it went, and the offer of the model service. */
function ScanNotices({ draftId }: { draftId: string }) {
  const source = useDraft(draftId, ({ source }) => source)
  const reading = useDraft(draftId, ({ reading }) => reading)
  const page = useRecognisedPage(reading !== undefined)
  const [read] = useReadSource(draftId)
  const offer = { suggestion: source?.cloudSuggestion, onCloudRetry: () => void read(true), busy: Boolean(reading) }
  return (
    <div className={styles.notices}>
      {reading && page && <Hint role="status">{describeRecognition(page, reading !== 'local')}</Hint>}
      {source?.failure ? (
        <>
          <p role="alert">{source.failure}</p>
          <CloudOcrOffer {...offer} />
        </>
      ) : (
        <OcrScanNotice ocr={source?.ocr} {...offer} />
      )}
    </div>
  )
}

/** They stay out of the form. */
const MistypedNumbers = memo(function MistypedNumbers({ text }: { text: string }) {
  return (
    <div className={styles.notices}>
      {findMistypedNumbers(text).map(({ label, written, paragraph }) => (
        <p key={`${paragraph} ${written}`} role="alert" className={toneClass('warning')}>
          第 {paragraph} 段的{label} {written} 校验不通过，没有填进表里。请对照原件更正后手工填写。
        </p>
      ))}
    </div>
  )
})

/** A document may be a whole file of evidence: it isn't drawn again while the user types. */
const SourceText = memo(function SourceText({ text, shownLine }: { text: string; shownLine?: number }) {
  return text.split('\n').map((line, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the lines never change their places.
    <p key={index} className={styles.line} aria-current={index === shownLine || undefined}>
      {line}
    </p>
  ))
})

/** Its number and how many there are; empty for a document that has its own text. */
function useRecognisedPage(isReading: boolean): string {
  const [text, setText] = useState('')
  useEffect(() => {
    if (!isReading) return
    const stop = kestrane.onDocumentOcrProgress(({ page, total }) => setText(`${page}/${total}`))
    return () => {
      stop()
      setText('')
    }
  }, [isReading])
  return text
}
