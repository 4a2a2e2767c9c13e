// How else a text writes the words that the user has listed: PROJECT BLUE, Ｐｒｏｊｅｃｔ　Ｂｌｕｅ and project blue are Project Blue.

const DASHES = '-‐‑‒–—−－'

/** All ways in which the text writes each word. */
export function findSpellings(words: readonly string[], text: string): Map<string, string[]> {
  if (words.length === 0) return new Map()
  const plainText = plain(text)
  const present = words.filter((word) => plainText.includes(plain(word)))
  return new Map(present.map((word) => [word, [...new Set(text.match(patternOf(word)))]]))
}

function plain(text: string): string {
  return text
    .normalize('NFKC')
    .toLowerCase()
    .replace(/\s/g, '')
    .replace(new RegExp(`[${DASHES}]`, 'g'), '-')
}

function patternOf(word: string): RegExp {
  const pieces = [...word.normalize('NFKC').matchAll(/(\s*)(\S)/gu)].map(([, blanks, character = ''], index, all) => {
    const isInWord = !blanks && /[a-z\d]/i.test(character) && /[a-z\d]/i.test(all[index - 1]?.[2] ?? '')
    return (index === 0 || isInWord ? '' : '\\s*') + anyWidth(character)
  })
  return new RegExp(pieces.join(''), 'giu')
}

function anyWidth(character: string): string {
  if (DASHES.includes(character)) return `[${DASHES.replace('-', '\\-')}]`
  const code = character.charCodeAt(0)
  const wide = code > 0x20 && code < 0x7f ? String.fromCharCode(code + 0xfee0) : ''
  return `(?:${character.replace(/[.*+?^${}()|[\]\\/]/g, '\\$&')}${wide && `|${wide}`})`
}
