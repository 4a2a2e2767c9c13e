// What a text says around a sum or a day, as far as it tells what the value is.

import type { ExtractedValue } from '../../shared/documents/extraction'
import { splitSlotLabel } from '../../shared/forms/formTypes'

export type FactContext = {
  /** The sentence up to the value, and from there on. */
  before: string
  behind: string
  /** It is asked for, not told. */
  isClaim: boolean
  /** The whole text is an agreement. */
  isContract: boolean
}

/** Answers null for what the other side says, where the sentence takes it back or speaks of others, and for what a sum is
 *  reckoned from: 18000元×2.5个月. */
export function makeContextReader(text: string, isContract = false): (fact: ExtractedValue) => FactContext | null {
  const sections = [...text.matchAll(SECTION)]
  return ({ field, sourceOffset, sourceText = '' }) => {
    const end = sourceOffset + sourceText.length
    const told = text.slice(Math.max(0, sourceOffset - MAX_LENGTH), sourceOffset)
    const before = told.split(SENTENCE_END).at(-1) ?? ''
    // 请求支付：一、…；二、…
    const sentence = told.split(/[。\n]/).at(-1) ?? ''
    const [behind = ''] = text.slice(end, end + MAX_LENGTH).split(SENTENCE_END, 1)
    const { claims, reply } = sections.findLast(({ index }) => index < sourceOffset)?.groups ?? {}
    if (reply || TAKEN_BACK.test(before + behind)) return null
    if (field === 'amount' && (LEFT_OF_SIGN.test(behind) || RIGHT_OF_SIGN.test(before))) return null
    return { before, behind, isClaim: claims !== undefined || CLAIM.test(sentence), isContract }
  }
}

/** Whether the very words of the form's label stand before a value, as in a sheet that is filled already. */
export function isLabelled(label: string, before: string): boolean {
  const { group, field } = splitSlotLabel(label)
  const words = before.trimEnd().replace(/[：:]$/, '')
  const isWhole = /^$|[\s，,；;。：:]$/.test(words.slice(0, words.length - field.length))
  return group !== '' && /[：:]\s*$/.test(before) && words.endsWith(field) && isWhole
}

/** On each side of the value. */
const MAX_LENGTH = 400
const SENTENCE_END = /[。；;\n]/
/** Where a document begins to ask, to tell, and to let the other side speak. Who appeals asks for less than was claimed. */
const SECTION =
  /(?<claims>(?:(?:诉讼|仲裁)请求|诉请)(?=\s?[：:\n]))|(?<told>请求事项|事实(?:[与和及、]|经过)|此致|查明|(?:认定|事实)如下|本院认为|[判裁]决如下)|(?<reply>辩称|答辩(?:如下|意见)|反诉(?:请求|称)|上诉请求)/g
/** What is to be enforced has been decided, and is claimed no more. */
const CLAIM = /^(?!.*(?:强制|申请)执行).*(?:判令|诉请|请求(?!事项))/
const LEFT_OF_SIGN = /^\s*(?:[×✕*＊÷]|[xX/+＋－-]\s*[\d（(])/
const RIGHT_OF_SIGN = /(?:[×✕*＊÷]|[\d元天日月年个人次倍%％）)]\s*[xX+＋－-])\s*$/
const TAKEN_BACK = /驳回|无需|无须|不予|不应|如果|假如|若|案外人|证人|前[夫妻]/
