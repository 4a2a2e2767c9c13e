// Some PDFs show their text well but don't tell which characters their shapes stand for. Copied from any reader it is 箱㔾歺氺,
// or signs that no keyboard has.

/** The characters of everyday Chinese, by the two old sets that put them first. In laws 99 of 100 are among them, in guessed
 *  text 30. */
const COMMON = new Set(readRows('gb18030', 0xb0, 0xd7, 0xa1) + readRows('big5', 0xa4, 0xc6, 0x40))

export function isGarbled(text: string): boolean {
  const han = text.match(/\p{Script=Han}/gu) ?? []
  // biome-ignore lint/suspicious/noControlCharactersInRegex: no sound text has more than a few.
  const controls = text.match(/[\0-\x08\x0e-\x1f\x7f-\x9f]/g)?.length ?? 0
  const odd = han.filter((character) => !COMMON.has(character)).length + controls
  // In a list of fish or metals 12 of 100 are rare.
  return odd >= 10 && odd > 0.4 * (han.length + controls) && odd > 0.1 * text.length
}

/** A row holds the characters that begin with one byte. What follows it begins at `place`. */
function readRows(encoding: string, first: number, last: number, place: number): string {
  const bytes: number[] = []
  for (let row = first; row <= last; row++) for (let next = place; next <= 0xfe; next++) bytes.push(row, next)
  return new TextDecoder(encoding).decode(Uint8Array.from(bytes))
}
