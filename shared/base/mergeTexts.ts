// Two texts that were made of the same one, such as by two windows, become one that holds the changes of both.

import { diffChars } from './diffChars'

/** In place of the characters from `start` to `end`. */
type Change = { start: number; end: number; text: string }

/** Null where both have rewritten the same words: only their author knows what holds. */
export function mergeTexts(base: string, one: string, other: string): string | null {
  if (one === base || one === other) return other
  if (other === base) return one
  const figures = new FigureTable()
  const merged = mergeCharacters(figures.write(base), figures.write(one), figures.write(other))
  const text = merged === null ? null : figures.read(merged)
  // Figures that both have typed side by side would read as one number.
  return text !== null && figures.write(text) === merged ? text : null
}

const FIGURES = '[\\d零〇一二两三四五六七八九十百千万亿]+'
const WHOLE_FIGURES = `${FIGURES}(?:[-/.,:年月]${FIGURES})*`

/** The parts of a text that change as a whole: a date or a sum, and any other character. */
export const splitAtFigures = (text: string): string[] => text.match(new RegExp(`${WHOLE_FIGURES}|.`, 'gsu')) ?? []

/** Of 3月15日, which one has moved to 4月15日 and the other to 3月18日, nobody has made 4月18日. So each date is one sign here. */
class FigureTable {
  readonly #words: string[] = []

  write(text: string): string {
    return splitAtFigures(text)
      .map((word) => ([...word].length === 1 ? word : this.#sign(word)))
      .join('')
  }

  #sign(word: string): string {
    if (!this.#words.includes(word)) this.#words.push(word)
    return String.fromCodePoint(FIRST_SIGN + this.#words.indexOf(word))
  }

  read(written: string): string {
    return Array.from(written, (sign) => this.#words[(sign.codePointAt(0) ?? 0) - FIRST_SIGN] ?? sign).join('')
  }
}

/** The last plane for private use: notes have signs of their own before it. */
const FIRST_SIGN = 0x100000

function mergeCharacters(base: string, one: string, other: string): string | null {
  const changes = [...listChanges(base, one), ...listChanges(base, other)].sort(
    (first, second) => first.start - second.start || first.end - second.end,
  )
  const characters = [...base]
  let merged = ''
  let done = 0
  let last: Change | undefined
  for (const change of changes) {
    if (last && isSame(last, change)) continue
    if (change.start < done) return null
    merged += characters.slice(done, change.start).join('') + change.text
    done = change.end
    last = change
  }
  return merged + characters.slice(done).join('')
}

/** The same for texts of which none may get lost: where both have rewritten the same words, `own` follows below the other. */
export function joinTexts(base: string, there: string, own: string): string {
  const merged = mergeTexts(base, there, own)
  if (merged !== null) return merged
  if (there.includes(own)) return there
  return own.includes(there) ? own : `${there}\n\n${own}`
}

/** Between two changes of one sentence a few letters may be equal by chance. */
const LEAST_BETWEEN = 4

function listChanges(base: string, changed: string): Change[] {
  const changes: Change[] = []
  let at = 0
  /** What stands unchanged behind the last change. */
  let between = ''
  for (const { type, text } of diffChars(base, changed)) {
    const length = type === 'add' ? 0 : [...text].length
    if (type === 'same') {
      between = text
    } else {
      const last = changes.at(-1)
      const isNear = last && at - last.end < LEAST_BETWEEN
      const added = type === 'add' ? text : ''
      if (isNear) changes[changes.length - 1] = { ...last, end: at + length, text: last.text + between + added }
      else changes.push({ start: at, end: at + length, text: added })
      between = ''
    }
    at += length
  }
  return changes
}

function isSame(one: Change, other: Change): boolean {
  return one.start === other.start && one.end === other.end && one.text === other.text
}
