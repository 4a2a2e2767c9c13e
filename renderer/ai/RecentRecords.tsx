import type { ReactNode } from 'react'
import type { AiRecord, AiRecordKind } from '../../shared/ai/records'
import { Button } from '../ui/Button'
import { Panel, PanelHeading } from '../ui/Panel'
import { Rows } from '../ui/Rows'
import { useAiRecords } from './useAiRecords'
import styles from './RecentRecords.module.css'

const COUNT = 8

type RecentRecordsProps = {
  kind: AiRecordKind
  /** Behind 最近的 and 更早的. */
  name: string
  drawRow: (record: AiRecord, reload: () => void) => ReactNode
}

/** The panel of a page that makes them. Nothing at all while there are none. */
export function RecentRecords({ kind, name, drawRow }: RecentRecordsProps) {
  const { value: records, showEarlier, reload } = useAiRecords(kind, COUNT)
  if (!records?.length) return null
  return (
    <Panel>
      <PanelHeading title={`最近的${name}`}>
        {showEarlier && (
          <Button variant="quiet" isSmall onClick={showEarlier}>
            更早的{name}
          </Button>
        )}
      </PanelHeading>
      <Rows className={styles.records}>{records.map((record) => drawRow(record, reload))}</Rows>
    </Panel>
  )
}
