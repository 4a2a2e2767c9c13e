// Serves the questions about the law of all windows, one at a time: the next one that may really be asked ends the one
// before. The page that has asked stores the answer.

import { parseAiTier } from '../../shared/ai/tiers'
import type { LawRef } from '../../shared/library/search'
import {
  MAX_ATTACHMENT_CHARS,
  type QaAttachment,
  type QaEvent,
  type QaFollowUpContext,
  type QaOptions,
} from '../../shared/questions/lawQuestion'
import { questionOperations } from '../../shared/questions/operations'
import { describeChatError } from '../ai/chatErrors'
import { findEndpoint, type ReadyEndpoint } from '../ai/consent'
import { gateTier } from '../ai/tierGate'
import { startWorkflowRun } from '../audit/workflowRuns'
import { getDatabase } from '../base/database'
import type { Task } from '../base/serve'
import { stopTask } from '../base/tasks'
import { getArticle } from '../library/articles'
import { findAskedArticles } from '../library/citedArticles'
import { type QaMaterial, retrieveQaSources } from '../library/retrieval'
import { executeLawQa, type LawQaOptions } from './lawQa'

type Asked = {
  question: string
  context?: QaFollowUpContext | null
  /** The article that is asked about. */
  articleId?: string
  attachment?: QaAttachment | null
  tier: unknown
  options?: QaOptions
}

/** The question that runs. */
let active: AbortController | null = null

/** Also one that still waits for the user's consent. */
export function cancelLawQuestion(): void {
  stopTask(questionOperations.askLawQuestion)
  stopTask(questionOperations.askArticleQuestion)
}

/** False when it was cancelled: then no event tells its end. */
export async function answerLawQuestion(task: Task, asked: Asked): Promise<boolean> {
  const stop = new AbortController()
  const signal = AbortSignal.any([task.signal, stop.signal])
  const tell = (event: QaEvent) => {
    if (!signal.aborted) task.push('onQaProgress', event, asked.options?.questionId ?? '')
  }
  const { endpoint, refusal } = await prepare(asked)
  if (signal.aborted) return false
  if (refusal !== undefined) {
    tell({ kind: 'error', message: refusal })
    return true
  }
  active?.abort()
  active = stop
  try {
    await runQuestion(asked, { endpoint, signal, onEvent: tell })
    return !signal.aborted
  } finally {
    if (active === stop) active = null
  }
}

/** Whatever is refused here leaves a running question alone. */
async function prepare({ question, tier }: Asked): Promise<ReadyEndpoint> {
  const { refusal } = gateTier(tier)
  if (refusal !== undefined) return { refusal }
  return question.trim() ? findEndpoint() : { refusal: '请输入问题' }
}

type Running = Pick<LawQaOptions, 'endpoint' | 'onEvent'> & { signal: AbortSignal }

async function runQuestion(asked: Asked, { endpoint, signal, onEvent }: Running): Promise<void> {
  const { question, ownWords, given } = describeQuestion(asked)
  const run = startWorkflowRun({ entry: 'search', bot: 'search-bot', title: question })
  try {
    const answer = await executeLawQa({
      ...{ endpoint, question, ownWords, signal, context: asked.context },
      tier: parseAiTier(asked.tier),
      isFresh: asked.options?.isFresh,
      retrieve: (keywords, refs) => retrieveMaterials(given, keywords, refs),
      hasArticle: (ref) => findAskedArticles(getDatabase(), [ref]).length > 0,
      onEvent(event) {
        if (event.kind === 'stage') run.step({ kind: 'text', summary: event.message })
        onEvent(event)
      },
    })
    if (answer) run.finish('done', `引用 ${answer.sources.filter(({ cited }) => cited).length} 条材料`)
    else run.finish(signal.aborted ? 'canceled' : 'error')
  } catch (error) {
    const message = describeChatError(error, endpoint.provider)
    run.finish('error', message)
    onEvent({ kind: 'error', message })
  }
}

/** What is asked about stands before the question, so that 这一条怎么理解 has something to search by. A question that is asked
 *  again has that already. */
function describeQuestion({ question, articleId, attachment }: Asked) {
  const article = articleId ? getArticle(getDatabase(), articleId) : null
  const file = attachment?.text.trim() ? { name: attachment.name, text: attachment.text.trim() } : null
  const title = article ? `《${article.lawTitle}》${article.displayNumber}` : ''
  const articlePrefix = article ? `关于${title}：` : ''
  const [, oldFilePrefix = '', rest = ''] = /^(关于附件《[^\n]*?》：)?(.*)$/s.exec(question.trim()) ?? []
  const ownWords = rest.startsWith(articlePrefix) ? rest.slice(articlePrefix.length) : rest
  const given: QaMaterial[] = []
  if (article) {
    given.push({ kind: 'article', targetId: article.id, label: title, excerpt: article.text, isNamed: true })
  }
  if (file) given.push(describeAttachment(file))
  const filePrefix = file ? `关于附件《${file.name}》：` : oldFilePrefix
  return { question: filePrefix + articlePrefix + ownWords, ownWords, given }
}

/** The label tells the model and the user that there is more than was read. */
function describeAttachment({ name, text }: QaAttachment): QaMaterial {
  const isCut = text.length > MAX_ATTACHMENT_CHARS
  return {
    kind: 'note',
    targetId: `attachment:${name}`,
    label: `附件《${name}》${isCut ? `（只读了前 ${MAX_ATTACHMENT_CHARS} 字，后文未读）` : ''}`,
    excerpt: text.slice(0, MAX_ATTACHMENT_CHARS),
    isNamed: true,
  }
}

function retrieveMaterials(given: QaMaterial[], keywords: string[], refs: LawRef[]): QaMaterial[] {
  const found = retrieveQaSources(getDatabase(), keywords, refs)
  return [...given, ...found.filter(({ targetId }) => !given.some((material) => material.targetId === targetId))]
}
