/** A name as people read it. Web pages and chats bring invisible characters, and print sets 王　明 as wide as three. */
export function cleanName(name: string): string {
  return name
    .replace(/\p{Cf}/gu, '')
    .replace(/(?<=\p{Script=Han})\s+(?=\p{Script=Han})/gu, '')
    .trim()
}

/** 赵小兰等5人 is 赵小兰. */
export function withoutOthers(name: string): string {
  return name.replace(/等[\d一二两三四五六七八九十百]*[人名户].*$/, '')
}

/** As people see it: the remains of web pages and of JSON as characters, and without the invisible ones between letters and figures,
 *  where they would hide a name or a number from every search. */
export function asSeen(text: string): string {
  const seen = text.includes('&') || text.includes('\\u') ? text.replace(ESCAPED, readEscaped) : text
  return seen.replace(INVISIBLE, '')
}

/** \u738b, also within JSON in JSON, &#29579; and &nbsp;. Signs that JSON or a page needs stay as they are. */
const ESCAPED = /(?:\\+u(?:[2-9a-f][\da-f]{3}|00b7))+|&(?:nbsp|ensp|emsp|middot|#\d{3,6}|#x[\da-f]{2,5});/gi
const NAMED = { '&nbsp;': ' ', '&ensp;': ' ', '&emsp;': ' ', '&#160;': ' ', '&middot;': '·' }

function readEscaped(written: string): string {
  const named = Object.entries(NAMED).find(([name]) => name === written)
  if (named) return named[1]
  const codes = Array.from(written.matchAll(/u([\da-f]{4})|#(x?[\da-f]+)/gi), ([, json, page]) =>
    Number(json ? `0x${json}` : `${page}`.replace(/^x/i, '0x')),
  )
  if (codes.some((code) => Number.isNaN(code) || code < 0xb7 || code > 0x10ffff)) return written
  const read = written.startsWith('&') ? String.fromCodePoint(...codes) : String.fromCharCode(...codes)
  // Half of a rare character
  return /\p{Cs}/u.test(read) ? written : read
}

// To look back from each character takes long, so that it looks ahead first.
const INVISIBLE =
  /(?=[\u00ad\u200b-\u206f\ufeff])(?<=[\p{L}\d])[\u00ad\u200b-\u200f\u202a-\u202e\u2060-\u2064\u2066-\u2069\ufeff]+(?=[\p{L}\d])/gu
