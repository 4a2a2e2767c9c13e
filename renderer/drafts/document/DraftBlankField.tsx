import type { KeyboardEvent } from 'react'
import type { ResolvedSlot } from '../../../shared/drafts/draftSlots'
import { type BlankSlot, renderBlank } from '../../../shared/drafts/draftTemplate'
import { Hint } from '../../ui/arrangement'
import { classNames } from '../../ui/classNames'
import { useDrafts } from '../draftStore'
import { openField } from '../editDraft'
import { TypedText } from './DraftText'
import { FieldEditor } from './FieldEditor'
import { findPressedGap } from './gaps'
import { TemplateLawRef } from './TemplateLawRef'
import styles from './document.module.css'

type DraftBlankFieldProps = { slot: BlankSlot; item: ResolvedSlot }

/** What only the lawyer can fill in. */
export function DraftBlankField({ slot, item: { text, isPending } }: DraftBlankFieldProps) {
  const { id, label, prefix = '' } = slot
  const typed = useDrafts((state) => state.fields[id]?.typed)
  if (typed !== undefined) return <BlankEditor slot={slot} typed={typed} />
  function press(event: KeyboardEvent) {
    if (event.key !== 'Enter' && event.key !== ' ') return
    event.preventDefault()
    openField(id)
  }
  return (
    <p className={styles.blank} data-slot={id}>
      <small>{prefix}</small>
      {/* biome-ignore lint/a11y/useSemanticElements: a `button` can't run on over the end of a line. */}
      <span
        role="button"
        tabIndex={0}
        title={isPending ? '点击填写' : '点击修改'}
        className={classNames(isPending && styles.placeholder)}
        data-gap={isPending || undefined}
        onClick={({ target, currentTarget }) => openField(id, findPressedGap(target, currentTarget) ?? undefined)}
        onKeyDown={press}
      >
        {isPending ? renderBlank(label) : <TypedText text={text.slice(prefix.length)} />}
      </span>
    </p>
  )
}

function BlankEditor({ slot: { id, label, hint, prefix = '', lawRef }, typed }: { slot: BlankSlot; typed: string }) {
  return (
    <FieldEditor slotId={id} caption={prefix.replace(/[:：]\s*$/, '') || label} typed={typed} rows={2} savesOnEnter>
      {hint && (
        <Hint>
          {hint}
          {lawRef && (
            <>
              （<TemplateLawRef lawRef={lawRef} />）
            </>
          )}
        </Hint>
      )}
    </FieldEditor>
  )
}
