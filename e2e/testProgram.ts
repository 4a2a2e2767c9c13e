// The stand-in's small test program (desktop/program): a test writes what the main process does into the test itself.

import path from 'node:path'
import type { Page } from 'playwright-core'
import type { openWindow } from '../desktop/program/main'
import { type Program, type StartOptions, startProgram, test as testOfProgram } from './program'

const folder = path.resolve(import.meta.dirname, '../out/e2e/program')
export const TEST_PROGRAM = path.join(folder, 'main.cjs')
export const TEST_PAGE = path.join(folder, 'index.html')

/** What a function in the main process gets. */
export type Tools = typeof Electron.CrossProcessExports & {
  openWindow: typeof openWindow
  event: Electron.IpcMainInvokeEvent
}
type WindowOptions = Electron.BrowserWindowConstructorOptions

/** The tests of a file share one test program. `page` is that of a new window. */
export const test = testOfProgram
  .extend('options', { scope: 'file' }, { main: TEST_PROGRAM } as StartOptions)
  .extend('page', async ({ program }) => (await openTestWindow(program)).page)

export async function openTestWindow(
  program: Program,
  options: WindowOptions = {},
): Promise<{ id: number; page: Page }> {
  const id = await inMain(await program.page(), ({ openWindow }, options) => openWindow(options).id, options)
  return { id, page: await program.page(id) }
}

/** One of the test's own. */
export function startTestProgram(options: Omit<StartOptions, 'main'> = {}): Program {
  return startProgram({ ...options, main: TEST_PROGRAM })
}

/** Runs the function in the main process. Only its text travels, so it can use nothing from around it. */
export function inMain<Result, Argument = undefined>(
  page: Page,
  run: (tools: Tools, argument: Argument) => Result,
  argument?: Argument,
): Promise<Awaited<Result>> {
  return page.evaluate(
    ([source, value]) => {
      // The object that the test program's preload gives its pages.
      const { program } = globalThis as unknown as { program: { run(source: unknown, value: unknown): Promise<never> } }
      return program.run(source, value)
    },
    [String(run), argument] as const,
  )
}
