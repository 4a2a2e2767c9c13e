// Runs a job in a thread of its own, so that the windows go on answering. The jobs stand in `main/work/jobs.ts`.

import path from 'node:path'
import { Worker } from 'node:worker_threads'
import type { Jobs } from '../work/jobs'

type Answer<Name extends keyof Jobs> = Awaited<ReturnType<Jobs[Name]>>
export type JobOptions = { signal?: AbortSignal; onProgress?: (progress: unknown) => void }
type Message = { progress: unknown } | { result: unknown } | { error: unknown; code?: unknown }

/** Fails as the job does. An abort ends the thread at once, whatever it does. */
export async function runJob<Name extends keyof Jobs>(
  name: Name,
  input: Parameters<Jobs[Name]>[0],
  { signal, onProgress }: JobOptions = {},
): Promise<Answer<Name>> {
  signal?.throwIfAborted()
  const worker = new Worker(path.join(__dirname, 'worker.cjs'), { workerData: { name, input } })
  const stop = () => void worker.terminate()
  signal?.addEventListener('abort', stop, { once: true })
  try {
    return await new Promise<Answer<Name>>((resolve, reject) => {
      worker.on('message', (message: Message) => {
        if ('progress' in message) onProgress?.(message.progress)
        // The worker answers with what the job of this name gave.
        else if ('result' in message) resolve(message.result as Answer<Name>)
        else reject(withCode(message.error, message.code))
      })
      worker.on('error', reject)
      worker.on('exit', () => reject(signal?.reason ?? new Error(`The job ended without an answer: ${name}`)))
    })
  } finally {
    signal?.removeEventListener('abort', stop)
    stop()
  }
}

function withCode(error: unknown, code: unknown): unknown {
  return code !== undefined && error instanceof Error ? Object.assign(error, { code }) : error
}
