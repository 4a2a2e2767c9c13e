// A place of the draft while the lawyer writes in it by hand. Nothing of it counts before it is saved.

import { type KeyboardEvent, type ReactNode, useEffect, useRef } from 'react'
import { mergeTexts } from '../../../shared/base/mergeTexts'
import { Actions, Hint, toneClass } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { useDrafts } from '../draftStore'
import { cancelField, saveField, typeField } from '../editDraft'
import { textAt } from '../readDraft'
import { saveAndGoOn } from './gaps'
import styles from './document.module.css'

type FieldEditorProps = {
  slotId: string
  caption: string
  typed: string
  rows: number
  /** For short texts: Enter saves, and Shift with it begins a line. */
  savesOnEnter?: boolean
  /** Between the caption and the text. */
  children?: ReactNode
}

export function FieldEditor({ slotId, caption, typed, rows, savesOnEnter = false, children }: FieldEditorProps) {
  const textElsewhere = useTextElsewhere(slotId)
  const textarea = useRef<HTMLTextAreaElement>(null)
  useEffect(() => selectGap(textarea.current, slotId), [slotId])
  const save = () => saveAndGoOn(slotId, () => saveField(slotId))
  function press(event: KeyboardEvent) {
    // Both keys also end the word that an input method composes.
    if (event.nativeEvent.isComposing) return
    if (savesOnEnter && event.key === 'Enter' && !event.shiftKey) {
      event.preventDefault()
      save()
    } else if (event.key === 'Escape') {
      event.stopPropagation()
      void cancelField(slotId)
    }
  }
  return (
    <div className={styles.editor} data-slot={slotId}>
      <b>{caption}</b>
      {children}
      <textarea
        ref={textarea}
        rows={rows}
        aria-label={caption}
        // biome-ignore lint/a11y/noAutofocus: the user has just opened it.
        autoFocus
        value={typed}
        onChange={(event) => typeField(slotId, event.target.value)}
        onKeyDown={press}
      />
      {textElsewhere !== null && (
        <p className={toneClass('warning')}>
          这里刚在另一个窗口改过，保存后以本窗口的文字为准。那边写的是：{textElsewhere || '（空）'}
        </p>
      )}
      <Actions>
        <Button isSmall variant="primary" onClick={save}>
          保存
        </Button>
        <Button isSmall variant="quiet" onClick={() => void cancelField(slotId)}>
          取消
        </Button>
        <Hint>{savesOnEnter && '回车保存 · Shift+回车换行 · '}Esc 取消</Hint>
      </Actions>
    </div>
  )
}

/** What another window has made of the very words that are being changed here; null when nothing. */
function useTextElsewhere(id: string): string | null {
  return useDrafts(({ draft, fields }) => {
    const [present, field] = [draft && textAt(draft, id), fields[id]]
    const isJoined = !field || present === null || mergeTexts(field.from, present, field.typed) !== null
    return isJoined ? null : present
  })
}

/** The next letter takes the place of the gap that was pressed. */
function selectGap(textarea: HTMLTextAreaElement | null, id: string): void {
  const field = useDrafts.getState().fields[id]
  // After a lock the editor shows again, with what was typed before.
  if (!textarea || !field?.gap || field.typed !== field.from) return
  const { gap, from } = field
  // A selection alone doesn't scroll: how high is the text up to there?
  textarea.value = from.slice(0, gap.end)
  const height = textarea.scrollHeight
  textarea.value = from
  textarea.scrollTop = height - textarea.clientHeight / 2
  textarea.setSelectionRange(gap.start, gap.end)
}
