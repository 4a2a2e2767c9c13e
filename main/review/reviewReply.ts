// Reads what the model answered. Nothing of it is taken on trust: each finding is brought into shape.

import { randomUUID } from 'node:crypto'
import { isRecord } from '../../shared/base/asRecord'
import { chineseNumeralToNumber } from '../../shared/base/chineseNumerals'
import { withoutFormats } from '../../shared/base/markdown'
import { readJsonReply } from '../../shared/questions/readJsonReply'
import type { ContractClause } from '../../shared/review/contract'
import type { ReviewFinding, ReviewSeverity } from '../../shared/review/report'
import { withUsualMarks } from '../ai/quotations'
import { findLineNumber } from './contractText'
import { makeQuotationCheck, makeQuotationPlacer, type PlacedQuotation } from './quotations'

type RawFinding = Record<string, unknown>

/** Its advice may still be right. */
const INVENTED_NOTE = '（模型为这条意见引用的文字，合同里没有，已经去掉。请对照合同核实。）'

/** Null for a reply that can't be used. One without findings can. */
export function parseReviewResponse(raw: string): RawFinding[] | null {
  const findings = readJsonReply(raw)?.findings
  return Array.isArray(findings) ? findings.filter(isRecord) : null
}

/** Without their citations, which have to be looked up. */
export function normalizeFindings(
  raws: RawFinding[],
  clauses: ContractClause[],
  partyForms: string[][] = [],
): ReviewFinding[] {
  const placeQuotation = makeQuotationPlacer(clauses, partyForms)
  const isInContract = makeQuotationCheck(clauses, partyForms)
  return raws.map((raw) => {
    const named = typeof raw.clauseIndex === 'number' ? clauses[raw.clauseIndex] : undefined
    const claimed = readText(raw.originalText)
    const bare = claimed.replace(IN_QUOTATION_MARKS, '$1')
    // 第三条 甲方应…, where the clause has a title between them.
    const quoted = [claimed, bare, bare.replace(/^第[^条]{1,5}条[\s：]*/, '')].filter(isInContract)
    // A clause that the contract lacks would take the place of words that are only mentioned.
    const isMissing = raw.clauseIndex === null
    const placed = quoted.map((words) => (isMissing ? { quotation: words } : placeQuotation(words, named)))
    const { clause, quotation } = placed.find(isPlaced) ?? placed[0] ?? { clause: named, quotation: '' }
    const wording = readWording(raw.suggestedText, quotation, clause?.text)
    return {
      id: randomUUID(),
      source: 'ai',
      clauseIndex: clause?.index ?? null,
      clauseHeading: clause?.heading ?? '整体/缺失',
      severity: isSeverity(raw.severity) ? raw.severity : 'medium',
      title: readText(raw.title) || '审查意见',
      analysis: readText(raw.analysis) + (quoted.length > 0 ? '' : INVENTED_NOTE),
      originalText: quotation,
      suggestedText: isNextItem(wording, quotation, clause?.text) ? `增加：${wording}` : wording,
      lawRefs: [],
    }
  })
}

function isPlaced({ clause, quotation }: PlacedQuotation): boolean {
  return clause?.text.includes(quotation) ?? false
}

function isSeverity(value: unknown): value is ReviewSeverity {
  return value === 'high' || value === 'medium' || value === 'low'
}

const IN_QUOTATION_MARKS = /^“((?:[^“”]|“[^“”]*”)+)”[。.]?$/

/** 建议修改为：, 修改后的条款： and 参考表述：. */
const WORDING_LABEL =
  /^(?:(?:建议|可以?|应当?)?(?:将?(?:[该本此][条款句项处]{1,2}|原文|原条款))?(?:修改|修订|改|调整|变更|替换)(?:为(?:以下(?:内容|条款|文本|表述))?|后(?:的?(?:条款|内容|文本|表述))?|如下|建议|意见)(?:[：:]\s*|(?=“))|(?:建议|参考|推荐)(?:条款|文本|内容|表述|措辞)?[：:]\s*)/

/** Only what is to go into the contract, without what stands around it and without marks. Empty for the words that stand there
 *  already. */
function readWording(value: unknown, quotation: string, text = quotation): string {
  const written = readText(value)
  const plain = text.includes('**') ? written : withoutFormats(written)
  const wording = writeSigns(plain, text).replace(WORDING_LABEL, '')
  if (wording === quotation) return ''
  return quotation.startsWith('“') ? wording : wording.replace(IN_QUOTATION_MARKS, '$1')
}

/** Some models write Chinese with half-width signs: they become those of the clause. 12,000 and 10:30 keep theirs. */
function writeSigns(wording: string, text: string): string {
  if (!/[一-龥]{2}/.test(wording)) return wording
  const own = text.replace(/(?<=\d)[,:](?=\d)/g, '')
  return withUsualMarks(wording)
    .replace(/(?<=[一-龥)])\.(?!\d)/g, '。')
    .replace(/[()]|(?<![\dA-Za-z])[,;:]|[,;:](?![\s\dA-Za-z])/g, (sign) =>
      own.includes(sign) ? sign : String.fromCharCode(sign.charCodeAt(0) + 0xfee0),
    )
}

/** 2.3 for words of 2.2 is to stand behind them, not in their place. */
function isNextItem(wording: string, quotation: string, text = ''): boolean {
  const above = text.slice(0, text.indexOf(quotation)).split('\n').length
  const [number, ...numbers] = [wording.split('\n', 1).join(), ...text.split('\n').slice(0, above)].map(readNumber)
  const own = numbers.findLast(({ form }) => form === number?.form)
  return number !== undefined && own !== undefined && number.order > own.order
}

/** Of 2.3 the order is 3. 二、 and 2、 have different forms, and so has a line without a number. */
function readNumber(line: string): { form: string; order: number } {
  const number = findLineNumber(line).trim()
  const [numeral = ''] = /(?:\d+|[一二三四五六七八九十百]+)(?=\D*$)/.exec(number) ?? []
  return { form: number.replace(numeral, /\d/.test(numeral) ? '1' : '一'), order: chineseNumeralToNumber(numeral) ?? 0 }
}

function readText(value: unknown): string {
  return typeof value === 'string' ? value.trim() : ''
}
