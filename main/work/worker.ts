// The entry of a worker thread: it runs one job and ends.

import { parentPort, workerData } from 'node:worker_threads'
import { runNamedJob } from './runNamedJob'

const tell = (progress: unknown) => parentPort?.postMessage({ progress })

runNamedJob(workerData.name, workerData.input, { tell }).then(
  (result) => parentPort?.postMessage({ result }),
  // Of an error only name, message and stack cross between threads.
  (error) => parentPort?.postMessage({ error, code: error?.code }),
)
