// The texts from which the program learns what a name looks like. All are invented. Names stand in them as «p|陈伟»: `p` is a
// person's full name and `n` any other of his, `c` a company, `a` an address, `i` a number that belongs to somebody.

import fs from 'node:fs'
import path from 'node:path'
import { LABEL } from '../../main/privacy/nameModel'
import { toSimplified } from '../../main/privacy/simplified'
import { KNOWN, readTraits, type TextTraits } from '../../main/privacy/textWords'

type Part = { kind: string; text: string }
export type AnnotatedText = Part[]

/** What is seen of a text's characters, and for each character its label. */
export type Lesson = TextTraits & { characters: string; labels: Uint8Array }

/** A line between two texts of a file. */
const BETWEEN = '\n=====\n'

export function readAnnotatedTexts(folder: string): AnnotatedText[] {
  const files = fs.readdirSync(folder).sort()
  return files.flatMap((file) => fs.readFileSync(path.join(folder, file), 'utf8').split(BETWEEN).map(readParts))
}

function readParts(annotated: string): AnnotatedText {
  return annotated.split(/(«\w\|[^«»|]+»)/).map((part) => {
    const [, kind = '', text = part] = /^«(\w)\|([^«»|]+)»$/.exec(part) ?? []
    return { kind, text }
  })
}

/** The text as it stands. */
export function makeLesson(text: AnnotatedText): Lesson {
  const labels = text.flatMap(({ kind, text }) => Array.from({ length: text.length }, (_, at) => labelOf(kind, at)))
  const characters = toSimplified(text.map(({ text }) => text).join(''))
  return { ...readTraits(characters), characters, labels: Uint8Array.from(labels) }
}

function labelOf(kind: string, position: number): number {
  const rest = position > 0 ? 1 : 0
  if (kind === 'p' || kind === 'n') return LABEL.person + rest
  if (kind === 'c') return LABEL.company + rest
  return { a: LABEL.address, i: LABEL.identifier }[kind] ?? LABEL.nothing
}

/**
 * A maker of further texts, in which other people do the same: so the sentence is learnt, and not the name. `knownShare` of the
 * names are known already, as they mostly are when a text is read.
 */
export function createVariation(texts: readonly AnnotatedText[], random: () => number) {
  const names = new Map<string, Part[]>()
  for (const part of texts.flat()) {
    const alike = names.get(nameClass(part))
    if (alike) alike.push(part)
    else names.set(nameClass(part), [part])
  }
  return (text: AnnotatedText, knownShare: number): AnnotatedText => {
    const others = new Map<string, Part>()
    const choose = (part: Part): Part => {
      if (random() < knownShare) return { kind: '', text: STAND_INS[part.kind] ?? KNOWN.other }
      const alike = names.get(nameClass(part)) ?? [part]
      const isSwapped = /[pnc]/.test(part.kind) && random() < SWAPPED_SHARE
      return (isSwapped && alike[Math.floor(random() * alike.length)]) || part
    }
    return text.map((part) => {
      if (!part.kind) return part
      const other = others.get(part.text) ?? choose(part)
      others.set(part.text, other)
      return other
    })
  }
}

const SWAPPED_SHARE = 0.8
const STAND_INS: Record<string, string> = { p: KNOWN.person, n: KNOWN.person, c: KNOWN.company }

/** 陈伟 may take the place of 方正, and Lily that of Kevin. */
function nameClass({ kind, text }: Part): string {
  if (/^\p{Script=Han}+$/u.test(text)) return kind + text.length
  return /^[A-Za-z .]+$/.test(text) ? `${kind} in letters` : kind + text
}
