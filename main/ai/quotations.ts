// Quotations in a text that a model has written: what somebody has said or some paper has, must stand there word for word.

import type { KnownTexts } from './knownTexts'

const QUOTATION = /“([^“”]{4,})”/g
const ANY_MARKS = /“[^“”]*”|「[^「」]*」|‘[^‘’]*’|"[^"\n]*"|'[^'\n]*'/g
/** Shorter words may be only set off. */
const MIN_QUOTED = 10
/** Somebody, or some paper, has said so, and perhaps more before it. */
const SOURCE =
  /(?:规定|约定|载明|注明|记载|认为|主张|承[认诺]|表示|答复|理由[是为]|[称说]|[条约同书]中?)的?[，：]?(?:“[^“”]*”[，、和及与]?)*$/
/** In the same sentence: 合同第十二条约定，争议“由…管辖” */
const TOLD = /(?:规定|约定|载明|认为|[^\s*#]第[\d零一二三四五六七八九十百千]+条)[^。；\n]*$/
/** New wording that the model proposes. */
const PROPOSAL = /(?:改|换|修订|建议|增加|补充|表述|可以|或者|请|不妨|应该?写)[^“”，。；\n]{0,12}$/

/** Models also quote in 「」, ‘’ and straight marks, above all within JSON. Every character keeps its place. */
export function withUsualMarks(text: string): string {
  return text.replace(ANY_MARKS, (quotation) => `“${quotation.slice(1, -1)}”`)
}

/** Those with a source, and those that a text has in nearly the same words. */
export function findFalseQuotations(written: string, known: readonly KnownTexts[]): string[] {
  const text = withUsualMarks(written)
  return [...text.matchAll(QUOTATION)].flatMap(({ 1: quoted = '', index }) => {
    const before = text.slice(0, index)
    const hasSource = SOURCE.test(before) || (quoted.length >= MIN_QUOTED && TOLD.test(before))
    if (PROPOSAL.test(before) || (quoted.length < MIN_QUOTED && !hasSource)) return []
    const parts = quoted.split(/…+|\.{3,}/).filter((part) => !known.some((texts) => texts.quotes(part)))
    return parts.filter((part) => hasSource || known.some((texts) => texts.resembles(part)))
  })
}
