// One section of a review: a model reads some clauses with some points of the checklist in mind.

import { archiveNoticeText } from '../../shared/ai/archiveNotice'
import { outputBudgetFor } from '../../shared/ai/contextLimits'
import { describeDoubts } from '../../shared/ai/doubts'
import { BUSY_NOTICE } from '../../shared/ai/pageChats'
import type { MaskCounters } from '../../shared/privacy/egress'
import type { ContractClause } from '../../shared/review/contract'
import type { ChecklistItem, ReviewConfig, ReviewEvent, ReviewFinding } from '../../shared/review/report'
import type { ChatEndpoint, ChatRequest } from '../ai/chatRequest'
import { ENDLESS } from '../ai/isWholeAnswer'
import type { KnownTexts } from '../ai/knownTexts'
import { streamChat } from '../ai/transport'
import { findUnfounded } from '../ai/unfounded'
import { nextTurn } from '../base/pause'
import type { MaskTerm } from '../privacy/maskTerms'
import { checkCitations, type LawRefResolver } from './citations'
import { isDuplicateOfRule } from './contractRules'
import { listHeadings, ONLY_PART, type PartReply, readPartReply } from './missingClauses'
import { type ReviewSection, sectionNarration } from './reviewPlan'
import { buildSystemPrompt, buildUserPrompt } from './reviewPrompt'
import { normalizeFindings, parseReviewResponse } from './reviewReply'
import type { ContractRuleResult } from './ruleResult'

export type ReviewOptions = {
  endpoint: Pick<ChatEndpoint, 'baseUrl' | 'apiKey' | 'model' | 'provider'>
  fileName: string
  clauses: ContractClause[]
  config: ReviewConfig
  resolveRefs: LawRefResolver
  /** The user's own points for this type of contract. */
  customChecklist?: ChecklistItem[]
  onEvent: (event: ReviewEvent) => void
  signal: AbortSignal
}

export type SectionOutcome =
  /** `storedAt` is the time of an earlier answer that came again. */
  | { status: 'reviewed'; findings: ReviewFinding[]; part: PartReply; masked: MaskCounters; storedAt?: string }
  | { status: 'unusable'; isCutOff: boolean }

type SectionContext = ReviewOptions & {
  rules: ContractRuleResult[]
  maskTerms: MaskTerm[]
  partyForms: string[][]
  isAlone: boolean
  contractText: string
  /** The same, read for what it tells. */
  contract: KnownTexts
}

/** In tokens. A section that is alone has the whole checklist to answer. */
const OUTPUT_BUDGET = 12_000
const OUTPUT_BUDGET_ALONE = 24_000
/** A reply that gets longer than this has lost its way. */
const MAX_REPLY_LENGTH = 100_000

export async function reviewSection(section: ReviewSection, context: SectionContext): Promise<SectionOutcome> {
  const { clauses, rules, resolveRefs, partyForms, contract, contractText, onEvent } = context
  const tell = (message: string) => onEvent({ kind: 'stage', message })
  tell(sectionNarration(section))
  const messages = buildMessages(section, context)
  // Several sections begin at once, and may end so. Each takes long to prepare and to read.
  await nextTurn()
  const { text, ...reply } = await readReply(section, context, messages)
  await nextTurn()

  const raws = parseReviewResponse(text)
  if (!raws) {
    // Behind a whole reply there may be more: the end of a code block, or a remark.
    const isCutOff = text.split('{').length > text.split('}').length
    tell(`${section.label}的${isCutOff ? '输出被截断' : '结果无法解析'}，这一节已跳过`)
    return { status: 'unusable', isCutOff }
  }
  const normalized = normalizeFindings(raws, clauses, partyForms)
  const read = checkCitations(normalized, raws, contractText, resolveRefs).map((finding) =>
    addDoubts(finding, contract),
  )
  const part = section.batchCount > 1 ? readPartReply(text, read, section.checklist) : ONLY_PART
  const findings = read.filter((finding) => !isDuplicateOfRule(finding, rules))
  const open = part.missing.map(({ finding }) => finding)
  // Whether a clause is missing shows only when all parts have answered.
  for (const finding of findings) if (!open.includes(finding)) onEvent({ kind: 'finding', finding })
  return { status: 'reviewed', findings, part, ...reply }
}

/** What nothing bears out stands at the end of the finding, in all that is made of it, until the lawyer has dealt with it. */
function addDoubts(finding: ReviewFinding, contract: KnownTexts): ReviewFinding {
  const doubts = describeDoubts(findUnfounded(finding.analysis, [contract], 'text'))
  return doubts ? { ...finding, analysis: `${finding.analysis}（${doubts}）` } : finding
}

function buildMessages(section: ReviewSection, { config, rules, clauses }: SectionContext): ChatRequest['messages'] {
  const allowMissing = section.bucketIndex === 0
  const headings = section.batchCount > 1 ? listHeadings(clauses) : undefined
  return [
    { role: 'system', content: buildSystemPrompt() },
    { role: 'user', content: buildUserPrompt({ ...section, config, rules, allowMissing, headings }) },
  ]
}

async function readReply({ label }: ReviewSection, context: SectionContext, messages: ChatRequest['messages']) {
  const { endpoint, config, maskTerms, isAlone, signal, onEvent } = context
  const { baseUrl, apiKey, model } = endpoint
  let masked: MaskCounters = {}
  let storedAt: string | undefined
  const tell = (message: string) => onEvent({ kind: 'stage', message })
  const request: ChatRequest = {
    baseUrl,
    apiKey,
    model,
    messages,
    signal,
    isUsable: (answer) => parseReviewResponse(answer) !== null,
    feature: '合同审查',
    tier: config.tier,
    temperature: 0.2,
    maxTokens: outputBudgetFor(model, isAlone ? OUTPUT_BUDGET_ALONE : OUTPUT_BUDGET),
    maxChars: MAX_REPLY_LENGTH,
    maskTerms,
    // The last pass counts: a request that the user has reworked is masked anew.
    onMaskStats: (counters) => {
      masked = counters
    },
    onCacheHit: (time) => {
      storedAt = time
      tell(archiveNoticeText(time))
    },
    onWait: () => tell(BUSY_NOTICE),
    onCompletion: ({ finishReason }) => {
      if (finishReason === ENDLESS) tell(`${label}的输出超长已熔断，尝试解析已有内容`)
    },
  }
  const text = await streamChat(request, (delta) => {
    if (isAlone) onEvent({ kind: 'chunk', delta })
  })
  return { text, masked, storedAt }
}
