// Parts of a page that scroll by themselves: left one chooses, in the middle one reads or writes, right is help. In the
// middle stands a `Sheet`.

import { PanelLeftClose, PanelLeftOpen } from 'lucide-react'
import {
  type ComponentProps,
  type CSSProperties,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  type PointerEvent as ReactPointerEvent,
  type RefObject,
  useState,
} from 'react'
import { IconButton } from './Button'
import { classNames } from './classNames'
import { findStopBefore } from './layers'
import styles from './Panes.module.css'

export function Panes({ className, ...attributes }: ComponentProps<'div'>) {
  // biome-ignore lint/a11y: it only leads the keyboard on.
  return <div className={classNames(styles.panes, className)} onKeyDown={leadBack} {...attributes} />
}

/** Shift+Tab leads back into a list at the row that is shown beside it, not at the last of hundreds. */
function leadBack(event: KeyboardEvent<HTMLElement>) {
  const { key, shiftKey, target, currentTarget: panes } = event
  // A dialog that a pane has opened lies elsewhere.
  if (key !== 'Tab' || !shiftKey || !(target instanceof Element) || !panes.contains(target)) return
  const list = findStopBefore(target, panes)?.closest(`.${styles.pane}`)
  const row = list?.querySelector('[aria-current]')
  const name = row?.matches('a, button') ? row : row?.querySelector('a, button')
  if (!(name instanceof HTMLElement) || list?.contains(target)) return
  event.preventDefault()
  name.focus()
}

type PaneProps = {
  /** The accessible name. */
  label: string
  /** `list`: in a narrow page it stands above the sheet. `rail`: there it folds away. `side`: stands on the right.
   *  `fixed`: the screen folds it itself. */
  kind: 'list' | 'rail' | 'side' | 'fixed'
  /** In pixels, for a pane that can be dragged. */
  width?: number
  /** Tools above what scrolls. */
  head?: ReactNode
  /** The part that scrolls. */
  bodyRef?: RefObject<HTMLDivElement | null>
  className?: string
  children: ReactNode
}

export function Pane({ label, kind, width, head, bodyRef, className, children }: PaneProps) {
  const [isUnfolded, setUnfolded] = useState(false)
  return (
    <>
      {kind === 'rail' && (
        <div className={styles.unfold}>
          <IconButton
            icon={isUnfolded ? <PanelLeftClose /> : <PanelLeftOpen />}
            label={isUnfolded ? `收起${label}` : `展开${label}`}
            isSmall
            onClick={() => setUnfolded(!isUnfolded)}
          />
        </div>
      )}
      <section
        aria-label={label}
        className={classNames(styles.pane, styles[kind], isUnfolded && styles.unfolded, className)}
        style={paneWidth(width)}
      >
        {head && <div className={styles.head}>{head}</div>}
        <div ref={bodyRef} className={styles.body}>
          {children}
        </div>
      </section>
    </>
  )
}

/** A page with panes below a head of its own. `isWide`: without a heading. */
export function PageFill({ isWide = false, children }: { isWide?: boolean; children: ReactNode }) {
  return <div className={classNames(styles.fill, isWide && styles.wide)}>{children}</div>
}

type SidePanelProps = {
  title: string
  icon?: ReactNode
  /** The accessible name, where it isn't the title. */
  label?: string
  /** What the panel speaks about: the article at hand. */
  context?: ReactNode
  /** Icon buttons at the end of its head. */
  actions?: ReactNode
  /** The part that scrolls. */
  bodyRef?: RefObject<HTMLDivElement | null>
  onBodyScroll?: () => void
  footer?: ReactNode
  /** In pixels. */
  width?: number
  ref?: RefObject<HTMLElement | null>
  className?: string
  style?: CSSProperties
  /** For a panel that is moved by its head. */
  onHeadPress?: (event: ReactPointerEvent<HTMLElement>) => void
  children: ReactNode
}

/** Help beside the work: notes of an article, a talk about a draft. */
export function SidePanel(props: SidePanelProps) {
  const {
    title,
    icon,
    label = title,
    context,
    actions,
    footer,
    width,
    ref,
    className,
    style,
    onHeadPress,
    children,
  } = props
  const { bodyRef, onBodyScroll } = props
  return (
    <aside
      ref={ref}
      aria-label={label}
      className={classNames(styles.pane, styles.side, styles.sidePanel, className)}
      style={{ ...paneWidth(width), ...style }}
    >
      <header className={styles.head} onPointerDown={onHeadPress}>
        {icon}
        <h2>{title}</h2>
        <small>{context}</small>
        {actions}
      </header>
      <div ref={bodyRef} className={styles.body} onScroll={onBodyScroll}>
        {children}
      </div>
      {footer && <footer className={styles.footer}>{footer}</footer>}
    </aside>
  )
}

type PaneDividerProps = {
  /** What a drag does. */
  label: string
  onResizeStart: (event: MouseEvent) => void
  /** What its button does, for a pane that folds away. */
  foldLabel?: string
  onFold?: () => void
}

/** Between a pane that can be dragged and its neighbour. */
export function PaneDivider({ label, onResizeStart, foldLabel, onFold }: PaneDividerProps) {
  return (
    // biome-ignore lint/a11y: the keyboard has the button.
    <div className={styles.divider} title={label} onMouseDown={onResizeStart}>
      {onFold && <button type="button" title={foldLabel} aria-label={foldLabel} onClick={onFold} />}
    </div>
  )
}

function paneWidth(width?: number): CSSProperties | undefined {
  return width === undefined ? undefined : ({ '--width': `${width}px` } as CSSProperties)
}
