// What of each party leaves, on annotated texts: a request with each goes through the privacy step as it would to a model, its
// roster on a case. A file begins with its roster, then a line of hyphens and the text follow, with marks such as «p1|潘晓琳»: `p`
// and `n` a person's name and what else he is called by, `c` a company, each with its number, which for the roster's is their
// place on it; `i` and `a` an identifier and an address; `f` a fact and `o` an office, which stay.

import { execFile } from 'node:child_process'
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { promisify } from 'node:util'
import BetterSqlite3 from 'better-sqlite3'
import { app } from 'electron'
import { passPrivacyStep } from '../main/ai/privacyStep'
import { setMaskAuditRecorder, setMaskRules } from '../main/ai/transportHooks'
import { setPreferences } from '../main/base/preferences'
import { migrateDatabase } from '../main/database/migrate'
import { createFolder } from '../main/folders/folders'
import { buildMaskRules } from '../main/folders/maskRules'
import { addFolderSubject, isStatuteVocabulary } from '../main/folders/subjects'
import { isUnclearPerson } from '../main/privacy/pseudonyms'
import { remember } from '../main/privacy/remember'
import type { ChatMessage } from '../shared/ai/chat'
import { type Alignment, alignTexts } from './alignTexts'

type Subject = { value: string; kind: 'person' | 'company' }
/**
 * Plain text between marks has an empty kind. The texts of all parts, joined, are the text as
 * written, and the offsets in compareTexts rest on that.
 */
type Part = { kind: string; number: string; text: string }

/**
 * This goes from one process to another as JSON, so it holds plain values alone.
 */
type Findings = { counts: Record<string, number>; lines: string[] }

/** Each text has a process of its own: what one request has replaced is known in the next. */
const [library = '', ...inputs] = process.argv.slice(2)
/**
 * The same script plays both roles: with a text file it measures that text and prints its
 * findings, with folders it starts itself once for each text in them.
 */
const [input = ''] = inputs
if (input.endsWith('.txt')) void measureText(input)
else void measureAll(inputs)

async function measureAll(folders: string[]): Promise<void> {
  const files = folders.flatMap((folder) =>
    fs
      .readdirSync(folder)
      .filter((name) => name.endsWith('.txt'))
      .sort()
      .map((name) => path.join(folder, name)),
  )
  const outputs: string[] = []
  // The workers share this queue. Taking the next entry isn't interrupted by another worker, so no
  // file is measured twice.
  const waiting = [...files.entries()]
  const measureNext = async (): Promise<void> => {
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      const [index, file] = next
      const { stdout } = await promisify(execFile)(process.execPath, [process.argv[1] ?? '', library, file])
      // Stored by the file's place and not by when it was done, so the report keeps the order of
      // the files.
      outputs[index] = stdout
    }
  }
  await Promise.all(Array.from({ length: os.availableParallelism() }, measureNext))
  const sums: Record<string, number> = {}
  for (const [index, output] of outputs.entries()) {
    // The output must be the JSON and nothing else, so a process that measures a text can't print
    // anything beside it.
    const { counts, lines }: Findings = JSON.parse(output)
    for (const [name, count] of Object.entries(counts)) sums[name] = (sums[name] ?? 0) + count
    // Keeps the last folder and the file name: texts/leases/01.txt becomes leases/01.txt.
    const name = path.relative(path.join(files[index] ?? '', '../..'), files[index] ?? '')
    for (const line of lines) console.log(`${name}  ${line}`)
  }
  console.table(Object.fromEntries(Object.entries(sums).sort()))
}

async function measureText(file: string): Promise<void> {
  // The first line of three or more hyphens divides the two. What follows a second such line is
  // dropped.
  const [roster = '', text = ''] = fs.readFileSync(file, 'utf8').split(/\n-{3,}\n/)
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'kestrane-bench-'))
  try {
    // Comes before measureParts, so that what is stored under this path while measuring lands in
    // the temporary folder and goes with it.
    app.setPath('userData', folder)
    console.log(JSON.stringify(await measureParts(readRoster(roster), readParts(text))))
  } finally {
    fs.rmSync(folder, { recursive: true })
  }
}

