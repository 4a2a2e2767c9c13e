// Facts and key dates from pasted quick notes. Rules find what can be checked, a model adds the rest; without a model its half
// is missing, and the draft says so.

import { outputBudgetFor } from '../../shared/ai/contextLimits'
import { describeDoubts } from '../../shared/ai/doubts'
import { localDateString } from '../../shared/base/dates'
import { buildShorthandDraft, type ShorthandDraft } from '../../shared/questions/shorthandPipeline'
import {
  buildShorthandMessages,
  parseShorthandExtraction,
  SHORTHAND_TEMPLATES,
  type ShorthandTemplateKey,
} from '../../shared/questions/shorthandPrompts'
import { describeChatError } from '../ai/chatErrors'
import type { ChatEndpoint, ChatRequest } from '../ai/chatRequest'
import { findEndpoint } from '../ai/consent'
import { KnownTexts } from '../ai/knownTexts'
import { completeChat } from '../ai/transport'
import { findUnfounded } from '../ai/unfounded'
import { getDatabase } from '../base/database'
import { getFolder } from '../folders/folderRows'
import { readMaskRules } from '../folders/maskRules'
import { listFolderSubjects } from '../folders/subjects'
import { selectParties } from '../privacy/casesAtHand'
import { maskTermsForNames } from '../privacy/masking'
import { findNames } from '../privacy/nameForms'
import { discoverMaskTerms } from '../privacy/partyDiscovery'

/** The rest of a longer chat isn't read. In UTF-16 code units. */
const MAX_TEXT_CHARS = 12_000

/** Throws a sentence for the user when the folder is gone or the notes are blank. */
export async function extractShorthand(
  folderId: string,
  template: ShorthandTemplateKey,
  text: string,
): Promise<ShorthandDraft> {
  const db = getDatabase()
  getFolder(db, folderId)
  const roster = listFolderSubjects(db, folderId).map(({ value }) => value)
  const key = Object.hasOwn(SHORTHAND_TEMPLATES, template) ? template : 'intake'
  const { endpoint, refusal } = await findEndpoint()
  return executeShorthandExtraction({ endpoint, refusal, template: key, text: String(text ?? ''), roster })
}

type ExtractionInput = {
  endpoint?: ChatEndpoint
  /** Why there is no endpoint. */
  refusal?: string
  template: ShorthandTemplateKey
  text: string
  /** The names of the parties. */
  roster: string[]
  signal?: AbortSignal
}

export async function executeShorthandExtraction(input: ExtractionInput): Promise<ShorthandDraft> {
  const { endpoint, refusal, template, roster } = input
  const text = cutAtSentence(input.text)
  if (!text.trim()) throw new Error('速记内容是空的。把微信记录或笔录整段粘进来再试一次。')
  const unread = input.text.slice(text.length)
  const cutNotice = unread
    ? `这段记录太长，只读到“${text.trimEnd().slice(-SHOWN_END_CHARS)}”为止，后面的还在输入框里，存好这些再接着整理。`
    : ''
  const { extraction = null, notice = '' } = endpoint
    ? await askModel(endpoint, { ...input, text })
    : { notice: refusal && `${refusal}。${RULES_ONLY}` }
  const names = extraction ? listNameForms(text, roster) : []
  const known = new KnownTexts(text, names.flat().join('\n'))
  const findDoubt = (value: string) => describeDoubts(findUnfounded(value, [known], 'fact'))
  const draft = buildShorthandDraft({
    template,
    text,
    extraction,
    names,
    findDoubt,
    today: localDateString(Date.now()),
  })
  return { ...draft, ...((cutNotice || notice) && { notice: cutNotice + notice }), ...(unread && { unread }) }
}

const SHOWN_END_CHARS = 20
const MAX_SENTENCE_CHARS = 1000

/** A cut within 2026-03-15 would leave another day. */
function cutAtSentence(text: string): string {
  if (text.length <= MAX_TEXT_CHARS) return text
  const read = text.slice(0, MAX_TEXT_CHARS)
  const end = Math.max(...['\n', '。', '；'].map((mark) => read.lastIndexOf(mark))) + 1
  return end > MAX_TEXT_CHARS - MAX_SENTENCE_CHARS ? read.slice(0, end) : read
}

const RULES_ONLY = '这次只做了本机识别（证件号、电话、案号、金额、日期），争议焦点与事件日期需要你手工补。'
const UNREADABLE = '模型这次没返回能用的结构（输出无法解析）。本机识别的字段仍在下面，可以重试一次。'

async function askModel(endpoint: ChatEndpoint, { template, text, roster, signal }: ExtractionInput) {
  const { baseUrl, apiKey, model, provider } = endpoint
  const request: ChatRequest = {
    ...{ baseUrl, apiKey, model, signal },
    feature: '速记整理',
    temperature: 0.1,
    maxTokens: outputBudgetFor(model, 4000),
    messages: buildShorthandMessages(template, text),
    maskTerms: maskTermsForNames(roster),
    isUsable: (answer) => parseShorthandExtraction(answer) !== null,
  }
  try {
    const extraction = parseShorthandExtraction(await completeChat(request))
    return extraction ? { extraction } : { notice: UNREADABLE }
  } catch (error) {
    return {
      notice: `模型这一步没跑通（${describeChatError(error, provider)}）。本机识别的字段仍在下面，争议焦点与事件日期请手工补，或重试一次。`,
    }
  }
}

/** Names leave as pseudonyms and come back in full, where the notes may have had a short form. */
function listNameForms(text: string, roster: string[]): string[][] {
  const { force, isStatuteVocabulary } = readMaskRules()
  const { told } = selectParties([...maskTermsForNames(roster), ...force], text, isStatuteVocabulary)
  const terms = [...told, ...discoverMaskTerms(text, isStatuteVocabulary, told)]
  return findNames(terms, text, new Map(), isStatuteVocabulary).map(({ forms }) => forms)
}
