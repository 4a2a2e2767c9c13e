// All rules know simplified characters alone, so they search the text in these: what they find stands at the same place as written.

import CHARACTERS from 'opencc-js/dict/TSCharacters'
import { createSimplifier } from '../../shared/base/simplified'
import { findFirst } from './wordSearch'

/** As long as the text. */
export const toSimplified = createSimplifier(CHARACTERS)

/** How `text` writes the word that was found in `simplified`, the same text. */
export function asWritten(word: string, simplified: string, text: string): string {
  const start = simplified === text ? -1 : findFirst(simplified, word)
  return start < 0 ? word : text.slice(start, start + word.length)
}
