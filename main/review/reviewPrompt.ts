// What the model is asked. A stored answer is found by the very bytes of the prompt, so its lines, its empty ones too, and
// their order are fixed. What changes from section to section stands at the end.

import type { ContractClause, ContractParty } from '../../shared/review/contract'
import type { ChecklistItem, ReviewConfig } from '../../shared/review/report'
import { getPlaybookLabel } from './checklists'
import { REVIEW_STANCE_LABELS } from './reviewText'
import type { ContractRuleResult } from './ruleResult'

type Stance = Pick<ReviewConfig, 'stance' | 'stanceParty'>

export function stancePromptText({ stance, stanceParty }: Stance): string {
  if (stance === 'party_a') return '甲方立场（重点指出对甲方不利、可为甲方争取的条款）'
  if (stance === 'party_b') return '乙方立场（重点指出对乙方不利、可为乙方争取的条款）'
  if (stance !== 'party') return '中立立场（平衡提示双方的风险）'
  if (!stanceParty) return REVIEW_STANCE_LABELS.party
  const who = describeParty(stanceParty)
  return `${who}立场（重点指出对${who}不利、可为其争取的条款）`
}

export function stanceShortLabel({ stance, stanceParty }: Stance): string {
  return stance === 'party' && stanceParty ? `${describeParty(stanceParty)}立场` : REVIEW_STANCE_LABELS[stance]
}

function describeParty({ role, name }: ContractParty): string {
  return name ? `${role}（${name}）` : role
}

export function buildSystemPrompt(): string {
  return `你是一名资深中国执业律师，专门从事合同审查。
你只输出一个 JSON 对象，不输出任何解释、前言或 markdown 代码块标记。
引用法律依据必须是中国现行有效法律的准确名称与条号；没有把握时宁可不引用，绝不编造。`
}

export type UserPromptOptions = {
  config: Stance & Pick<ReviewConfig, 'contractType'>
  checklist: ChecklistItem[]
  batch: ContractClause[]
  batchIndex: number
  batchCount: number
  /** What the model need not find again. */
  rules: ContractRuleResult[]
  /** Whether it may tell what the contract lacks. */
  allowMissing?: boolean
  /** Of all clauses, for a part of the contract. */
  headings?: string
}

export function buildUserPrompt(options: UserPromptOptions): string {
  const { config, checklist, batch, batchIndex, batchCount, rules, headings, allowMissing = batchIndex === 0 } = options
  return [
    `请以【${stancePromptText(config)}】审查下述${getPlaybookLabel(config.contractType)}条款，重点核查以下清单：`,
    ...checklist.map(({ title, description }) => `- ${title}：${description}`),
    '',
    '审查要求：',
    '1. 发现实质问题才输出意见，不为凑数输出空泛内容；',
    '2. severity 取 high/medium/low：high=可能导致重大损失或条款无效，medium=权利义务失衡或约定不明，low=表述瑕疵或优化建议；',
    '3. 指向具体条款的意见必须在 originalText 摘录该条款中有问题的原文，并在 suggestedText 给出可直接替换使用的修改文本；缺失类意见在 suggestedText 给出建议补充的条款文本；',
    '4. lawRefs 引用法律依据，articleNumber 用阿拉伯数字条号；',
    ...describeMissingRule(allowMissing, headings),
    ...describeKnownIssues(rules),
    '',
    `只输出如下结构的 JSON：${headings && allowMissing ? PART_REPLY_EXAMPLE : REPLY_EXAMPLE}`,
    '',
    `合同条款（本批为第 ${batchIndex + 1}/${batchCount} 批；【条款N】中的 N 即 clauseIndex）：`,
    batch.map(({ index, text }) => `【条款${index}】${text}`).join('\n\n'),
  ].join('\n')
}

const REPLY_EXAMPLE =
  '{"findings":[{"clauseIndex":0,"severity":"high","title":"...","analysis":"...","originalText":"...","suggestedText":"...","lawRefs":[{"lawTitle":"中华人民共和国民法典","articleNumber":577}]}]}'

const PART_REPLY_EXAMPLE = REPLY_EXAMPLE.replace(/}$/, ',"covered":["违约责任"]}')

/** A part knows only its own clauses: it tells what it lacks and what it holds, and the parts are put together. */
function describeMissingRule(allowMissing: boolean, headings?: string): string[] {
  if (!allowMissing) return ['5. 本批为合同的一部分，不要输出缺失类意见；']
  if (!headings) return ['5. 若清单中的必备事项在合同中完全缺失，输出 clauseIndex 为 null 的缺失类意见；']
  return [
    '5. 本批只是合同的一部分。清单中的必备事项本批没有写、从下列各条开头看别处也没有写的，输出 clauseIndex 为 null 的缺失类意见，并加上 item：清单里的名称；',
    '6. 本批条款写到的清单事项，不论有没有问题，都把清单里的名称列入 covered；',
    `全合同各条的开头：${headings}`,
  ]
}

function describeKnownIssues(rules: ContractRuleResult[]): string[] {
  if (!rules.length) return ['']
  return [
    '',
    '下列问题已由本地规则校验确定性地发现并写入报告，**请勿重复输出**，把精力放在法律实质问题上：',
    ...rules.map(({ clauseHeading, title }) => `- ${clauseHeading}：${title}`),
  ]
}
