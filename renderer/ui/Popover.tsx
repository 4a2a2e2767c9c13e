// What floats below the button that opened it: `usePopover` holds whether and where, `Popover` draws it.

import {
  type ComponentProps,
  type CSSProperties,
  type MouseEvent,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react'
import { createPortal } from 'react-dom'
import { classNames } from './classNames'
import { useLayer } from './layers'
import styles from './Popover.module.css'

/** `anchor` is the place of the opening button in the window, null while closed. Give `toggle` to that button. */
export function usePopover() {
  const [anchor, setAnchor] = useState<DOMRect | null>(null)
  function toggle({ currentTarget }: MouseEvent<HTMLElement>) {
    setAnchor((open) => (open ? null : currentTarget.getBoundingClientRect()))
  }
  return { anchor, toggle, close: () => setAnchor(null) }
}

type PopoverProps = {
  anchor: DOMRect
  onClose: () => void
  /** The accessible name. */
  label: string
  width: number
  /** Which side it shares with the button. */
  align?: 'start' | 'end'
  children: ReactNode
}

export function Popover({ anchor, onClose, label, width, align, children }: PopoverProps) {
  return (
    <FloatingBox kind="popover" label={label} onClose={onClose} style={placeBeside(anchor, { width, gap: 6, align })}>
      {children}
    </FloatingBox>
  )
}

type PopoverItemProps = ComponentProps<'button'> & { isCurrent: boolean }

/** One of many things to choose from. */
export function PopoverItem({ isCurrent, className, ...attributes }: PopoverItemProps) {
  return (
    <button type="button" aria-current={isCurrent} className={classNames(styles.item, className)} {...attributes} />
  )
}

/** In place of a list that has nothing to choose from. */
export function PopoverNote({ children }: { children: ReactNode }) {
  return <p className={styles.empty}>{children}</p>
}

export const WINDOW_MARGIN = 8

/** The top left corner of a box under its button, kept between the window's sides. */
export function placeBelow(anchor: DOMRect, options: { width: number; gap: number; align?: 'start' | 'end' }) {
  const { width, gap, align = 'end' } = options
  const wanted = align === 'end' ? anchor.right - width : anchor.left
  const rightmost = window.innerWidth - width - WINDOW_MARGIN
  return { top: anchor.bottom + gap, left: Math.max(WINDOW_MARGIN, Math.min(wanted, rightmost)) }
}

const LEAST_ROOM_BELOW = 220

/** Where a box of any height can be seen: below its button or, with little room there and more above, above it. */
export function placeBeside(anchor: DOMRect, options: Parameters<typeof placeBelow>[1]): CSSProperties {
  const { top, left } = placeBelow(anchor, options)
  const { width, gap } = options
  const roomBelow = window.innerHeight - anchor.bottom
  const isAbove = roomBelow < LEAST_ROOM_BELOW && anchor.top > roomBelow
  const maxHeight = (isAbove ? anchor.top : roomBelow) - gap - WINDOW_MARGIN
  return { left, width, maxHeight, ...(isAbove ? { bottom: window.innerHeight - anchor.top + gap } : { top }) }
}

type FloatingBoxProps = {
  /** A popover closes on Escape and stays while the page scrolls; a menu does neither. */
  kind: 'popover' | 'menu'
  label: string
  onClose: () => void
  style: CSSProperties
  children: ReactNode
}

/** A box above the page. A click beside it closes it and reaches nothing else. */
export function FloatingBox({ kind, label, onClose, style, children }: FloatingBoxProps) {
  const box = useRef<HTMLDivElement>(null)
  useLayer(kind, box, kind === 'popover' ? onClose : () => {})
  const close = useEffectEvent(onClose)

  useEffect(() => {
    const handle = () => close()
    const events = kind === 'popover' ? ['resize'] : ['resize', 'scroll']
    // The page may have scrolled to bring the button into view: that event comes before the next frame.
    const start = requestAnimationFrame(() => {
      // A scroll event stays with its element: only the capture phase shows all of them.
      for (const name of events) window.addEventListener(name, handle, true)
    })
    return () => {
      cancelAnimationFrame(start)
      for (const name of events) window.removeEventListener(name, handle, true)
    }
  }, [kind])

  const role = kind === 'popover' ? 'dialog' : 'group'
  return createPortal(
    // Through the component tree a click would also reach the card or row that holds the button.
    // biome-ignore lint/a11y: it takes no click, it only ends them.
    <div className={styles[kind]} onClick={(event) => event.stopPropagation()}>
      {/* biome-ignore lint/a11y: the keyboard has Escape, or the button that opened the box. */}
      <div className={styles.catcher} onClick={onClose} />
      {/* biome-ignore lint/a11y/useAriaPropsSupportedByRole: both roles take a name. */}
      <div ref={box} role={role} aria-label={label} className={styles.box} style={style}>
        {children}
      </div>
    </div>,
    document.body,
  )
}
