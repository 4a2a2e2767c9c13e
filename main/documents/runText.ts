// Text on its way into a Word file.

import { escapeXml } from './xml'

/** Without what XML forbids: pasted text brings it along, and Word then refuses the whole file. Tabs and line feeds stay. */
export function dropForbidden(text: string): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: these are forbidden.
  return text.replace(/[\u0000-\u0008\u000e-\u001f\ufffe\uffff]/g, '')
}

const LINE_BREAK = '</w:t><w:br/><w:t xml:space="preserve">'

/** For the inside of a text element: a line break ends it and begins another. */
export function toRunText(text: string): string {
  const allowed = dropForbidden(text)
    .replace(/\r\n?|[\v\f\u0085\u2028\u2029]/g, '\n')
    .replace(/\p{Surrogate}/gu, '\ufffd')
  return escapeXml(allowed).replaceAll('\n', LINE_BREAK)
}
