// What happened on which day, and in which kind of case: the exceptions stand where the choice is made, since another period
// holds there.

import { useState } from 'react'
import { isValidIsoDate } from '../../../shared/base/dates'
import {
  describeLaw,
  describePeriod,
  exceptionsOf,
  findException,
  GENERAL_KIND,
  GENERAL_NAMES,
  rulesOf,
} from '../../../shared/folders/deadlineExceptions'
import { DEADLINE_RULES } from '../../../shared/folders/deadlineRules'
import { rulesForAnchor } from '../../../shared/folders/deadlines'
import {
  ANCHOR_LABELS,
  type AnchorType,
  OWN_PERIOD,
  type PeriodUnit,
  UNIT_LABEL,
} from '../../../shared/folders/deadlineTypes'
import type { DeadlineException } from '../../../shared/folders/exceptionalPeriods'
import type { AnchorInput, FolderEvent } from '../../../shared/folders/folders'
import { doubtInterruptions } from '../../../shared/folders/interruptions'
import { DATE_ADVICE, doubtKeyDate } from '../../../shared/folders/keyDates'
import { readPeriod, writePeriod } from '../../../shared/folders/ownPeriods'
import { useTyped } from '../../base/typedTexts'
import { Hint, toneClass } from '../../ui/arrangement'
import { Chip, Chips } from '../../ui/Chips'
import { FormDialog } from '../../ui/FormDialog'
import { DateField, Field, TextField } from '../../ui/fields'
import { today } from '../../ui/localTime'
import { useAction } from '../../ui/useAction'
import styles from './detail.module.css'

/** What is known of a key date before the lawyer has looked at it. */
export type KeyDateStart = Partial<Pick<AnchorInput, 'anchorType' | 'date' | 'basis'>>

type KeyDateDialogProps = {
  folderId: string
  /** A key date to correct; without one a new one is made. */
  event?: FolderEvent
  /** How a new one is filled in at first. */
  start?: KeyDateStart
  /** What the case says of its kind. */
  matter: string
  onClose: () => void
  /** Ends when the save has: the dialog then closes. When it fails, the dialog stays with what was typed. */
  onSubmit: (input: AnchorInput) => Promise<void>
}

const NO_PERIOD = writePeriod({ amount: 0, unit: 'day' })

/** While a year is typed, a date field gives 0026-11-09. */
export function isPlausibleDate(date: string): boolean {
  return isValidIsoDate(date) && date >= '1900'
}

export function KeyDateDialog({ folderId, event, start, matter, onClose, onSubmit }: KeyDateDialogProps) {
  const known = event ?? start
  const place = ['key-date', start?.anchorType, start?.date, event?.id ?? folderId].filter(Boolean).join(' ')
  const { value, type, forget, giveUp } = useTyped(place, {
    anchorType: known?.anchorType ?? Object.keys(ANCHOR_LABELS)[0] ?? '',
    date: known?.date ?? today(),
    basis: known?.basis ?? '',
    kind: event?.rule ?? '',
    title: '',
    interruptions: event?.interruptions ?? '',
  })
  // What an earlier version has kept of an open dialog lacks the interruptions.
  const { anchorType, date, basis, kind, title, interruptions = '' } = value
  const change = (changes: Partial<typeof value>) => type((old) => ({ ...old, ...changes }))
  const doubt = isPlausibleDate(date) && doubtKeyDate(anchorType, date, today())
  const interruptionDoubt = doubtInterruptions(interruptions, today())
  const isHearing = anchorType === 'hearing'
  const isOwn = anchorType === OWN_PERIOD
  const isSetByCourt = DEADLINE_RULES.some((rule) => rule.anchor === anchorType && rule.courtDetermined)
  const isLastDay = isOwn && !readPeriod(kind)?.amount
  const advice = DATE_ADVICE[anchorType as AnchorType]
  const keyDate = { type: anchorType, kind, basis, matter }
  const exception = findSureException(keyDate)
  // The general rule would be taken in silence where a shorter period holds, or both where it only may.
  const isUndecided = !event && kind === '' && !exception && exceptionsOf(anchorType).length > 0
  const isComplete = !isUndecided && (!isOwn || event !== undefined || title.trim() !== '')
  const [submit, isBusy] = useAction(async () => {
    await onSubmit({ anchorType, date, basis, kind: isOwn && !kind ? NO_PERIOD : kind, title, interruptions })
    forget()
    onClose()
  }, '日期没有记下，请再试一次')
  return (
    <FormDialog
      title={event ? `修改「${event.title}」` : '加一个关键日期'}
      width={440}
      intro={
        isOwn
          ? '期限有多长，照文书、合同或法律填；届满日由Kestrane推算。'
          : '只填「哪天发生了什么」。期限由Kestrane按法条推算，每条都能点开核对依据。'
      }
      submitLabel={isHearing || isLastDay ? '记下日期' : isBusy ? '正在算期限…' : '算出期限'}
      canSubmit={!isBusy && isComplete && isPlausibleDate(date) && !doubt && !interruptionDoubt}
      onSubmit={() => void submit()}
      onClose={() => void giveUp(onClose)}
    >
      {!event && (
        <Field label="发生了什么">
          <select
            value={anchorType}
            onChange={({ target }) => change({ anchorType: target.value, kind: '', interruptions: '' })}
          >
            {Object.entries(ANCHOR_LABELS).map(([type, label]) => (
              <option key={type} value={type}>
                {label}
              </option>
            ))}
            <option value={OWN_PERIOD}>其他期限（文书、合同或法律写明的）</option>
          </select>
        </Field>
      )}
      {isOwn && !event && (
        <TextField
          label="什么期限"
          placeholder="比如：补交材料、商标异议、续行冻结"
          value={title}
          onChange={(text) => change({ title: text })}
        />
      )}
      <KindChoice keyDate={keyDate} isUndecided={isUndecided} onChoose={(kind) => change({ kind })} />
      {(isOwn || isSetByCourt) && (
        <PeriodField
          key={anchorType}
          label={isOwn ? '多长（写明了最后一日的不填）' : '法院给了多长（不填的按法定下限）'}
          kind={kind}
          onChange={(kind) => change({ kind })}
        />
      )}
      <DateField
        label={isLastDay ? '最后一日' : isOwn ? '从哪天起算（当天不计入）' : `哪一天${describeStart(exception)}`}
        value={date}
        onChange={(day) => change({ date: day })}
      />
      {advice && !describeStart(exception) && <Hint>{advice}</Hint>}
      {doubt && <p className={toneClass('danger')}>{doubt}</p>}
      {!doubt && isPlausibleDate(date) && (isHearing || isLastDay ? date < today() : date > today()) && (
        <Hint>{date < today() ? '这一天已经过去' : '这一天还没有到'}，请核对年份。</Hint>
      )}
      <TextField
        label="依据（选填，比如「送达回证」）"
        placeholder="送达回证"
        value={basis}
        onChange={(text) => change({ basis: text })}
      />
      {rulesForAnchor({ ...keyDate, date }).some(({ allowsInterruption }) => allowsInterruption) && (
        <TextField
          label="时效中断过的，哪天、因为什么（选填）"
          placeholder="2025年5月6日发函催收"
          value={interruptions}
          onChange={(text) => change({ interruptions: text })}
        />
      )}
      {interruptionDoubt && <Hint>{interruptionDoubt}</Hint>}
      {rulesOf(exception).some(({ lapses }) => lapses) && (
        <Hint>裁定书写明冻结到哪一天的，写进依据，比如「冻结至2027年12月16日」：续行冻结的期限按较早的一天推算。</Hint>
      )}
    </FormDialog>
  )
}

