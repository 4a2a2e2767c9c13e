// Where the articles of a law stand in its new text. A revision renumbers them, splits and merges some and drops others.

import { withoutBlanks } from '../base/compareWordings'

export type FormerArticle = {
  text: string
  /** The place of the new article with its number, or -1. */
  sameNumber: number
  /** One that an earlier text dropped already is found only where its own words have come back. */
  isInForce: boolean
}

/** How much of the wording two articles must share where the order speaks for them, and where nothing else does. */
const ALIKE_IN_ORDER = 0.3
const ALIKE = 0.4
/** Two that seem to have become one: penalties are worded much alike. */
const ALIKE_MERGED = 0.5

/** Both in reading order. The answer gives the place in the new text of an article, or of the passage that is meant of it;
 *  undefined where nothing there is clearly the same. */
export function findSuccessors(
  former: readonly FormerArticle[],
  texts: readonly string[],
): (index: number, passage?: string | null) => number | undefined {
  const compare = compareWith(texts)
  // What the new text has word for word has taken in no other article.
  const formerTexts = new Set(former.map(({ text }) => text))
  const alike = former.map(({ text }) => {
    const same = texts.flatMap((other, place) => (other === text ? { place, likeness: 1 } : []))
    return same.length > 0 ? same : compare(text).filter(({ place }) => !formerTexts.has(texts[place] ?? ''))
  })
  const chain = findChain(
    alike.map((some, index) => (former[index]?.isInForce ? some : [])),
    texts.length,
  )
  const found = alike.map(([best], index) => {
    const inOrder = chain[index]
    const isElsewhere = best && best.likeness >= ALIKE && best.likeness > CLEARLY_MORE * (inOrder?.likeness ?? 0)
    return (isElsewhere ? best : inOrder)?.place
  })
  // Where the articles on both sides keep their numbers, one between them has only got other words.
  const keepsNumber = found.map((place, index) => {
    const { isInForce, sameNumber } = former[index] as FormerArticle
    return isInForce && place !== undefined ? place === sameNumber : undefined
  })
  const isRewritten = (index: number) => {
    const sides = [keepsNumber.slice(0, index).reverse(), keepsNumber.slice(index + 1)]
    return sides.every((side) => side.find((keeps) => keeps !== undefined) !== false)
  }
  const successors = found.map((place, index) => {
    const { isInForce, sameNumber } = former[index] as FormerArticle
    const likest = alike[index]?.[0]?.place
    const canBeSame = isInForce && sameNumber >= 0 && (likest === undefined || likest === sameNumber)
    return place ?? (canBeSame && isRewritten(index) ? sameNumber : undefined)
  })
  const printed = texts.map(withoutBlanks)
  return (index, passage) => {
    const successor = successors[index]
    const words = withoutBlanks(passage ?? '')
    if (!words || (successor !== undefined && printed[successor]?.includes(words))) return successor
    // Of an article that was split, the paragraph decides.
    const paragraph = former[index]?.text.split('\n').find((line) => withoutBlanks(line).includes(words)) ?? ''
    const home = compare(paragraph).find(({ place, likeness }) => likeness >= ALIKE && printed[place]?.includes(words))
    return home?.place ?? successor
  }
}

/** Finds the place of a single article, of whose law nothing else is known: only its own words can tell. */
export function findByWords(texts: readonly string[]): (text: string) => number | undefined {
  const compare = compareWith(texts)
  return (text) => {
    const [best, next] = compare(text)
    const isClear = best && best.likeness >= ALIKE && best.likeness >= CLEARLY_MORE * (next?.likeness ?? 0)
    return isClear ? best.place : undefined
  }
}

const CLEARLY_MORE = 1.3

/** Whether an article may have become another, as far as these two can tell: of 3,700 articles that revisions have changed it
 *  is wrong on 28. */
export function isReworded(former: string, present: string): boolean {
  const [own, other] = [readPairs(former), readPairs(present)]
  const sharedCount = [...own].filter((pair) => other.has(pair)).length
  return sharedCount >= ALIKE * Math.min(own.size, other.size)
}

type Likeness = { place: number; likeness: number }
type Link = Likeness & { index: number; weight: number; previous?: Link }

/** Of all choices in which no article overtakes another the one that is most alike. Merged articles share a place. */
function findChain(candidates: readonly Likeness[][], placeCount: number): (Likeness | undefined)[] {
  // The best chain that ends at each place or before it.
  let chains = Array.from<Link | undefined>({ length: placeCount })
  for (const [index, some] of candidates.entries()) {
    const longer = [...chains]
    for (const { place, likeness } of some) {
      const previous = chains[likeness < ALIKE_MERGED ? place - 1 : place]
      const weight = likeness + (previous?.weight ?? 0)
      if (likeness < ALIKE_IN_ORDER || weight <= (longer[place]?.weight ?? 0)) continue
      longer[place] = { place, likeness, index, weight, previous }
    }
    for (let place = 1; place < placeCount; place++) {
      if ((longer[place - 1]?.weight ?? 0) > (longer[place]?.weight ?? 0)) longer[place] = longer[place - 1]
    }
    chains = longer
  }
  const chain = Array.from<Likeness | undefined>({ length: candidates.length })
  for (let link = chains.at(-1); link; link = link.previous) chain[link.index] = link
  return chain
}

/** Tells which of the texts share most pairs of characters with another, the best first. The fewer texts have a pair, the
 *  more it counts. */
function compareWith(texts: readonly string[]): (text: string) => Likeness[] {
  const pairs = texts.map(readPairs)
  const places = new Map<string, number[]>()
  for (const [place, some] of pairs.entries()) {
    for (const pair of some) {
      const others = places.get(pair)
      if (others) others.push(place)
      else places.set(pair, [place])
    }
  }
  const weigh = (pair: string) => Math.log((texts.length + 1) / ((places.get(pair)?.length ?? 0) + 0.5))
  const weighAll = (some: Set<string>) => [...some].reduce((sum, pair) => sum + weigh(pair), 0)
  const weights = pairs.map(weighAll)
  return (text) => {
    const own = readPairs(text)
    const shared = new Map<number, number>()
    for (const pair of own) {
      for (const place of places.get(pair) ?? []) shared.set(place, (shared.get(place) ?? 0) + weigh(pair))
    }
    const total = weighAll(own)
    return [...shared]
      .map(([place, weight]) => ({ place, likeness: weight / Math.sqrt(total * (weights[place] ?? 0)) }))
      .sort((left, right) => right.likeness - left.likeness)
  }
}

function readPairs(text: string): Set<string> {
  const wording = text.replace(/[\s\p{P}]/gu, '')
  return new Set(Array.from({ length: Math.max(0, wording.length - 1) }, (_, start) => wording.slice(start, start + 2)))
}
