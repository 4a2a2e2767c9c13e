// A citation that leads to its article, with a card that shows the article's text while the pointer or the focus is on it.

import { type KeyboardEvent, type MouseEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { isCurrentLawStatus } from '../../shared/library/lawStatus'
import type { ResolvedLawRef } from '../../shared/library/search'
import { useOpenRoute } from '../base/useOpenRoute'
import { Hint } from '../ui/arrangement'
import { Badge } from '../ui/Badge'
import { Button } from '../ui/Button'
import { classNames } from '../ui/classNames'
import { isSelecting } from '../ui/isSelecting'
import { LawRef } from '../ui/LawRef'
import { placeBeside } from '../ui/Popover'
import { lawStatusLabel, lawStatusTone } from './lawStatus'
import styles from './LawRefLink.module.css'

const LAW_REF_HOVER_DELAY_MS = 220
const LAW_REF_HIDE_DELAY_MS = 140
const LAW_REF_CARD_WIDTH = 360

export function lawRefTargetPath({ articleId, lawId }: ResolvedLawRef): string {
  return articleId ? `/article/${articleId}` : `/law/${lawId}`
}

type LawRefLinkProps = {
  target: ResolvedLawRef
  /** In place of going there. */
  onOpen?: (target: ResolvedLawRef) => void
  isBlue?: boolean
  /** Lies within something to press, and may be cut off. */
  isExcerpt?: boolean
  className?: string
  children: ReactNode
}

export function LawRefLink({ target, onOpen, isBlue, isExcerpt = false, className, children }: LawRefLinkProps) {
  const openRoute = useOpenRoute()
  const link = useRef<HTMLAnchorElement>(null)
  const card = useRef<HTMLDivElement>(null)
  const timer = useRef<number>(undefined)
  const [anchor, setAnchor] = useState<DOMRect | null>(null)
  const isLaw = target.text === undefined
  // A model cites what it once read: blue alone would vouch for repealed law.
  const outdated = isBlue && !isCurrentLawStatus(target.status) ? lawStatusLabel(target.status) : undefined

  useEffect(() => () => clearTimeout(timer.current), [])
  function show(delayMs: number) {
    clearTimeout(timer.current)
    timer.current = window.setTimeout(() => setAnchor(link.current?.getBoundingClientRect() ?? null), delayMs)
  }
  function hide(delayMs: number) {
    clearTimeout(timer.current)
    timer.current = window.setTimeout(() => setAnchor(null), delayMs)
  }

  function open() {
    clearTimeout(timer.current)
    setAnchor(null)
    if (onOpen) onOpen(target)
    else openRoute(lawRefTargetPath(target))
  }
  function click(event: MouseEvent) {
    event.stopPropagation() // The article or card around it is something else to press.
    if (!isSelecting()) open()
  }
  function press(event: KeyboardEvent) {
    if (event.key === 'Enter') {
      event.preventDefault()
      open()
    } else if (event.key === 'Tab' && !event.shiftKey && card.current) {
      // The card stands at the end of the page, and goes when the focus leaves its link.
      event.preventDefault()
      card.current.querySelector('button')?.focus()
    }
  }

  return (
    <>
      {/* An address would make it something to drag, in which no selection can begin. */}
      <LawRef
        ref={link}
        role="link"
        tabIndex={isExcerpt ? -1 : 0}
        isBlue={isBlue}
        className={classNames(isExcerpt && styles.above, outdated && styles.outdated, className)}
        data-status={outdated}
        title={isLaw ? `打开《${target.resolvedLawTitle}》` : undefined}
        onClick={click}
        onKeyDown={press}
        onPointerEnter={() => !isLaw && show(LAW_REF_HOVER_DELAY_MS)}
        onPointerLeave={() => hide(LAW_REF_HIDE_DELAY_MS)}
        // A press of the mouse focuses too, and so does a dialog that gives the focus back.
        onFocus={(event) => event.currentTarget.matches(':focus-visible') && show(0)}
        onBlur={(event) => !card.current?.contains(event.relatedTarget) && hide(0)}
      >
        {children}
      </LawRef>
      {anchor && (
        <LawRefCard
          ref={card}
          {...{ target, anchor }}
          onEnter={() => clearTimeout(timer.current)}
          onLeave={() => hide(LAW_REF_HIDE_DELAY_MS)}
          onClose={() => {
            link.current?.focus()
            // After the focus, which shows the card.
            hide(0)
          }}
          onOpen={open}
        />
      )}
    </>
  )
}

type LawRefCardProps = {
  ref: React.RefObject<HTMLDivElement | null>
  target: ResolvedLawRef
  /** The link's place in the window. */
  anchor: DOMRect
  onEnter: () => void
  onLeave: () => void
  onClose: () => void
  onOpen: () => void
}

function LawRefCard({ ref, target, anchor, onEnter, onLeave, onClose, onOpen }: LawRefCardProps) {
  const { resolvedLawTitle, displayNumber = '', text, status } = target
  function openBeside() {
    onClose()
    void kestrane.openReferenceWindow(lawRefTargetPath(target))
  }
  function press(event: KeyboardEvent) {
    const buttons = [...event.currentTarget.querySelectorAll('button')]
    const isLeaving = event.key === 'Tab' && event.target === buttons.at(event.shiftKey ? 0 : -1)
    if (event.key !== 'Escape' && !isLeaving) return
    // A Tab that goes on does so from the link: behind the card the page ends.
    if (event.shiftKey) event.preventDefault()
    if (event.key === 'Escape') event.stopPropagation()
    onClose()
  }
  return createPortal(
    // Through the component tree these would also reach the article that holds the link.
    // biome-ignore lint/a11y/noStaticElementInteractions: it takes no click, it only ends them.
    <div
      ref={ref}
      className={styles.card}
      style={placeBeside(anchor, { width: LAW_REF_CARD_WIDTH, gap: 8, align: 'start' })}
      onPointerEnter={onEnter}
      onPointerLeave={onLeave}
      onBlur={(event) => !event.currentTarget.contains(event.relatedTarget) && onLeave()}
      onClick={(event) => event.stopPropagation()}
      onKeyDown={press}
    >
      <h3>
        《{resolvedLawTitle}》{displayNumber}
        {!isCurrentLawStatus(status) && <Badge tone={lawStatusTone(status)}>{lawStatusLabel(status)}</Badge>}
      </h3>
      {text && <p>{text}</p>}
      <AgeHint target={target} />
      <footer>
        <Button isSmall onClick={onOpen}>
          打开法条全文
        </Button>
        <Button isSmall variant="quiet" onClick={openBeside}>
          在新窗口打开
        </Button>
      </footer>
    </div>,
    document.body,
  )
}

/** Tells that the law was renewed after the text that cites it. */
export function AgeHint({ target: { isYounger, presentNumber } }: { target: ResolvedLawRef }) {
  if (isYounger) return <Hint>引用时的条号，现行条号可能不同</Hint>
  if (presentNumber === undefined) return null
  return <Hint>引用时的文本，{presentNumber ? `现行文本见${presentNumber}` : '后来删除、并入别条或整条改写'}</Hint>
}
