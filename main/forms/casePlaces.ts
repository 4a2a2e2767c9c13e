// The number, the cause and the court for which a form asks. Papers cite those of other cases too, so only the paper's own
// count, or those of the one judgment of which it speaks.

import type { ExtractedValue } from '../../shared/documents/extraction'
import type { Asked } from '../../shared/forms/asked'
import type { FormSlot } from '../../shared/forms/formTypes'
import { isLabelled } from './factContext'
import type { PlacedFact } from './formMatching'
import type { PaperKind } from './paperKind'
import type { Told } from './paperPeople'

type CaseFact = Extract<Asked, { of: 'case' }>
/** `names` are those of all whom the paper names. */
export type Paper = { text: string; extracted: ExtractedValue[]; paperKind: PaperKind; names: string[] }

export function placeCaseFacts(slots: FormSlot[], paper: Paper): PlacedFact[] {
  // A complaint begins its case, whatever a court has sent before.
  const isPending = slots.some(({ asks }) => asks?.of === 'case' && asks.fact === 'number')
  const withoutIssuer = { ...paper, paperKind: { ...paper.paperKind, issuer: null } }
  return slots.flatMap((slot) => {
    if (slot.asks?.of !== 'case') return []
    const found = findFact(slot, slot.asks, isPending || slot.asks.which === 'arbitrated' ? paper : withoutIssuer)
    const [first] = found
    return first && found.every(({ value }) => value === first.value) ? [{ slot, ...first }] : []
  })
}

function findFact({ label }: FormSlot, { fact, which }: CaseFact, paper: Paper): Told[] {
  if (fact === 'cause') return findCause(paper)
  if (fact === 'court' && which !== 'appealed' && which !== 'enforced') return findCourt(which, paper)
  if (which === 'arbitrated') return findAll(paper.text, AWARD_NUMBER)
  const numbers = paper.extracted.filter(({ field, value }) => field === 'caseNumber' && IS_OF_COURT.test(value))
  const labelled = numbers.filter(({ sourceOffset }) => isLabelled(label, paper.text.slice(0, sourceOffset).slice(-40)))
  const found = labelled.length > 0 ? labelled : findNumbers(which, numbers, paper)
  // A ruling that ends the appeal is not what is enforced.
  if (fact === 'court') return found.length > 0 ? findCourt(which, paper) : []
  return found.map(({ value, sourceOffset }) => ({ value, offset: sourceOffset }))
}

/** Letters of law firms are numbered alike. */
const IS_OF_COURT = /[民刑行执]/
/** 京劳人仲字〔2026〕第12号, in a line of its own. */
const AWARD_NUMBER = /(?:^|\n)\s*([一-龥]{2,12}字?[〔[（(]\d{4}[〕\]）)]第?\d+号)(?=\s*(?:\n|$))/g
/** A number with the kind of decision that bears it: the first instance decided what is appealed against. */
const DECISIONS = { appealed: /初.*(?:判决|裁定)/, enforced: /[初终].*(?:判决|调解)/ }

function findNumbers(
  which: Exclude<CaseFact['which'], 'arbitrated'>,
  numbers: ExtractedValue[],
  paper: Paper,
): ExtractedValue[] {
  const { text, paperKind } = paper
  const isDecision = paperKind.kind === 'decision'
  const own = numbers.filter((fact) => isHeading(paper, fact))
  if (which === 'own' || which === 'above') {
    // What a court has decided is no longer defended. A court's notice is about one case.
    return isDecision ? [] : own.length > 0 || !paperKind.issuer ? own : numbers
  }
  const [decision = ''] = isDecision ? (/^.*(?:判\s*决|裁\s*定|调\s*解)\s*书\s*$/m.exec(text) ?? []) : []
  if (isDecision) return own.filter(({ value }) => DECISIONS[which].test(value + decision.replace(/\s/g, '')))
  // Against what is appealed nothing can be enforced yet.
  if (which === 'enforced' && /不服|上诉人/.test(text)) return []
  return numbers.filter((fact) => DECISIONS[which].test(readCitation(text, fact)))
}

/** （2023）京0105民初1234号民事判决 */
function readCitation(text: string, { sourceOffset, sourceText = '' }: ExtractedValue): string {
  return text.slice(sourceOffset, sourceOffset + sourceText.length + 6)
}

