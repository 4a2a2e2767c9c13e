// Before a contract lies on the desk: the reports of the last weeks, and the way to a new one.

import { FileSearch, Trash2 } from 'lucide-react'
import type { ReviewReport } from '../../../shared/review/report'
import { deleteAiRecord } from '../../ai/deleteAiRecord'
import { RecentRecords } from '../../ai/RecentRecords'
import { Panels } from '../../ui/arrangement'
import { Button, IconButton } from '../../ui/Button'
import { EmptyState } from '../../ui/EmptyState'
import { formatLocalTime } from '../../ui/localTime'
import { Row } from '../../ui/Rows'
import { useAction } from '../../ui/useAction'
import { openArchivedReport } from './reviewDesk'

type ReviewStartProps = {
  isReading: boolean
  /** What is being done with the file, such as the recognition of a scan. */
  progress: string
  onPick: () => void
  onTrySample: () => void
}

export function ReviewStart({ isReading, progress, onPick, onTrySample }: ReviewStartProps) {
  return (
    <Panels>
      <RecentReports />
      <EmptyState
        icon={<FileSearch />}
        title={isReading ? progress : '选择或拖入合同文件'}
        hint="支持 Word / PDF / Pages / 纯文本；解析后选择类型与立场，逐款给出风险与建议。"
        takesFiles
        actions={
          <>
            <Button variant="primary" disabled={isReading} onClick={onPick}>
              选择合同文件
            </Button>
            <Button
              disabled={isReading}
              title="一份埋了典型问题的样例劳动合同，不用翻自己的文件就能试完整流程"
              onClick={onTrySample}
            >
              用样例合同试一试
            </Button>
          </>
        }
      />
    </Panels>
  )
}

function RecentReports() {
  const [deleteRecord] = useAction(deleteAiRecord, '没有删除，请再试一次')
  return (
    <RecentRecords
      kind="review"
      name="审查报告"
      drawRow={(record, reload) => (
        <Row
          key={record.id}
          name={record.title}
          facts={formatLocalTime(record.createdAt)}
          // Archived by this program as the report that it is.
          onSelect={() => openArchivedReport(record.id, record.payload as ReviewReport)}
          actions={
            <IconButton
              icon={<Trash2 />}
              label="删除这份报告"
              isSmall
              onClick={() => void deleteRecord(record, reload)}
            />
          }
        />
      )}
    />
  )
}
