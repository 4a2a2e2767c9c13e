import { X } from 'lucide-react'
import { MAX_BUNDLE_INPUT_CHARS } from '../../../shared/digest/digestPrompts'
import { describeUnreadPages } from '../../../shared/documents/documents'
import { useAnswerTier } from '../../ai/useAnswerTier'
import { Hint } from '../../ui/arrangement'
import { Button, IconButton } from '../../ui/Button'
import { Disclosure } from '../../ui/Disclosure'
import { Panel } from '../../ui/Panel'
import { Row, Rows } from '../../ui/Rows'
import { formatCount } from '../../ui/text'
import { useAction } from '../../ui/useAction'
import { WorkBar } from '../../ui/WorkBar'
import { type CaseFile, dropDigestTask, runDigestTask, stopDigestTask, useDigest } from '../digestStore'
import { pickCaseFiles, useReading } from '../readDocuments'
import { DigestResults } from './DigestResults'
import { ReadingProgress } from './DigestStart'
import { ScanText } from './ScanText'
import { UnreadFiles } from './UnreadFiles'
import styles from './views.module.css'

/** Several documents of one case. */
export function CaseFileView({ files }: { files: CaseFile[] }) {
  const { running, results } = useDigest()
  const { isBusy } = useReading()
  const { tier } = useAnswerTier('digest')
  const [add] = useAction(pickCaseFiles, '文件没有读出来，请再试一次')
  // Then the list makes room for what was made of it.
  const hasBegun = running !== null || results.bundle.text !== ''
  const total = files.reduce((sum, { charCount }) => sum + charCount, 0)
  const clause = total > MAX_BUNDLE_INPUT_CHARS ? '，超出部分将按比例截断' : ''
  const amount = `已加入 ${files.length} 份 · 共 ${formatCount(total)} 字（上限 ${formatCount(MAX_BUNDLE_INPUT_CHARS)} 字${clause}）`

  function leave() {
    dropDigestTask()
    useDigest.setState({ files: null, unreadFiles: [] })
  }
  function remove(index: number) {
    stopDigestTask()
    useDigest.setState({ files: files.filter((_, place) => place !== index) })
  }

  const list = (
    <Rows>
      {files.map(({ fileName, charCount, ocr }, index) => (
        <Row
          // biome-ignore lint/suspicious/noArrayIndexKey: two files may have the same name.
          key={index}
          name={fileName}
          facts={[`${formatCount(charCount)} 字`, ocr && describeUnreadPages(ocr)].filter(Boolean).join(' · ')}
          actions={
            <Button variant="quiet" isSmall onClick={() => remove(index)}>
              移除
            </Button>
          }
        />
      ))}
    </Rows>
  )
  return (
    <>
      <WorkBar title="卷宗归纳" status={files.length > 0 ? amount : undefined}>
        {running ? (
          <Button onClick={stopDigestTask}>停止</Button>
        ) : (
          <>
            <Button disabled={isBusy} onClick={() => void add()}>
              添加文件
            </Button>
            {files.length > 0 && (
              <Button variant="primary" onClick={() => runDigestTask('bundle', tier)}>
                {results.bundle.text ? '重新归纳' : '开始归纳'}
              </Button>
            )}
          </>
        )}
        <IconButton icon={<X />} label="退出卷宗归纳" onClick={leave} />
      </WorkBar>
      <Panel className={styles.files}>
        <Hint>同一案件的多份文书合并阅读，归纳全案时间线与争议焦点对照表。</Hint>
        {isBusy && <ReadingProgress />}
        {hasBegun ? <Disclosure label={`${files.length} 份文件`}>{list}</Disclosure> : list}
        {files.map(({ fileName, text, ocr }, index) =>
          // biome-ignore lint/suspicious/noArrayIndexKey: two files may have the same name.
          ocr ? <ScanText key={index} label={`《${fileName}》识别出的文字`} text={text} /> : null,
        )}
        <UnreadFiles />
        {files.length === 0 && <Hint>再拖入或选择至少一份文件即可归纳</Hint>}
      </Panel>
      <DigestResults tasks={['bundle']} />
    </>
  )
}
