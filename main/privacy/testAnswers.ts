// For tests of what becomes of an answer.

import { beginPass } from './beginPass'
import { type MaskState, maskTermsForNames, maskText } from './masking'
import { createStreamRestorer } from './restoring'

/** The pass of a request that has gone out, with these names on the roster. */
export function sendRequest(request: string, names: string[]): MaskState {
  const rules = { force: maskTermsForNames(names), redact: [], isStatuteVocabulary: () => false }
  const state = beginPass(request, rules, [], new Map())
  maskText(request, state)
  return state
}

/** What the user sees of an answer that comes in these pieces, or character by character. */
export function streamAnswer(pieces: Iterable<string>, state: MaskState): string {
  let shown = ''
  const restorer = createStreamRestorer(state, (text) => {
    shown += text
  })
  for (const piece of pieces) restorer.push(piece)
  restorer.flush()
  return shown
}
