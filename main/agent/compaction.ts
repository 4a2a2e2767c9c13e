// Keeps the talk with a model of a small window short: what lies between the task and the last step is replaced by the
// beginnings of its results. No model is asked for that.

import { asRecord } from '../../shared/base/asRecord'
import { parseJson } from '../../shared/base/parseJson'
import { cut } from './agentRun'
import type { AgentMessage } from './modelTurn'

export type CompactionOptions = {
  maxChars: number
  /** Empty to leave everything as it is. */
  summarize: (messages: AgentMessage[]) => string
}

const SUMMARY_HEAD = '［前面若干步的摘要］'
const DIGEST_CHARS = 200

export function compactConversation(
  messages: AgentMessage[],
  { maxChars, summarize }: CompactionOptions,
): AgentMessage[] {
  const size = messages.reduce((sum, { content }) => sum + content.length, 0)
  if (size <= maxChars || messages.length <= 4) return messages
  const summary = trySummary(() => summarize(messages.slice(2, -2)))
  if (summary.trim() === '') return messages
  return [...messages.slice(0, 2), { role: 'assistant', content: SUMMARY_HEAD + summary }, ...messages.slice(-2)]
}

/** The plan, and of each result what the user saw of it. */
export function summarizeDigests(messages: AgentMessage[]): string {
  return messages
    .flatMap(({ role, content }) => {
      if (role === 'tool') return [describeResult(content)]
      // The proposals of calls are told by their results.
      return content.startsWith('{') ? [] : [content.replace(SUMMARY_HEAD, '')]
    })
    .join('\n')
}

function describeResult(content: string): string {
  const { tool, digest } = asRecord(parseJson(content))
  // The model must see that an article goes on.
  return tool ? `${tool}：${cut(String(digest), DIGEST_CHARS)}` : cut(content, DIGEST_CHARS)
}

function trySummary(summarize: () => string): string {
  try {
    return summarize()
  } catch {
    return ''
  }
}
