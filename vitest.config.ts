import path from 'node:path'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vitest/config'

// The real `electron` package downloads a browser on import: tests always get the stand-in.
const electron = { find: 'electron', replacement: path.resolve(import.meta.dirname, 'desktop/index.ts') }
const database = {
  find: 'better-sqlite3',
  replacement: path.resolve(import.meta.dirname, 'desktop/betterSqlite3.mjs'),
}
/** Jobs run in the test's own thread, since there is no built worker. */
const runJob = { find: /^.*\/runJob$/, replacement: path.resolve(import.meta.dirname, 'main/work/runHere.ts') }

/** On a machine with much else to do, loading the modules alone may take seconds. */
const testTimeout = 30_000

export default defineConfig({
  test: {
    projects: [
      {
        resolve: { alias: [electron, database, runJob] },
        test: {
          name: 'node',
          include: ['{main,shared,bridge,desktop,scripts}/**/*.test.ts'],
          environment: 'node',
          setupFiles: 'main/testSetup.ts',
          testTimeout,
          hookTimeout: testTimeout,
        },
      },
      {
        plugins: [react()],
        test: {
          name: 'pages',
          include: ['renderer/**/*.test.{ts,tsx}'],
          environment: 'jsdom',
          testTimeout,
          isolate: false,
          setupFiles: 'renderer/testSetup.ts',
          css: { modules: { classNameStrategy: 'non-scoped' } },
        },
      },
      {
        resolve: { alias: [database] },
        test: {
          name: 'e2e',
          include: ['e2e/**/*.test.ts'],
          environment: 'node',
          globalSetup: 'e2e/globalSetup.mjs',
          testTimeout: 120_000,
          hookTimeout: 120_000,
          // Each file runs a program with a Chromium. More of them take as long, and leave the machine nothing.
          maxWorkers: '50%',
          sequence: { groupOrder: 1 },
        },
      },
      {
        test: {
          name: 'screenshots',
          include: ['e2e/screenshots.ts'],
          globalSetup: 'e2e/globalSetup.mjs',
          testTimeout: 120_000,
          hookTimeout: 120_000,
          maxConcurrency: 3,
          sequence: { groupOrder: 2 },
        },
      },
      {
        resolve: { alias: [electron, database, runJob] },
        test: {
          name: 'bench',
          include: ['bench/longWork.ts'],
          globalSetup: 'e2e/globalSetup.mjs',
          testTimeout: 900_000,
          hookTimeout: 900_000,
          sequence: { groupOrder: 3 },
        },
      },
    ],
  },
})
