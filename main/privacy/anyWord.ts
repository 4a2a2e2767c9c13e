/** Finds every one of the words, the longest where several begin, so that 张某2 isn't read as 张某. `after` gives what must
 *  follow a word, as a pattern. */
export function anyWord(words: readonly string[], after: (word: string) => string = () => ''): RegExp {
  // An empty pattern would match between all characters.
  if (words.length === 0) return /(?!)/g
  const longestFirst = words.toSorted((a, b) => b.length - a.length)
  return new RegExp(longestFirst.map((word) => escapeForPattern(word) + after(word)).join('|'), 'g')
}

export function escapeForPattern(text: string): string {
  return text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')
}
