// What the usage statistics send, what they keep, and what they forget.

import fs from 'node:fs'
import path from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { TelemetryEnvelope } from '../../shared/statistics/telemetryQueue'
import { makeTestFolder } from '../base/testFolder'

let folder: string
const fetched = vi.fn<(url: string, request?: RequestInit) => Promise<Response>>()
beforeEach(() => {
  folder = makeTestFolder()
  vi.useFakeTimers({ now: new Date('2026-11-09T08:00:00Z') })
  vi.stubGlobal('fetch', fetched)
  vi.stubEnv('KESTRANE_AI_GATEWAY', 'http://127.0.0.1:9/v1/')
  fetched.mockReset().mockImplementation(async () => new Response(null, { status: 204 }))
})
afterEach(() => vi.useRealTimers())

/** The statistics as a newly started program has them. */
async function startTelemetry(version = '1.0.0') {
  vi.resetModules()
  const { app } = await import('electron')
  app.setPath('userData', folder)
  vi.spyOn(app, 'getVersion').mockReturnValue(version)
  const telemetry = await import('./telemetry')
  telemetry.initTelemetry()
  await vi.advanceTimersByTimeAsync(0)
  return telemetry
}

const sent = () =>
  fetched.mock.calls.map(([, request]) => JSON.parse(String(request?.body)).events as TelemetryEnvelope[])
const sentNames = () => sent().map((events) => events.map(({ event }) => event))
const readFile = (name: string) => JSON.parse(fs.readFileSync(path.join(folder, name), 'utf8'))

test('an upload is written into the ledger first, and carries metadata alone', async () => {
  let ledgerAtSending: unknown[] = []
  fetched.mockImplementation(async () => {
    ledgerAtSending = readFile('egress-log.json')
    return new Response(null, { status: 200 })
  })
  const telemetry = await startTelemetry()
  expect(fetched.mock.calls[0]?.[0]).toBe('http://127.0.0.1:9/v1/events')
  expect(ledgerAtSending).toMatchObject([{ feature: '使用统计', host: '127.0.0.1:9', model: '' }])
  expect(sent()[0]?.[0]).toEqual({
    anon_id: telemetry.anonId(),
    environment: 'development',
    app_version: '1.0.0',
    os: process.platform,
    channel: 'other',
    event: 'app_launch',
    at: '2026-11-09T08:00:00Z',
    nonce: expect.stringMatching(/^[\da-f]{8}$/),
    props: {},
  })
  expect(telemetry.analyticsStatus().queued).toBe(0)
})

test('what a failing service did not take is kept, asked ever less often, and sent by the next start', async () => {
  fetched.mockImplementation(async () => new Response(null, { status: 503 }))
  const telemetry = await startTelemetry()
  await vi.advanceTimersByTimeAsync(60 * 60_000)
  // At the start, then after 2, 4, 8, 16 minutes and so on, in place of once a minute.
  expect(fetched.mock.calls.length).toBeLessThan(8)
  expect(telemetry.analyticsStatus().queued).toBe(2)
  fetched.mockReset().mockImplementation(async () => new Response(null, { status: 200 }))
  await startTelemetry('1.1.0')
  expect(sentNames()).toEqual([['app_launch', 'session_start', 'app_launch', 'session_start', 'update_done']])
})

test('switched off means off at once, also when the choice cannot be stored', async () => {
  fetched.mockImplementation(async () => new Response(null, { status: 503 }))
  const telemetry = await startTelemetry()
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  fs.rmSync(path.join(folder, 'preferences.json'))
  fs.mkdirSync(path.join(folder, 'preferences.json.tmp/busy'), { recursive: true })
  expect(() => telemetry.setAnalyticsEnabled(false)).toThrow('重启后会变回原样')
  telemetry.track('note_create')
  expect(telemetry.analyticsStatus()).toMatchObject({ enabled: false, queued: 0 })
  expect(await telemetry.flush()).toEqual({ sent: 0 })
  log.mockRestore()
})

test('a new identifier is never tied to the old one', async () => {
  fetched.mockImplementation(async () => new Response(null, { status: 503 }))
  const telemetry = await startTelemetry()
  const old = telemetry.anonId()
  telemetry.track('note_create')
  expect(telemetry.resetAnonId()).not.toBe(old)
  expect(readFile('telemetry-queue.json')).toMatchObject([{ event: 'app_launch', anon_id: telemetry.anonId() }])
})

test('a session ends with its last activity, not with the next one', async () => {
  const telemetry = await startTelemetry()
  await vi.advanceTimersByTimeAsync(20 * 60_000)
  telemetry.noteActivity()
  await vi.advanceTimersByTimeAsync(120 * 60_000)
  telemetry.noteActivity()
  await telemetry.flush()
  expect(sent().at(-1)).toMatchObject([
    { event: 'session_end', props: { duration_ms: 20 * 60_000 } },
    { event: 'session_start' },
  ])
})

test('events that nobody declared, connection tests and repeated exposures are not recorded', async () => {
  const telemetry = await startTelemetry()
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  telemetry.track('note_create', { title: '张三诉李四' })
  telemetry.trackAiTask({ feature: '连接测试', phase: 'start' })
  telemetry.trackAiTask({ feature: '合同审查', phase: 'fail', durationMs: 5, reason: 'network' })
  telemetry.trackExposure('exp-1', 'a')
  telemetry.trackExposure('exp-1', 'a')
  await telemetry.flush()
  expect(sent().at(-1)).toMatchObject([
    { event: 'ai_task_fail', props: { task: 'review', duration_ms: 5, reason: 'network' } },
    { event: 'exp_exposure', props: { exp_id: 'exp-1', variant: 'a' } },
  ])
  expect(log).toHaveBeenCalledExactlyOnceWith('Telemetry rejected:', 'note_create 不该带字段 title')
  log.mockRestore()
})

test('the experiments of the gateway are kept for offline starts, a broken list changes nothing', async () => {
  const experiment = {
    id: 'exp-x',
    variants: ['a', 'b'],
    salt: 's',
    order: 1,
    active: true,
    baseline: 0.3,
    mde: 0.1,
    weights: [1, 0],
  }
  await startTelemetry()
  fetched.mockImplementation(async () => Response.json({ experiments: [experiment] }))
  await (await import('./experimentsConfig')).refreshExperimentsConfig()
  await startTelemetry()
  const { experimentAssignments, refreshExperimentsConfig } = await import('./experimentsConfig')
  expect(experimentAssignments()).toEqual({ 'exp-x': 'a' })
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  fetched.mockImplementation(async () => Response.json({ experiments: [experiment, experiment] }))
  await refreshExperimentsConfig()
  expect(log).toHaveBeenCalledOnce()
  expect(experimentAssignments()).toEqual({ 'exp-x': 'a' })
  log.mockRestore()
})
