// What a paper is, by its title: a party's own writing, a court's decision, a contract, a power of attorney.

import type { ExtractedValue } from '../../shared/documents/extraction'
import type { Told } from './paperPeople'

export type PaperKind = {
  kind: 'pleading' | 'decision' | 'power' | 'contract' | 'other'
  /** The court or the arbitration commission whose name stands at the head. */
  issuer: Told | null
  /** Of two papers the later counts. What has no date was printed for the case; a contract without one is old. */
  date: string
}

/** People also write 民事诉状 and 民事起诉书. An indictment is a mere 起诉书. */
export const COMPLAINT_TITLE = /起诉状|(?:民事|^)诉状|民事起诉书/

const TITLES: [PaperKind['kind'], RegExp][] = [
  ['power', /授权委托书(?:$|[（(])/],
  [
    'pleading',
    /^[一-龥]{0,8}(?:起诉|反诉|上诉|答辩|民事诉)状(?:副本|$|[（(])|^(?:诉状|民事起诉书|[一-龥]{0,4}仲裁申请书)$/,
  ],
  ['decision', /(?:判决|裁定|调解|裁决)书$/],
  [
    'contract',
    /^[一-龥]{0,16}(?:合同|协议)书?(?:$|[（(合])|^(?:借条|借据|欠条|承诺书)$|^[一-龥]{0,8}(?:对账|结算)[单函书]$/,
  ],
]
/** Letters, lists and covering notes may stand before the title. */
const HEAD_LINES = 12

export function readPaperKind(text: string, extracted: ExtractedValue[]): PaperKind {
  const lines = text
    .split('\n')
    .map((line) => line.replace(/\s/g, ''))
    .filter(Boolean)
    .slice(0, HEAD_LINES)
  const [kind = 'other'] = TITLES.find(([, title]) => lines.some((line) => title.test(line))) ?? []
  const [, court] = /^[\s【]*([一-龥]{2,30}(?:人民法院|仲裁委员会))(?=[】\s]|$)/.exec(text) ?? []
  const issuer = court ? { value: court, offset: text.indexOf(court) } : null
  const days = extracted.filter((fact) => fact.field === 'date' && isOwnDay(text, fact))
  return { kind, issuer, date: days.at(-1)?.value ?? (kind === 'contract' ? '' : '9999') }
}

/** No birthday, and no end of a time: 有效期限2015.06.01-2035.06.01. */
function isOwnDay(text: string, { sourceOffset, sourceText = '' }: ExtractedValue): boolean {
  const before = text.slice(Math.max(0, sourceOffset - 8), sourceOffset)
  const behind = text.slice(sourceOffset + sourceText.length).slice(0, 4)
  return !/(?:[-—~～至到自从]|出生|日期)[：:\s]*$/.test(before) && !/^\s*(?:[-—~～至到起前]|出?生)/.test(behind)
}
