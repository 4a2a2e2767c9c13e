// Threads that read documents. Each can take a gigabyte, and a page may drop fifty files at once: a few run at a time, the
// others wait.

const MAX_THREADS = 4
/** A damaged file can keep its reader busy for ever. */
const TIME_LIMIT_MS = 5 * 60_000

let running = 0
const waiting: (() => void)[] = []

/** Runs `read` when its turn has come. The signal aborts with the caller's and when the time is up. */
export async function readInTurn<Result>(
  read: (options: { signal: AbortSignal }) => Promise<Result>,
  signal?: AbortSignal,
): Promise<Result> {
  if (running === MAX_THREADS) await new Promise<void>((begin) => waiting.push(begin))
  else running += 1
  try {
    return await read({ signal: AbortSignal.any([AbortSignal.timeout(TIME_LIMIT_MS), ...(signal ? [signal] : [])]) })
  } finally {
    const next = waiting.shift()
    if (next) next()
    else running -= 1
  }
}
