// How a finished draft becomes a template of the lawyer's own.

import type { DraftEdits } from './draftSlots'
import { aiSlotsOf, type DraftSlot, type DraftTemplate } from './draftTemplate'

type DeriveOptions = { base: DraftTemplate; edits: DraftEdits; title: string; freezeSectionIds?: readonly string[] }

/** The structure of a draft for the next case. Only the text of the frozen sections goes along, and no blank's value. */
export function deriveTemplate({ base, edits, title, freezeSectionIds = [] }: DeriveOptions): DraftTemplate {
  const slots = base.slots.map((slot): DraftSlot => {
    const text = slot.kind === 'ai' && freezeSectionIds.includes(slot.id) ? edits.sections[slot.id]?.trim() : ''
    return text ? { kind: 'fixed', text } : { ...slot }
  })
  return { ...base, title: title.trim() || base.title, slots }
}

export type FreezableSection = { id: string; title: string; text: string }

export function freezableSections(base: DraftTemplate, edits: DraftEdits): FreezableSection[] {
  return aiSlotsOf(base)
    .map(({ id, title }) => ({ id, title, text: edits.sections[id]?.trim() ?? '' }))
    .filter(({ text }) => text)
}

/** Whether a text to be frozen seems to tell of this case: it holds a figure, or a name or value of the case. */
export function tellsOfCase(text: string, edits: DraftEdits, names: readonly string[]): boolean {
  const values = Object.values(edits.blanks ?? {}).flatMap((value) => value.split(/[\s，。；：、,;:（）()]+/))
  const hasFigure = /[\d０-９]/.test(text.replace(/^\s*\d+[.、]/gm, ''))
  return hasFigure || [...names, ...values].some((word) => word.length > 1 && text.includes(word))
}
