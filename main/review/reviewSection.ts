// One section of a review: a model reads some clauses with some points of the checklist in mind.

import { archiveNoticeText } from '../../shared/ai/archiveNotice'
import { outputBudgetFor } from '../../shared/ai/contextLimits'
import { BUSY_NOTICE } from '../../shared/ai/pageChats'
import type { MaskCounters } from '../../shared/privacy/egress'
import type { ContractClause } from '../../shared/review/contract'
import type { ChecklistItem, ReviewConfig, ReviewEvent, ReviewFinding } from '../../shared/review/report'
import type { ChatEndpoint, ChatRequest } from '../ai/chatRequest'
import { ENDLESS } from '../ai/isWholeAnswer'
import { streamChat } from '../ai/transport'
import type { MaskTerm } from '../privacy/maskTerms'
import { isDuplicateOfRule } from './contractRules'
import { type ReviewSection, sectionNarration } from './reviewPlan'
import { buildSystemPrompt, buildUserPrompt } from './reviewPrompt'
import { type LawRefResolver, normalizeFindings, parseReviewResponse } from './reviewReply'
import type { ContractRuleResult } from './ruleResult'

export type ReviewOptions = {
  endpoint: Pick<ChatEndpoint, 'baseUrl' | 'apiKey' | 'model'>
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
  | { status: 'reviewed'; findings: ReviewFinding[]; masked: MaskCounters; storedAt?: string }
  | { status: 'unusable'; isCutOff: boolean }

type SectionContext = ReviewOptions & {
  rules: ContractRuleResult[]
  maskTerms: MaskTerm[]
  partyForms: string[][]
  isAlone: boolean
}

/** In tokens. A section that is alone has the whole checklist to answer. */
const OUTPUT_BUDGET = 12_000
const OUTPUT_BUDGET_ALONE = 24_000
/** A reply that gets longer than this has lost its way. */
const MAX_REPLY_LENGTH = 100_000

export async function reviewSection(section: ReviewSection, context: SectionContext): Promise<SectionOutcome> {
  const { clauses, rules, resolveRefs, partyForms, onEvent } = context
  const tell = (message: string) => onEvent({ kind: 'stage', message })
  tell(sectionNarration(section))
  const messages = buildMessages(section, context)
  const { text, ...reply } = await readReply(section, context, messages)

  const raws = parseReviewResponse(text)
  if (!raws) {
    const isCutOff = text.includes('{') && !text.trimEnd().endsWith('}')
    tell(`${section.label}的${isCutOff ? '输出被截断' : '结果无法解析'}，这一节已跳过`)
    return { status: 'unusable', isCutOff }
  }
  const findings = normalizeFindings(raws, clauses, resolveRefs, partyForms).filter(
    (finding) => !isDuplicateOfRule(finding, rules),
  )
  for (const finding of findings) onEvent({ kind: 'finding', finding })
  return { status: 'reviewed', findings, ...reply }
}

function buildMessages(section: ReviewSection, { config, rules }: SectionContext): ChatRequest['messages'] {
  const allowMissing = section.bucketIndex === 0
  return [
    { role: 'system', content: buildSystemPrompt() },
    { role: 'user', content: buildUserPrompt({ ...section, config, rules, allowMissing }) },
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
