// While a text is searched, each part that has been replaced stands in it as one character of Unicode's private use
// area. So nothing more is found within such a part, or across its edge.

export type Part = {
  value: string
  token: string
  /** What makes a name of it: 陈 is somebody in 陈总. */
  after: string
}
export type Marks = {
  /** Word writes its bullets with such characters. */
  foreign: ReadonlySet<string>
  lastCode: number
  parts: Map<string, Part>
}

const PRIVATE_USE = /[\ue000-\uf8ff]/g

export function createMarks(text: string): Marks {
  return { foreign: new Set(text.match(PRIVATE_USE)), lastCode: 0xdfff, parts: new Map() }
}

/** The character that stands for a part. When all are given out, `token` stands in the text itself. */
export function markPart(marks: Marks, value: string, token: string, after = ''): string {
  let mark: string
  do {
    if (marks.lastCode >= 0xf8ff) return token
    mark = String.fromCharCode(++marks.lastCode)
  } while (marks.foreign.has(mark))
  marks.parts.set(mark, { value, token, after })
  return mark
}

/** The text as it was, or as it goes out. */
export function readMarks(marks: Marks, text: string, side: 'value' | 'token'): string {
  return text.replace(PRIVATE_USE, (mark) => marks.parts.get(mark)?.[side] ?? mark)
}

/** So many characters tell a place of a text. */
export const CONTEXT_LENGTH = 30

/** The text as it goes out. `onPart` hears of each part in its order, with the last characters that go out before it and what
 *  stands behind it. */
export function writeTokens(
  marks: Marks,
  text: string,
  onPart: (part: Part, before: string, behind: string) => void,
): string {
  let written = ''
  let before = ''
  let position = 0
  const write = (piece: string) => {
    written += piece
    before = (before + piece.slice(-CONTEXT_LENGTH)).slice(-CONTEXT_LENGTH)
  }
  for (const { index, 0: mark } of text.matchAll(PRIVATE_USE)) {
    const part = marks.parts.get(mark)
    if (!part) continue
    write(text.slice(position, index))
    onPart(part, before, text.slice(index + 1, index + 1 + CONTEXT_LENGTH))
    write(part.token)
    position = index + 1
  }
  return written + text.slice(position)
}
