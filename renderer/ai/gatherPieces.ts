const FRAME_MS = 16

/** With each piece of an answer a page may draw all of it anew: what comes within `pauseMs` is handed on together. */
export function gatherPieces(onText: (text: string) => void, pauseMs = FRAME_MS) {
  let text = ''
  let timer: ReturnType<typeof setTimeout> | undefined
  /** Answers what was not handed on yet, and now won't be. */
  function take(): string {
    const taken = text
    clearTimeout(timer)
    timer = undefined
    text = ''
    return taken
  }
  function add(piece: string) {
    text += piece
    timer ??= setTimeout(() => onText(take()), pauseMs)
  }
  return { add, take }
}
