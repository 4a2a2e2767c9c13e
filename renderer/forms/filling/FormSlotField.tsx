// One field of a form. It looks at its own value alone, so that a letter draws one field and not seventy.

import { type ChangeEvent, memo } from 'react'
import { type FormSlot, isDeterministicSlot, splitSlotLabel } from '../../../shared/forms/formTypes'
import { matchLawyerSlot } from '../../../shared/forms/lawyerSlots'
import { useAnswer } from '../../base/useAnswer'
import { toneClass } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { classNames } from '../../ui/classNames'
import { errorMessage } from '../../ui/errorMessage'
import { HoverActions } from '../../ui/Rows'
import { toast } from '../../ui/toast'
import { chooseName, focusSlot, leaveSlot, showInSource, typeValue, useDraft } from '../formDrafts'
import styles from './filling.module.css'

type FieldProps = { draftId: string; slot: FormSlot }

/** `isAlone`: no heading names its group. */
export const FormSlotField = memo(function FormSlotField(props: FieldProps & { isAlone: boolean }) {
  const { draftId, slot, isAlone } = props
  const { key, required } = slot
  const text = useDraft(draftId, ({ values }) => textOf(values[key])) ?? ''
  const issue = useDraft(draftId, ({ session }) => session.issues.find(({ slotKey }) => slotKey === key))
  const origin = useDraft(draftId, ({ origins }) => origins[key])
  const hasSource = useDraft(draftId, ({ source }) => Boolean(source?.text))
  const isEmpty = text.trim() === ''
  const isMissing = isEmpty && required
  const marks = [
    required && '必填',
    origin === 'folder' && '案件夹带入',
    origin === 'profile' && '设置带入',
    isMissing && '缺',
  ].filter(Boolean)
  const messageId = `form-message-${key}`
  return (
    <div
      className={classNames(styles.slot, isWide(slot, isAlone) && styles.wide)}
      data-state={isMissing ? 'missing' : issue?.severity === 'error' ? 'failing' : undefined}
      data-hover
    >
      <header>
        <b>{nameOf(slot, isAlone)}</b>
        <span className={styles.marks}>{marks.join(' · ')}</span>
        {hasSource && !isEmpty && (
          <HoverActions className={styles.toSource}>
            <Button variant="quiet" isSmall onClick={() => jumpToSource(draftId, key)}>
              看原文
            </Button>
          </HoverActions>
        )}
      </header>
      <SlotInput
        draftId={draftId}
        slot={slot}
        text={text}
        describedBy={issue ? messageId : undefined}
        isFailing={issue?.severity === 'error'}
      />
      {isEmpty && <Offers draftId={draftId} slot={slot} />}
      {isEmpty && <AccountOffer draftId={draftId} slot={slot} />}
      {issue && (
        <p
          id={messageId}
          className={classNames(
            styles.message,
            toneClass(issue.severity === 'error' && !isMissing ? 'danger' : 'warning'),
          )}
        >
          {issue.message}
        </p>
      )}
    </div>
  )
})

function nameOf({ type, label }: FormSlot, isAlone: boolean): string {
  const { group, field } = splitSlotLabel(label)
  if (!isAlone) return field
  return type === 'enum' ? group : label
}

type InputProps = FieldProps & { text: string; describedBy?: string; isFailing: boolean }

function SlotInput({ draftId, slot, text, describedBy, isFailing }: InputProps) {
  const { key, label, type, required, options, hint } = slot
  const attributes = {
    value: text,
    'aria-label': label,
    'aria-required': required,
    'aria-describedby': describedBy,
    'aria-invalid': isFailing || undefined,
    'data-slot': key,
    'data-type': type,
    onFocus: () => focusSlot(draftId, key),
    onBlur: () => {
      const typed = cleanNumber(slot, text)
      // Not before: an input method and the cursor lose their place when the text changes under them.
      if (typed !== text) write(draftId, slot, typed)
      void tellFailure(leaveSlot(draftId, key))
    },
    onChange: (event: ChangeEvent<HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement>) =>
      write(draftId, slot, event.target.value),
  }
  if (type === 'longText') return <textarea rows={3} placeholder={hint} {...attributes} />
  if (type === 'enum') {
    return (
      <select {...attributes}>
        <option value="">未选择</option>
        {options?.map((option) => (
          <option key={option}>{option}</option>
        ))}
      </select>
    )
  }
  const placeholder = type === 'amount' ? '只填数字，大写由Kestrane生成' : hint
  return <input type={type === 'date' ? 'date' : 'text'} placeholder={placeholder} {...attributes} />
}

/** What the case or the other side tells and only the lawyer can judge: which defendant answers, or where the client lives. */
function Offers({ draftId, slot }: FieldProps) {
  const ofCase = useDraft(draftId, ({ session }) => session.offers[slot.key])
  const opposing = useDraft(draftId, (draft) => draft.opposing?.[slot.key])
  const offers = ofCase ?? (opposing ? [opposing] : [])
  if (offers.length === 0) return null
  return (
    <p className={styles.offers}>
      {ofCase ? '从案件里选：' : '对方写的是：'}
      {offers.map((offer) => (
        <Button
          key={offer}
          variant="quiet"
          isSmall
          onClick={() => void tellFailure(chooseName(draftId, slot.key, offer))}
        >
          {offer}
        </Button>
      ))}
    </p>
  )
}

/** A receiving account is the party's, seldom the lawyer's: it waits for a click. */
function AccountOffer({ draftId, slot }: FieldProps) {
  const match = matchLawyerSlot(slot.label)
  const { value: preferences } = useAnswer(match?.mode === 'suggest' ? 'getPreferences' : null)
  const account = match && preferences?.lawyerProfile?.[match.field]
  if (!account) return null
  return (
    <Button
      variant="quiet"
      isSmall
      className={styles.offer}
      title="这一栏是当事人的收款账户，不一定是你的，所以不自动填。"
      onClick={() => write(draftId, slot, account)}
    >
      用设置里的「{account}」
    </Button>
  )
}

function write(draftId: string, { key }: FormSlot, text: string): void {
  void tellFailure(typeValue(draftId, key, text))
}

/** A Chinese keyboard may write １２３ for 123, and a number that is pasted may stand between invisible characters. */
function cleanNumber({ type }: FormSlot, text: string): string {
  // Case numbers have full-width brackets.
  if (!isDeterministicSlot(type) || type === 'caseNumber') return text
  return text.replace(/\p{Cf}/gu, '').replace(/[！-～]/g, (char) => String.fromCharCode(char.charCodeAt(0) - 0xfee0))
}

async function tellFailure(change: Promise<void>): Promise<void> {
  try {
    await change
  } catch (error) {
    toast(errorMessage(error, '这一项没有保存上'), { tone: 'danger' })
  }
}

function jumpToSource(draftId: string, key: string): void {
  if (!showInSource(draftId, key)) toast('原文书里没有这一项')
}

function textOf(value: unknown): string {
  return typeof value === 'string' ? value : ''
}

const MAX_SHORT_LABEL = 10

/** Short facts stand side by side. */
function isWide(slot: FormSlot, isAlone: boolean): boolean {
  const { type, carryFrom, label } = slot
  const isLong = type === 'longText' || type === 'address' || carryFrom === '当事人'
  return isLong || nameOf(slot, isAlone).length > MAX_SHORT_LABEL || splitSlotLabel(label).group === ''
}
