// Serves the questions about the law of all windows, one at a time: the next one that may really be asked ends the one
// before. An answer is stored here, whatever has become of the page that asked.

import { parseAiTier } from '../../shared/ai/tiers'
import { labelArticle } from '../../shared/library/lawStatus'
import {
  MAX_ATTACHMENT_CHARS,
  type QaAnswer,
  type QaAttachment,
  type QaEnd,
  type QaEvent,
  type QaFollowUpContext,
  type QaOptions,
} from '../../shared/questions/lawQuestion'
import { questionOperations } from '../../shared/questions/operations'
import { describeChatError } from '../ai/chatErrors'
import type { ChatEndpoint } from '../ai/chatRequest'
import { findEndpoint, type ReadyEndpoint } from '../ai/consent'
import { saveAiRecord } from '../ai/records'
import { gateTier } from '../ai/tierGate'
import { startWorkflowRun } from '../audit/workflowRuns'
import { pushEventToAll } from '../base/appWindows'
import { getDatabase } from '../base/database'
import type { Task } from '../base/serve'
import { stopTask } from '../base/tasks'
import { getArticle } from '../library/articles'
import { findAskedArticles } from '../library/citedArticles'
import { type QaMaterial, retrieveQaSources } from '../library/retrieval'
import { executeLawQa, keyOfMaterial } from './lawQa'

type Asked = {
  question: string
  context?: QaFollowUpContext | null
  /** The article that is asked about. */
  articleId?: string
  attachment?: QaAttachment | null
  tier: unknown
  options?: QaOptions
}

/** The question that runs, or has run last. `end` is null when it was cancelled. */
let latest: { id?: string; stop: AbortController; end: Promise<QaEnd | null> } | null = null

/** Also one that still waits for the user's consent. */
export function cancelLawQuestion(): void {
  stopTask(questionOperations.askLawQuestion)
  stopTask(questionOperations.askArticleQuestion)
}

export function awaitLawQuestion(questionId: string): Promise<QaEnd | null> | null {
  return latest?.id === questionId ? latest.end : null
}

/** False when it was cancelled: then no event tells its end. */
export async function answerLawQuestion(task: Task, asked: Asked): Promise<boolean> {
  const stop = new AbortController()
  const signal = AbortSignal.any([task.signal, stop.signal])
  const id = asked.options?.questionId
  const tell = (event: QaEvent) => {
    if (!signal.aborted) task.push('onQaProgress', event, id ?? '')
  }
  const { endpoint, refusal } = await prepare(asked)
  if (signal.aborted) return false
  if (refusal !== undefined) {
    tell({ kind: 'error', message: refusal })
    return true
  }
  latest?.stop.abort()
  const end = runQuestion(asked, { endpoint, signal, tell })
  latest = { id, stop, end }
  const last = await end
  if (last) tell(last)
  return last !== null && !signal.aborted
}

/** Whatever is refused here leaves a running question alone. */
async function prepare({ question, tier }: Asked): Promise<ReadyEndpoint> {
  const { refusal } = gateTier(tier)
  if (refusal !== undefined) return { refusal }
  return question.trim() ? findEndpoint() : { refusal: '请输入问题' }
}

type Running = { endpoint: ChatEndpoint; signal: AbortSignal; tell: (event: QaEvent) => void }

/** Answers how it ended, which is still to be told. */
async function runQuestion(asked: Asked, { endpoint, signal, tell }: Running): Promise<QaEnd | null> {
  const { question, ownWords, given } = describeQuestion(asked)
  const run = startWorkflowRun({ entry: 'search', bot: 'search-bot', title: question })
  let failure: QaEnd | null = null
  try {
    const answer = await executeLawQa({
      ...{ endpoint, question, ownWords, signal, context: asked.context },
      tier: parseAiTier(asked.tier),
      isFresh: asked.options?.isFresh,
      retrieve: (...search) => addMaterials(given, retrieveQaSources(getDatabase(), ...search)),
      hasArticle: (ref) => findAskedArticles(getDatabase(), [ref]).length > 0,
      onEvent(event) {
        if (event.kind === 'stage') run.step({ kind: 'text', summary: event.message })
        if (event.kind === 'error') failure = event
        else tell(event)
      },
    })
    if (!answer || signal.aborted) {
      run.finish(signal.aborted ? 'canceled' : 'error')
      return signal.aborted ? null : failure
    }
    run.finish('done', `引用 ${answer.sources.filter(({ cited }) => cited).length} 条材料`)
    return storeAnswer(answer, asked)
  } catch (error) {
    const message = describeChatError(error, endpoint.provider)
    run.finish('error', message)
    return { kind: 'error', message }
  }
}

/** Here and not by its page, which may be gone by now. */
function storeAnswer(answered: QaAnswer, { articleId, options }: Asked): QaEnd {
  const threadId = options?.threadId
  const answer = { ...answered, ...(threadId && { threadId }), ...(articleId && { articleId }) }
  try {
    const { id } = saveAiRecord(getDatabase(), 'qa', answer.question, answer)
    pushEventToAll('onDataChanged')
    return { kind: 'done', answer, recordId: id }
  } catch {
    // The page shows the answer and offers to store it again.
    return { kind: 'done', answer }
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
    const label = labelArticle(article)
    given.push({ kind: 'article', targetId: article.id, label, excerpt: article.text, isNamed: true })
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

function addMaterials(given: QaMaterial[], found: QaMaterial[]): QaMaterial[] {
  const known = new Set(given.map(keyOfMaterial))
  return [...given, ...found.filter((material) => !known.has(keyOfMaterial(material)))]
}
