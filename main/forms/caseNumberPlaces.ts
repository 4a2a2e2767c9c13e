// The case number that a form asks for. Documents cite those of other cases too, so only the document's own counts, or the
// one judgment of which it speaks.

import type { ExtractedValue } from '../../shared/documents/extraction'
import type { FormSchema, FormSlot } from '../../shared/forms/formTypes'
import { isLabelled } from './factContext'
import type { PlacedFact } from './formMatching'

export function placeCaseNumbers({ slots }: FormSchema, text: string, extracted: ExtractedValue[]): PlacedFact[] {
  const numbers = extracted.filter(({ field, value }) => field === 'caseNumber' && IS_OF_COURT.test(value))
  return slots.flatMap((slot) => {
    const wanted = slot.type === 'caseNumber' ? findWanted(slot, text, numbers) : []
    const [first] = wanted
    return first && wanted.every(({ value }) => value === first.value) ? [{ slot, fact: first }] : []
  })
}

function findWanted({ label }: FormSlot, text: string, numbers: ExtractedValue[]): ExtractedValue[] {
  const labelled = numbers.filter(({ sourceOffset }) => isLabelled(label, text.slice(0, sourceOffset).slice(-40)))
  if (labelled.length > 0) return labelled
  const own = numbers.filter((fact) => isHeading(text, fact))
  const decision = HEADING_OF_DECISION.exec(text)?.[0].replace(/\s/g, '')
  const judgment = label.includes('原审') ? APPEALED : label.includes('依据') ? ENFORCED : null
  // What a court has decided is no longer defended.
  if (!judgment) return decision ? [] : own
  if (decision) return own.filter(({ value }) => judgment.test(value + decision))
  // Against what is appealed nothing can be enforced yet.
  if (judgment === ENFORCED && /不服|上诉人/.test(text)) return []
  return numbers.filter((fact) => judgment.test(readCitation(text, fact)))
}

/** Letters of law firms are numbered alike. */
const IS_OF_COURT = /[民刑行执]/
const HEADING_OF_DECISION = /^.*(?:判\s*决|裁\s*定|调\s*解)\s*书\s*$/m
/** A number with the kind of decision that bears it: the first instance decided what is appealed against. */
const APPEALED = /初.*(?:判决|裁定)/
const ENFORCED = /[初终].*(?:判决|调解)/

/** （2023）京0105民初1234号民事判决 */
function readCitation(text: string, { sourceOffset, sourceText = '' }: ExtractedValue): string {
  return text.slice(sourceOffset, sourceOffset + sourceText.length + 6)
}

/** It stands in a line of its own, or as the document's 案号. */
function isHeading(text: string, { sourceOffset, sourceText = '' }: ExtractedValue): boolean {
  const before = text.slice(0, sourceOffset).split('\n').at(-1) ?? ''
  const [behind = ''] = text.slice(sourceOffset + sourceText.length).split('\n', 1)
  return /^\s*案号[：:\s]*$/.test(before) || (before.trim() === '' && behind.trim() === '')
}
