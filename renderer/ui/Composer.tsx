import { ArrowUp, Square } from 'lucide-react'
import type { KeyboardEvent, ReactNode, RefObject } from 'react'
import { Button } from './Button'
import styles from './Composer.module.css'

type ComposerProps = {
  /** The accessible name. */
  label: string
  value: string
  onChange: (value: string) => void
  onSend: () => void
  /** While an answer is on its way, the button stops it. */
  onStop?: () => void
  isBusy?: boolean
  /** Whatever else is missing before it can be sent. */
  canSend?: boolean
  placeholder?: string
  /** What the button does. */
  sendLabel?: string
  /** Buttons and choices below the text. */
  tools?: ReactNode
  hint?: string
  /** In place of the arrow, where sending begins more than an answer. */
  showsSendLabel?: boolean
  /** How many lines it has while it is empty. */
  lines?: number
  /** Long tasks are written in lines: there Enter with Ctrl or Command sends. */
  sendsWithModifier?: boolean
  ref?: RefObject<HTMLTextAreaElement | null>
}

/** The field for the next question or task. */
export function Composer(props: ComposerProps) {
  const { label, value, onChange, onSend, onStop, isBusy = false, placeholder, tools, hint, ref } = props
  const { sendLabel = '发送', showsSendLabel = false, lines = 1 } = props
  const { canSend = value.trim() !== '', sendsWithModifier = false } = props

  function sendByKey(event: KeyboardEvent) {
    // Enter also ends the word that an input method composes.
    if (event.key !== 'Enter' || event.nativeEvent.isComposing || event.repeat) return
    if (sendsWithModifier ? !(event.ctrlKey || event.metaKey) : event.shiftKey) return
    event.preventDefault()
    if (canSend && !isBusy) onSend()
  }

  return (
    <div className={styles.composer}>
      <textarea
        ref={ref}
        style={{ minHeight: `calc(${lines}lh + var(--space-1) * 2)` }}
        aria-label={label}
        placeholder={placeholder}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={sendByKey}
      />
      <footer>
        {tools}
        <small>{hint}</small>
        {isBusy && onStop ? (
          <Button isSmall title="停止" aria-label="停止" className={styles.send} onClick={onStop}>
            <Square />
          </Button>
        ) : (
          <Button
            variant="primary"
            isSmall
            title={showsSendLabel ? undefined : sendLabel}
            aria-label={sendLabel}
            className={showsSendLabel ? undefined : styles.send}
            disabled={!canSend || isBusy}
            onClick={onSend}
          >
            {showsSendLabel ? sendLabel : <ArrowUp />}
          </Button>
        )}
      </footer>
    </div>
  )
}
