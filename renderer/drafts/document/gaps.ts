// From gap to gap through a draft. Blanks and sections mark theirs alike, and the place that holds them.

import { flushSync } from 'react-dom'
import { countGaps, resolveSlots } from '../../../shared/drafts/draftSlots'
import { useDrafts } from '../draftStore'

/** The gap of a section's text that was pressed, and which it is of those that read alike. */
export function findPressedGap(pressed: EventTarget, section: HTMLElement): { text: string; order: number } | null {
  const gap = pressed instanceof Element ? pressed.closest('[data-gap]') : null
  if (!gap) return null
  const alike = [...section.querySelectorAll('[data-gap]')].filter((other) => other.textContent === gap.textContent)
  return { text: gap.textContent, order: alike.indexOf(gap) }
}

/** `save` closes the editor of a place. If it has filled a gap, the next one from there on gets the focus. */
export function saveAndGoOn(slotId: string, save: () => void): void {
  const before = countOpenGaps()
  flushSync(save)
  if (countOpenGaps() >= before) return
  const place = document.querySelector(`[data-slot="${slotId}"]`)
  const gaps = [...document.querySelectorAll<HTMLElement>('[data-slot] [data-gap]')]
  const isFromHereOn = (gap: HTMLElement) =>
    place?.contains(gap) || (place?.compareDocumentPosition(gap) ?? 0) & Node.DOCUMENT_POSITION_FOLLOWING
  gaps.find(isFromHereOn)?.focus()
}

function countOpenGaps(): number {
  const content = useDrafts.getState().draft?.content
  return content?.kind === 'slots' ? countGaps(resolveSlots(content.template, content.edits)) : 0
}
