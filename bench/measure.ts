// Times two ways of doing the same work in the same run, and prints them side by side.

/** Both are called by turns, so that a busy machine slows both. Each prepares its run and returns the work to time. */
export type Comparison = {
  operation: string
  ours: () => () => void
  bare: () => () => void
  aim: { text: string; isMet: (oursMs: number, ratio: number) => boolean }
  runs: number
}

export type Line = { operation: string; ours: string; bare: string; ratio: string; aim: string; isMet: string }

export function compare({ operation, ours, bare, aim, runs }: Comparison): Line {
  const oursMs: number[] = []
  const bareMs: number[] = []
  for (let run = 0; run < runs; run += 1) {
    bareMs.push(time(bare()))
    oursMs.push(time(ours()))
  }
  const ratio = median(oursMs) / median(bareMs)
  return {
    operation,
    ours: formatTime(median(oursMs)),
    bare: formatTime(median(bareMs)),
    ratio: ratio.toFixed(2),
    aim: aim.text,
    isMet: aim.isMet(median(oursMs), ratio) ? 'yes' : 'NO',
  }
}

export const atMost = (limit: number) => ({
  text: `at most ${limit} times the bare work`,
  isMet: (_: number, ratio: number) => ratio <= limit,
})

export function printTable(lines: Line[]): void {
  const head: Line = { operation: 'operation', ours: 'median', bare: 'bare', ratio: 'ratio', aim: 'aim', isMet: 'met' }
  const columns = Object.keys(head) as (keyof Line)[]
  const widths = columns.map((column) => Math.max(...[head, ...lines].map((line) => displayWidth(line[column]))))
  for (const line of [head, ...lines]) {
    const cells = columns.map(
      (column, index) => line[column] + ' '.repeat((widths[index] ?? 0) - displayWidth(line[column])),
    )
    console.log(cells.join('  ').trimEnd())
  }
}

function time(work: () => void): number {
  const start = performance.now()
  work()
  return performance.now() - start
}

function median(values: number[]): number {
  const sorted = [...values].sort((one, other) => one - other)
  return sorted[Math.floor(sorted.length / 2)] ?? Number.NaN
}

function formatTime(ms: number): string {
  return ms >= 1000 ? `${(ms / 1000).toFixed(1)} s` : `${ms.toFixed(ms < 10 ? 2 : 0)} ms`
}

/** A terminal draws a Chinese character two columns wide. */
function displayWidth(text: string): number {
  return text.length + (text.match(/[\u2e80-\uffff]/g)?.length ?? 0)
}