/** It stands in a line of its own, or as the document's 案号. A client may write it into any sentence: 案号是…. */
function isHeading({ text, paperKind }: Paper, { sourceOffset, sourceText = '' }: ExtractedValue): boolean {
  const before = text.slice(0, sourceOffset).split('\n').at(-1) ?? ''
  const [behind = ''] = text.slice(sourceOffset + sourceText.length).split('\n', 1)
  const [, said] = /^(.*?)案\s*号[是为：:\s]*$/.exec(before) ?? []
  // 答辩人因买卖合同纠纷一案（2026）京…号
  const isAnswered = paperKind.kind === 'pleading' && /^\s*答辩人.*一案[，,\s]*$/.test(before)
  const isOwn =
    isAnswered || said?.trim() === '' || (paperKind.kind === 'other' && said !== undefined && !OTHER_CASE.test(said))
  return isOwn || (before.trim() === '' && behind.trim() === '')
}

const OTHER_CASE = /[另前原]案|[一原]审|关联|上次|之前/

const MATTER = '[一-龥、]{2,24}(?:纠纷|争议)'

/** 案由：买卖合同纠纷, or 原告甲公司与被告乙公司买卖合同纠纷一案 without its parties. */
function findCause({ text, names }: Paper): Told[] {
  const labelled = new RegExp(`案\\s*由[：:\\s]+(${MATTER})`).exec(text)
  if (labelled?.[1]) return [{ value: labelled[1], offset: labelled.index + labelled[0].length - labelled[1].length }]
  return Array.from(
    text.matchAll(new RegExp(`(${MATTER})(?:上诉|执行)?(?:一案|案件)`, 'g')),
    ({ index, 1: said = '' }) => {
      const parties = [...names, ...CALLED]
      const start = Math.max(0, ...parties.map((name) => ends(said, name)))
      const isNamed = start > 0 || parties.some((name) => text.slice(0, index).endsWith(name))
      const value = isNamed ? said.slice(start).replace(JOINT, '') : ''
      return { value, offset: index + said.length - value.length }
    },
  ).filter(({ value }) => value !== '' && !/诉|法院/.test(value))
}

/** 张三因…纠纷一案, but 因申请财产保全损害责任纠纷 is called so. */
const JOINT = /^(?:因(?!申请)|就|之间的?|的)/

const CALLED = [
  '答辩人因',
  '上诉人因',
  '委托人',
  '上诉人',
  '答辩人',
  '执行人',
  '原告',
  '被告',
  '第三人',
  '申请人',
  '你单位',
  '你方',
  '贵方',
  '我方',
  '我单位',
  '本人',
]

function ends(text: string, name: string): number {
  const start = text.lastIndexOf(name)
  return start < 0 ? 0 : start + name.length
}

const COURT = '[一-龥]{2,30}人民法院'

function findCourt(which: CaseFact['which'], { text, paperKind: { kind, issuer } }: Paper): Told[] {
  // Who writes to a court ends with its name.
  const addressed = kind === 'pleading' ? findAll(text, new RegExp(`此\\s*致[\\s：:]*(${COURT})`, 'g')) : []
  if (which === 'above') {
    return /^\s*[一-龥]{0,4}上诉状\s*$/m.test(text) ? addressed : findAll(text, new RegExp(`上诉于(${COURT})`, 'g'))
  }
  if (which === 'appealed' && kind === 'pleading') {
    return findAll(text, new RegExp(`(?:原审|不服)[\\s：:]*(${COURT})`, 'g'))
  }
  const isCourt = issuer?.value.endsWith('法院') ?? false
  if (which !== 'own') return kind === 'decision' && issuer && isCourt !== (which === 'arbitrated') ? [issuer] : []
  if (kind === 'pleading') return addressed
  if (kind !== 'other') return []
  // In the lawyer's own notes: 管辖：…, 【法院】….
  return issuer && isCourt ? [issuer] : findAll(text, new RegExp(`(?:管辖|(?<![审行])法院)[：:】]\\s*(${COURT})`, 'g'))
}

function findAll(text: string, pattern: RegExp): Told[] {
  return Array.from(text.matchAll(pattern), ({ index, 0: said, 1: value = '' }) => ({
    value,
    offset: index + said.length - value.length,
  }))
}
