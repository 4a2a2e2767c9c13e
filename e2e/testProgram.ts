// The stand-in's small test program (desktop/program): a test writes what the main process does into the test itself.

import path from 'node:path'
import type { Page } from 'playwright-core'
import type { openWindow } from '../desktop/program/main'
import { type Program, startProgram } from './program'

const folder = path.resolve(import.meta.dirname, '../out/e2e/program')
export const TEST_PROGRAM = path.join(folder, 'main.cjs')
export const TEST_PAGE = path.join(folder, 'index.html')

type Tools = typeof Electron.CrossProcessExports & {
  openWindow: typeof openWindow
  event: Electron.IpcMainInvokeEvent
}

export function startTestProgram(options: Omit<Parameters<typeof startProgram>[0], 'main'> = {}): Program {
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
