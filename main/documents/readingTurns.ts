// Threads that read documents. Each can take a gigabyte, and a page may drop fifty files at once: a few run at a time, the
// others wait. A small file can unpack to more than the machine has: its reading is stopped before the program is.

const MAX_THREADS = 4
/** A damaged file can keep its reader busy for ever. */
const TIME_LIMIT_MS = 5 * 60_000
/** Of the whole program. A sound scan of 400 MB takes one gigabyte. */
const MEMORY_LIMIT_BYTES = 2.5 * 1024 ** 3
const MEMORY_CHECK_MS = 100

let free = MAX_THREADS
const waiting: { threads: number; begin: () => void }[] = []

type Read<Result> = (options: { signal: AbortSignal }) => Promise<Result>

/** Runs `read` when its turn has come, and once more by itself when several together took too much memory. The signal aborts
 *  with the caller's, when the time is up, and when the memory is short. */
export async function readInTurn<Result>(read: Read<Result>, signal?: AbortSignal): Promise<Result> {
  try {
    return await readBeside(1, read, signal)
  } catch (error) {
    if (error instanceof MemoryError && !error.wasAlone && !signal?.aborted)
      return readBeside(MAX_THREADS, read, signal)
    throw error
  }
}

class MemoryError extends Error {
  constructor(readonly wasAlone: boolean) {
    super('读这份文档要用的内存太多，没有读入。请拆成几份再试。')
  }
}

/** `threads` are those that it takes from others. */
async function readBeside<Result>(threads: number, read: Read<Result>, signal?: AbortSignal): Promise<Result> {
  await new Promise<void>((begin) => {
    waiting.push({ threads, begin })
    beginNext()
  })
  const memory = new AbortController()
  const watch = setInterval(() => {
    if (process.memoryUsage.rss() > MEMORY_LIMIT_BYTES) memory.abort(new MemoryError(free + threads === MAX_THREADS))
  }, MEMORY_CHECK_MS)
  try {
    const limits = [memory.signal, AbortSignal.timeout(TIME_LIMIT_MS), ...(signal ? [signal] : [])]
    return await read({ signal: AbortSignal.any(limits) })
  } finally {
    clearInterval(watch)
    free += threads
    beginNext()
  }
}

function beginNext(): void {
  for (let next = waiting[0]; next && next.threads <= free; next = waiting[0]) {
    waiting.shift()
    free -= next.threads
    next.begin()
  }
}
