// The entry of a worker thread: it runs one job and ends.

import { types } from 'node:util'
import { parentPort, workerData } from 'node:worker_threads'
import { runNamedJob } from './runNamedJob'

const tell = (progress: unknown) => parentPort?.postMessage({ progress })

runNamedJob(workerData.name, workerData.input, { tell }).then(
  (result) => parentPort?.postMessage({ result }),
  // Of an error only name, message and stack cross between threads.
  (error) => parentPort?.postMessage({ error: asNativeError(error), code: error?.code }),
)

/** Of the database's own errors nothing else would cross. */
function asNativeError(error: unknown): unknown {
  if (types.isNativeError(error) || !(error instanceof Error)) return error
  return Object.assign(new Error(error.message), { stack: error.stack })
}
