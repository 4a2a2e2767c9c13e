// The dialog that the dialogs of all screens are built on. It never closes itself: whoever shows it decides what closing
// means, and usually stops drawing it.

import { X } from 'lucide-react'
import { type MouseEvent, type ReactNode, useEffect, useRef } from 'react'
import { createPortal } from 'react-dom'
import { IconButton } from './Button'
import { useLayer } from './layers'
import styles from './Modal.module.css'

type ModalProps = {
  title: string
  /** Called on Escape, on the close button and on a click beside the dialog. Without it only the dialog's own buttons end
   *  it: for what would be lost. */
  onClose?: () => void
  children: ReactNode
  /** The dialog's buttons, in a bar that does not scroll away. */
  footer?: ReactNode
  /** The largest width in pixels. */
  width?: number
}

export function Modal({ title, onClose, children, footer, width = 560 }: ModalProps) {
  const box = useRef<HTMLDivElement>(null)
  const close = onClose ?? (() => {})
  useLayer('dialog', box, close)
  useEffect(() => {
    const focused = document.activeElement
    // Some dialogs come by themselves: what is being typed elsewhere isn't meant for them.
    if (focused?.matches(FIELDS) || box.current?.contains(focused)) return
    const fields = box.current?.querySelectorAll<HTMLElement>(FIELDS) ?? []
    Array.from(fields)
      .find((field) => !field.matches(':disabled'))
      ?.focus()
  }, [])
  return (
    <Backdrop onClick={close}>
      <div
        ref={box}
        role="dialog"
        aria-modal="true"
        aria-label={title}
        className={styles.box}
        style={{ maxWidth: width }}
      >
        <div className={styles.header}>
          <h2>{title}</h2>
          {onClose && <IconButton icon={<X />} label="关闭" onClick={onClose} />}
        </div>
        <div className={styles.body}>{children}</div>
        {footer && <div className={styles.footer}>{footer}</div>}
      </div>
    </Backdrop>
  )
}

const FIELDS = 'input, select, textarea, [contenteditable="true"]'

type BackdropProps = { className?: string; onClick: () => void; children: ReactNode }

/** The dimmed page around a dialog. A drag that began inside, to select text, is no click beside it. */
export function Backdrop({ className = styles.backdrop, onClick, children }: BackdropProps) {
  const pressed = useRef<EventTarget | null>(null)
  function click(event: MouseEvent) {
    // Through the component tree a click would also reach the card or row that shows the dialog.
    event.stopPropagation()
    const isBeside = event.target === event.currentTarget
    if (isBeside && (pressed.current ?? event.target) === event.target) onClick()
  }
  return createPortal(
    // biome-ignore lint/a11y: the keyboard has Escape and the dialog's own buttons.
    <div className={className} onPointerDown={(event) => (pressed.current = event.target)} onClick={click}>
      {children}
    </div>,
    document.body,
  )
}
