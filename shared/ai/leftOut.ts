// What a model doesn't get of its material, since that is too long. The lawyer is told below the result and in all that is made of
// it, and the model in its prompt: it reports as missing what it can't see. Each piece of the news is a clause of its own, such as
// 「阅卷笔录」只读了开头.

import { clipText, countCharacters } from '../base/clipText'

/** For the lawyer; empty when all was read. */
export function tellLawyer(leftOut: readonly string[]): string {
  return leftOut.length > 0 ? `材料没有读全：${leftOut.join('；')}。` : ''
}

/** The same for the prompt. */
export function tellModel(leftOut: readonly string[]): string {
  return leftOut.length > 0
    ? `（材料没有给全：${leftOut.join('；')}。没有给出的部分写了什么，你不知道：不要说材料里没有、没有写明或缺少什么，只能说在给出的部分里没有看到。）`
    : ''
}

/** A part of the material, and its name for the lawyer. */
export type MaterialPiece = { name: string; text: string }

/** Less says nothing: of too many pieces the last ones of each kind go. */
const MIN_SHARE = 300
const GAP_CHARS = '\n\n'.length

/** The pieces of each kind as far as they fit, in Unicode characters. Short ones stay whole, and the long ones get equal shares. */
export function fitPieces(
  kinds: readonly MaterialPiece[][],
  maxChars: number,
): { kinds: string[][]; leftOut: string[] } {
  // The last piece has no gap behind it.
  const room = maxChars + GAP_CHARS
  const lengths = new Map(kinds.flat().map((piece) => [piece, countCharacters(piece.text) + GAP_CHARS]))
  const lengthOf = (piece: MaterialPiece) => lengths.get(piece) ?? 0
  const byTurns = kinds
    .flatMap((pieces) => pieces.map((piece, index) => ({ piece, index })))
    .sort((one, other) => one.index - other.index)
    .map(({ piece }) => piece)
  const kept = new Set<MaterialPiece>()
  let taken = 0
  for (const piece of byTurns) {
    taken += Math.min(lengthOf(piece), MIN_SHARE)
    if (taken > room) break
    kept.add(piece)
  }
  const share = findShare([...kept].map(lengthOf), room)
  const isCut = (piece: MaterialPiece) => lengthOf(piece) > share
  return {
    kinds: kinds.map((pieces) =>
      pieces
        .filter((piece) => kept.has(piece))
        .map((piece) => (isCut(piece) ? clipText(piece.text, share - GAP_CHARS - 1, '…') : piece.text)),
    ),
    leftOut: [
      ...tellOfAll(namesOf([...kept].filter(isCut)), '只读了开头'),
      ...tellOfAll(namesOf(byTurns.filter((piece) => !kept.has(piece))), '没有读'),
    ],
  }
}

/** The most that a piece may have when all are to fit. */
function findShare(lengths: number[], room: number): number {
  let left = room
  const sorted = lengths.toSorted((one, other) => one - other)
  for (const [index, length] of sorted.entries()) {
    const share = Math.floor(left / (sorted.length - index))
    if (length > share) return share
    left -= length
  }
  return Number.POSITIVE_INFINITY
}

const MAX_NAMES = 5

function namesOf(pieces: readonly MaterialPiece[]): string[] {
  return pieces.map(({ name }) => name)
}

/** One clause on all of them, and none when there are none. */
export function tellOfAll(names: readonly string[], what: string): string[] {
  if (names.length === 0) return []
  return [names.slice(0, MAX_NAMES).join('、') + (names.length > MAX_NAMES ? `等 ${names.length} 项` : '') + what]
}
