// Which article of another law stands where an article stands in its own.

import type { Article } from '../../../shared/library/laws'

type Numbered = Pick<Article, 'articleNumber' | 'displayNumber'>

/** The article of that number. Without one: of an inserted article the one behind which it was inserted, else the last one
 *  before it, else the first. */
export function pickNearestArticle<Item extends Numbered>(
  articles: readonly Item[],
  wanted: Numbered,
): Item | undefined {
  const place = placeOf(wanted)
  const find = (number: number, addition: number) =>
    articles.find((article) => comparePlaces(placeOf(article), [number, addition]) === 0)
  const [number, addition] = place
  return (
    find(number, addition) ??
    (addition > 0 ? find(number, 0) : undefined) ??
    articles.findLast((article) => comparePlaces(placeOf(article), place) < 0) ??
    articles[0]
  )
}

type Place = [number: number, addition: number]

/** A number that a law has more than once is raised by this for each further time. */
const REPEATED = 10_000_000

/** 第X条之N is stored as X * 1000 + N, a number that a long code may also have without any addition. */
function placeOf({ articleNumber, displayNumber }: Numbered): Place {
  const number = articleNumber % REPEATED
  return displayNumber.includes('条之') ? [Math.floor(number / 1000), number % 1000] : [number, 0]
}

function comparePlaces([number, addition]: Place, [otherNumber, otherAddition]: Place): number {
  return number - otherNumber || addition - otherAddition
}
