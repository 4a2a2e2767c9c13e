// What the preview of a law import says and finds.

import type { ParsedArticle } from '../../../shared/corpus/lawImport'

const IMPORT_FORMAT_LABELS = new Map([
  ['docx', 'Word (docx)'],
  ['doc', 'Word (doc)'],
  ['pdf', 'PDF'],
  ['pages', 'Pages'],
  ['json', 'JSON'],
])

export function importFormatLabel(format: string): string {
  return IMPORT_FORMAT_LABELS.get(format) ?? format
}

/** An article with its place in the file, since numbers may repeat. */
export type PlacedArticle = ParsedArticle & { id: string }

/** A number finds the articles that bear it, anything else those that hold it. */
export function findArticles(articles: readonly PlacedArticle[], query: string): readonly PlacedArticle[] {
  const wanted = query.trim()
  if (!wanted) return articles
  if (/^0*[1-9]\d*$/.test(wanted)) return articles.filter(({ articleNumber }) => articleNumber === Number(wanted))
  return articles.filter(({ displayNumber, text }) => displayNumber.includes(wanted) || text.includes(wanted))
}
