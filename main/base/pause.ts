// Pauses of the main process. Electron wakes Node's event loop for the global timers alone: after a pause of
// `node:timers/promises` the program might sleep on until something else happens.

/** Fails as soon as the signal aborts. */
export function pause(ms: number, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    const end = () => {
      clearTimeout(timer)
      reject(signal?.reason)
    }
    const timer = setTimeout(() => {
      signal?.removeEventListener('abort', end)
      resolve()
    }, ms)
    if (signal?.aborted) end()
    else signal?.addEventListener('abort', end, { once: true })
  })
}

let lastTurn = Promise.resolve()

/** Lets the windows' requests in between two steps of a long work. Of several works each gets a turn of its own. */
export function nextTurn(): Promise<void> {
  lastTurn = lastTurn.then(() => new Promise((resolve) => setImmediate(resolve)))
  return lastTurn
}
