import type { KeyboardEvent } from 'react'
import type { ResolvedSlot } from '../../../shared/drafts/draftSlots'
import { type BlankSlot, lawRefText, renderBlank } from '../../../shared/drafts/draftTemplate'
import { LawRefText } from '../../library/LawRefText'
import { Actions, Hint } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { classNames } from '../../ui/classNames'
import { useDrafts } from '../draftStore'
import { cancelField, openField, saveField, typeField } from '../editDraft'
import styles from './document.module.css'

type DraftBlankFieldProps = { slot: BlankSlot; item: ResolvedSlot }

/** What only the lawyer can fill in. */
export function DraftBlankField({ slot, item: { text, isPending } }: DraftBlankFieldProps) {
  const { id, label, prefix = '' } = slot
  const typed = useDrafts((state) => state.fields[id])
  if (typed !== undefined) return <BlankEditor slot={slot} typed={typed} />
  function press(event: KeyboardEvent) {
    if (event.key !== 'Enter' && event.key !== ' ') return
    event.preventDefault()
    openField(id)
  }
  return (
    <p className={styles.blank}>
      <small>{prefix}</small>
      {/* biome-ignore lint/a11y/useSemanticElements: a `button` can't run on over the end of a line. */}
      <span
        role="button"
        tabIndex={0}
        title={isPending ? '点击填写' : '点击修改'}
        className={classNames(isPending && styles.placeholder)}
        data-gap={isPending || undefined}
        onClick={() => openField(id)}
        onKeyDown={press}
      >
        {isPending ? renderBlank(label) : text.slice(prefix.length)}
      </span>
    </p>
  )
}

function BlankEditor({ slot: { id, label, hint, prefix = '', lawRef }, typed }: { slot: BlankSlot; typed: string }) {
  const caption = prefix.replace(/[:：]\s*$/, '') || label
  function press(event: KeyboardEvent) {
    // Enter also ends the word that an input method composes.
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Enter' && !event.shiftKey) {
      event.preventDefault()
      saveField(id)
    } else if (event.key === 'Escape') {
      event.stopPropagation()
      void cancelField(id)
    }
  }
  return (
    <div className={styles.editor}>
      <b>{caption}</b>
      {hint && (
        <Hint>
          {hint}
          {lawRef && (
            <>
              （<LawRefText text={lawRefText(lawRef)} />）
            </>
          )}
        </Hint>
      )}
      <textarea
        rows={2}
        aria-label={caption}
        // biome-ignore lint/a11y/noAutofocus: the user has just opened it.
        autoFocus
        value={typed}
        onChange={(event) => typeField(id, event.target.value)}
        onKeyDown={press}
      />
      <Actions>
        <Button isSmall variant="primary" onClick={() => saveField(id)}>
          保存
        </Button>
        <Button isSmall variant="quiet" onClick={() => void cancelField(id)}>
          取消
        </Button>
        <Hint>回车保存 · Shift+回车换行 · Esc 取消</Hint>
      </Actions>
    </div>
  )
}
