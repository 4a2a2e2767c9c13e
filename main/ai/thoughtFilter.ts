// Keeps back what a model thinks between <think> and </think>, as long as the beginning of its reply tells.

import { ENDED_THOUGHTS, THOUGHTS_BEGIN, withoutThoughts } from '../../shared/ai/withoutThoughts'

const OPENING = new RegExp(`^\\s*${THOUGHTS_BEGIN}`, 'i')
/** What may still become an opening. */
const UNDECIDED = /^\s*(?:[<[◁][\w:]*)?$/
/** In characters. */
const LONGEST_MARK = 30

/** Hands on an answer without the thoughts before it, however the reply is cut into pieces. */
export function createThoughtFilter(emit: (text: string) => void) {
  let state: 'beginning' | 'thinking' | 'thought' | 'answering' = 'beginning'
  let held = ''
  let hasThought = false

  function push(text: string): void {
    if (state === 'answering') {
      emit(text)
      return
    }
    held += text
    if (ENDED_THOUGHTS.test(held)) {
      state = 'thought'
      hasThought = true
      held = withoutThoughts(held)
    }
    if (state === 'thought') held = held.trimStart()
    if (OPENING.test(held)) {
      state = 'thinking'
      hasThought = true
    }
    // Thoughts may be very long. Their last characters may be half the mark that ends them.
    if (state === 'thinking') held = held.slice(-LONGEST_MARK)
    else if (!UNDECIDED.test(held)) finish()
  }

  /** At the reply's end. Answers whether the model has thought. */
  function finish(): boolean {
    if (state !== 'answering' && state !== 'thinking') {
      state = 'answering'
      if (held) emit(held)
    }
    return hasThought
  }
  return { push, finish }
}
