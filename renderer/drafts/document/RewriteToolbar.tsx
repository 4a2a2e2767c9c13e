import { type FormEvent, type KeyboardEvent, type MouseEvent, useEffect, useEffectEvent, useRef, useState } from 'react'
import type { ShownSelection } from '../../../shared/drafts/draftRewrite'
import { REWRITE_ACTIONS, type RewriteAction } from '../../../shared/drafts/rewritePrompts'
import { Button } from '../../ui/Button'
import styles from './document.module.css'

/** The middle of the selection's lower edge, within its section, and how wide that is. */
export type SelectionAnchor = ShownSelection & { x: number; y: number; width: number }

/** Half of the toolbar, which doesn't stand out of the section. */
const LEAST_SIDE_PX = 180
const GAP_PX = 6

type RewriteToolbarProps = {
  label: string
  anchor: SelectionAnchor
  onClose: () => void
  onRewrite: (action: RewriteAction, instruction: string) => void
}

export function RewriteToolbar({ label, anchor, onClose, onRewrite }: RewriteToolbarProps) {
  const box = useRef<HTMLDivElement>(null)
  const [instruction, setInstruction] = useState<string | null>(null)
  const left = Math.max(Math.min(anchor.x, anchor.width - LEAST_SIDE_PX), LEAST_SIDE_PX)
  const closeOutside = useEffectEvent((event: Event) => {
    if (event.target instanceof Node && !box.current?.contains(event.target)) onClose()
  })
  useEffect(() => {
    const press = (event: Event) => closeOutside(event)
    window.addEventListener('pointerdown', press)
    return () => window.removeEventListener('pointerdown', press)
  }, [])

  function leave(event: KeyboardEvent) {
    if (event.key !== 'Escape' || event.nativeEvent.isComposing) return
    event.stopPropagation()
    if (instruction === null) onClose()
    else setInstruction(null)
  }
  /** A press on a button would end the selection. */
  function keepSelection(event: MouseEvent) {
    if (!(event.target instanceof HTMLInputElement)) event.preventDefault()
  }
  function submit(event: FormEvent) {
    event.preventDefault()
    if (instruction?.trim()) onRewrite('custom', instruction)
  }

  return (
    <div
      ref={box}
      role="toolbar"
      aria-label={label}
      className={styles.toolbar}
      style={{ left, top: anchor.y + GAP_PX }}
      onMouseDown={keepSelection}
      onKeyDown={leave}
    >
      {instruction === null ? (
        REWRITE_ACTIONS.map(({ id, label: name }) => (
          <Button
            key={id}
            variant="quiet"
            isSmall
            onClick={() => (id === 'custom' ? setInstruction('') : onRewrite(id, ''))}
          >
            {name}
          </Button>
        ))
      ) : (
        <form onSubmit={submit}>
          <input
            type="text"
            aria-label="改写要求"
            placeholder="怎么改？如：改成第三人称"
            // biome-ignore lint/a11y/noAutofocus: the user has just asked for it.
            autoFocus
            value={instruction}
            onChange={(event) => setInstruction(event.target.value)}
          />
          <Button type="submit" isSmall disabled={!instruction.trim()}>
            改
          </Button>
        </form>
      )}
    </div>
  )
}
