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
  /** Like better-sqlite3, whose errors are made by a plain function. */
  failInDatabase: () => {
    throw Object.assign(Object.create(Error.prototype), { message: 'database or disk is full', code: 'SQLITE_FULL' })
  },
  hang: (_input: null, { tell }: JobContext) => {
    tell('begun')
    for (;;);
  },
  end: () => process.exit(0),
}

export const findJob = async (name: string) => jobs[name as keyof typeof jobs]