type PeriodFieldProps = { label: string; kind: string; onChange: (kind: string) => void }

/** How long a period is that no rule knows. It isn't counted on the day from which it runs. */
function PeriodField({ label, kind, onChange }: PeriodFieldProps) {
  const period = readPeriod(kind)
  const [unit, setUnit] = useState<PeriodUnit>(period?.unit ?? 'day')
  const change = (amount: number, changed: PeriodUnit) =>
    onChange(amount > 0 ? writePeriod({ amount, unit: changed }) : '')
  return (
    <Field label={label}>
      <span className={styles.period}>
        <input
          type="number"
          min={1}
          max={999}
          value={period?.amount || ''}
          onChange={({ target }) => change(Math.min(Math.floor(target.valueAsNumber), 999), unit)}
        />
        <select
          aria-label="日、月或年"
          value={unit}
          onChange={({ target }) => {
            const chosen = target.value as PeriodUnit
            setUnit(chosen)
            change(period?.amount ?? 0, chosen)
          }}
        >
          {Object.entries(UNIT_LABEL).map(([value, name]) => (
            <option key={value} value={value}>
              {name}
            </option>
          ))}
        </select>
      </span>
    </Field>
  )
}

/** Where the period doesn't run from what the key date is called after. */
function describeStart(exception: DeadlineException | undefined): string {
  return exception && 'anchorLabel' in exception.period ? `（${exception.period.anchorLabel}）` : ''
}

type KindChoiceProps = {
  keyDate: Parameters<typeof findException>[0]
  isUndecided: boolean
  onChoose: (kind: string) => void
}

function findSureException(keyDate: KindChoiceProps['keyDate']): DeadlineException | undefined {
  const { exception, isSure } = findException(keyDate)
  return isSure ? exception : undefined
}

/** Until the lawyer chooses, the basis and the case tell. */
function KindChoice({ keyDate, isUndecided, onChoose }: KindChoiceProps) {
  const exceptions = exceptionsOf(keyDate.type)
  if (exceptions.length === 0) return null
  const chosen = findSureException(keyDate)
  const isGeneral = !isUndecided && !findException(keyDate).exception
  const general = DEADLINE_RULES.filter(({ anchor }) => anchor === keyDate.type)
  const periods = [...new Set(general.map(({ amount, unit }) => `${amount} ${UNIT_LABEL[unit]}`))].join('、')
  return (
    <div>
      <Hint>{isUndecided ? '属于哪种情形？期限不同，请选一种。' : '属于哪种情形？期限不同。'}</Hint>
      <Chips label="属于哪种情形">
        <Chip
          label={`${GENERAL_NAMES[keyDate.type] ?? '一般'} ${periods}`}
          isPressed={isGeneral && !readPeriod(keyDate.kind)}
          onToggle={() => onChoose(GENERAL_KIND)}
        />
        {exceptions.map((exception) => (
          <Chip
            key={exception.id}
            label={exception.name + describePeriod(exception.period)}
            isPressed={exception === chosen}
            onToggle={() => onChoose(exception.id)}
          />
        ))}
      </Chips>
      {chosen && <Hint>依据{describeLaw(chosen.period)}</Hint>}
    </div>
  )
}
