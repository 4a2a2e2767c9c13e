// What an area's `handlers.ts` is made of: one handler for each row of its table in `shared/<area>/operations.ts`.

import type { Database } from 'better-sqlite3'
import type { Operation } from '../../shared/base/operations'
import type { Calls, Listeners } from '../../shared/operations'
import { getDatabase } from './database'

/** One handler a row, none missing, none left over. Arguments are what a page really sent. */
export type HandlersOf<Rows extends Record<string, Operation>> = {
  [Name in keyof Rows & keyof Calls]: Rows[Name] extends { isTask: true }
    ? (task: PageTask, ...args: Parameters<Calls[Name]>) => Answer<Calls[Name]>
    : (...args: Parameters<Calls[Name]>) => Answer<Calls[Name]>
}

/** What a long task has of the page that asked for it. */
export type Task = {
  /** Aborts when the user stops the task or starts it anew, at quit and before a restore, and unless the task outlives its
   *  page, when that closes, loads again or crashes. A lock changes nothing. */
  signal: AbortSignal
  /** Tells the page how far it is. Silent once the task was stopped. */
  push<Name extends keyof Listeners>(event: Name, ...payload: Parameters<Listeners[Name]>): void
}

/** A task as its handler gets it, for what only the window that began it may do. */
export type PageTask = Task & { windowId: number }

type Answer<Call extends (...args: never[]) => unknown> = ReturnType<Call> | Promise<ReturnType<Call>>

/** Lets functions on the data serve rows as they stand: each call gets the connection that is open at that moment. A
 *  function with arguments of its own behind the row's needs a handler, since a page could send them too. */
export function onDatabase<Functions extends DataFunctions>(functions: Functions): Served<Functions> {
  const served = Object.entries(functions).map(([name, run]) => [
    name,
    (...args: unknown[]) => run(getDatabase(), ...args),
  ])
  return Object.fromEntries(served) as Served<Functions>
}

// biome-ignore lint/suspicious/noExplicitAny: `any` is what lets every argument list match.
type DataFunctions = Record<string, (db: Database, ...args: any[]) => unknown>
type Served<Functions extends DataFunctions> = {
  [Name in keyof Functions]: Functions[Name] extends (db: Database, ...args: infer Args) => infer Result
    ? (...args: Args) => Result
    : never
}
