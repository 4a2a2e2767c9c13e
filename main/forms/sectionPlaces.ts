// What the lawyer has written for the court before, word for word: the claims and reasons of an older complaint go into the
// complaint, and those of nothing else.

import { type FormSchema, splitSlotLabel } from '../../shared/forms/formTypes'
import { escapeForPattern } from '../privacy/anyWord'
import type { PlacedFact } from './formMatching'
import { COMPLAINT_TITLE } from './paperKind'

/** Of the form, and of a paper of its kind. */
const TITLES = [
  { form: /起诉状/, paper: COMPLAINT_TITLE },
  { form: /答辩状/, paper: /答辩状/ },
  { form: /上诉状/, paper: /上诉状/ },
  { form: /执行申请书/, paper: /执行申请书/ },
]
/** Where the next part of such a document begins. */
const HEADING = spread(
  '诉讼请求|上诉请求(?:事项)?|请求事项|申请事项|事实[与和及、](?:经过|理由)|答辩(?:意见|理由)|上诉理由|证据(?:[与和及]|清单|目录)|此致|具状人',
)
/** 二、事实与理由: a heading may have a number, and then it stands alone. 1. 证据不足，… is an item. */
const NUMBER = '[（(]?[一二三四五六七八九十\\d]{1,3}[）)、.．]\\s*'
const END = `(?:${HEADING})|${NUMBER}(?:${HEADING})[^\\n，。；]{0,8}(?:\\n|$)`

/** 诉 讼 请 求 is the same heading. */
function spread(heading: string): string {
  return heading.replace(/\[[^\]]+\]|[一-龥]/g, '$&[^\\S\\n]*')
}

export function placeSections({ name, slots, blocks }: FormSchema, text: string): PlacedFact[] {
  const title = TITLES.find(({ form }) => form.test(name))
  if (!title?.paper.test(text.slice(0, 200).replace(/\s/g, ''))) return []
  const rows = blocks.flatMap((block) => /^[^：\n{]+/.exec(block.text)?.[0].trim() || [])
  return slots.flatMap((slot) => {
    const { asks, blockIndex } = slot
    if (asks?.of !== 'section') return []
    // A sheet like this one goes on with the next field, or the next row.
    const fields = slots.flatMap((other) => (other.blockIndex === blockIndex ? splitSlotLabel(other.label).field : []))
    const labels = [...rows, ...fields].map(escapeForPattern).join('|')
    const end = new RegExp(`\\n\\s*(?:${END}|(?:${labels})\\s*(?:[：:]|\\n|$))`)
    const parts = asks.names.flatMap((heading) => {
      const found = new RegExp(`(?:^|\\n)\\s*(?:${NUMBER})?${spread(heading)}\\s*(?:[：:]|\\n)\\s*`).exec(text)
      const offset = found ? found.index + found[0].length : text.length
      const [value = ''] = text.slice(offset).split(end, 1)
      return value.trim() ? [{ value: value.trim(), offset }] : []
    })
    // A defence may give its answer and its reasons apart.
    const [first] = parts.sort((one, other) => one.offset - other.offset)
    return first ? [{ slot, value: parts.map(({ value }) => value).join('\n'), offset: first.offset }] : []
  })
}
