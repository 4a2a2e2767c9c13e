// What a paper is, by its title: a party's own writing, a court's decision, a contract, a power of attorney.

import type { Told } from './paperPeople'

export type PaperKind = {
  kind: 'pleading' | 'decision' | 'power' | 'contract' | 'other'
  /** The court or the arbitration commission whose name stands at the head. */
  issuer: Told | null
}

const TITLES: [PaperKind['kind'], RegExp][] = [
  ['power', /^(?:特别)?授权委托书/],
  ['pleading', /^(?:民事|行政)?(?:起诉|反诉|上诉|答辩)状|^(?:劳动|劳动争议)?仲裁申请书/],
  ['decision', /(?:判决|裁定|调解|裁决)书$/],
  ['contract', /^[一-龥]{0,16}(?:合同|协议)书?(?:$|[（(合])|^(?:借条|借据|欠条|承诺书)$/],
]
/** Letters, lists and covering notes may stand before the title. */
const HEAD_LINES = 12

export function readPaperKind(text: string): PaperKind {
  const lines = text
    .split('\n')
    .map((line) => line.replace(/\s/g, ''))
    .filter(Boolean)
    .slice(0, HEAD_LINES)
  const [kind = 'other'] = TITLES.find(([, title]) => lines.some((line) => title.test(line))) ?? []
  const [, court] = /^[\s【]*([一-龥]{2,30}(?:人民法院|仲裁委员会))(?=[】\s]|$)/.exec(text) ?? []
  return { kind, issuer: court ? { value: court, offset: text.indexOf(court) } : null }
}
