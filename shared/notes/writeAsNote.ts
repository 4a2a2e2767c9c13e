import { spansToMarkdown, splitDisplayMarkdown } from '../base/markdown'

/** What a model or a calculator wrote, in the dialect of notes, which knows no headings, tables and rules: a heading is a bold
 *  line, and so is the head of a table; each row is a line. */
export function writeAsNote(markdown: string): string {
  return splitDisplayMarkdown(markdown)
    .map((part) => {
      if (typeof part === 'string') return part.replace(RULES, '')
      if (part.kind === 'code') return part.text
      const head = part.header.map((spans) => spans.map((span) => ({ ...span, bold: true })))
      return [head, ...part.rows].map((cells) => cells.map(spansToMarkdown).join('｜')).join('\n')
    })
    .join('\n')
}

/** With the empty line behind each. */
const RULES = /^[^\S\n]{0,3}(?:-{3,}|\*{3,})[^\S\n]*(?:\n|$)\n?/gm
