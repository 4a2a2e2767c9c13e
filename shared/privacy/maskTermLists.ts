// The two lists of words that the user has masked in every request. Main process and pages go by the same rules, so that
// no word is shown as protected that isn't.

/** The preference that holds the list: words that go out as a pseudonym, and words that never go out at all. */
export type MaskTermList = 'maskForceTerms' | 'maskRedactTerms'

/** What stands in an answer for a word that is never sent. The model doesn't know the word, and nothing can bring it back. */
export const HIDDEN_WORD = /【已隐去\d*】/

export const MAX_TERMS = 100
const MIN_LENGTH = 2
const MAX_LENGTH = 40

/** The words of a stored list that take part. A file may hold blanks, duplicates and whole paragraphs. */
export function soundMaskTerms(stored: unknown): string[] {
  if (!Array.isArray(stored)) return []
  const terms = stored
    .filter((term) => typeof term === 'string')
    .flatMap(readMaskTerms)
    .filter((term) => refuseMaskTerm(term) === null)
  return [...new Set(terms)].slice(0, MAX_TERMS)
}

/** Who types 北极星、底价 means two words: no text has both as one. Blanks are one empty word. */
export function readMaskTerms(typed: string): string[] {
  const terms = typed.split(/[、，；;\n]/).map((term) => term.trim())
  return terms.some(Boolean) ? terms.filter(Boolean) : ['']
}

/** Why the word can't take part, in a sentence for the user. Null when it can. */
export function refuseMaskTerm(term: string): string | null {
  if (term.length < MIN_LENGTH) return '词条至少两个字：单字整词替换会误伤正文'
  if (term.length > MAX_LENGTH) return `词条最多 ${MAX_LENGTH} 个字，这一条没有加入。请只填姓名、企业名或代号本身`
  return null
}
