// What the lawyer has typed into a blank is no Markdown: 某路1号*3*单元 keeps its asterisks. In a text that is read as
// Markdown, its signs stand as characters of private use, which mean nothing there.

const FIRST_HIDDEN = 0xf0000

/** What begins a line could begin an item or a table, and the other signs mark words. */
const SIGNS = /^(?![\ud800-\udfff]).|[*~<]/gm

export function asLiteral(typed: string): string {
  return typed.replace(SIGNS, (sign) => String.fromCodePoint(FIRST_HIDDEN + sign.charCodeAt(0)))
}

/** Whether a line was typed, from its beginning on. */
export function isLiteral(line: string): boolean {
  return /^[\u{f0000}-\u{fffff}]/u.test(line)
}

export function readLiteral(text: string): string {
  return text.replace(/[\u{f0000}-\u{fffff}]/gu, (hidden) =>
    String.fromCharCode((hidden.codePointAt(0) ?? 0) - FIRST_HIDDEN),
  )
}
