import { useRef } from 'react'
import type { FormIssue, FormSlot } from '../../../shared/forms/formTypes'
import { splitSlotLabel } from '../../../shared/forms/formTypes'
import { Hint, toneClass } from '../../ui/arrangement'
import { Chip, Chips } from '../../ui/Chips'
import { classNames } from '../../ui/classNames'
import { Sheet } from '../../ui/Sheet'
import { useDraft } from '../formDrafts'
import { FormSlotField } from './FormSlotField'
import styles from './filling.module.css'

/** The fields, in the order of the form. */
export function FormSheet({ draftId }: { draftId: string }) {
  const sheet = useRef<HTMLElement>(null)
  const slots = useDraft(draftId, ({ session }) => session.schema.slots) ?? []
  const issues = useDraft(draftId, ({ session }) => session.issues) ?? []
  function jumpTo({ slotKey }: FormIssue) {
    const field = sheet.current?.querySelector<HTMLElement>(`[data-slot="${slotKey}"]`)
    field?.focus({ preventScroll: true })
    field?.scrollIntoView({ block: 'center' })
  }
  return (
    <Sheet ref={sheet} hasText aria-label="要素表单" className={styles.sheet}>
      <Errors errors={issues.filter(({ severity }) => severity === 'error')} onJump={jumpTo} />
      {groupSlots(slots).map(({ group, slots: [first, ...others] }) => (
        <section key={first.key} className={styles.group} aria-label={group || undefined}>
          {others.length > 0 && <h3>{group}</h3>}
          {[first, ...others].map((slot) => (
            <FormSlotField key={slot.key} draftId={draftId} slot={slot} isAlone={others.length === 0} />
          ))}
        </section>
      ))}
      <Warnings warnings={issues.filter(({ severity }) => severity === 'warning')} />
    </Sheet>
  )
}

type IssuesProps = { errors: FormIssue[]; onJump: (issue: FormIssue) => void }

function Errors({ errors, onJump }: IssuesProps) {
  if (errors.length === 0) return <Hint className={styles.issues}>必填要素齐了，可以导出。</Hint>
  return (
    <div className={styles.issues}>
      <h2 className={toneClass('warning')}>还有 {errors.length} 项没过，导出先停着</h2>
      <Chips label="没过的要素">
        {errors.map((error) => (
          <Chip key={error.slotKey} label={error.label} onToggle={() => onJump(error)} />
        ))}
      </Chips>
      <Hint>点一项跳到那个字段。补齐后「导出 Word」自动可用。</Hint>
    </div>
  )
}

function Warnings({ warnings }: { warnings: FormIssue[] }) {
  if (warnings.length === 0) return null
  return (
    <div className={styles.issues}>
      <h2>这几项值得核一下（不拦导出）</h2>
      {warnings.map(({ slotKey, message }) => (
        <p key={`${slotKey} ${message}`} className={classNames(styles.message, toneClass('warning'))}>
          {message}
        </p>
      ))}
    </div>
  )
}

type SlotGroup = { group: string; slots: [FormSlot, ...FormSlot[]] }

/** Neighbours of one group stand under its name. */
function groupSlots(slots: FormSlot[]): SlotGroup[] {
  const groups: SlotGroup[] = []
  for (const slot of slots) {
    const { group } = splitSlotLabel(slot.label)
    const last = groups.at(-1)
    if (group && last?.group === group) last.slots.push(slot)
    else groups.push({ group, slots: [slot] })
  }
  return groups
}
