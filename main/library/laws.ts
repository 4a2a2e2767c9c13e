// What the user does with whole laws: make one by hand, edit its particulars, move it to the trash and back, delete it
// for good. Texts of whole laws come in through `main/corpus/writeLaw.ts`.

import { createHash } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import { isCurrentLawStatus } from '../../shared/library/lawStatus'
import type { Law, LawInput } from '../../shared/library/laws'
import { cleanOptionalText } from '../base/textInput'
import { relinkNotes } from '../notes/articleLinks'
import { indexStoredArticles, removeLawFromIndex } from './articleIndex'
import { detachArticles } from './detachArticles'
import { getLaw, IS_OF_PRESENT_TEXT } from './lawRows'
import { cleanLawTitle } from './lawTitles'

export function createLaw(db: Database, input: LawInput): Law {
  const law = cleanLawInput(input)
  const id = makeLawId(db, law.title)
  const insert = db.prepare(`
    INSERT INTO laws (id, official_id, title, category, issuing_authority, promulgation_date, effective_date, status,
      updated_at, origin)
    VALUES (@id, @officialId, @title, @category, @issuingAuthority, @promulgationDate, @effectiveDate, @status,
      @updatedAt, 'import')`)
  insert.run({ ...law, id, updatedAt: new Date().toISOString() })
  return getLaw(db, id)
}

export function updateLaw(db: Database, lawId: string, input: LawInput): Law {
  const law = cleanLawInput(input)
  const stored = getLaw(db, lawId)
  const isRenamed = law.title !== stored.title
  const update = db.prepare(`
    UPDATE laws SET official_id = @officialId, title = @title, category = @category,
      issuing_authority = @issuingAuthority, promulgation_date = @promulgationDate, effective_date = @effectiveDate,
      status = @status, updated_at = @updatedAt
    WHERE id = @id`)
  db.transaction(() => {
    if (isRenamed) removeLawFromIndex(db, lawId)
    update.run({ ...law, id: lawId, updatedAt: new Date().toISOString() })
    if (isCurrentLawStatus(law.status)) reviveArticles(db, lawId)
    if (isRenamed) {
      indexStoredArticles(db, 'articles.law_id = ?', lawId)
      relinkNotes(db, law.title)
    }
  })()
  return getLaw(db, lawId)
}

/** A law in force has articles in force. In older libraries a repealed law's were all marked with it. */
function reviveArticles(db: Database, lawId: string): void {
  db.prepare(`
    UPDATE articles SET status = 'effective' WHERE law_id = @lawId AND NOT EXISTS (
      SELECT 1 FROM articles WHERE law_id = @lawId AND status NOT IN ('repealed', 'amended'))`).run({ lawId })
}

/** Moves the law to the trash. Its articles can still be opened, but searches no longer find them. */
export function deleteLaw(db: Database, lawId: string): void {
  db.transaction(() => {
    removeLawFromIndex(db, lawId)
    setDeleted(db, lawId, 1)
  })()
}

export function restoreLaw(db: Database, lawId: string): void {
  db.transaction(() => {
    removeLawFromIndex(db, lawId) // A law that isn't in the trash has its rows already.
    setDeleted(db, lawId, 0)
    indexStoredArticles(db, 'articles.law_id = ?', lawId)
    relinkNotes(db, getLaw(db, lawId).title)
  })()
}

/** From the trash or from the desk. The user's notes stay, and go over to another law of this title that has their articles. */
export function permanentlyDeleteLaw(db: Database, lawId: string): void {
  db.transaction(() => {
    const title = db.prepare<[string], string>('SELECT title FROM laws WHERE id = ?').pluck().get(lawId)
    detachArticles(db, 'articles.law_id = ?', lawId)
    removeLawFromIndex(db, lawId)
    rememberForgottenLaw(db, lawId)
    db.prepare("DELETE FROM favorites WHERE target_type = 'law' AND target_id = ?").run(lawId)
    db.prepare('DELETE FROM laws WHERE id = ?').run(lawId)
    if (title !== undefined) relinkNotes(db, title)
  })()
}

/** Runs in the transaction of the article write that changes the counts. */
export function refreshLawCounts(db: Database, lawId: string): void {
  const update = db.prepare(`
    UPDATE laws SET updated_at = ?,
      article_count = (SELECT COUNT(*) FROM articles
        WHERE law_id = laws.id AND ${IS_OF_PRESENT_TEXT}),
      section_count = (SELECT COUNT(*) FROM law_sections WHERE law_id = laws.id)
    WHERE id = ?`)
  update.run(new Date().toISOString(), lawId)
}

function cleanLawInput(input: LawInput): Required<LawInput> {
  const title = cleanLawTitle(cleanOptionalText(input.title))
  if (!title) throw new Error('法规名称不能为空')
  return {
    title,
    officialId: cleanOptionalText(input.officialId),
    category: cleanOptionalText(input.category),
    issuingAuthority: cleanOptionalText(input.issuingAuthority),
    promulgationDate: cleanOptionalText(input.promulgationDate),
    effectiveDate: cleanOptionalText(input.effectiveDate),
    status: cleanOptionalText(input.status) || 'effective',
  }
}

/** A law in the trash keeps its id taken. */
export function makeLawId(db: Database, title: string): string {
  const base = `law-${createHash('sha1').update(title).digest('hex').slice(0, 8)}`
  const findLaw = db.prepare('SELECT 1 FROM laws WHERE id = ?')
  let id = base
  for (let count = 2; findLaw.get(id); count += 1) id = `${base}-${count}`
  return id
}

function setDeleted(db: Database, lawId: string, isDeleted: 0 | 1): void {
  const update = db.prepare('UPDATE laws SET is_deleted = ?, updated_at = ? WHERE id = ?')
  update.run(isDeleted, new Date().toISOString(), lawId)
}

/** The next start would otherwise bring a preinstalled law back. What the user made or imported was never preinstalled. */
function rememberForgottenLaw(db: Database, lawId: string): void {
  const remember = db.prepare(`
    INSERT INTO forgotten_seed_laws (law_id, deleted_at) SELECT id, ? FROM laws WHERE id = ? AND origin <> 'import'
    ON CONFLICT (law_id) DO UPDATE SET deleted_at = excluded.deleted_at`)
  remember.run(new Date().toISOString(), lawId)
}
