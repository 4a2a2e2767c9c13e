import { CalendarCog, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { findRecomputed } from '../../../shared/folders/deadlines'
import { OWN_PERIOD } from '../../../shared/folders/deadlineTypes'
import { warnOfOverdue } from '../../../shared/folders/dueState'
import type { FolderEvent } from '../../../shared/folders/folders'
import { Actions, Columns, Hint } from '../../ui/arrangement'
import { Button, IconButton } from '../../ui/Button'
import { Panel, PanelHeading } from '../../ui/Panel'
import { toast, toastExportResult } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { DeadlineCard, deleteEvent, HearingCard } from './DeadlineCard'
import { CALENDAR_STAYS, heading, openDates, type TabProps, tellNoneOpen } from './folderActions'
import { KeyDateDialog } from './KeyDateDialog'
import { KeyDateRows } from './KeyDateRows'

export function FolderDeadlinesTab({ detail, actions }: TabProps) {
  const { events, folder } = detail
  const open = openDates(detail)
  const done = events.filter(({ kind, status }) => kind === 'deadline' && status !== 'open')
  const keyDates = events.filter(({ kind }) => kind === 'anchor')
  const [corrected, setCorrected] = useState<FolderEvent | null>(null)
  const [exportIcs] = useAction(async () => {
    const result = await kestrane.exportFolderIcs(folder.id)
    toastExportResult(result, '双击即可加入系统日历')
  }, '日历文件没有保存成功，换个保存位置再试一次。')
  const drawCards = (list: FolderEvent[]) => (
    <Columns>
      {list.map((event) =>
        event.kind === 'anchor' ? (
          <HearingCard key={event.id} event={event} />
        ) : (
          <DeadlineCard key={event.id} folderId={folder.id} event={event} actions={actions} />
        ),
      )}
    </Columns>
  )
  return (
    <>
      <Actions>
        <Button disabled={open.length === 0} onClick={() => exportIcs()}>
          导出到系统日历
        </Button>
        <Button variant="primary" onClick={actions.addKeyDate}>
          加关键日期
        </Button>
        {open.length > 0 && (
          <Hint>关闭程序后不会提醒。导出的日历条目带提前 7/3/1/0 天提醒，与应用内提醒是双保险。</Hint>
        )}
      </Actions>
      <Panel>
        <PanelHeading title={heading('期限与开庭', open.length)} />
        {open.length > 0 ? (
          drawCards(open)
        ) : (
          <Hint>
            {tellNoneOpen(detail)}
            加一个关键日期就会按法条算出来——比如「判决书送达」会算出十五日的上诉期，并给出民事诉讼法的条文出处。
          </Hint>
        )}
      </Panel>
      {keyDates.length > 0 && (
        <Panel>
          <PanelHeading title={heading('关键日期', keyDates.length)} />
          <Hint>
            这些是案子里发生过的事实，期限都从它们算出来。改一个日期，它名下的期限会重算；你手工改过的那几条不会被覆盖。
          </Hint>
          <KeyDateRows
            keyDates={keyDates}
            drawActions={(event) => (
              <>
                <IconButton
                  icon={<CalendarCog />}
                  isSmall
                  label="改这个日期"
                  aria-label={`修改${event.title}`}
                  onClick={() => setCorrected(event)}
                />
                <IconButton
                  icon={<Trash2 />}
                  isSmall
                  label="删除这个日期及其期限"
                  aria-label={`删除${event.title}`}
                  onClick={() => void deleteEvent(folder.id, event, actions, startedBy(event, events).length)}
                />
              </>
            )}
          />
        </Panel>
      )}
      {done.length > 0 && (
        <Panel>
          <PanelHeading title={heading('已完成', done.length)} />
          {drawCards(done)}
        </Panel>
      )}
      {corrected && (
        <KeyDateDialog
          folderId={folder.id}
          event={corrected}
          matter={detail.matter}
          onClose={() => setCorrected(null)}
          onSubmit={async ({ date, basis, kind, interruptions }) => {
            await actions.run(async () => {
              const changes = { date, basis, kind, interruptions }
              const recomputed = await kestrane.updateFolderAnchor(folder.id, corrected.id, changes)
              if (!recomputed.some(({ id }) => id === corrected.id)) throw new Error(GONE)
              const warning = warnOfOverdue(
                startedBy(corrected, recomputed).filter(({ isUserEdited }) => !isUserEdited),
              )
              const message = describeRecomputation(recomputed, corrected)
              if (warning) toast(`${warning}。${message}`, { tone: 'danger' })
              else toast(message, { tone: 'success' })
            })
          }}
        />
      )}
    </>
  )
}

/** In another window, or by the assistant, while the dialog was open. */
const GONE = '这个关键日期已经被删除，没有改成。还需要的话，请重新加一个。'

function startedBy({ id }: FolderEvent, events: readonly FolderEvent[]): FolderEvent[] {
  return events.filter(({ anchorId }) => anchorId === id)
}

function describeRecomputation(events: FolderEvent[], keyDate: FolderEvent): string {
  const { anchorType, title } = keyDate
  const started = startedBy(keyDate, events)
  if (anchorType === 'hearing') return `已改好开庭日期。${CALENDAR_STAYS}`
  if (started.length === 0) return `已改好「${title}」`
  const kept = started.filter(({ explain }) => findRecomputed(explain)).length
  return `期限已${anchorType === OWN_PERIOD ? '' : '按法条'}重算${kept > 0 ? `；你手改过的 ${kept} 条没有动，请核对` : ''}。${CALENDAR_STAYS}`
}
