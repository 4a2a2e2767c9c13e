// What the lawyer has written for the court before, word for word: the claims and reasons of an older complaint go into the
// complaint, and those of nothing else.

import type { FormSchema } from '../../shared/forms/formTypes'
import { escapeForPattern } from '../privacy/anyWord'
import type { PlacedFact } from './formMatching'

const TITLE = /起诉状|答辩状|上诉状|执行申请书/
/** Where the next part of such a document begins. */
const HEADING =
  '诉讼请求|上诉请求(?:事项)?|请求事项|申请事项|事实[与和及、](?:经过|理由)|答辩(?:意见|理由)|上诉理由|证据(?:和|清单|目录)|此\\s*致|具状人'

export function placeSections({ name, slots, blocks }: FormSchema, text: string): PlacedFact[] {
  const [title = ''] = TITLE.exec(name) ?? []
  const head = text.slice(0, 200).replace(/\s/g, '')
  if (title === '' || !head.includes(title)) return []
  // A sheet like this one goes on with its next row.
  const rows = blocks.flatMap((block) => /^[^：\n{]+/.exec(block.text)?.[0].trim() || [])
  const end = new RegExp(`\\n\\s*(?:${HEADING}|(?:${rows.map(escapeForPattern).join('|')})\\s*(?:[：:]|\\n|$))`)
  return slots.flatMap((slot) => {
    if (slot.asks?.of !== 'section') return []
    const found = new RegExp(`(?:^|\\n)\\s*(?:${slot.asks.names.join('|')})\\s*(?:[：:]|\\n)\\s*`).exec(text)
    if (!found) return []
    const offset = found.index + found[0].length
    const [value = ''] = text.slice(offset).split(end, 1)
    return value.trim() ? [{ slot, value: value.trim(), offset }] : []
  })
}
