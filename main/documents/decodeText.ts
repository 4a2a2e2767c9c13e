// Text files from Chinese computers: UTF-8 today, GB18030 in older ones, Big5 from Taiwan and Hong Kong, UTF-16 from chats and
// spreadsheets, with or without a mark at the beginning.

export function decodeText(bytes: Uint8Array): string {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return decode(bytes, 'utf-16le')
  if (bytes[0] === 0xfe && bytes[1] === 0xff) return decode(bytes, 'utf-16be')
  const text = decode(bytes, 'utf-8')
  // No other text holds zero bytes.
  if (bytes.includes(0)) return chooseText([text, decode(bytes, 'utf-16le'), decode(bytes, 'utf-16be')])
  if (!isMostlyUnreadable(text)) return text
  return decode(bytes, isBig5(bytes) ? 'big5' : 'gb18030')
}

function decode(bytes: Uint8Array, encoding: string): string {
  return new TextDecoder(encoding).decode(bytes)
}

/** A file in UTF-8 may have a damaged place. In one of another encoding hardly a Chinese character comes out. */
function isMostlyUnreadable(text: string): boolean {
  const unreadable = text.match(/\ufffd/g)?.length ?? 0
  return unreadable > 0 && unreadable >= (text.match(/\p{Script=Han}/gu)?.length ?? 0)
}

/** The one with the most usual characters: read by the wrong end, UTF-16 gives rare ones of all scripts. */
function chooseText(texts: [string, ...string[]]): string {
  const share = (text: string) =>
    (text.match(/[\n -~\u3000-\u303f\u4e00-\u9fff\uff00-\uffef]/g)?.length ?? 0) / text.length
  return texts.reduce((best, text) => (share(text) > share(best) ? text : best))
}

/**
 * Both write a character in two bytes. The usual ones begin with A4 to C6 in Big5, and half of them end below A1; in GB18030
 * they begin with B0 to F7 and end with A1 or more.
 */
function isBig5(bytes: Uint8Array): boolean {
  let usual = 0
  let low = 0
  let all = 0
  for (let index = 0; index < bytes.length - 1; index++) {
    const first = bytes[index] ?? 0
    if (first < 0x80) continue
    const second = bytes[++index] ?? 0
    all += 1
    usual += Number(first >= 0xa1 && first <= 0xc6)
    low += Number(second < 0x80)
  }
  return usual > 0.9 * all && low > 0.15 * all
}