function readRoster(line: string): Subject[] {
  // All up to the first colon is a heading. From 名册：海若公司（公司）、李某（人） come 海若公司 as a company and 李某
  // as a person. An entry without its kind in brackets isn't matched.
  const names = line.replace(/^[^:：]*[:：]/, '').matchAll(/([^、，]+?)[（(](人|公司)[）)]/g)
  return Array.from(names, ([, value = '', kind]) => ({ value, kind: kind === '人' ? 'person' : 'company' }))
}

function readParts(annotated: string): Part[] {
  // The group in the pattern makes split keep the marks: «c1|海若公司»付款 gives an empty part, the
  // company and 付款. A part that is no mark fails the second pattern and falls back to its whole
  // text.
  return annotated.split(/(«[a-z]\d*\|[^«»|]+»)/).map((part) => {
    const [, kind = '', number = '', text = part] = /^«([a-z])(\d*)\|([^«»|]+)»$/.exec(part) ?? []
    return { kind, number, text }
  })
}

async function measureParts(roster: Subject[], parts: Part[]): Promise<Findings> {
  const db = new BetterSqlite3(':memory:')
  migrateDatabase(db)
  const { id } = createFolder(db, { name: '案件' })
  // Added in the order of the roster, which is also how `listed` numbers them below.
  for (const subject of roster) addFolderSubject(db, id, subject)
  const laws = new BetterSqlite3(library, { readonly: true })
  // Statute terms are looked up in the library given on the command line, opened for reading,
  // because the database in memory is given just the case.
  const rules = { ...buildMaskRules(db, id), isStatuteVocabulary: remember((term) => isStatuteVocabulary(laws, term)) }
  setMaskRules(() => rules)
  let questions: string[] = []
  // Set before the request goes through the privacy step. Each record replaces the one before, so
  // the last one counts.
  setMaskAuditRecorder(({ risks }) => {
    questions = risks.map(({ text }) => text)
  })
  setPreferences({ aiMaskIdentifiers: true, aiHoldOnRisks: false, aiFirstEgressPreviewed: true })
  const content = parts.map(({ text }) => text).join('')
  const messages: ChatMessage[] = [{ role: 'user', content }]
  const { request } = await passPrivacyStep({
    baseUrl: 'https://model.example/v1',
    apiKey: '',
    model: '',
    messages,
  })
  const counts = { person: 0, company: 0 }
  // Persons and companies are numbered apart: a roster of person, company, person gives p1, c1 and
  // p2, as the marks in the text have them.
  const listed = new Set(roster.map(({ kind }) => `${kind === 'person' ? 'p' : 'c'}${++counts[kind]}`))
  // One flag for each UTF-16 unit, so that an index into the text is also an index here.
  const isName = parts.flatMap(({ kind, text }) => Array.from({ length: text.length }, () => /[pnc]/.test(kind)))
  const alignment = alignTexts(content, String(request.messages[0]?.content), isName)
  return compareTexts(parts, alignment, listed, questions)
}

