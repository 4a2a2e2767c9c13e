/** The first characters of a text, and `mark` behind them if there were more. No character is split. */
export function clipText(text: string, limit: number, mark = '…（已截断）'): string {
  // No text has more characters than UTF-16 units.
  if (text.length <= limit) return text
  const characters = [...text]
  return characters.length <= limit ? text : characters.slice(0, limit).join('') + mark
}

/** For the reader: without blanks at the ends, and … behind a text that goes on. */
export function clipExcerpt(text: string, limit: number): string {
  return clipText(text.trim(), limit, '…')
}

/** A character beyond the common ones is two units in JavaScript. */
export function countCharacters(text: string): number {
  return text.length - (text.match(/[\ud800-\udbff][\udc00-\udfff]/g)?.length ?? 0)
}
