// Answers a question about the law from the library alone. A model decides one thing: what is still missing. The answer must
// rest on the materials and cite them.

import { archiveNoticeText } from '../../shared/ai/archiveNotice'
import { describeDoubts } from '../../shared/ai/doubts'
import { BUSY_NOTICE, CUT_OFF_NOTICE } from '../../shared/ai/pageChats'
import type { AiTier } from '../../shared/ai/tiers'
import type { LawRef } from '../../shared/library/search'
import type {
  QaAnswer,
  QaAnswerSource,
  QaEvent,
  QaFollowUpContext,
  QaSearchRound,
} from '../../shared/questions/lawQuestion'
import { extractCitedRefs } from '../../shared/questions/materialMarkers'
import { followUpChips, INTENT_NARRATION, type QaRoute, routeQaQuestion } from '../../shared/questions/qaRouting'
import { readJsonReply } from '../../shared/questions/readJsonReply'
import type { ChatEndpoint, ChatRequest } from '../ai/chatRequest'
import { ENDLESS, isWholeAnswer } from '../ai/isWholeAnswer'
import { completeChat, EgressCanceledError, streamChat } from '../ai/transport'
import { doubtAnswer } from '../ai/unfounded'
import type { QaMaterial } from '../library/retrieval'
import { buildAnswerMessages, buildCoverageMessages, buildExtractionMessages } from './qaPrompts'
import { fallbackKeywords, parseCoverageGap, parseQaExtraction, type QaExtraction } from './searchWords'

export type LawQaOptions = {
  endpoint: ChatEndpoint
  question: string
  /** The question without what the program put before it. */
  ownWords?: string
  retrieve: (keywords: string[], refs: LawRef[], wordings: string[]) => QaMaterial[]
  /** Whether the library has the article that the question names. */
  hasArticle: (ref: LawRef) => boolean
  onEvent: (event: QaEvent) => void
  signal?: AbortSignal
  context?: QaFollowUpContext | null
  tier: AiTier
  /** No stored answer will do. */
  isFresh?: boolean
}

const MAX_FOLLOWUP_ROUNDS = 2
const MAX_SOURCES = 16
const MAX_FIRST_KEYWORDS = 6
const MAX_ANSWER_CHARS = 60_000
const TOO_LONG_NOTE = '\n\n（输出过长，已截断）'
const CUT_OFF_NOTE = `\n\n（${CUT_OFF_NOTICE}）`
const NOTHING_FOUND =
  '本地法库里没有检索到相关条文。换个说法试试，或写出具体的法律名与条号；也可能相关法规还没拉取，可到「法律库」的「法规全集」上架后再问'
/** The words of a question are seldom those of a statute: that they find nothing says little of the library. */
const NO_SEARCH_WORDS =
  '模型没有给出能用的检索词，只用问题里的词没有检索到条文。请重试一次，或写出具体的法律名与条号；连续如此请换一个模型'

/** Null when the question was cancelled or has ended with an "error" event. Throws what the model call throws. */
export async function executeLawQa(options: LawQaOptions): Promise<QaAnswer | null> {
  try {
    return await answerQuestion(options)
  } catch (error) {
    if (options.signal?.aborted) return null
    throw error
  }
}

async function answerQuestion(options: LawQaOptions): Promise<QaAnswer | null> {
  const { question, ownWords = question, context, onEvent, signal } = options
  const route = routeQaQuestion(ownWords)
  // 相关的法条依据 names a law, but no article of it.
  const told: QaRoute = route.refs?.some(({ articleNumber }) => !articleNumber) ? { intent: 'general' } : route
  tellStage(options, INTENT_NARRATION[told.intent])
  const { keywords, refs, wordings, failure, isByRule } = await planSearch(options, route)

  signal?.throwIfAborted()
  tellStage(options, '正在检索本地法库与笔记…')
  const found = options.retrieve(keywords, refs, wordings)
  if (found.length === 0) {
    // An empty library and a wrong key would look the same.
    if (failure) throw failure
    onEvent({ kind: 'error', message: isByRule ? NO_SEARCH_WORDS : NOTHING_FOUND })
    return null
  }
  const { materials, rounds } = await searchFurther(options, found)

  signal?.throwIfAborted()
  const sources = materials.map(({ kind, targetId, label, excerpt }, index): QaAnswerSource => {
    return { kind, targetId, label, excerpt, ref: index + 1, cited: false }
  })
  tellStage(options, `已找到 ${sources.length} 条相关材料，正在生成回答…`)
  const { text, note } = await writeAnswer(options, sources)
  if (!text) {
    onEvent({ kind: 'error', message: '模型没有返回内容，请重试或更换模型' })
    return null
  }
  const citedRefs = extractCitedRefs(text)
  return {
    question,
    answeredAt: new Date().toISOString(),
    model: options.endpoint.model,
    answer: text + note,
    sources: sources.map((source) => ({ ...source, cited: citedRefs.has(source.ref) })),
    searchRounds: [{ keywords, addedCount: found.length }, ...rounds],
    ...(context && { followUpOf: context.question }),
    followUpChips: followUpChips(told, ownWords),
  }
}

function tellStage({ onEvent }: LawQaOptions, message: string): void {
  onEvent({ kind: 'stage', message })
}

type SearchPlan = QaExtraction & {
  /** The model gave nothing to search by: there are only the question's own words. */
  isByRule?: true
  /** Why, when its service failed. */
  failure?: unknown
}

