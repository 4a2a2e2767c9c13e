/** The first characters of a text, and `mark` behind them if there were more. No character is split. */
export function clipText(text: string, limit: number, mark = '…（已截断）'): string {
  // No text has more characters than UTF-16 units.
  if (text.length <= limit) return text
  const characters = [...text]
  return characters.length <= limit ? text : characters.slice(0, limit).join('') + mark
}

export function countCharacters(text: string): number {
  let count = 0
  for (const _ of text) count += 1
  return count
}
