// A deadline with its ground: the article, how sure the date is, and every step of the computation.

import { CalendarCog, Check, Trash2, Undo2 } from 'lucide-react'
import { useState } from 'react'
import { Link } from 'react-router'
import { localDateString } from '../../../shared/base/dates'
import { describeExceptions } from '../../../shared/folders/deadlineExceptions'
import { findRule } from '../../../shared/folders/deadlines'
import { dueLabel, restDayNote } from '../../../shared/folders/dueState'
import type { FolderEvent } from '../../../shared/folders/folders'
import { nameAct } from '../../../shared/folders/nameAct'
import { useExperiment } from '../../base/usage'
import { toneClass } from '../../ui/arrangement'
import { Badge } from '../../ui/Badge'
import { IconButton } from '../../ui/Button'
import { confirmDialog } from '../../ui/ConfirmDialog'
import { Disclosure } from '../../ui/Disclosure'
import { FormDialog } from '../../ui/FormDialog'
import { DateField } from '../../ui/fields'
import { Matter } from '../../ui/Matter'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { DateNotes } from '../DateNotes'
import { matterTone } from '../matterTone'
import { CALENDAR_STAYS, type FolderActions } from './folderActions'
import { isPlausibleDate } from './KeyDateDialog'
import lawRefStyles from '../../ui/LawRef.module.css'
import styles from './DeadlineCard.module.css'

const DEADLINE_CONFIDENCE_NOTES = {
  high: '',
  medium: '期限最后一日若是法定休假日可顺延，这里取较早的日期；以法院通知为准。',
  low: '这个期限由法院指定，这里是法定下限提示；以法院通知为准。',
}

type DeadlineCardProps = { folderId: string; event: FolderEvent; actions: FolderActions }

export function DeadlineCard({ folderId, event, actions }: DeadlineCardProps) {
  const { title, date, status, isUserEdited } = event
  const [isEditing, setEditing] = useState(false)
  const isOpen = status === 'open'
  const update = (input: { date?: string; status?: 'open' | 'done' }, message?: string) =>
    actions.run(() => kestrane.updateFolderDeadline(folderId, event.id, input), message)

  async function complete() {
    await update({ status: 'done' })
    toast('已标记完成', { tone: 'success', action: { label: '撤销', onAction: () => void update({ status: 'open' }) } })
  }
  return (
    <Matter
      state={isOpen ? dueLabel(event) : '已完成'}
      tone={isOpen ? matterTone(event) : 'quiet'}
      date={date}
      title={
        <>
          {title} {isUserEdited && <Badge>已手改</Badge>}
        </>
      }
      place={nameAct(event)}
      actions={
        <>
          {isOpen ? (
            <IconButton
              icon={<Check />}
              isSmall
              label="标记为已完成"
              aria-label={`将${title}标记为已完成`}
              onClick={() => void complete()}
            />
          ) : (
            <IconButton
              icon={<Undo2 />}
              isSmall
              label="恢复为未完成"
              aria-label={`将${title}恢复为未完成`}
              onClick={() => void update({ status: 'open' }, '已恢复为未完成')}
            />
          )}
          <IconButton
            icon={<CalendarCog />}
            isSmall
            label="改这条期限的日期"
            aria-label={`修改${title}的日期`}
            onClick={() => setEditing(true)}
          />
          <IconButton
            icon={<Trash2 />}
            isSmall
            label="删除"
            aria-label={`删除${title}`}
            onClick={() => void deleteEvent(folderId, event, actions)}
          />
        </>
      }
    >
      {isOpen && <DateNotes event={event} />}
      <Ground event={event} />
      {isEditing && (
        <EditDeadlineDateDialog
          event={event}
          onClose={() => setEditing(false)}
          onSubmit={async (chosen) => {
            // A completed deadline that gets a day to come is due again.
            const isAhead = chosen >= localDateString(Date.now())
            await update({ date: chosen, ...(isAhead && { status: 'open' }) }, `已改为你指定的日期。${CALENDAR_STAYS}`)
            setEditing(false)
          }}
        />
      )}
    </Matter>
  )
}

/** A key date takes its deadlines along: `startedCount` of them. */
export async function deleteEvent(
  folderId: string,
  event: FolderEvent,
  actions: FolderActions,
  startedCount = 0,
): Promise<void> {
  const { id, kind, title, date } = event
  const question = kind === 'anchor' ? `删除「${title} ${date}」？` : `删除期限「${title}」？`
  const loss = startedCount > 0 ? `它名下的 ${startedCount} 条期限会一起删掉。` : ''
  if (await confirmDialog(question + loss)) {
    await actions.run(() => kestrane.deleteFolderEvent(folderId, id), `已删除。${CALENDAR_STAYS}`)
  }
}

/** A hearing is corrected where its key date stands. */
export function HearingCard({ event }: { event: FolderEvent }) {
  const { title, date, basis } = event
  return <Matter state={dueLabel(event)} tone={matterTone(event)} date={date} title={title} place={basis} />
}

function Ground({ event }: { event: FolderEvent }) {
  const { lawRef, lawArticleId, lawQuote, rule, confidence, status, explain, isUserEdited } = event
  const { variant } = useExperiment('exp-deadline-trust')
  const generalNote = variant === 'disclaimer' ? '期限为辅助核对，以法院通知为准。' : ''
  // What is said of the very day says it all, and a day that the lawyer has set is neither the earlier nor the least one.
  const isTold = isUserEdited || (status === 'open' && restDayNote(event))
  const note = isTold ? '' : DEADLINE_CONFIDENCE_NOTES[confidence || 'high'] || generalNote
  const exceptions = status === 'open' && describeExceptions(rule)
  const { lapses, extraNotes = [] } = findRule(rule) ?? {}
  return (
    <div className={styles.ground}>
      {lawRef &&
        (lawArticleId ? (
          <Link to={`/article/${lawArticleId}`} className={lawRefStyles.quiet}>
            {lawRef}
          </Link>
        ) : (
          <span>{lawRef}</span>
        ))}
      {note && <p>{note}</p>}
      {exceptions && <p>{exceptions}</p>}
      {lapses &&
        status === 'open' &&
        extraNotes.map((warning) => (
          <p key={warning} className={toneClass('warning')}>
            {warning}
          </p>
        ))}
      {explain.length > 0 && (
        <Disclosure label="点开核对推算过程" openLabel="收起推算过程">
          {lawQuote && <blockquote>{lawQuote}</blockquote>}
          <ol>
            {explain.map((step) => (
              <li key={step}>{step}</li>
            ))}
          </ol>
        </Disclosure>
      )}
    </div>
  )
}

type EditDialogProps = { event: FolderEvent; onClose: () => void; onSubmit: (date: string) => Promise<void> }

function EditDeadlineDateDialog({ event, onClose, onSubmit }: EditDialogProps) {
  const [date, setDate] = useState(event.date)
  const [submit, isBusy] = useAction(() => onSubmit(date), '日期没有改成，请再试一次')
  return (
    <FormDialog
      title={`修改「${event.title}」`}
      width={420}
      intro="法院另行指定了期限时在这里改。改过之后，这一条不会再被自动推算覆盖，原来的推算过程仍然留着可以对照。"
      submitLabel={isBusy ? '保存中…' : '保存'}
      canSubmit={!isBusy && date !== event.date && isPlausibleDate(date)}
      onSubmit={() => void submit()}
      onClose={onClose}
    >
      <DateField label="届满日" value={date} onChange={setDate} />
    </FormDialog>
  )
}
