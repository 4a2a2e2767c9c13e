// A law on its way in from a document: what was recognised, and what the user confirmed of it.

import type { DocumentFormat } from '../documents/documents'
import type { LawInput, ProcessedLaw } from '../library/laws'

/** Where the recognition is doubtful. The page offers the articles to look at. */
export type ImportWarning = {
  message: string
  suggestion: string
  articleRefs?: { articleNumber: number; label: string }[]
}

export type ParsedSection = Omit<ProcessedLaw['sections'][number], 'id'>
export type ParsedArticle = Omit<ProcessedLaw['articles'][number], 'id'>

/** Every field is filled, with an empty text for what isn't known. */
export type ImportedLawMeta = Required<LawInput>

export type LawImportPreview = {
  filePath: string
  fileName: string
  format: DocumentFormat | 'json'
  meta: ImportedLawMeta
  /** The law on the desk with this title, if the text may take its place. */
  existingLawId: string | null
  /** What an update of that law would change. */
  existingDiff: Pick<LawDiff, 'addedArticleCount' | 'updatedArticleCount' | 'missingArticleCount'> | null
  /** How the text is named beside the law with this title. A `reason` speaks against an update. */
  beside?: { title: string; status: string; reason: string } | null
  sections: ParsedSection[]
  articles: ParsedArticle[]
  warnings: ImportWarning[]
}

export type LawImportPreviewResult =
  { status: 'ok'; preview: LawImportPreview } | { status: 'canceled' } | { status: 'failed'; message: string }

export type LawImportInput = {
  /** Of the law to update; null makes a new one, whatever its title. */
  lawId: string | null
  meta: ImportedLawMeta
  sections: ParsedSection[]
  articles: ParsedArticle[]
}

/** How a law's incoming articles differ from the stored ones; missing are those that only the library holds. */
export type LawDiff = {
  addedArticleCount: number
  updatedArticleCount: number
  missingArticleCount: number
  hadArticles: boolean
}

export type LawImportResult = LawDiff & { lawId: string; articleCount: number; sectionCount: number }
