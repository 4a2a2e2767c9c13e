// A whole review: the fixed rules first, then the model section by section, and what they found in one report. What the
// engine needs of the program is handed to it.

import { randomUUID } from 'node:crypto'
import { archiveNoticeText } from '../../shared/ai/archiveNotice'
import type { MaskCounters } from '../../shared/privacy/egress'
import type { ChecklistItem, ReviewFinding, ReviewReport } from '../../shared/review/report'
import { buildSummary } from '../../shared/review/reviewStatistics'
import { describeChatError } from '../ai/chatErrors'
import type { ChatEndpoint } from '../ai/chatRequest'
import { KnownTexts } from '../ai/knownTexts'
import { EgressCanceledError } from '../ai/transport'
import { nextTurn } from '../base/pause'
import { findLabelledNames } from '../privacy/labelledNames'
import { maskTermsForNames } from '../privacy/masking'
import { getChecklist } from './checklists'
import { splitPartyName } from './contractParties'
import { runContractRules } from './contractRules'
import { mergeFindings, sortFindings } from './mergeFindings'
import { findHeldElsewhere } from './missingClauses'
import { listPartyForms } from './quotations'
import {
  batchClauses,
  planReviewSections,
  REVIEW_CONCURRENCY,
  type ReviewSection,
  runWithConcurrency,
  sectionName,
  type TaskResult,
} from './reviewPlan'
import { stanceShortLabel } from './reviewPrompt'
import { type ReviewOptions, reviewSection, type SectionOutcome } from './reviewSection'
import type { ContractRuleResult } from './ruleResult'

/** In characters. */
const BATCH_BUDGET = 12_000

/** Null when the review was stopped, or when no reply could be read, which an event has told then. Throws the first failure
 *  when no section got through. */
export async function executeContractReview(options: ReviewOptions): Promise<ReviewReport | null> {
  const { clauses, config, onEvent, signal } = options
  const rules = runContractRules(clauses, config.contractType)
  const ruleFindings = rules.map(toFinding)
  if (rules.length) {
    onEvent({ kind: 'stage', message: `规则校验发现 ${rules.length} 处问题` })
    for (const finding of ruleFindings) onEvent({ kind: 'finding', finding })
    // They are on their way to the page before the work on the prompts holds this thread.
    await nextTurn()
  }

  const batches = batchClauses(clauses, BATCH_BUDGET)
  const sections = planReviewSections({ batches, checklist: chooseItems(options) })
  const start = sections.length > 1 ? `分 ${sections.length} 节并发审查` : '开始审查'
  onEvent({ kind: 'stage', message: `已解析 ${clauses.length} 个条款，${start}` })

  const parties = [...(config.parties ?? []), config.stanceParty].flatMap((party) => splitPartyName(party?.name ?? ''))
  const maskTerms = maskTermsForNames([...parties, ...clauses.flatMap(({ text }) => findLabelledNames(text))])
  const contractText = clauses.map(({ text }) => text).join('\n')
  await nextTurn()
  const partyForms = listPartyForms(maskTerms, contractText)
  await nextTurn()
  const contract = new KnownTexts(contractText)
  const context = { ...options, rules, maskTerms, partyForms, contractText, contract, isAlone: sections.length === 1 }
  const results = await runWithConcurrency(sections, REVIEW_CONCURRENCY, async (section) => {
    signal.throwIfAborted()
    return reviewSection(section, context)
  })
  if (signal.aborted || !hasReport(results, onEvent)) return null

  const report = makeReport(options, ruleFindings, sections, results)
  onEvent({ kind: 'done', report, notice: describeRun(results, options.endpoint) })
  return report
}

/** An item that was deleted meanwhile is nobody's choice: with none left the whole checklist counts. */
function chooseItems({ config, customChecklist = [] }: ReviewOptions): ChecklistItem[] {
  const items = [...getChecklist(config.contractType), ...customChecklist]
  const chosen = items.filter(({ id }) => config.enabledChecklistIds.includes(id))
  return chosen.length ? chosen : items
}

function toFinding({ key: _, ...result }: ContractRuleResult): ReviewFinding {
  return { id: randomUUID(), source: 'rule', ...result, lawRefs: [] }
}

type SectionResult = TaskResult<SectionOutcome>

