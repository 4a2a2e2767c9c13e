// Takes the preinstalled cases into the library at every start, after the laws that they cite. Guiding cases are known
// by a hash each, gazette cases by one fingerprint for all; cases that are no longer shipped stay.

import fs from 'node:fs'
import path from 'node:path'
import type { Database } from 'better-sqlite3'
import { gazetteDay } from '../../shared/corpus/cases'
import { extractLawCitations } from '../../shared/library/lawCitations'
import { findResource } from '../base/resources'
import { parseRelatedLaws, prepareCaseLinks } from './caseLinks'
import { takeCorpusFile } from './corpusFiles'

export function seedGuidingCasesIfNeeded(db: Database): void {
  importProcessedCases(db, findResource('data/processed/cases'))
}

export function seedGazetteCasesIfNeeded(db: Database): void {
  importProcessedGazetteCases(db, findResource('data/processed/gazette-cases'))
}

export function importProcessedCases(db: Database, folder: string): void {
  if (!isThere(folder, 'manifest.json')) return
  const entries = takeCorpusFile(
    folder,
    'manifest.json',
    (manifest: { cases?: ManifestEntry[] }) => manifest.cases ?? [],
  )
  const storedHashes = new Map(db.prepare<[], [string, string]>('SELECT id, hash FROM guiding_cases').raw().all())
  const changed = entries.filter(({ id, hash }) => storedHashes.get(id) !== hash)
  if (changed.length === 0) return
  const write = db.prepare(`
    INSERT OR REPLACE INTO guiding_cases (id, number, title, keywords_json, gist, facts, result, reasoning,
      related_laws_json, issued_line, published_at, source_url, hash)
    VALUES (@id, @number, @title, @keywords, @gist, @facts, @result, @reasoning, @relatedLaws, @issuedLine,
      @publishedAt, @sourceUrl, @hash)`)
  db.transaction(() => {
    const linkCase = prepareCaseLinks(db, 'guiding_case_article_links')
    for (const { file, hash } of changed) {
      if (!isThere(folder, file)) continue
      takeCorpusFile(folder, file, (guidingCase: GuidingCaseFile) => {
        write.run({ ...toGuidingCaseRow(guidingCase), hash })
        linkCase(guidingCase.id, parseRelatedLaws(guidingCase.relatedLaws), guidingCase.publishedAt)
      })
    }
  })()
}

export function importProcessedGazetteCases(db: Database, folder: string): void {
  if (!isThere(folder, 'manifest.json')) return
  const fingerprint = takeCorpusFile(
    folder,
    'manifest.json',
    (manifest: { generatedAt?: string; count?: number }) => `${manifest.generatedAt ?? ''}#${manifest.count ?? 0}`,
  )
  const stored = db.prepare<[], string>('SELECT fingerprint FROM gazette_import_state').pluck().get()
  if (stored === fingerprint) return
  const write = db.prepare(`
    INSERT OR REPLACE INTO gazette_cases (id, title, category, issue_year, issue_no, case_number, court, doc_type,
      summary, body, source_url)
    VALUES (@id, @title, @category, @issueYear, @issueNo, @caseNumber, @court, @docType, @summary, @body, @sourceUrl)`)
  db.transaction(() => {
    const linkCase = prepareCaseLinks(db, 'gazette_case_article_links')
    for (const file of fs.readdirSync(folder)) {
      if (!file.startsWith('gazette-') || !file.endsWith('.json')) continue
      takeCorpusFile(folder, file, (gazetteCase: Partial<GazetteCaseFile>) => {
        if (!hasText(gazetteCase)) return
        const body = joinParagraphs(gazetteCase.body)
        const summary = joinParagraphs(gazetteCase.summary ?? [])
        write.run({ ...OPTIONAL_TEXTS, ...gazetteCase, summary, body })
        linkCase(gazetteCase.id, extractLawCitations(body), gazetteDay(gazetteCase.issueYear))
      })
    }
    db.prepare('INSERT OR REPLACE INTO gazette_import_state (id, fingerprint) VALUES (1, ?)').run(fingerprint)
  })()
}

type ManifestEntry = { id: string; file: string; hash: string }

/** Long texts are lists of paragraphs. */
type GuidingCaseFile = {
  id: string
  number: number
  title: string
  keywords: string[]
  gist: string[]
  facts: string[]
  result: string[]
  reasoning: string[]
  /** Such as "《中华人民共和国民法典》第一千一百六十五条". */
  relatedLaws: string[]
  issuedLine: string
  publishedAt: string
  sourceUrl: string
}

function toGuidingCaseRow(file: GuidingCaseFile) {
  return {
    ...file,
    keywords: JSON.stringify(file.keywords),
    gist: joinParagraphs(file.gist),
    facts: joinParagraphs(file.facts),
    result: joinParagraphs(file.result),
    reasoning: joinParagraphs(file.reasoning),
    relatedLaws: JSON.stringify(file.relatedLaws),
  }
}

type GazetteCaseFile = {
  id: string
  title: string
  issueYear: number
  issueNo: number
  body: string[]
  summary?: string[]
  category?: string
  caseNumber?: string
  court?: string
  docType?: string
  sourceUrl?: string
}

function hasText(file: Partial<GazetteCaseFile>): file is GazetteCaseFile {
  return Boolean(file.id && file.title && Array.isArray(file.body) && file.body.length)
}

const OPTIONAL_TEXTS = { category: '', caseNumber: '', court: '', docType: '', sourceUrl: '' }

function isThere(folder: string, file: string): boolean {
  return fs.existsSync(path.join(folder, file))
}

function joinParagraphs(paragraphs: string[]): string {
  return paragraphs.join('\n')
}
