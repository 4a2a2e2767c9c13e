// A section that the model wrote: read, changed by hand, written anew, or rewritten where something is selected.

import { Pencil, RefreshCw, Undo2 } from 'lucide-react'
import { type KeyboardEvent, type MouseEvent, useRef, useState } from 'react'
import type { ResolvedSlot } from '../../../shared/drafts/draftSlots'
import type { AiSlot } from '../../../shared/drafts/draftTemplate'
import { isRewritableSelection } from '../../../shared/drafts/rewritePrompts'
import { Badge } from '../../ui/Badge'
import { IconButton } from '../../ui/Button'
import { HoverActions } from '../../ui/Rows'
import { useAction } from '../../ui/useAction'
import { useDrafts } from '../draftStore'
import { openField, revertSection } from '../editDraft'
import { startRewrite, useRewriteJobs } from '../rewriteJobs'
import { DraftText } from './DraftText'
import { FieldEditor } from './FieldEditor'
import { findPressedGap } from './gaps'
import { RewritePreviewCard } from './RewritePreviewCard'
import { RewriteToolbar, type SelectionAnchor } from './RewriteToolbar'
import styles from './document.module.css'

type DraftAiSectionProps = {
  slot: AiSlot
  item: ResolvedSlot
  docTitle: string
  /** The draft is still being written. */
  isLocked: boolean
  isBeingWritten: boolean
  /** Absent while the case folder is gone. */
  onRegenerate?: () => Promise<void>
}

export function DraftAiSection(props: DraftAiSectionProps) {
  const { slot, item, docTitle, isLocked, isBeingWritten, onRegenerate } = props
  const { id, title } = slot
  const typed = useDrafts((state) => state.fields[id]?.typed)
  const job = useRewriteJobs((jobs) => jobs[id])
  const textBox = useRef<HTMLDivElement>(null)
  const [anchor, setAnchor] = useState<SelectionAnchor | null>(null)
  const [regenerate, isPreparing] = useAction(
    async () => onRegenerate?.(),
    '没有读到案件夹里的材料，这一段没有重新生成。请再试一次',
  )
  function pressGap(event: MouseEvent | KeyboardEvent): void {
    // Who marks words across a gap doesn't press it.
    const isPress = 'key' in event ? ['Enter', ' '].includes(event.key) : getSelection()?.isCollapsed !== false
    const gap = isPress && !isLocked && textBox.current && findPressedGap(event.target, textBox.current)
    if (!gap) return
    // The blank would scroll the page, or be typed.
    event.preventDefault()
    openField(id, gap)
  }
  const readAnchor = () => !isLocked && !item.isPending && setAnchor(readSelection(textBox.current))

  return (
    <section className={styles.section} data-hover data-slot={id}>
      {typed === undefined ? (
        // biome-ignore lint/a11y/noStaticElementInteractions: it watches the selection, and the gaps are buttons.
        <div ref={textBox} onMouseUp={readAnchor} onKeyUp={readAnchor} onClick={pressGap} onKeyDown={pressGap}>
          <DraftText text={item.text} isStreaming={isBeingWritten && !item.isPending} canFillGaps={!isLocked} />
        </div>
      ) : (
        <SectionEditor slot={slot} typed={typed} />
      )}
      {item.isEdited && typed === undefined && <Badge className={styles.mark}>已修改</Badge>}
      {!isLocked && typed === undefined && (
        <HoverActions className={styles.tools}>
          {onRegenerate && (
            <IconButton
              icon={<RefreshCw />}
              label={`重新生成「${title}」`}
              isSmall
              isDisabled={isPreparing}
              onClick={() => void regenerate()}
            />
          )}
          {item.isEdited && (
            <IconButton icon={<Undo2 />} label="还原为 AI 原文" isSmall onClick={() => void revertSection(id, title)} />
          )}
          <IconButton icon={<Pencil />} label={`修改「${title}」`} isSmall onClick={() => openField(id)} />
        </HoverActions>
      )}
      {anchor && !isLocked && typed === undefined && (
        <RewriteToolbar
          label={`改写「${title}」中选中的文字`}
          anchor={anchor}
          onClose={() => setAnchor(null)}
          onRewrite={(action, instruction) => {
            startRewrite({ docTitle, slot, selection: anchor, action, instruction })
            setAnchor(null)
            getSelection()?.removeAllRanges()
          }}
        />
      )}
      {job && <RewritePreviewCard sectionId={id} job={job} />}
    </section>
  )
}

/** Null for a selection that can't be rewritten. */
function readSelection(box: HTMLElement | null): SelectionAnchor | null {
  const selection = getSelection()
  const text = selection?.toString().trim() ?? ''
  if (!box || !selection || selection.rangeCount === 0 || !isRewritableSelection(text)) return null
  const range = selection.getRangeAt(0)
  if (!box.contains(range.commonAncestorContainer)) return null
  const before = document.createRange()
  before.setStart(box, 0)
  before.setEnd(range.startContainer, range.startOffset)
  const [place, selected] = [box.getBoundingClientRect(), range.getBoundingClientRect()]
  return {
    text,
    before: before.toString(),
    x: selected.left + selected.width / 2 - place.left,
    y: selected.bottom - place.top,
    width: place.width,
  }
}

function SectionEditor({ slot: { id, title }, typed }: { slot: AiSlot; typed: string }) {
  const [lineCount] = useState(() => typed.split('\n').length)
  return <FieldEditor slotId={id} caption={title} typed={typed} rows={Math.min(Math.max(lineCount + 2, 6), 22)} />
}
