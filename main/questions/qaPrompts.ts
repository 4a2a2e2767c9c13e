// What a model is asked about a law question. The materials come before the question, so that two questions about the same
// materials begin alike and a service can answer the second one from its cache of beginnings.

import type { ChatMessage } from '../../shared/ai/chat'
import type { QaAnswerSource, QaFollowUpContext } from '../../shared/questions/lawQuestion'
import { MATERIAL_MARKER_RE } from '../../shared/questions/materialMarkers'
import { answerStructureHint } from '../../shared/questions/qaRouting'

const PREVIOUS_ANSWER_CHARS = 3000
const COVERAGE_EXCERPT_CHARS = 80

export function buildExtractionMessages(question: string): ChatMessage[] {
  const example = {
    keywords: ['试用期', '经济补偿'],
    articles: [{ lawTitle: '中华人民共和国劳动合同法', articleNumber: 19 }],
    wordings: ['劳动合同期限一年以上不满三年的，试用期不得超过二个月'],
  }
  const task = [
    '请为下面的问题给出在中国法律法规全文库中检索用的内容：',
    '1. keywords：3-6 个检索关键词，用法律术语或核心概念，每个 2-8 个字，不要“法律”“规定”这类泛词；',
    '2. articles：问题明显对应某部法律的某一条时（没有写出条号也算），给出法律全称与条号（阿拉伯数字，之一、之二等条文写作 "293之一"），否则给空数组；',
    '3. wordings：能回答问题的条文大概怎么写，1-3 条，每条一句，用法条的措辞，凭记忆写即可，不必一字不差。',
    '只输出如：',
    JSON.stringify(example),
    '',
    `问题：${question}`,
  ]
  return [
    { role: 'system', content: '你是法律检索助手。你只输出一个 JSON 对象，不输出任何解释或代码块标记。' },
    { role: 'user', content: task.join('\n') },
  ]
}

export function buildCoverageMessages(
  question: string,
  sources: readonly { label: string; excerpt: string }[],
): ChatMessage[] {
  const gap = {
    sufficient: false,
    keywords: ['还需要检索的关键词'],
    articles: [{ lawTitle: '法律全称', articleNumber: 23 }],
    wordings: ['还缺的条文大概怎么写'],
  }
  const task = [
    `问题：${question}`,
    '',
    '已检索到的材料：',
    ...sources.map(({ label, excerpt }) => `- ${label}：${clip(excerpt, COVERAGE_EXCERPT_CHARS)}`),
    '',
    '判断这些材料是否足以完整回答上述问题。',
    '足够就输出：',
    JSON.stringify({ sufficient: true }),
    '不够就输出：',
    JSON.stringify(gap),
    '只列还没有覆盖到的内容，不要重复已有材料；宁可判为足够，也不要凑关键词。',
  ]
  return [
    { role: 'system', content: '你是法律检索助手。你只输出一个 JSON 对象，不输出任何解释。' },
    { role: 'user', content: task.join('\n') },
  ]
}

export function buildAnswerMessages(
  question: string,
  sources: readonly QaAnswerSource[],
  context?: QaFollowUpContext | null,
): ChatMessage[] {
  const rules = [
    '你是资深中国执业律师的研究助理，依据给定的材料回答法律问题。',
    '1. 只依据给定的【材料】作答，不要用材料之外的法律知识下结论。',
    '2. 每个关键论断之后标注它所依据的材料编号，写作【材料2】；可以标注多个。',
    '3. 材料不足以支持的部分，如实说明材料不足，不要编造法条或结论。',
    '4. 用中文回答，不写免责声明。',
    '',
    answerStructureHint(),
  ]
  const materials = sources.map(({ ref, label, excerpt }) => `【材料${ref}】${label}\n${withoutMarkers(excerpt)}`)
  return [
    { role: 'system', content: rules.join('\n') },
    ...(context ? previousTurn(context) : []),
    { role: 'user', content: `可用材料：\n${materials.join('\n\n')}\n\n问题：${question}` },
  ]
}

function previousTurn({ question, answer }: QaFollowUpContext): ChatMessage[] {
  return [
    { role: 'user', content: `问题：${question}` },
    { role: 'assistant', content: clip(withoutMarkers(answer), PREVIOUS_ANSWER_CHARS) },
  ]
}

/** An earlier answer, or a note that was made of one, cites other materials by the same numbers. */
function withoutMarkers(text: string): string {
  return text.replaceAll(MATERIAL_MARKER_RE, '')
}

function clip(text: string, count: number): string {
  return [...text].slice(0, count).join('')
}
