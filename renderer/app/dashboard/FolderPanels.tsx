import { deadlineDaysLabel } from '../../../shared/folders/deadlines'
import type { Folder, UpcomingEvent } from '../../../shared/folders/folders'
import { pickShownDeadlines } from '../../../shared/folders/shownDeadlines'
import { existingPage } from '../../base/pagePaths'
import { matterTone } from '../../folders/matterTone'
import { RecomputedNote } from '../../folders/RecomputedNote'
import { Hint } from '../../ui/arrangement'
import { formatLocalDate } from '../../ui/localTime'
import { Matter } from '../../ui/Matter'
import { Panel, PanelHeading } from '../../ui/Panel'
import { Row, Rows } from '../../ui/Rows'
import { PageLink } from '../PageLink'
import { PanelLink } from './PanelLink'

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
        <Matter
          key={deadline.id}
          state={deadlineDaysLabel(deadline.daysLeft)}
          tone={matterTone(deadline.daysLeft)}
          date={deadline.date}
          title={
            <PageLink to={`/folder/${deadline.folderId}`} title={deadline.explain.join('\n') || deadline.lawRef}>
              {deadline.title}
            </PageLink>
          }
          place={deadline.folderName}
        >
          <RecomputedNote event={deadline} />
        </Matter>
      ))}
      {hiddenCount > 0 && <Hint>另有 {hiddenCount} 条，在案件夹里看全部。</Hint>}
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
      <Rows>
        {latest.slice(0, SHOWN_COUNT).map(({ id, name, description, articleCount, noteCount, updatedAt }) => (
          <Row
            key={id}
            to={existingPage(`/folder/${id}`)}
            name={<span title={description || name}>{name}</span>}
            facts={[
              articleCount > 0 && `${articleCount} 条法条`,
              noteCount > 0 && `${noteCount} 条笔记`,
              formatLocalDate(updatedAt).slice(5),
            ]
              .filter(Boolean)
              .join('　')}
          />
        ))}
      </Rows>
    </Panel>
  )
}
