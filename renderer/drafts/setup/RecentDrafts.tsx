import { useRef, useState } from 'react'
import { useAnswer } from '../../base/useAnswer'
import { Button } from '../../ui/Button'
import { formatLocalTime } from '../../ui/localTime'
import { Panel, PanelHeading } from '../../ui/Panel'
import { Row, Rows } from '../../ui/Rows'
import { useAction } from '../../ui/useAction'
import { useDrafts } from '../draftStore'
import { openDraftRecord } from '../openDraft'
import styles from './setup.module.css'

const FIRST_SHOWN = 8
const MORE_SHOWN = 40

export function RecentDrafts() {
  const [limit, setLimit] = useState(FIRST_SHOWN)
  const { value } = useAnswer('listAiRecords', 'draft', limit)
  // The short list stays until the longer one is here.
  const last = useRef(value)
  last.current = value ?? last.current
  const records = last.current
  const openId = useDrafts((state) => state.draft?.id)
  const [open] = useAction(openDraftRecord, '这份草稿没有打开，请再试一次')
  if (!records || records.length === 0) return null
  return (
    <Panel className={styles.recent}>
      <PanelHeading title="最近的草稿">
        {records.length >= limit && (
          <Button variant="quiet" isSmall onClick={() => setLimit(limit + MORE_SHOWN)}>
            更早的草稿
          </Button>
        )}
      </PanelHeading>
      <Rows className={styles.records}>
        {records.map(({ id, title, createdAt }) => (
          <Row
            key={id}
            name={title}
            className={id === openId ? styles.open : undefined}
            facts={formatLocalTime(createdAt)}
            onSelect={() => void open(id)}
          />
        ))}
      </Rows>
    </Panel>
  )
}
