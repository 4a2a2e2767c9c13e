import { useMemo } from 'react'
import { classNames } from '../../ui/classNames'
import styles from './PayloadText.module.css'

const PART_LENGTH = 2000

/** An outgoing text as it stands. It may have a million characters: only the parts in view are laid out. */
export function PayloadText({ text, className }: { text: string; className?: string }) {
  const parts = useMemo(() => splitAtLines(text), [text])
  return (
    <div className={classNames(styles.payload, className)}>
      {parts.map((part, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a text never change places.
        <p key={index}>{part}</p>
      ))}
    </div>
  )
}

function splitAtLines(text: string): string[] {
  const parts: string[] = []
  for (let start = 0; start <= text.length; ) {
    const lineEnd = text.indexOf('\n', start + PART_LENGTH)
    const end = lineEnd < 0 ? text.length : lineEnd
    parts.push(text.slice(start, end))
    start = end + 1
  }
  return parts
}
