// The difference of two texts, character by character.

/** `text` is never empty, and no two neighbours have the same type. */
export type DiffRun = { type: 'same' | 'del' | 'add'; text: string }

/** Beyond this product of the two lengths comparing would stall the page: what differs stands whole beside each other. */
const MAX_COMPARISONS = 4_000_000

/** The runs that turn `before` into `after`. Where both would do, a deletion comes first. */
export function diffChars(before: string, after: string): DiffRun[] {
  const runs: DiffRun[] = []
  if (before === after) {
    append(runs, 'same', before)
    return runs
  }
  // By code points, so that no character is split.
  const from = [...before]
  const to = [...after]
  if (isComparable(from, to)) return appendDifference(runs, from, to)
  // One changed amount in a long section is still seen.
  const start = countEqual(from, to, (text, index) => text[index])
  const end = countEqual(from.slice(start), to.slice(start), (text, index) => text.at(-1 - index))
  append(runs, 'same', from.slice(0, start).join(''))
  appendBySentence(runs, from.slice(start, from.length - end), to.slice(start, to.length - end))
  append(runs, 'same', from.slice(from.length - end).join(''))
  return runs
}

/** Two changes far apart leave the sentences between them alone. */
function appendBySentence(runs: DiffRun[], from: string[], to: string[]): void {
  const [sentences, newSentences] = [splitSentences(from), splitSentences(to)]
  let [gone, come] = ['', '']
  for (const { type, text } of [...appendDifference([], sentences, newSentences), END]) {
    if (type === 'del') gone += text
    else if (type === 'add') come += text
    else {
      appendDifference(runs, [...gone], [...come])
      append(runs, 'same', text)
      gone = come = ''
    }
  }
}

const END: DiffRun = { type: 'same', text: '' }

function splitSentences(characters: string[]): string[] {
  return characters.join('').match(/[^。；\n]*[。；\n]|[^。；\n]+$/g) ?? []
}

function isComparable(from: string[], to: string[]): boolean {
  return from.length * to.length <= MAX_COMPARISONS
}

/** How many characters are the same, in the order in which `pick` takes them. */
function countEqual(from: string[], to: string[], pick: (text: string[], index: number) => string | undefined): number {
  const limit = Math.min(from.length, to.length)
  let count = 0
  while (count < limit && pick(from, count) === pick(to, count)) count += 1
  return count
}

function appendDifference(runs: DiffRun[], from: string[], to: string[]): DiffRun[] {
  const [i, j] = isComparable(from, to) ? appendCompared(runs, from, to) : [0, 0]
  append(runs, 'del', from.slice(i).join(''))
  append(runs, 'add', to.slice(j).join(''))
  return runs
}

/** Walks both texts until one of them ends, and answers with the place reached in each. */
function appendCompared(runs: DiffRun[], from: string[], to: string[]): [i: number, j: number] {
  const commonLength = measureCommon(from, to)
  let i = 0
  let j = 0
  while (i < from.length && j < to.length) {
    if (from[i] === to[j]) {
      append(runs, 'same', from[i])
      i += 1
      j += 1
    } else if (commonLength(i + 1, j) >= commonLength(i, j + 1)) {
      append(runs, 'del', from[i])
      i += 1
    } else {
      append(runs, 'add', to[j])
      j += 1
    }
  }
  return [i, j]
}

function append(runs: DiffRun[], type: DiffRun['type'], text = '') {
  const last = runs.at(-1)
  if (last?.type === type) last.text += text
  else if (text) runs.push({ type, text })
}

/** The length of the longest common subsequence of what follows place `i` in `from` and place `j` in `to`. */
function measureCommon(from: string[], to: string[]): (i: number, j: number) => number {
  const width = to.length + 1
  // No length exceeds the shorter text's, which `MAX_COMPARISONS` keeps below 2001.
  const lengths = new Uint16Array((from.length + 1) * width)
  // Numbers are compared much faster than texts, and this runs while a rewrite arrives.
  const numbers = new Map<string, number>()
  const [fromNumbers, toNumbers] = [numberTexts(from, numbers), numberTexts(to, numbers)]
  for (let i = from.length - 1; i >= 0; i -= 1) {
    const number = fromNumbers[i]
    const row = i * width
    let after = 0
    for (let j = to.length - 1; j >= 0; j -= 1) {
      const below = row + width + j
      // All places exist: they lie within the table.
      if (number === toNumbers[j]) after = (lengths[below + 1] as number) + 1
      else after = Math.max(lengths[below] as number, after)
      lengths[row + j] = after
    }
  }
  return (i, j) => lengths[i * width + j] ?? 0
}

/** Equal texts get the same number. */
function numberTexts(texts: string[], numbers: Map<string, number>): Uint32Array {
  return Uint32Array.from(texts, (text) => {
    const number = numbers.get(text) ?? numbers.size
    numbers.set(text, number)
    return number
  })
}
