// What `npm run names` does: it learns from all texts but every twentieth, and tells how well the others are read. A folder of
// laws, each a JSON file as in data/processed/laws, is learnt from too: they name nobody. The lessons of the net go to
// out/names, where scripts/names/net.py finds them. With a second folder, which holds further texts, only these are written, for a net
// that goes on learning.

import fs from 'node:fs'
import path from 'node:path'
import { isMainThread, parentPort, Worker, workerData } from 'node:worker_threads'
import { brotliCompressSync, brotliDecompressSync } from 'node:zlib'
import { LABEL, LABELS, WEIGHT_UNIT, weighLabels } from '../../main/privacy/nameModel'
import { addUp, learnNames } from './learn'
import { type AnnotatedText, createVariation, makeLesson, readAnnotatedTexts } from './lessons'
import { readOwnTexts } from './ownTexts'
import { listTrades } from './trades'

/** How many of the names are known already, in each of the further lessons of a text. */
const KNOWN_SHARES = [0, 0.5, 0.8]
/** The net reads each text more often, with other names each time. */
const KNOWN_SHARES_FOR_NET = [0, 0, 0.3, 0.5, 0.5, 0.8]

const [lawFolder = '', furtherFolder = ''] = process.argv.slice(2)
const texts = readAnnotatedTexts(path.resolve('scripts/names/texts'))
const isForTest = (_: unknown, index: number) => index % 20 === 0
const known = texts.filter((text, index) => !isForTest(text, index))

async function learn(): Promise<void> {
  fs.writeFileSync(path.resolve('data/trades.txt'), `${listTrades(texts).join('\n')}\n`)
  const unknown = texts.filter(isForTest)
  writeLessons('unknown', unknown)
  const vary = createVariation(known, createRandom(1))
  writeLessons('known', [
    ...known,
    ...KNOWN_SHARES_FOR_NET.flatMap((share) => known.map((text) => vary(text, share))),
    ...readNameless(),
  ])
  if (furtherFolder) {
    const further = readAnnotatedTexts(path.resolve(furtherFolder))
    const varied = KNOWN_SHARES_FOR_NET.flatMap((share) => further.map((text) => vary(text, share)))
    writeLessons('further', [...further, ...varied])
    return
  }
  // Two that have read the texts in another order, and with other names, err less together than each alone.
  const weights = await Promise.all([teachBeside(2), teachBeside(3)])
  const [one = new Float32Array(), other = one] = weights
  const mean = one.map((weight, index) => (weight + (other[index] ?? 0)) / 2)
  console.log(measure(mean, unknown))
  const file = path.resolve('data/names.br')
  const steps = roundWeights(mean)
  // What was learnt last time counts as much: it erred in other places.
  const former = fs.existsSync(file) ? new Int8Array(brotliDecompressSync(fs.readFileSync(file))) : steps
  const both = steps.map((step, index) => Math.round((step + (former[index] ?? step)) / 2))
  fs.writeFileSync(file, brotliCompressSync(both))
}

/** On a processor of its own. */
function teachBeside(seed: number): Promise<Float32Array> {
  return new Promise((resolve, reject) => {
    const worker = new Worker(process.argv[1] ?? '', { argv: [lawFolder], workerData: seed })
    worker.once('message', resolve).once('error', reject)
  })
}

function teach(seed: number): Float32Array {
  const random = createRandom(seed)
  const vary = createVariation(known, random)
  const varied = known.flatMap((text) => [text, ...KNOWN_SHARES.map((share) => vary(text, share))])
  return learnNames([...varied, ...readNameless()].map(makeLesson), random)
}

/** Our own texts so many times: they are few, and stand in each request. */
const OWN_COUNT = 24

function readNameless(): AnnotatedText[] {
  const own = readOwnTexts().map(({ text }) => [{ kind: '', text }])
  return [...(lawFolder ? readLaws(lawFolder) : []), ...Array.from({ length: OWN_COUNT }, () => own).flat()]
}

/** Of each law as much as a long text, somewhere in it. */
function readLaws(folder: string): AnnotatedText[] {
  const random = createRandom(1)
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

/** The same numbers each time, so that the same texts teach the same. */
function createRandom(seed: number): () => number {
  let state = seed
  return () => {
    state = (Math.imul(state, 1103515245) + 12345) & 0x7fffffff
    return state / 0x7fffffff
  }
}

/** For each character its code, the place in its word and its label, and three zeros behind each text. */
function writeLessons(name: string, texts: readonly AnnotatedText[]): void {
  const file = fs.openSync(path.resolve(`out/names/${name}.bin`), 'w')
  for (const text of texts) {
    const { characters, wordPlaces, labels } = makeLesson(text)
    const numbers = new Uint16Array((characters.length + 1) * 3)
    for (let index = 0; index < characters.length; index++) {
      numbers.set([characters.charCodeAt(index), wordPlaces[index] ?? 0, labels[index] ?? 0], index * 3)
    }
    fs.writeSync(file, numbers)
  }
  fs.closeSync(file)
}

function measure(weights: Float32Array, texts: readonly AnnotatedText[]): string {
  const counts = { persons: 0, found: 0, mistaken: 0 }
  for (const { traits, labels } of texts.map(makeLesson)) {
    const shares = weighLabels(addUp(weights, traits), 1)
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
function roundWeights(weights: Float32Array): Int8Array {
  return Int8Array.from(weights, (weight) =>
    Math.abs(weight) < 2 * WEIGHT_UNIT ? 0 : Math.max(-127, Math.min(127, Math.round(weight / WEIGHT_UNIT))),
  )
}

if (isMainThread) void learn()
else parentPort?.postMessage(teach(workerData))
