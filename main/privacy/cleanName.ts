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

/** Between letters and figures alone: there they would hide a name or a number from every search. */
export function withoutInvisible(text: string): string {
  return text.replace(INVISIBLE, '')
}

// To look back from each character takes long, so that it looks ahead first.
const INVISIBLE =
  /(?=[\u00ad\u200b-\u206f\ufeff])(?<=[\p{L}\d])[\u00ad\u200b-\u200f\u202a-\u202e\u2060-\u2064\u2066-\u2069\ufeff]+(?=[\p{L}\d])/gu
