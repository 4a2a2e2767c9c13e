import { RecentRecords } from '../../ai/RecentRecords'
import { Panels } from '../../ui/arrangement'
import { formatLocalTime } from '../../ui/localTime'
import { Row } from '../../ui/Rows'
import { useAction } from '../../ui/useAction'
import { useDrafts } from '../draftStore'
import { openDraftRecord } from '../openDraft'
import styles from './setup.module.css'

export function RecentDrafts() {
  const openId = useDrafts((state) => state.draft?.id)
  const [open] = useAction(openDraftRecord, '这份草稿没有打开，请再试一次')
  return (
    <Panels>
      <RecentRecords
        kind="draft"
        name="草稿"
        drawRow={({ id, title, createdAt }) => (
          <Row
            key={id}
            name={title}
            className={id === openId ? styles.open : undefined}
            facts={formatLocalTime(createdAt)}
            onSelect={() => void open(id)}
          />
        )}
      />
    </Panels>
  )
}
