// What `npm run names` does: it learns from all texts but every tenth, tells how well the others are read, and then learns from
// all. A folder of laws, each a JSON file as in data/processed/laws, is learnt from too: they name nobody.

import fs from 'node:fs'
import path from 'node:path'
import { brotliCompressSync } from 'node:zlib'
import { LABEL, LABELS, type NameModel, WEIGHT_UNIT, weighLabels } from '../../main/privacy/nameModel'
import { learnNames } from './learn'
import { type AnnotatedText, createVariation, makeLesson, readAnnotatedTexts } from './lessons'
import { readOwnTexts } from './ownTexts'

/** How many of the names are known already, in each of the further lessons of a text. */
const KNOWN_SHARES = [0, 0.5, 0.8]

/** Two that have read the texts in another order, and with other names, err less together than each alone. */
function teach(texts: readonly AnnotatedText[], laws: readonly AnnotatedText[]): NameModel {
  const random = createRandom()
  const one = teachOnce(texts, laws, random)
  const other = teachOnce(texts, laws, random)
  return { ...one, weights: one.weights.map((weight, index) => (weight + (other.weights[index] ?? 0)) / 2) }
}

function teachOnce(texts: readonly AnnotatedText[], laws: readonly AnnotatedText[], random: () => number): NameModel {
  const vary = createVariation(texts, random)
  const lessons = texts.flatMap((text) => [makeLesson(text), ...KNOWN_SHARES.map((share) => vary(text, share))])
  const nameless = [...laws, ...Array.from({ length: OWN_COUNT }, readOwn).flat()]
  return learnNames([...lessons, ...nameless.map(makeLesson)], random)
}

/** So many times: they are few, and stand in each request. */
const OWN_COUNT = 8
const readOwn = (): AnnotatedText[] => readOwnTexts().map(({ text }) => [{ kind: '', text }])

/** Of each law as much as a long text, somewhere in it. */
function readLaws(folder: string): AnnotatedText[] {
  const random = createRandom()
  return fs
    .readdirSync(folder)
    .flatMap((file) => {
      if (!file.endsWith('.json')) return []
      const { articles = [] }: { articles?: { text: string }[] } = JSON.parse(
        fs.readFileSync(path.join(folder, file), 'utf8'),
      )
      const first = Math.floor(random() * articles.length)
      const text = articles.slice(first).map(({ text }) => text)
      return [{ kind: '', text: text.join('\n').slice(0, 1500) }]
    })
    .map((part) => [part])
}

/** The same numbers each time, so that the same texts make the same file. */
function createRandom(): () => number {
  let state = 7
  return () => {
    state = (Math.imul(state, 1103515245) + 12345) & 0x7fffffff
    return state / 0x7fffffff
  }
}

function measure(model: NameModel, texts: readonly AnnotatedText[]): string {
  const counts = { persons: 0, found: 0, mistaken: 0 }
  for (const { traits, labels } of texts.map(makeLesson)) {
    const shares = weighLabels(model, traits)
    const isRead = (place: number) =>
      (shares[place * LABELS + LABEL.person] ?? 0) + (shares[place * LABELS + LABEL.restOfPerson] ?? 0) > 0.5
    for (const [place, label] of labels.entries()) {
      if (label === LABEL.person) counts.persons++
      if (label === LABEL.person && isRead(place)) counts.found++
      if (label === LABEL.nothing && isRead(place) && !isRead(place - 1)) counts.mistaken++
    }
  }
  return `${texts.length} unknown texts: ${counts.found} of ${counts.persons} persons found, ${counts.mistaken} mistaken`
}

/** Most weights are next to nothing, and are left out. */
function pack({ weights }: NameModel): Uint8Array {
  const steps = Int8Array.from(weights, (weight) =>
    Math.abs(weight) < 2 * WEIGHT_UNIT ? 0 : Math.max(-127, Math.min(127, Math.round(weight / WEIGHT_UNIT))),
  )
  return brotliCompressSync(steps)
}

const [lawFolder = ''] = process.argv.slice(2)
const laws = lawFolder ? readLaws(lawFolder) : []
const texts = readAnnotatedTexts(path.resolve('scripts/names/texts'))
const isTenth = (_: unknown, index: number) => index % 10 === 0
const others = texts.filter((text, index) => !isTenth(text, index))
console.log(measure(teach(others, laws), texts.filter(isTenth)))
fs.writeFileSync(path.resolve('data/names.br'), pack(teach(texts, laws)))
