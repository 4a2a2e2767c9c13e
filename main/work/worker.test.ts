// Jobs in a real thread, as a build makes it.

import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { build } from 'vite'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'

const built = vi.hoisted(() => ({ folder: '' }))

// The thread's script lies beside the built main process, which a unit test doesn't have.
vi.mock('node:worker_threads', async (importOriginal) => {
  const { Worker } = await importOriginal<typeof import('node:worker_threads')>()
  return {
    Worker: class extends Worker {
      constructor(_file: string, options: object) {
        super(`${built.folder}/worker.cjs`, options)
      }
    },
  }
})

type RunJob = (name: string, input: unknown, options?: import('../base/runJob').JobOptions) => Promise<unknown>
let runJob: RunJob

beforeAll(async () => {
  built.folder = fs.mkdtempSync(path.join(os.tmpdir(), 'kestrane-worker-'))
  await build({
    configFile: false,
    logLevel: 'error',
    plugins: [
      {
        name: 'test-jobs',
        enforce: 'pre',
        resolveId: (name) => (name === './jobs' ? path.join(import.meta.dirname, 'testJobs.ts') : null),
      },
    ],
    build: {
      ssr: true,
      outDir: built.folder,
      rolldownOptions: {
        input: path.join(import.meta.dirname, 'worker.ts'),
        output: { format: 'cjs', entryFileNames: 'worker.cjs' },
      },
    },
  })
  // By its whole name: without the ending, unit tests get a stand-in that needs no build.
  runJob = (await vi.importActual<{ runJob: RunJob }>('../base/runJob.ts')).runJob
})

afterAll(() => fs.rmSync(built.folder, { recursive: true }))

test('a job tells its progress and answers', async () => {
  const told: unknown[] = []
  const answer = await runJob('count', { to: 3 }, { onProgress: (number) => told.push(number) })
  expect([answer, told]).toEqual([{ counted: 3 }, [1, 2, 3]])
})

test('a failure comes back as it was, and a thread that ends early is one', async () => {
  await expect(runJob('fail', null)).rejects.toMatchObject({ message: '磁盘已满', code: 'ENOSPC' })
  const full = { message: 'database or disk is full', code: 'SQLITE_FULL' }
  await expect(runJob('failInDatabase', null)).rejects.toMatchObject(full)
  await expect(runJob('end', null)).rejects.toThrow('The job ended without an answer: end')
})

test('an abort ends a job that never looks up', async () => {
  const stop = new AbortController()
  const running = runJob('hang', null, { signal: stop.signal, onProgress: () => stop.abort(new Error('已停止')) })
  await expect(running).rejects.toThrow('已停止')
  await expect(runJob('hang', null, { signal: stop.signal })).rejects.toThrow('已停止')
})
