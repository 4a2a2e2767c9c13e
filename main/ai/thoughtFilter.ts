// Some models think aloud before they answer, between <think> and </think>. That is no part of the answer: its braces would
// break what reads JSON, and the materials that it weighs would count as cited.

const OPENING = /^\s*<(?:think|thinking|thought)>/
/** What may still become an opening. */
const UNDECIDED = /^\s*(?:<\w*)?$/
/** Also thoughts without an opening: the templates of some services have written it already. */
const ENDED = /^[\s\S]*<\/(?:think|thinking|thought)>/
const LONGEST_MARK = '</thinking>'.length

/** Hands on an answer without the thoughts before it, however the reply is cut into pieces. */
export function createThoughtFilter(emit: (text: string) => void) {
  let state: 'beginning' | 'thinking' | 'thought' | 'answering' = 'beginning'
  let held = ''

  function push(text: string): void {
    if (state === 'answering') {
      emit(text)
      return
    }
    held += text
    if (ENDED.test(held)) {
      state = 'thought'
      held = held.replace(ENDED, '')
    }
    if (state === 'thought') held = held.trimStart()
    if (OPENING.test(held)) state = 'thinking'
    // Thoughts may be very long. Their last characters may be half the mark that ends them.
    if (state === 'thinking') held = held.slice(-LONGEST_MARK)
    else if (!UNDECIDED.test(held)) finish()
  }

  /** At the reply's end. */
  function finish(): void {
    if (state === 'answering' || state === 'thinking') return
    state = 'answering'
    if (held) emit(held)
  }
  return { push, finish }
}
