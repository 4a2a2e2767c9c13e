// The quarters and townships below each city and county, as `npm run townships` has listed them.

import { unpackResource } from '../base/resources'
import { isDistrict, isTown, shorten } from './places'

/** What lies above each. */
let townships: ReadonlyMap<string, readonly string[]> | undefined

function listTownships(): ReadonlyMap<string, readonly string[]> {
  if (townships) return townships
  const above = new Map<string, string[]>()
  for (const line of unpackResource('data/townships.br').toString().split('\n')) {
    const [area = '', names = ''] = line.split(': ')
    const places = [...shorten(area.split(' '))]
    for (const name of names.split(' ')) above.set(name, [...(above.get(name) ?? []), ...places])
  }
  townships = above
  return above
}

/** 兴城, 柯桥, 束河 and 福清龙田. Many are words or names too. */
export function isSomePlace(word: string): boolean {
  const isAbove = (place: string) => isTown(place) || isDistrict(place)
  const isChain = (length: number) => {
    const [above, below] = [word.slice(0, length), word.slice(length)]
    return below.length > 1 && isAbove(above) && readTownship(below, above) === below
  }
  return isAbove(word) || listTownships().has(word) || isChain(2) || isChain(3)
}

/** The 厚街 of 厚街鑫步 for `place` 东莞市. Elsewhere it may be anything. */
export function readTownship(name: string, place: string): string {
  const isBelow = (word: string) =>
    listTownships()
      .get(word)
      ?.some((above) => place.includes(above)) ?? false
  return place && ([4, 3, 2].map((length) => name.slice(0, length)).find(isBelow) ?? '')
}
