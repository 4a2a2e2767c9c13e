// Takes the place of `runJob` in unit tests, which have no built worker: the job runs in the test's own thread.

import type { JobOptions } from '../base/runJob'
import { runNamedJob } from './runNamedJob'

export async function runJob(name: string, input: unknown, { signal, onProgress }: JobOptions = {}): Promise<unknown> {
  signal?.throwIfAborted()
  return runNamedJob(name, input, { tell: onProgress ?? (() => {}) })
}