function compareTexts(
  parts: Part[],
  { isKept, replaced }: Alignment,
  listed: ReadonlySet<string>,
  questions: string[],
): Findings {
  const written = parts.map(({ text }) => text).join('')
  const counts: Record<string, number> = { questions: questions.length }
  const lines: string[] = []
  const count = (name: string, by = 1) => {
    counts[name] = (counts[name] ?? 0) + by
  }
  // 甲公司毕某甲 for 海若公司毕经理: the second stands where the first name ends.
  const places = replaced.map(({ at, pseudonym }) => ({ at, pseudonym }))
  for (const [index, place] of places.entries()) {
    // Compares with `replaced`, which keeps the positions as they were found. In that example both
    // stand at 0, and the second moves to 4, the end of 海若公司. A third at 0 would go on from 4 to
    // the end of the next part.
    if (replaced[index - 1]?.at === place.at) place.at = endOfPart(parts, places[index - 1]?.at ?? 0)
  }
  /** By party, then by pseudonym, what was written. */
  const names = new Map<string, Map<string, Set<string>>>()
  let start = 0
  for (const { kind, number, text } of parts) {
    const end = start + text.length
    const place = `${written.slice(Math.max(0, start - 8), start)}[${text}]${written.slice(end, end + 8)}`
    // A name counts as left when all of it stayed. One that lost a single character doesn't.
    const isLeft = isKept.slice(start, end).every(Boolean)
    // What else a person is called by counts for the same party: n1 becomes p1.
    const party = (kind === 'n' ? 'p' : kind) + number
    if (/^[pc]/.test(party)) {
      const whose = listed.has(party) ? 'LISTED' : 'others'
      // Either may contain the other, so a question about 海若公司 also covers the short form 海若.
      const isAsked = questions.some((word) => word.includes(text) || text.includes(word))
      count(whose)
      if (isLeft) {
        count(`${whose} left`)
        if (isAsked) count(`${whose} left, asked about`)
        lines.push(`${whose} left${isAsked ? ', asked about' : ''}: ${place}`)
      }
      for (const { at, pseudonym } of places) {
        // 李某 is as unclear as the text.
        if (at < start || at >= end || isUnclearPerson(pseudonym)) continue
        const forms = names.get(party) ?? new Map<string, Set<string>>()
        // Gathers under each pseudonym the forms it took the place of, so that the report can show
        // them together.
        names.set(party, forms.set(pseudonym, (forms.get(pseudonym) ?? new Set()).add(text)))
      }
    } else if (/^[ia]$/.test(kind)) {
      count('identifiers')
      if (isLeft) count('identifiers left')
      if (isLeft) lines.push(`identifier left: ${place}`)
    } else if (kind) {
      // Stricter than for names: one lost character is enough to count a fact or an office as
      // changed.
      const isChanged = isKept.slice(start, end).includes(false)
      count('facts and offices')
      if (isChanged) count('facts and offices changed')
      if (isChanged) lines.push(`CHANGED: ${place}`)
    } else {
      for (const { index, 0: word } of text.matchAll(/[\p{L}\d]+/gu)) {
        const at = start + index
        // Characters that stayed become spaces. When 签订合同 loses its first character, 签 remains
        // after trimming, and a word that is whole leaves nothing and is passed over.
        const lost = Array.from(word, (character, place) => (isKept[at + place] ? ' ' : character)).join('')
        if (!lost.trim()) continue
        count('words swallowed')
        lines.push(`swallowed: ${lost.trim()} of ${written.slice(Math.max(0, at - 8), at + word.length + 8)}`)
      }
    }
    // Must be reached for each part, plain text too, or all later offsets would shift. The
    // `continue`s above belong to inner loops and don't skip it.
    start = end
  }
  const tell = ([pseudonym, forms]: [string, Set<string>]) => `${pseudonym} ${[...forms].join('/')}`
  // One entry for each pseudonym of each party. A pseudonym that occurs twice in this list was
  // therefore given to two parties.
  const all = [...names.values()].flatMap((forms) => [...forms])
  for (const forms of names.values()) {
    if (forms.size < 2) continue
    count('one party as two')
    lines.push(`one as two: ${[...forms].map(tell).join(', ')}`)
  }
  // The set reports a shared pseudonym once, however many parties have it.
  for (const pseudonym of new Set(all.map(([pseudonym]) => pseudonym))) {
    const parties = all.filter(([other]) => other === pseudonym)
    if (parties.length < 2) continue
    count('two parties as one')
    lines.push(`TWO AS ONE: ${parties.map(tell).join(', ')}`)
  }
  if (questions.length > 0) lines.push(`asked: ${questions.join(' ')}`)
  // A name's surroundings can contain line breaks, which would tear a finding into several lines
  // of the report.
  return { counts, lines: lines.map((line) => line.replace(/\n/g, '⏎')) }
}

/**
 * The end of the first part that reaches beyond `place`: with parts of 4 and 3 characters, 0 gives
 * 4 and 4 gives 7. Empty parts are passed over, and a place at the end of the text gives its
 * length.
 */
function endOfPart(parts: readonly Part[], place: number): number {
  let end = 0
  for (const { text } of parts) {
    end += text.length
    if (end > place) break
  }
  return end
}
