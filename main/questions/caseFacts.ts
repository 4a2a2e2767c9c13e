// The search by the facts of a case. A model may say what the case is about; the search itself is the library's, on this
// machine, and doesn't wait for a model: without one the facts are cut into words by rule.

import type { ChatMessage } from '../../shared/ai/chat'
import type { CaseFactsHits } from '../../shared/library/search'
import type { CaseSearchIssue, CaseSearchResult } from '../../shared/questions/caseSearch'
import { describeChatError } from '../ai/chatErrors'
import type { ChatEndpoint, ChatRequest } from '../ai/chatRequest'

/** The model that may be used, or why there is none. */
export type CaseSearchModel =
  { endpoint: ChatEndpoint; complete: (request: ChatRequest) => Promise<string> } | { unavailableReason: string }

type CaseSearch = {
  facts: string
  retrieve: (keywords: string[]) => CaseFactsHits
  model: CaseSearchModel
  signal: AbortSignal
}

/** Throws what the model call throws after an abort, and what the retrieval throws. */
export async function executeCaseSearch({ facts, retrieve, model, signal }: CaseSearch): Promise<CaseSearchResult> {
  const plan = await planByModel(facts, model, signal)
  const issues = plan.issues ?? [{ issue: '关键词检索', keywords: fallbackFactsKeywords(facts) }]
  const found = issues.map((one) => ({ ...one, ...retrieve(one.keywords) }))
  return plan.issues
    ? { mode: 'ai', model: plan.model, issues: found }
    : { mode: 'fallback', fallbackReason: plan.reason, issues: found }
}

type Plan = { issues: CaseSearchIssue[]; model: string } | { issues: null; reason: string }

async function planByModel(facts: string, model: CaseSearchModel, signal: AbortSignal): Promise<Plan> {
  if ('unavailableReason' in model) return { issues: null, reason: model.unavailableReason }
  const { baseUrl, apiKey, model: name } = model.endpoint
  try {
    const reply = await model.complete({
      ...{ baseUrl, apiKey, model: name, signal },
      feature: '案例检索',
      messages: buildCaseSearchMessages(facts),
      temperature: 0,
      maxTokens: 500,
      isUsable: (answer) => parseCaseSearchPlan(answer) !== null,
    })
    const issues = parseCaseSearchPlan(reply)
    return issues ? { issues, model: name } : { issues, reason: '模型未能把案情改写成检索式' }
  } catch (error) {
    if (signal.aborted) throw error
    return { issues: null, reason: `模型改写失败（${describeChatError(error, model.endpoint.provider)}）` }
  }
}

/** More would not say more of what the case is about. */
const MAX_FACTS_CHARS = 4000

export function buildCaseSearchMessages(facts: string): ChatMessage[] {
  const example = { issues: [{ issue: '试用期解除的合法性', keywords: ['试用期', '解除劳动合同', '录用条件'] }] }
  const task = [
    '下面是一段案情描述。请把它改写为在中国法律法规与最高法指导性案例数据库中使用的检索式：',
    '1. issues：提炼 2-4 个争议焦点，每个用不超过 15 字的法律术语概括（如“违约金过高的调整”）；',
    '2. keywords：每个争议焦点配 2-4 个检索关键词，用 2-8 字的规范法律术语；不要当事人姓名、公司名、地名、日期、金额，也不要“法律”“规定”这类泛词。',
    `只输出如：${JSON.stringify(example)}`,
    '',
    `案情：${[...facts].slice(0, MAX_FACTS_CHARS).join('')}`,
  ]
  return [
    { role: 'system', content: '你是法律检索助手。你只输出一个 JSON 对象，不输出任何解释或代码块标记。' },
    { role: 'user', content: task.join('\n') },
  ]
}

const MAX_ISSUES = 5
const MAX_ISSUE_CHARS = 40
const MAX_KEYWORDS_PER_ISSUE = 5
const MAX_KEYWORD_CHARS = 20

/** What the model wrote, or null when it holds nothing to search by. */
export function parseCaseSearchPlan(raw: string): CaseSearchIssue[] | null {
  const text = raw.replaceAll(/```(?:json)?/g, '')
  const issues = readIssues(text.slice(text.indexOf('{'), text.lastIndexOf('}') + 1))
    .map((entry) => {
      const { issue, keywords } = Object(entry) as { issue?: unknown; keywords?: unknown }
      return { issue: typeof issue === 'string' ? issue.trim() : '', keywords: readKeywords(keywords) }
    })
    .filter(({ issue, keywords }) => hasLength(issue, 1, MAX_ISSUE_CHARS) && keywords.length > 0)
    .slice(0, MAX_ISSUES)
  return issues.length > 0 ? issues : null
}

function readIssues(json: string): unknown[] {
  try {
    const { issues } = Object(JSON.parse(json)) as { issues?: unknown }
    return Array.isArray(issues) ? issues : []
  } catch {
    return []
  }
}

function readKeywords(keywords: unknown): string[] {
  if (!Array.isArray(keywords)) return []
  return keywords
    .filter((keyword) => typeof keyword === 'string')
    .map((keyword) => keyword.trim())
    .filter((keyword) => hasLength(keyword, 1, MAX_KEYWORD_CHARS))
    .slice(0, MAX_KEYWORDS_PER_ISSUE)
}

/** Dates and amounts say nothing to a search of the law. */
const NUMBERS = /[0-9０-９]+[年月日元万]?/g
const SEPARATORS = /[，。；：、！？．“”‘’「」『』（）()?!,;:\s]+/g

/** Words of a narration. In this order: the longer ones come before the characters that they hold. */
const FACTS_CONNECTORS =
  '认为 要求 主张 表示 随后 双方 一方 公司 先生 女士 以及 的 了 被 把 将 在 向 对 与 及 并 但 仍 已 未 均 因 后 某'.split(
    ' ',
  )

const MAX_FALLBACK_KEYWORDS = 8
const MAX_FALLBACK_CHARS = 8

/** The words by which the facts themselves can be searched. Never empty, unless the facts are. */
export function fallbackFactsKeywords(facts: string): string[] {
  const lines = facts.replaceAll(NUMBERS, ' ').replaceAll(SEPARATORS, '\n')
  const pieces = FACTS_CONNECTORS.reduce((text, word) => text.replaceAll(word, '\n'), lines).split('\n')
  const keywords = [...new Set(pieces.filter((piece) => hasLength(piece, 2, MAX_FALLBACK_CHARS)))]
  if (keywords.length > 0) return keywords.slice(0, MAX_FALLBACK_KEYWORDS)
  const beginning = [...facts.trim()].slice(0, MAX_FALLBACK_CHARS).join('')
  return beginning ? [beginning] : []
}

/** In characters as the reader counts them. */
function hasLength(text: string, least: number, most: number): boolean {
  const { length } = [...text]
  return least <= length && length <= most
}
