// Text files from Chinese computers: UTF-8 today, GB18030 in older ones, UTF-16 where a mark at the beginning says so.

export function decodeText(bytes: Uint8Array): string {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return new TextDecoder('utf-16le').decode(bytes)
  if (bytes[0] === 0xfe && bytes[1] === 0xff) return new TextDecoder('utf-16be').decode(bytes)
  const text = new TextDecoder().decode(bytes)
  return isMostlyUnreadable(text) ? new TextDecoder('gb18030').decode(bytes) : text
}

/** A file in UTF-8 may have a damaged place. In one of another encoding hardly a Chinese character comes out. */
function isMostlyUnreadable(text: string): boolean {
  const unreadable = text.match(/\ufffd/g)?.length ?? 0
  return unreadable > 0 && unreadable >= (text.match(/\p{Script=Han}/gu)?.length ?? 0)
}
