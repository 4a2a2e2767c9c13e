// By what a law question is searched for: what a model says, or else the words of the question itself.

import { asRecord } from '../../shared/base/asRecord'
import { readArticleNumber } from '../../shared/library/lawCitations'
import type { LawRef } from '../../shared/library/search'
import { readJsonReply } from '../../shared/questions/readJsonReply'

export type QaExtraction = {
  keywords: string[]
  refs: LawRef[]
  /** What the articles might say, in their own words. */
  wordings: string[]
}

const MAX_KEYWORDS = 8
const MAX_KEYWORD_CHARS = 20
const MAX_REFS = 6
const MAX_WORDINGS = 3
const MAX_WORDING_CHARS = 150
/** 1192, 第一千一百九十二条, 287之二 */
const WRITTEN_NUMBER = /^第?([0-9零〇一二三四五六七八九十百千]+)条?(?:之([0-9一二三四五六七八九十]+))?$/

/** Null for a reply that holds nothing to search by. */
export function parseQaExtraction(raw: string): QaExtraction | null {
  const reply = readJsonReply(raw)
  const keywords = asList(reply?.keywords)
    .filter((keyword) => typeof keyword === 'string')
    .map((keyword) => keyword.trim())
    .filter((keyword) => keyword && [...keyword].length <= MAX_KEYWORD_CHARS)
    .slice(0, MAX_KEYWORDS)
  const refs = asList(reply?.articles)
    .flatMap((article): LawRef[] => {
      const { lawTitle, articleNumber: written } = asRecord(article)
      const match = WRITTEN_NUMBER.exec(String(written))
      const articleNumber = match && readArticleNumber(match)
      return typeof lawTitle === 'string' && articleNumber ? [{ lawTitle, articleNumber }] : []
    })
    .slice(0, MAX_REFS)
  const wordings = asList(reply?.wordings)
    .filter((wording) => typeof wording === 'string')
    .map((wording) => wording.replace(/[\s\p{P}]/gu, '').slice(0, MAX_WORDING_CHARS))
    .filter((wording) => wording.length >= 3)
    .slice(0, MAX_WORDINGS)
  return [...keywords, ...refs, ...wordings].length > 0 ? { keywords, refs, wordings } : null
}

/** What is still to be searched for. Null when the materials suffice, and when the reply can't be read. */
export function parseCoverageGap(raw: string): QaExtraction | null {
  return /"sufficient"\s*:\s*true/.test(raw) ? null : parseQaExtraction(raw)
}

function asList(value: unknown): unknown[] {
  return Array.isArray(value) ? value : []
}

/** In this order: a longer word goes before the shorter one that it holds. */
const QA_STOPWORDS =
  '是否 可以 应当 怎么办 怎么 如何 什么 哪些 多久 多少 最长 最低 最高 规定 法律 请问 关于 需要 要求 有没有 算不算 是不是 了吗 的吗 吗 呢 的'.split(
    ' ',
  )
const SEPARATORS = /[？?！!。．.，,、；;：:“”‘’「」『』（）()\s]+/g
const MAX_FALLBACK_KEYWORDS = 6
const MAX_FALLBACK_CHARS = 12

/** The words of the question. Never empty, unless the question is. */
export function fallbackKeywords(question: string): string[] {
  const segments = question.replaceAll(SEPARATORS, ' ')
  const pieces = QA_STOPWORDS.reduce((text, word) => text.replaceAll(word, ' '), segments).split(' ')
  const keywords = new Set(pieces.filter((piece) => [...piece].length >= 2 && [...piece].length <= MAX_FALLBACK_CHARS))
  if (keywords.size > 0) return [...keywords].slice(0, MAX_FALLBACK_KEYWORDS)
  const beginning = [...question.trim()].slice(0, MAX_FALLBACK_CHARS).join('')
  return beginning ? [beginning] : []
}
