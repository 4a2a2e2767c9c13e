import { Files, FileText, Scale } from 'lucide-react'
import { type DigestTask, digestRecordTask } from '../../../shared/digest/digestPrompts'
import { RecentRecords } from '../../ai/RecentRecords'
import { describeRecognition } from '../../documents/describeRecognition'
import { ActionCard } from '../../ui/ActionCard'
import { Panels } from '../../ui/arrangement'
import { EmptyState } from '../../ui/EmptyState'
import { formatLocalTime } from '../../ui/localTime'
import { Progress } from '../../ui/Progress'
import { Row } from '../../ui/Rows'
import { useAction } from '../../ui/useAction'
import { useDigest } from '../digestStore'
import { pickCaseFiles, pickDocument, useReading } from '../readDocuments'
import { UnreadFiles } from './UnreadFiles'
import styles from './views.module.css'

const DIGEST_TASK_SHORT_LABELS: Record<DigestTask, string> = { summary: '摘要', analysis: '分析', bundle: '卷宗' }

export function DigestStart() {
  const { isBusy } = useReading()
  const failure = '文件没有读出来，请再试一次'
  const [pickOne] = useAction(pickDocument, failure)
  const [pickSeveral] = useAction(pickCaseFiles, failure)
  return (
    <Panels>
      <RecentRecords
        kind="digest"
        name="摘要与分析"
        drawRow={(record) => (
          <Row
            key={record.id}
            className={styles.record}
            name={record.title}
            place={DIGEST_TASK_SHORT_LABELS[digestRecordTask(record.payload)]}
            facts={formatLocalTime(record.createdAt)}
            onSelect={() => useDigest.setState({ openRecord: record })}
          />
        )}
      />
      {isBusy && <ReadingProgress />}
      <UnreadFiles />
      <button
        type="button"
        className={styles.drop}
        aria-disabled={isBusy || undefined}
        onClick={() => !isBusy && void pickOne()}
      >
        <EmptyState
          takesFiles
          icon={<FileText />}
          title="选择或拖入文书文件"
          hint="支持 docx / doc / pdf / pages / md / txt，拖到本页任意位置即可"
        />
      </button>
      <div className={styles.ways}>
        <ActionCard
          icon={<FileText />}
          title="文书摘要"
          hint="判决书整理为案件信息、争议焦点、法院认定、裁判结果与引用法条；其他长文提炼主旨与要点。"
          onSelect={() => void pickOne()}
        />
        <ActionCard
          icon={<Scale />}
          title="文书分析"
          hint="评估判决书的说理依据、裁判结果与审理程序，列出可作上诉或申请再审切入点的问题。仅适用于判决书。"
          onSelect={() => void pickOne()}
        />
        <ActionCard
          icon={<Files />}
          title="卷宗归纳（一案多文件）"
          hint="同一案件的起诉状、答辩状、证据清单等多份文书一起选入或拖入，归纳全案时间线与争议焦点对照表，总量支持 30 万字。"
          onSelect={() => void pickSeveral()}
        />
      </div>
    </Panels>
  )
}

/** While files are read. */
export function ReadingProgress() {
  const { progress, isCloud } = useReading()
  if (!progress) return <Progress name="正在读取文件内容" />
  const { page, total } = progress
  return <Progress name={describeRecognition(`${page}/${total}`, isCloud)} value={page - 1} max={total} />
}
