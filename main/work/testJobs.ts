// Jobs for the test of the worker thread.

import type { JobContext } from './jobs'

const jobs = {
  count: ({ to }: { to: number }, { tell }: JobContext) => {
    for (let number = 1; number <= to; number++) tell(number)
    return { counted: to }
  },
  fail: () => {
    throw Object.assign(new Error('磁盘已满'), { code: 'ENOSPC' })
  },
  hang: (_input: null, { tell }: JobContext) => {
    tell('begun')
    for (;;);
  },
  end: () => process.exit(0),
}

export const findJob = async (name: string) => jobs[name as keyof typeof jobs]
