// How the lines of a Chinese statute begin. The document reader rebuilds the paragraphs of a PDF by it, and the import of
// laws finds headings and articles by it.

export const NUMERAL = '[一二三四五六七八九十百千万零〇两]+'
const ARTICLE = new RegExp(`^第${NUMERAL}条`)
const HEADING = new RegExp(`^第${NUMERAL}(?:编|分编|章|节)`)
/** Some laws part the numbers of their articles, not those of their chapters. */
const TITLED_HEADING = new RegExp(`^第${NUMERAL}(?:编|分编|章|节)(?!的|规定|所|至|或|和|及)[^，。；：]{2,24}$`)
const SPACED_FIRST_ARTICLE = /^第一条\s/
/** 第三条, 第三条之一 or 第三章 at the beginning of a line, when a blank or nothing follows. */
export const SPACED_NUMBER = new RegExp(`^第${NUMERAL}(?:条(?:之${NUMERAL})?|编|分编|章|节)(?:\\s|$)`)

/** Ideographic spaces count as blanks, and a run of blanks and tabs as one. */
export function normalizeSpaces(text: string): string {
  return text
    .replaceAll('\u3000', ' ')
    .replace(/[ \t]+/g, ' ')
    .trim()
}

/**
 * Whether a document parts its numbers from what follows, as in "第一条 为了". There 第二条规定的, at the beginning of a
 * line, goes on with a sentence: pass the answer to `isArticleStart` and `isHeading`.
 */
export function hasSpacedNumbers(lines: string[]): boolean {
  return lines.some((line) => SPACED_FIRST_ARTICLE.test(line))
}

export function isArticleStart(text: string, isSpaced = false): boolean {
  return ARTICLE.test(text) && (!isSpaced || SPACED_NUMBER.test(text))
}

/** 附则 is often written with a blank between its two characters. */
export function isHeading(text: string, isSpaced = false): boolean {
  return (
    /^附\s*则$/.test(text) ||
    (HEADING.test(text) && (!isSpaced || SPACED_NUMBER.test(text) || TITLED_HEADING.test(text)))
  )
}
