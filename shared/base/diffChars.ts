// The difference of two texts, character by character.

/** `text` is never empty, and no two neighbours have the same type. */
export type DiffRun = { type: 'same' | 'del' | 'add'; text: string }

/** Beyond this product of the two lengths the texts stand whole beside each other: comparing would stall the page. */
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
  const isComparable = from.length * to.length <= MAX_COMPARISONS
  const [i, j] = isComparable ? appendCompared(runs, from, to) : [0, 0]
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
  const lengths = new Uint32Array((from.length + 1) * width)
  const commonLength = (i: number, j: number) => lengths[i * width + j] ?? 0
  for (let i = from.length - 1; i >= 0; i -= 1) {
    for (let j = to.length - 1; j >= 0; j -= 1) {
      lengths[i * width + j] =
        from[i] === to[j] ? commonLength(i + 1, j + 1) + 1 : Math.max(commonLength(i + 1, j), commonLength(i, j + 1))
    }
  }
  return commonLength
}
