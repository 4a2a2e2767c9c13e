import { describeRest, dueLabel, pickUrgent } from '../../../shared/folders/dueState'
import type { Folder, UpcomingEvent } from '../../../shared/folders/folders'
import { nameAct } from '../../../shared/folders/nameAct'
import { existingPage } from '../../base/pagePaths'
import { DateNotes } from '../../folders/DateNotes'
import { matterTone } from '../../folders/matterTone'
import { Disclosure } from '../../ui/Disclosure'
import { formatLocalDate, omitThisYear } from '../../ui/localTime'
import { Matter } from '../../ui/Matter'
import { Panel, PanelHeading } from '../../ui/Panel'
import { Row, Rows } from '../../ui/Rows'
import { PageLink } from '../PageLink'
import { PanelLink } from './PanelLink'

const SHOWN_COUNT = 5

/** Today's are never among those that are folded away. */
export function UpcomingDeadlinesPanel({ deadlines }: { deadlines: UpcomingEvent[] }) {
  if (deadlines.length === 0) return null
  const shown = pickUrgent(deadlines, SHOWN_COUNT)
  const rest = deadlines.filter((deadline) => !shown.includes(deadline))
  return (
    <Panel>
      <PanelHeading title="临近期限">
        <PanelLink to="/folders">全部案件夹</PanelLink>
      </PanelHeading>
      {shown.map(drawDeadline)}
      {rest.length > 0 && <Disclosure label={describeRest(deadlines, shown)}>{rest.map(drawDeadline)}</Disclosure>}
    </Panel>
  )
}

function drawDeadline(deadline: UpcomingEvent) {
  const { id, date, title, folderId, folderName, explain, lawRef } = deadline
  return (
    <Matter
      key={id}
      state={dueLabel(deadline)}
      tone={matterTone(deadline)}
      date={date}
      title={
        <PageLink to={`/folder/${folderId}`} title={explain.join('\n') || lawRef}>
          {title}
        </PageLink>
      }
      place={[folderName, nameAct(deadline)].filter(Boolean).join(' · ')}
    >
      <DateNotes event={deadline} />
    </Matter>
  )
}

export function ActiveFoldersPanel({ folders }: { folders: Folder[] }) {
  if (folders.length === 0) return null
  const latest = [...folders].sort((left, right) => right.updatedAt.localeCompare(left.updatedAt))
  return (
    <Panel>
      <PanelHeading title="最近的案件">
        <PanelLink to="/folders">查看全部</PanelLink>
      </PanelHeading>
      <Rows isWhole>
        {latest.slice(0, SHOWN_COUNT).map(({ id, name, description, articleCount, noteCount, updatedAt }) => (
          <Row
            key={id}
            to={existingPage(`/folder/${id}`)}
            name={<span title={description || name}>{name}</span>}
            facts={[
              articleCount > 0 && `${articleCount} 条法条`,
              noteCount > 0 && `${noteCount} 条笔记`,
              omitThisYear(formatLocalDate(updatedAt)),
            ]
              .filter(Boolean)
              .join('　')}
          />
        ))}
      </Rows>
    </Panel>
  )
}
