// The ids of articles that the user brings in. Notes hang on them, so a law that comes again gives the same ones.

import type { Database } from 'better-sqlite3'
import type { ParsedArticle } from '../../shared/corpus/lawImport'
import type { ProcessedLaw } from '../../shared/library/laws'

/** A law has each number once: a later article of the same number keeps it behind this many for each time. */
export const REPEAT_STEP = 10_000_000

/** Without the articles that have no number. */
export function identifyArticles(lawId: string, articles: readonly ParsedArticle[]): ProcessedLaw['articles'] {
  const counts = new Map<number, number>()
  return articles
    .filter(({ articleNumber }) => Number.isInteger(articleNumber) && articleNumber > 0)
    .map((article) => {
      const count = (counts.get(article.articleNumber) ?? 0) + 1
      counts.set(article.articleNumber, count)
      const id = `${lawId}-${String(article.articleNumber).padStart(4, '0')}`
      if (count === 1) return { ...article, id }
      return { ...article, id: `${id}-r${count}`, articleNumber: article.articleNumber + count * REPEAT_STEP }
    })
}

/** Blanks and empty lines get lost on the way through a document. An article that differs from the stored one in nothing
 *  else keeps its stored text, and with it the places of the notes in it. */
export function keepStoredTexts(
  db: Database,
  lawId: string,
  articles: ProcessedLaw['articles'],
): ProcessedLaw['articles'] {
  const read = db.prepare<[string], [string, string]>('SELECT id, text FROM articles WHERE law_id = ?').raw()
  const storedTexts = new Map(read.all(lawId))
  return articles.map((article) => {
    const stored = storedTexts.get(article.id)
    return stored !== undefined && printedText(stored) === printedText(article.text)
      ? { ...article, text: stored }
      : article
  })
}

function printedText(text: string): string {
  return text
    .split('\n')
    .map((line) => line.replace(/[\s\u200b]/g, ''))
    .filter(Boolean)
    .join('\n')
}

/** The number as printed, of an article that `identifyArticles` has numbered. */
export function printedNumber(articleNumber: number): number {
  return articleNumber % REPEAT_STEP
}
