// While a text is searched, each part that has been replaced stands in it as one character of Unicode's private use
// area. So nothing more is found within such a part, or across its edge.

type Part = { value: string; token: string }
export type Marks = { free: string[]; parts: Map<string, Part> }

const PRIVATE_USE = /[\ue000-\uf8ff]/g

export function createMarks(text: string): Marks {
  // Word writes its bullets with such characters.
  const used = new Set(text.match(PRIVATE_USE))
  const all = Array.from({ length: 0xf8ff - 0xe000 + 1 }, (_, index) => String.fromCharCode(0xf8ff - index))
  return { free: all.filter((mark) => !used.has(mark)), parts: new Map() }
}

/** The character that stands for a part. When all are given out, `token` stands in the text itself. */
export function markPart(marks: Marks, value: string, token: string): string {
  const mark = marks.free.pop()
  if (mark === undefined) return token
  marks.parts.set(mark, { value, token })
  return mark
}

/** The text as it was, or as it goes out. */
export function readMarks(marks: Marks, text: string, side: keyof Part): string {
  return text.replace(PRIVATE_USE, (mark) => marks.parts.get(mark)?.[side] ?? mark)
}
