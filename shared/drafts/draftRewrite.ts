// Puts a rewritten passage back into the Markdown of its section. The lawyer selects text as it is shown, without marks,
// list numbers and line breaks, so the passage is first looked for in the source.

import { LITERALS, readEscapes } from '../base/markdown'
import { asLiteral, readLiteral } from './literalText'

export type RewritePlacement = {
  /** The whole section. */
  nextText: string
  /** `nearest`: it stands there several times. `whole`: it doesn't, and the passage is the whole new section. */
  mode: 'unique' | 'nearest' | 'whole'
}

/** `hintOffset` is where the selection began. */
export function placeRewrite(
  sectionText: string,
  selection: string,
  rewritten: string,
  hintOffset = 0,
): RewritePlacement {
  const places = findAll(sectionText, selection)
  const place = pickNearest(places, hintOffset)
  if (place === undefined) return { nextText: rewritten, mode: 'whole' }
  const nextText = sectionText.slice(0, place) + rewritten + sectionText.slice(place + selection.length)
  return { nextText, mode: places.length === 1 ? 'unique' : 'nearest' }
}

/** What was selected on the page, and the shown text of the section before it. */
export type ShownSelection = { text: string; before: string }

/** `placeRewrite` for a selection of the shown text, which may cross marks, items and paragraphs. */
export function placeShownRewrite(sectionText: string, shown: ShownSelection, rewritten: string): RewritePlacement {
  const source = readSource(sectionText)
  const wanted = bareText(shown.text)
  const first = pickNearest(findAll(source.text, wanted), bareText(shown.before).length)
  if (first === undefined) return placeRewrite(sectionText, shown.text, rewritten, shown.before.length)
  const start = source.places[first] ?? 0
  const end = (source.places[first + wanted.length - 1] ?? 0) + 1
  const { text, removedBefore, removedWithin } = dropCutMarks(sectionText, start, end)
  const [before, passage, behind] = cutAt(text, start - removedBefore, end - removedBefore - removedWithin)
  const { mode } = placeRewrite(text, passage, rewritten, before.length)
  const items = numberItems(before, passage, fitEnd(rewritten, behind), behind)
  return { nextText: before + items.rewritten + items.behind, mode }
}

function cutAt(text: string, start: number, end: number): [string, string, string] {
  return [text.slice(0, start), text.slice(start, end), text.slice(end)]
}

const ITEM = /^[^\S\n]*(?:\d{1,3}[.、)）]|[-*+•·–—])[^\S\n]+/

/** The page shows the numbers of items beside their text, so a model gets them without, and may write its own. Here they have
 *  theirs again, and those behind them count on. */
function numberItems(before: string, passage: string, rewritten: string, behind: string) {
  const marker = ITEM.exec(before.slice(before.lastIndexOf('\n') + 1))?.[0]
  if (!marker) return { rewritten, behind }
  const markerAt = (index: number) => marker.replace(/\d+/, (number) => String(Number(number) + index))
  const [first = '', ...others] = rewritten.split('\n')
  const [, ...replaced] = passage.split('\n').filter((line) => line.trim())
  const count = 1 + replaced.filter((line) => ITEM.test(line)).length
  // What was a paragraph behind the items becomes none of them.
  const wereItems = count > 1 && count === 1 + replaced.length
  const areItems = wereItems || others.every((line) => !line.trim() || ITEM.test(line))
  let written = 1
  const lines = others.map((line) => (areItems && line.trim() ? markerAt(written++) + line.replace(ITEM, '') : line))
  let next = count
  const following = behind.split('\n').map((line, index) => {
    if (index === 0 || !/\d/.test(marker) || !line.startsWith(markerAt(next))) return line
    next += 1
    return markerAt(next - 1 + written - count) + line.slice(markerAt(next - 1).length)
  })
  return { rewritten: [first.replace(ITEM, ''), ...lines].join('\n'), behind: following.join('\n') }
}

/** A model ends with a full stop, also where the sentence goes on or has its own. */
function fitEnd(rewritten: string, following: string): string {
  return /^[，。；：、！？]/.test(following) ? rewritten.replace(/[。；]$/, '') : rewritten
}

function findAll(text: string, wanted: string): number[] {
  const places: number[] = []
  if (!wanted) return places
  for (let place = text.indexOf(wanted); place >= 0; place = text.indexOf(wanted, place + 1)) places.push(place)
  return places
}

/** The earlier of two that are as near. */
function pickNearest(places: number[], wanted: number): number | undefined {
  return places.reduce<number | undefined>((nearest, place) => {
    const isNearer = nearest === undefined || Math.abs(place - wanted) < Math.abs(nearest - wanted)
    return isNearer ? place : nearest
  }, undefined)
}

/** What the page doesn't show: marks, the beginnings of items, headings and quotes, table lines, white space. */
const UNSHOWN =
  /^[^\S\n]*(?:[-*+•·–—]|\d{1,3}[.、)）]|#{1,6}|>)[^\S\n]+|^[^\S\n]*\|?(?:[^\S\n]*:?-+:?[^\S\n]*\|)+[-:\s]*$|~~|<\/?u>|<br\s*\/?>|<c [a-z]+>|<\/c>|\\(?=[*~])|[\s*|]/gm

/** The shown characters, and where each stands in the source. */
function readSource(source: string): { text: string; places: number[] } {
  const places: number[] = []
  let text = ''
  let done = 0
  function addShown(end: number) {
    for (let place = done; place < end; place += 1) places.push(place)
    text += source.slice(done, end)
  }
  for (const { index, 0: unshown } of source.matchAll(UNSHOWN)) {
    addShown(index)
    done = index + unshown.length
  }
  addShown(source.length)
  return { text, places }
}

function bareText(shown: string): string {
  return shown.replace(/[\s*|]|~~/g, '')
}

/** A section as a comparison shows it: with its lines and numbers, without the marks of bold words. */
export function comparableText(source: string): string {
  const hidden = source.replace(LITERALS, (signs) => asLiteral(readEscapes(signs)))
  return readLiteral(hidden.replace(/(\*{1,3}|~~)(?=\S)(.+?)\1/g, '$2'))
}

/** A marked run within a line, from its opening to its closing mark. */
const MARKED_RUN = /(\*{1,3}|~~)(?=\S).+?\1|<u>.*?<\/u>|<c [a-z]+>.*?<\/c>/g
const OPENING_MARK = /^(?:\*{1,3}|~~|<[^>]+>)/
const CLOSING_MARK = /(?:\*{1,3}|~~|<[^>]+>)$/

/** A passage that begins or ends inside a bold word would leave one of its marks behind: both go. */
function dropCutMarks(source: string, start: number, end: number) {
  const runs = source.replace(LITERALS, (signs) => ' '.repeat(signs.length)).matchAll(MARKED_RUN)
  const marks = Array.from(runs, ({ index, 0: run }) => {
    const closing = CLOSING_MARK.exec(run)?.[0].length ?? 0
    return [
      { at: index, length: OPENING_MARK.exec(run)?.[0].length ?? 0 },
      { at: index + run.length - closing, length: closing },
    ]
  })
    .filter((pair) => pair.filter(({ at }) => at >= start && at < end).length === 1)
    .flat()
    .sort((one, other) => other.at - one.at)
  const lengthOf = (some: typeof marks) => some.reduce((sum, { length }) => sum + length, 0)
  return {
    text: marks.reduce((text, { at, length }) => text.slice(0, at) + text.slice(at + length), source),
    removedBefore: lengthOf(marks.filter(({ at }) => at < start)),
    removedWithin: lengthOf(marks.filter(({ at }) => at >= start && at < end)),
  }
}
