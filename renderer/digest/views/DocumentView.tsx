import { Square } from 'lucide-react'
import { MAX_INPUT_CHARS } from '../../../shared/digest/digestPrompts'
import { TierSelector } from '../../ai/TierSelector'
import { useAnswerTier } from '../../ai/useAnswerTier'
import { OcrScanNotice } from '../../documents/OcrScanNotice'
import { Actions } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { SegmentedControl } from '../../ui/SegmentedControl'
import { formatCount } from '../../ui/text'
import { useAction } from '../../ui/useAction'
import { WorkBar } from '../../ui/WorkBar'
import { type DigestDocument, dropDigestTask, runDigestTask, stopDigestTask, useDigest } from '../digestStore'
import { retryWithCloudOcr, useReading } from '../readDocuments'
import { DigestResults } from './DigestResults'
import { ReadingProgress } from './DigestStart'
import { ScanText } from './ScanText'
import { UnreadFiles } from './UnreadFiles'
import styles from './views.module.css'

const DIGEST_DOC_TYPES = [
  { value: 'judgment', label: '判决书' },
  { value: 'generic', label: '通用长文' },
] as const

export function DocumentView({ document }: { document: DigestDocument }) {
  const { mode, running, results } = useDigest()
  const { isBusy } = useReading()
  const { tier, setTier, gate } = useAnswerTier('digest')
  const { fileName, filePath, text, charCount, ocr, cloudSuggestion } = document
  const [retry] = useAction(async () => filePath && retryWithCloudOcr(filePath), '云端识别没有完成，请再试一次')
  const limit = charCount > MAX_INPUT_CHARS ? ` · 超过 ${formatCount(MAX_INPUT_CHARS)} 字的部分将不参与摘要与分析` : ''
  function change() {
    dropDigestTask()
    useDigest.setState({ document: null, unreadFiles: [] })
  }
  return (
    <>
      <WorkBar title={fileName} status={`已提取 ${formatCount(charCount)} 字${limit}`}>
        <Button variant="quiet" onClick={change}>
          更换文件
        </Button>
        <SegmentedControl
          label="文书类型"
          options={DIGEST_DOC_TYPES}
          value={mode}
          onSelect={(value) => useDigest.setState({ mode: value })}
        />
        {running && (
          <Button onClick={stopDigestTask}>
            <Square />
            停止
          </Button>
        )}
      </WorkBar>
      <div className={styles.tools}>
        <OcrScanNotice
          ocr={ocr}
          suggestion={cloudSuggestion}
          busy={isBusy}
          canRetry={filePath !== undefined}
          onCloudRetry={() => void retry()}
        />
        {ocr && <ScanText label="识别出的文字" text={text} />}
        {isBusy && <ReadingProgress />}
        <UnreadFiles />
        {!running && (
          <Actions>
            <Button
              variant={results.summary.text ? 'secondary' : 'primary'}
              onClick={() => runDigestTask('summary', tier)}
            >
              {results.summary.text ? '重新生成摘要' : '生成摘要'}
            </Button>
            {mode === 'judgment' && (
              <Button
                title="评估本院认为部分的事实与法律依据、裁判结果与审理程序"
                onClick={() => runDigestTask('analysis', tier)}
              >
                {results.analysis.text ? '重新分析' : '文书分析'}
              </Button>
            )}
            <TierSelector value={tier} onChange={setTier} {...gate} />
          </Actions>
        )}
      </div>
      <DigestResults tasks={['summary', 'analysis']} />
    </>
  )
}
