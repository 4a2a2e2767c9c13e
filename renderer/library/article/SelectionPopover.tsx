// What can be done with a selected passage: copy, highlight, note, search, relate it.

import { Copy, GripVertical, Highlighter, Link2, MessageCircleQuestionMark, NotebookPen, Search } from 'lucide-react'
import {
  type CSSProperties,
  type PointerEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { createPortal } from 'react-dom'
import { clipExcerpt } from '../../../shared/base/clipText'
import { Button } from '../../ui/Button'
import { useLayer } from '../../ui/layers'
import { WINDOW_MARGIN } from '../../ui/Popover'
import { HIGHLIGHT_COLORS } from './highlightColors'
import type { SelectionCapture } from './selection'
import styles from './SelectionPopover.module.css'

type SelectionPopoverProps = {
  capture: SelectionCapture
  /** Of the next highlight. */
  color: string
  onColorChange: (color: string) => void
  onClose: () => void
  onPressBeside: () => void
  onCopy: () => void
  onHighlight: (color: string) => void
  onInterpret: () => void
  onSearch: () => void
  onRelate: () => void
  isNoteOpen: boolean
  onToggleNote: () => void
  /** The quick note, while it is open. */
  children?: ReactNode
}

export function SelectionPopover(props: SelectionPopoverProps) {
  const {
    capture,
    color,
    onClose,
    onPressBeside,
    onCopy,
    onHighlight,
    onInterpret,
    onSearch,
    onRelate,
    isNoteOpen,
    onToggleNote,
    children,
  } = props
  const box = useRef<HTMLDivElement>(null)
  // An article's number and its chapter can't be marked.
  const isInText = capture.startOffset >= 0
  const { style, startDrag } = useDraggedPlace(capture, box)
  useLayer('popover', box, isNoteOpen ? onToggleNote : onClose)
  const pressBeside = useEffectEvent(({ target }: Event) => {
    if (!box.current?.contains(target as Node)) onPressBeside()
  })
  useEffect(() => {
    const listen = (event: Event) => pressBeside(event)
    window.addEventListener('pointerdown', listen, true)
    return () => window.removeEventListener('pointerdown', listen, true)
  }, [])

  return createPortal(
    <div ref={box} role="dialog" aria-label="所选文字" className={styles.popover} style={style}>
      <div className={styles.bar}>
        <span className={styles.grip} title="拖动移动浮层" onPointerDown={startDrag}>
          <GripVertical />
        </span>
        <Button variant="quiet" isSmall title="复制" onClick={onCopy}>
          <Copy />
          复制
        </Button>
        {isInText && (
          <Button variant="quiet" isSmall aria-label="高亮" onClick={() => onHighlight(color)}>
            <Highlighter style={{ color }} />
            高亮
          </Button>
        )}
        <Button variant="quiet" isSmall title="笔记" aria-pressed={isNoteOpen} onClick={onToggleNote}>
          <NotebookPen />
          笔记
        </Button>
        <Button variant="quiet" isSmall title="让 AI 解读这一句" onClick={onInterpret}>
          <MessageCircleQuestionMark />
          解读
        </Button>
        <Button variant="quiet" isSmall title="查询" onClick={onSearch}>
          <Search />
          查询
        </Button>
        <Button variant="quiet" isSmall title="关联法条" onClick={onRelate}>
          <Link2 />
          关联
        </Button>
      </div>
      {isNoteOpen ? (
        <>
          <q onPointerDown={startDrag}>{clipExcerpt(capture.text, 40)}</q>
          {children}
        </>
      ) : (
        isInText && <ColorRow {...props} />
      )}
    </div>,
    document.body,
  )
}

function ColorRow({ color, onColorChange, onHighlight }: SelectionPopoverProps) {
  function take(value: string) {
    onColorChange(value)
    onHighlight(value)
  }
  return (
    <fieldset aria-label="高亮颜色" className={styles.colors}>
      {HIGHLIGHT_COLORS.map(({ name, value }) => (
        <button
          key={value}
          type="button"
          title={`${name}高亮`}
          aria-pressed={value === color}
          style={{ '--mark': value } as CSSProperties}
          onClick={() => take(value)}
        />
      ))}
      <input
        type="color"
        title="自定义颜色"
        aria-label="自定义高亮颜色"
        value={color}
        onChange={(event) => onColorChange(event.target.value)}
      />
    </fieldset>
  )
}

/** Its middle stands under the selection, as far as the window allows, until it is dragged elsewhere. */
function useDraggedPlace({ x, y }: SelectionCapture, box: RefObject<HTMLElement | null>) {
  const [by, setBy] = useState({ x: 0, y: 0 })
  const [height, setHeight] = useState(0)
  useLayoutEffect(() => {
    const measure = () => setHeight(box.current?.offsetHeight ?? 0)
    measure()
    // A quick note grows with its words, and the button that saves it stands below them.
    const observer = new ResizeObserver(measure)
    if (box.current) observer.observe(box.current)
    return () => observer.disconnect()
  }, [box])
  function startDrag(event: PointerEvent) {
    event.preventDefault()
    const start = { x: event.clientX - by.x, y: event.clientY - by.y }
    const follow = (move: globalThis.PointerEvent) => setBy({ x: move.clientX - start.x, y: move.clientY - start.y })
    window.addEventListener('pointermove', follow)
    window.addEventListener('pointerup', () => window.removeEventListener('pointermove', follow), { once: true })
  }
  const top = Math.max(Math.min(y + by.y, window.innerHeight - height - WINDOW_MARGIN), WINDOW_MARGIN)
  return { style: { '--x': `${x + by.x}px`, top } as CSSProperties, startDrag }
}
