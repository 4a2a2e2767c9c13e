// Whom the user has once told stays known. Each person keeps the letter behind his pseudonym, so that two copies read together
// accuse nobody of what another did; and who still stands in some text when his case is deleted goes on being replaced.

import type { Database } from 'better-sqlite3'
import { withoutFormats } from '../../shared/base/markdown'
import type { KnownName } from '../../shared/folders/folders'
import { sha256 } from '../base/hash'
import { shortestForm } from '../privacy/casesAtHand'
import type { NumberPersons, Person } from '../privacy/pseudonyms'
import { toSimplified } from '../privacy/simplified'
import { findWords } from '../privacy/wordSearch'

/** Whoever is named for the first time gets the next letter. Nobody loses his, since copies with it are in other hands. His name
 *  isn't stored, only its hash: what the user deletes for good can't be read here. */
export function createPersonNumbers(db: Database): NumberPersons {
  const find = db
    .prepare<[string, string], number>('SELECT number FROM person_letters WHERE stem = ? AND name_hash = ?')
    .pluck()
  const enter = db
    .prepare<[Record<string, string>], number>(
      `INSERT INTO person_letters (stem, name_hash, number)
      SELECT @stem, @hash, ifnull(max(number) + 1, 0) FROM person_letters WHERE stem = @stem RETURNING number`,
    )
    .pluck()
  return db.transaction((persons: readonly Person[]) =>
    persons.map(({ stem, name }) => {
      const hash = sha256(name)
      return find.get(stem, hash) ?? enter.get({ stem, hash }) ?? 0
    }),
  )
}

/** The names of deleted cases and parties that some text or file may still hold. */
export function listKeptNames(db: Database): KnownName[] {
  return db.prepare<[], KnownName>('SELECT value, kind FROM kept_names ORDER BY rowid').all()
}

/** From now on the name is replaced only where a text gives it away. */
export function forgetKeptName(db: Database, value: string): KnownName[] {
  db.prepare('DELETE FROM kept_names WHERE value = ?').run(value)
  return listKeptNames(db)
}

/** For names that have just gone with their case or from its roster. Those that no text can hold any more are forgotten. */
export function keepRemainingNames(db: Database, names: readonly KnownName[]): void {
  const keep = db.prepare('INSERT INTO kept_names (value, kind) VALUES (?, ?) ON CONFLICT DO NOTHING')
  for (const { value, kind } of names) keep.run(value, kind)
  db.exec('DELETE FROM kept_names WHERE value IN (SELECT value FROM folder_subjects)')
  // Nobody knows what these say: only their names are stored, and a scan may take minutes to read.
  if (db.prepare('SELECT 1 FROM folder_files LIMIT 1').get()) return
  const kept = listKeptNames(db)
  const found = findInTexts(db, kept.map(searchedForm))
  for (const name of kept) if (!found.has(searchedForm(name))) forgetKeptName(db, name.value)
}

const CHARS_A_PASS = 1_000_000

/** One pass over all texts for all words: the names become more with each deleted case, and nearly all stand somewhere. */
function findInTexts(db: Database, words: string[]): ReadonlySet<string> {
  const found = new Set<string>()
  // Without its blanks a text in letters is one long word, in which only these are looked for one by one.
  const latin = words.filter((word) => /[a-z]/.test(word))
  let texts = ''
  const search = () => {
    for (const { word } of findWords(texts, words)) found.add(word)
    for (const word of latin) if (texts.includes(word)) found.add(word)
    texts = ''
  }
  for (const text of db.prepare<[], string>(REMAINING_TEXTS).pluck().iterate()) {
    texts += `${asSearched(withoutFormats(text))}\n`
    if (texts.length > CHARS_A_PASS) search()
  }
  search()
  return found
}

const searchedForm = ({ value, kind }: KnownName) => asSearched(shortestForm({ value: toSimplified(value), kind }))

/** As what leaves is searched: a line may end within a name, in JSON too, and 黃河 is 黄河. */
function asSearched(text: string): string {
  return toSimplified(text)
    .replace(/[\s\p{Cf}]|\\[nrt]/gu, '')
    .toLowerCase()
}

/** All that the user or a model has written. Notes in the trash may come back. */
const REMAINING_TEXTS = [
  'title || content AS text FROM notes',
  'name FROM tags',
  'note_json FROM notes_to_import',
  'title || court || source || summary || relevance || quote || tags_json FROM case_references',
  'note FROM article_relations',
  'title || payload_json FROM ai_records',
  'name || description FROM folders',
  'role FROM folder_subjects',
  'field || value || source FROM folder_facts',
  'title || basis FROM folder_events',
  'content_json FROM kept_forms',
  'name || template_json FROM draft_templates',
  'title || description FROM review_checklist_items',
  'title || message FROM agent_runs',
]
  .map((text) => `SELECT ${text}`)
  .join(' UNION ALL ')