/** Articles that the question names need no model. */
async function planSearch(options: LawQaOptions, { refs = [] }: QaRoute): Promise<SearchPlan> {
  const { question, ownWords = question, context } = options
  const named = refs.filter((ref) => ref.articleNumber && options.hasArticle(ref))
  if (named.length > 0) return { keywords: fallbackKeywords(ownWords), refs: named, wordings: [] }
  const questions = [...earlierQuestions(context), ownWords]
  const titles = refs.map(({ lawTitle }) => lawTitle)
  const ownKeywords = [...new Set([...titles, ...fallbackKeywords(questions.reverse().join('\n'))])]
  const byRule: SearchPlan = {
    keywords: ownKeywords.slice(0, MAX_FIRST_KEYWORDS),
    refs: [],
    wordings: [],
    isByRule: true,
  }
  try {
    const reply = await completeChat({
      ...describeRequest(options, '法库问答·检索分析'),
      messages: buildExtractionMessages(describeTalk(options)),
      temperature: 0,
      maxTokens: 400,
      isUsable: (answer) => parseQaExtraction(answer) !== null,
    })
    const extraction = parseQaExtraction(reply)
    if (!extraction) return byRule
    return extraction.keywords.length > 0 ? extraction : { ...extraction, keywords: byRule.keywords }
  } catch (failure) {
    if (isUsersWord(failure, options)) throw failure
    return { ...byRule, failure }
  }
}

/** Lets the model ask for what the materials lack, and stops when that brings nothing new. */
async function searchFurther(options: LawQaOptions, found: QaMaterial[]) {
  const rounds: QaSearchRound[] = []
  let materials = found
  while (rounds.length < MAX_FOLLOWUP_ROUNDS) {
    options.signal?.throwIfAborted()
    tellStage(options, '正在核对材料是否充分…')
    const gap = await findGap(options, materials)
    if (!gap) break
    tellStage(options, `材料不足，补充检索：${gap.keywords.join('、') || '指定法条'}`)
    const known = new Set(materials.map(keyOfMaterial))
    const added = options
      .retrieve(gap.keywords, gap.refs, gap.wordings)
      .filter((material) => !known.has(keyOfMaterial(material)))
    materials = fitMaterials([...materials, ...added])
    const addedCount = materials.filter((material) => !known.has(keyOfMaterial(material))).length
    if (addedCount === 0) break
    rounds.push({ keywords: gap.keywords, addedCount })
    tellStage(options, `已补充 ${addedCount} 条材料`)
  }
  return { materials, rounds }
}

async function findGap(options: LawQaOptions, materials: QaMaterial[]): Promise<QaExtraction | null> {
  try {
    const reply = await completeChat({
      ...describeRequest(options, '法库问答·补充检索'),
      messages: buildCoverageMessages(describeTalk(options), materials),
      temperature: 0,
      maxTokens: 300,
      isUsable: (answer) => readJsonReply(answer) !== null,
    })
    return parseCoverageGap(reply)
  } catch (failure) {
    if (isUsersWord(failure, options)) throw failure
    return null
  }
}

/** What was asked for by name takes the place of what was merely found, the last of it first. */
function fitMaterials(materials: QaMaterial[]): QaMaterial[] {
  const fitting = [...materials]
  while (fitting.length > MAX_SOURCES) {
    const last = fitting.findLastIndex(({ isNamed }) => !isNamed)
    fitting.splice(last, 1)
  }
  return fitting
}

/** An earlier text of an article is another material than the present one, and only its label tells. */
export function keyOfMaterial({ kind, targetId, label }: QaMaterial): string {
  return `${kind}:${targetId}:${label}`
}

async function writeAnswer(options: LawQaOptions, sources: QaAnswerSource[]) {
  const { question, context, onEvent } = options
  let note = ''
  const request: ChatRequest = {
    ...describeRequest(options, '法库问答·作答'),
    messages: buildAnswerMessages(question, sources, context),
    temperature: 0.3,
    maxTokens: 2048,
    maxChars: MAX_ANSWER_CHARS,
    onCacheHit: (storedAt) => tellStage(options, archiveNoticeText(storedAt)),
    onCompletion: (completion) => {
      if (!isWholeAnswer(completion)) note = completion.finishReason === ENDLESS ? TOO_LONG_NOTE : CUT_OFF_NOTE
    },
  }
  const answer = await streamChat(request, (delta) => onEvent({ kind: 'chunk', delta }))
  const doubt = describeDoubts(doubtAnswer(answer, request.messages))
  return { text: answer.trim(), note: doubt ? `${note}\n\n> ⚠️ ${doubt}` : note }
}

function describeRequest(options: LawQaOptions, feature: string) {
  const { endpoint, tier, signal, isFresh } = options
  const { baseUrl, apiKey, model } = endpoint
  const onWait = () => tellStage(options, BUSY_NOTICE)
  return { baseUrl, apiKey, model, tier, signal, feature, isFresh, onWait }
}

/** Whoever refuses to send one request isn't asked about the next. */
function isUsersWord(failure: unknown, { signal }: LawQaOptions): boolean {
  return signal?.aborted || failure instanceof EgressCanceledError
}

/** A follow-up such as 讲得更详细一些 holds no word of what it is about. */
function describeTalk({ question, context }: LawQaOptions): string {
  const earlier = earlierQuestions(context)
  return earlier.length > 0 ? `${earlier.join('\n')}\n（追问）${question}` : question
}

function earlierQuestions(context?: QaFollowUpContext | null): string[] {
  return context ? [...(context.earlierQuestions ?? []), context.question] : []
}
