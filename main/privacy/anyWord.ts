/** Finds every one of the words, the longest where several begin, so that 李某乙 isn't read as 李某. */
export function anyWord(words: readonly string[]): RegExp {
  // An empty pattern would match between all characters.
  if (words.length === 0) return /(?!)/g
  const longestFirst = words.toSorted((a, b) => b.length - a.length)
  return new RegExp(longestFirst.map(escapeForPattern).join('|'), 'g')
}

export function escapeForPattern(text: string): string {
  return text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')
}
