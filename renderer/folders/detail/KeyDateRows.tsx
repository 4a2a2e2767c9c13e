import type { ReactNode } from 'react'
import type { FolderEvent } from '../../../shared/folders/folders'
import { Row, Rows } from '../../ui/Rows'
import styles from './detail.module.css'

type KeyDateRowsProps = { keyDates: FolderEvent[]; drawActions?: (event: FolderEvent) => ReactNode }

/** What happened on which day, and how that is known. */
export function KeyDateRows({ keyDates, drawActions }: KeyDateRowsProps) {
  return (
    <Rows isWhole className={styles.keyDates}>
      {keyDates.map((event) => (
        <Row
          key={event.id}
          name={
            <>
              <time>{event.date}</time>
              {event.title}
            </>
          }
          place={[event.basis, event.interruptions && `时效中断：${event.interruptions}`].filter(Boolean).join('；')}
          actions={drawActions?.(event)}
        />
      ))}
    </Rows>
  )
}
