import { type ReactNode, useRef } from 'react'
import { Button } from '../ui/Button'
import { useStreamAutoScroll } from './useStreamAutoScroll'
import styles from './StreamPane.module.css'

/** Where a long answer is read while it arrives. `text` is what has come so far, its children draw it. */
export function StreamPane({ text, isStreaming, children }: StreamPaneProps) {
  const pane = useRef<HTMLDivElement>(null)
  const { handleScroll, jumpToLatest, hasNewBelow } = useStreamAutoScroll(pane, text, isStreaming)
  return (
    <div className={styles.stream}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it. */}
      <div ref={pane} tabIndex={0} className={styles.pane} onScroll={handleScroll}>
        {children}
      </div>
      {hasNewBelow && (
        <Button isSmall className={styles.jump} onClick={jumpToLatest}>
          跳到最新
        </Button>
      )}
    </div>
  )
}
type StreamPaneProps = { text: string; isStreaming: boolean; children: ReactNode }
