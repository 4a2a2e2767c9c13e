// A sheet that was made from the very form gives back all that was filled in: its own words stand there in their order, and each
// value between two of them.

import { type FormSchema, type FormSlot, SLOT_MARKER } from '../../shared/forms/formTypes'
import { matchLawyerSlot } from '../../shared/forms/lawyerSlots'
import { escapeForPattern } from '../privacy/anyWord'
import type { PlacedFact } from './formMatching'

/** Null for any other text. */
export function placeSheet({ slots, blocks }: FormSchema, text: string): PlacedFact[] | null {
  // Between the form's words stand the keys of its fields.
  const pieces = blocks
    .map((block) => block.text)
    .join('\n')
    .split(new RegExp(SLOT_MARKER.source))
  const ends: { key: string; offset: number; value: string }[] = []
  let offset = 0
  for (let index = 0; index < pieces.length; index += 2) {
    const found = findWords(text, pieces[index] ?? '', offset)
    if (!found) return null
    const key = pieces[index - 1]
    if (key) ends.push({ key, offset, value: text.slice(offset, found.start).trim() })
    offset = found.end
  }
  return ends.flatMap(({ key, value, ...place }) => {
    const slot = slots.find((other) => other.key === key)
    const told = slot && isTypedIn(slot) ? readValue(slot, value) : ''
    return slot && told ? [{ slot, value: told, ...place }] : []
  })
}

/** What no other rule reads. An account may be anybody's. */
function isTypedIn({ asks, label, type }: FormSlot): boolean {
  const isWord = ['text', 'address', 'longText', 'enum'].includes(type)
  return isWord && (!asks || asks.of === 'section' || asks.of === 'others') && !matchLawyerSlot(label)
}

/** Empty where only the form's own line stands. */
function readValue({ options, blank = '' }: FormSlot, value: string): string {
  if (options) return options.find((option) => value.includes(`${option}☑`)) ?? ''
  return value === blank.trim() ? '' : value
}

/** Cells and lines part them in other places than in the schema. */
function findWords(text: string, words: string, from: number): { start: number; end: number } | null {
  const signs = Array.from(words.replace(/[\s：:]/g, ''), escapeForPattern)
  if (signs.length === 0) return { start: text.length, end: text.length }
  const pattern = new RegExp(`(?:^|\\s)${signs.join('[\\s：:]*')}[：:\\s]*`, 'g')
  pattern.lastIndex = Math.max(from - 1, 0)
  const found = pattern.exec(text)
  return found && { start: Math.max(found.index, from), end: found.index + found[0].length }
}
