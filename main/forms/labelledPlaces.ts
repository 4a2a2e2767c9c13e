// What stands behind the very words of the form's own label: 事故地点：…. So an older sheet of the same kind gives back all that
// was typed into it.

import type { FormSlot } from '../../shared/forms/formTypes'
import { splitSlotLabel } from '../../shared/forms/formTypes'
import { matchLawyerSlot } from '../../shared/forms/lawyerSlots'
import { escapeForPattern } from '../privacy/anyWord'
import type { Paper } from './casePlaces'
import type { PlacedFact } from './formMatching'

export function placeLabelled(slots: FormSlot[], { text, paperKind }: Paper): PlacedFact[] {
  // In a contract a clause goes on behind the first comma, in a complaint only another label ends it: ，收件人：…
  const end =
    paperKind.kind === 'pleading'
      ? '[\\n\\t]|[，,。；;][ \\u3000]*[^，,。；;：:\\s]{1,8}[：:]'
      : '[\\n\\t，,。；;]|[ \\u3000]{2}'
  return slots.flatMap((slot) => {
    const { group, field } = splitSlotLabel(slot.label)
    const isWord = slot.type === 'text' || slot.type === 'address'
    // An account behind the same words may be anybody's.
    if (!isWord || slot.asks || group === '' || matchLawyerSlot(slot.label)) return []
    const label = `(?:^|[\\n\\t]|[ \\u3000]{2})[\\d.、\\s]*${escapeForPattern(field)}[：:][ \\u3000]*`
    const found = Array.from(
      text.matchAll(new RegExp(`${label}([^\\n]+?)(?=${end}|$)`, 'g')),
      ({ index, 0: said, 1: value = '' }) => ({
        value: value.trim(),
        offset: index + said.length - value.length,
      }),
    )
    const [first] = found
    return first?.value && found.length === 1 ? [{ slot, ...first }] : []
  })
}
