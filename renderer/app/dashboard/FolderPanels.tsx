import { deadlineDaysLabel, deadlineTone } from '../../../shared/folders/deadlines'
import type { Folder, UpcomingEvent } from '../../../shared/folders/folders'
import { pickShownDeadlines } from '../../../shared/folders/shownDeadlines'
import { classNames } from '../../ui/classNames'
import { formatLocalDate } from '../../ui/localTime'
import { Panel, PanelHeading } from '../../ui/Panel'
import { PageLink } from '../PageLink'
import { PanelLink } from './PanelLink'
import styles from './DashboardPage.module.css'

const SHOWN_COUNT = 5

export function UpcomingDeadlinesPanel({ deadlines }: { deadlines: UpcomingEvent[] }) {
  if (deadlines.length === 0) return null
  const hiddenCount = deadlines.length - SHOWN_COUNT
  return (
    <Panel>
      <PanelHeading title="临近期限">
        <PanelLink to="/folders">全部案件夹</PanelLink>
      </PanelHeading>
      {pickShownDeadlines(deadlines, SHOWN_COUNT).map((deadline) => (
        <PageLink
          key={deadline.id}
          to={`/folder/${deadline.folderId}`}
          title={deadline.explain.join('\n') || deadline.lawRef}
          className={styles.row}
        >
          <span className={classNames(styles.due, styles[deadlineTone(deadline.daysLeft)])}>
            {deadlineDaysLabel(deadline.daysLeft)}
          </span>
          <span className={styles.names}>
            <span>{deadline.title}</span>
            <span className={styles.place}>{deadline.folderName}</span>
          </span>
          <span className={styles.fact}>{deadline.date}</span>
        </PageLink>
      ))}
      {hiddenCount > 0 && <p className={styles.more}>另有 {hiddenCount} 条，在案件夹里看全部。</p>}
    </Panel>
  )
}

export function ActiveFoldersPanel({ folders }: { folders: Folder[] }) {
  if (folders.length === 0) return null
  const latest = [...folders].sort((left, right) => right.updatedAt.localeCompare(left.updatedAt))
  return (
    <Panel>
      <PanelHeading title="进行中案件">
        <PanelLink to="/folders">查看全部</PanelLink>
      </PanelHeading>
      {latest.slice(0, SHOWN_COUNT).map((folder) => (
        <PageLink
          key={folder.id}
          to={`/folder/${folder.id}`}
          title={folder.description || folder.name}
          className={styles.row}
        >
          <span className={styles.name}>{folder.name}</span>
          {folder.articleCount > 0 && <span className={styles.fact}>{folder.articleCount} 条法条</span>}
          {folder.noteCount > 0 && <span className={styles.fact}>{folder.noteCount} 条笔记</span>}
          <span className={styles.fact}>{formatLocalDate(folder.updatedAt).slice(5)}</span>
        </PageLink>
      ))}
    </Panel>
  )
}