/** Tells what is missing. False when nothing was reviewed at all. */
function hasReport(results: SectionResult[], onEvent: ReviewOptions['onEvent']): boolean {
  const errors = results.flatMap((result) => (result.status === 'failed' ? [result.error] : []))
  const unusable = results.flatMap((result) =>
    result.status === 'ok' && result.value.status === 'unusable' ? [result.value] : [],
  )
  const isAllLost = errors.length + unusable.length === results.length
  if (errors.length) {
    if (isAllLost) throw errors[0]
    const message = `有 ${errors.length} 节没跑通（网络或模型问题），其余意见不受影响。重试一次可以补上。`
    onEvent({ kind: 'stage', message: findRefusal(results) ?? message })
  } else if (isAllLost) {
    const message = unusable.some(({ isCutOff }) => isCutOff)
      ? '模型没把意见写完就停了：到了长度上限，或被模型服务中断。这次没有生成报告。重试一次；连续如此请换一个窗口更大的模型。'
      : '模型输出无法解析为审查意见，请重试或更换模型'
    onEvent({ kind: 'error', message })
  }
  return !isAllLost
}

/** The user's own settings, or his no to the preview, kept a section from being sent. */
function findRefusal(results: SectionResult[]): string | undefined {
  const errors = results.map((result) => (result.status === 'failed' ? result.error : null))
  return errors.find((error) => error instanceof EgressCanceledError)?.message
}

/** A section that money or a size limit has stopped isn't mended by another try, so the page gets the reason. */
function describeRun(results: SectionResult[], { provider }: Pick<ChatEndpoint, 'provider'>): string | undefined {
  const failure = results.find((result) => result.status === 'failed')
  if (failure) return findRefusal(results) ?? describeChatError(failure.error, provider)
  const storedAt = results.flatMap((result) =>
    result.status === 'ok' && result.value.status === 'reviewed' ? (result.value.storedAt ?? []) : [],
  )
  const [first] = storedAt.toSorted()
  if (!first) return undefined
  return `${storedAt.length < results.length ? `有 ${storedAt.length} 节的` : ''}${archiveNoticeText(first)}`
}

function makeReport(
  { fileName, clauses, config, endpoint }: ReviewOptions,
  ruleFindings: ReviewFinding[],
  sections: ReviewSection[],
  results: SectionResult[],
): ReviewReport {
  const reviewed = results.map((result) =>
    result.status === 'ok' && result.value.status === 'reviewed' ? result.value : null,
  )
  const missing = sections.filter((_, index) => !reviewed[index]).map(sectionName)
  // The rules' findings stand before equal ones of the model.
  const heldElsewhere = findHeldElsewhere(
    reviewed.filter((_, index) => isPart(sections[index])).map((section) => section?.part ?? null),
  )
  const found = reviewed.flatMap((section) => section?.findings ?? []).filter((finding) => !heldElsewhere.has(finding))
  const findings = sortFindings([...ruleFindings, ...mergeFindings(found)])
  const maskSummary = describeMaskCounts(reviewed.map((section) => section?.masked ?? {}))
  return {
    fileName,
    contractType: config.contractType,
    stance: config.stance,
    stanceLabel: stanceShortLabel(config),
    reviewedAt: new Date().toISOString(),
    model: endpoint.model,
    summary: buildSummary(findings, missing),
    clauseCount: clauses.length,
    findings,
    clauses,
    ...(config.parties && { parties: config.parties }),
    ...(config.filePath && { filePath: config.filePath }),
    ...(maskSummary && { maskSummary }),
    ...(missing.length && { missingSections: missing }),
  }
}

/** Only the first points of the checklist may be missing, and a whole contract needs no other part's word. */
function isPart(section?: ReviewSection): boolean {
  return section !== undefined && section.batchCount > 1 && section.bucketIndex === 0
}

/** What was replaced before the sections were sent; empty when nothing was. */
function describeMaskCounts(sections: MaskCounters[]): string {
  const totals = new Map<string, number>()
  for (const [tag, count] of sections.flatMap(Object.entries<number>)) totals.set(tag, (totals.get(tag) ?? 0) + count)
  const list = [...totals].filter(([, count]) => count > 0).map(([tag, count]) => `${tag} ${count} 处`)
  return list.length ? `发送前已在本机脱敏：${list.join('、')}（报告已自动还原）` : ''
}
