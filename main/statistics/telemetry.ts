// The one way by which usage events leave the machine: checked against the dictionary, queued in a file, sent in small
// batches, and each try written into the ledger first. Nothing here ever fails or waits for its callers.

import { randomUUID } from 'node:crypto'
import fs from 'node:fs'
import path from 'node:path'
import { app } from 'electron'
import { taskFromFeature, validateEvent } from '../../shared/statistics/metrics'
import type { AnalyticsStatus } from '../../shared/statistics/operations'
import {
  afterFlush,
  enqueue,
  FLUSH_BATCH,
  nextBatch,
  sanitizeQueue,
  type TelemetryEnvelope,
} from '../../shared/statistics/telemetryQueue'
import { gatewayBaseUrl } from '../ai/gateway'
import type { AiTaskRecord } from '../ai/transportHooks'
import { getPreferences, setPreferences } from '../base/preferences'
import { settingsFile } from '../base/settingsFile'
import { recordEgressEntry } from '../privacy/egressLedger'

const FLUSH_INTERVAL_MS = 60_000
/** A service that keeps failing is asked less and less often, down to this. */
const MAX_FLUSH_INTERVAL_MS = 3_600_000
const UPLOAD_TIMEOUT_MS = 10_000
const SESSION_IDLE_MS = 30 * 60_000
const ANON_ID_PREFIX = 8

// It changes with each event: what a power cut takes isn't worth waiting for the disk.
const queueFile = settingsFile('telemetry-queue.json', sanitizeQueue, { flush: false })

let isStarted = false
let queue: TelemetryEnvelope[] = []
let lastAttempt = 0
let failures = 0
let isSending = false
const reportedExposures = new Set<string>()
/** 0 while no session is open. */
let sessionStart = 0
let lastActivity = 0
/** What the user has decided holds for this run, also when the preferences could not be written. */
const decided: { isEnabled?: boolean; anonId?: string } = {}

export function initTelemetry(): void {
  isStarted = true
  queue = readQueue()
  track('app_launch')
  noteActivity()
  app.on('browser-window-focus', noteActivity)
  const version = app.getVersion()
  const { lastRunVersion } = getPreferences()
  if (lastRunVersion && lastRunVersion !== version) track('update_done', { version })
  if (lastRunVersion !== version) setPreferences({ lastRunVersion: version })
  void flush()
  setInterval(() => {
    if (Date.now() - lastAttempt >= flushInterval()) void flush()
  }, FLUSH_INTERVAL_MS).unref()
}

/** At the end of the program. What can't be sent any more waits for the next start. */
export function endTelemetry(): void {
  endSession()
  void flush()
}

/** What happens before the start of the statistics is not recorded. */
export function track(event: string, props: Record<string, unknown> = {}): void {
  if (!isStarted) return
  try {
    record(event, props)
  } catch (error) {
    console.error('Telemetry failed:', error)
  }
}

function record(event: string, props: Record<string, unknown>): void {
  if (!isAnalyticsEnabled()) return
  const fault = validateEvent(event, props)
  if (fault) {
    console.error('Telemetry rejected:', fault)
    return
  }
  saveQueue(
    enqueue(queue, {
      anon_id: anonId(),
      environment: telemetryEnvironment(),
      app_version: app.getVersion(),
      os: process.platform,
      channel: channel(),
      event,
      at: new Date().toISOString().replace(/\.\d+Z$/, 'Z'),
      nonce: randomUUID().slice(0, 8),
      props,
    }),
  )
  if (queue.length >= FLUSH_BATCH && Date.now() - lastAttempt > flushInterval()) void flush()
}

/** Once a run for each variant that the user has seen. */
export function trackExposure(expId: string, variant: string): void {
  const key = `${expId}:${variant}`
  if (reportedExposures.has(key)) return
  reportedExposures.add(key)
  track('exp_exposure', { exp_id: expId, variant })
}

/** For each real request to a model. */
export function trackAiTask(record: AiTaskRecord): void {
  const task = taskFromFeature(record.feature)
  if (task === 'probe') return
  const base = { task, ...(record.tier && { tier: record.tier }) }
  if (record.phase === 'start') track('ai_task_start', base)
  else if (record.phase === 'done') track('ai_task_done', { ...base, duration_ms: record.durationMs })
  else track('ai_task_fail', { ...base, duration_ms: record.durationMs, reason: record.reason })
}

/** The user is at work. After a long pause a new session begins; the old one ended with its last activity. */
export function noteActivity(): void {
  const now = Date.now()
  if (sessionStart && now - lastActivity > SESSION_IDLE_MS) endSession()
  if (!sessionStart) {
    sessionStart = now
    track('session_start')
  }
  lastActivity = now
}

export function endSession(): void {
  if (!sessionStart) return
  const duration = Math.max(0, lastActivity - sessionStart)
  sessionStart = 0
  track('session_end', { duration_ms: duration })
}

/** One try to send the oldest events. Never rejects. */
export async function flush(): Promise<{ sent: number }> {
  const endpoint = eventsEndpoint()
  if (!endpoint || isSending || queue.length === 0 || !isAnalyticsEnabled()) return { sent: 0 }
  isSending = true
  lastAttempt = Date.now()
  const batch = nextBatch(queue)
  const isAccepted = await send(endpoint, JSON.stringify({ events: batch })).catch(() => false)
  isSending = false
  failures = isAccepted ? 0 : failures + 1
  if (!isAccepted) return { sent: 0 }
  saveQueue(afterFlush(queue, batch))
  return { sent: batch.length }
}

async function send(endpoint: string, body: string): Promise<boolean> {
  const { host } = new URL(endpoint)
  const bytes = Buffer.byteLength(body)
  recordEgressEntry({ feature: '使用统计', host, model: '', bytes, masked: {}, hasImage: false, isLocal: false })
  const signal = AbortSignal.timeout(UPLOAD_TIMEOUT_MS)
  const response = await fetch(endpoint, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body,
    signal,
  })
  void response.body?.cancel().catch(() => {})
  return response.ok
}

function eventsEndpoint(): string | null {
  const base = gatewayBaseUrl()
  return base && `${base}/events`
}

function flushInterval(): number {
  return Math.min(FLUSH_INTERVAL_MS * 2 ** failures, MAX_FLUSH_INTERVAL_MS)
}

export function isAnalyticsEnabled(): boolean {
  return decided.isEnabled ?? getPreferences().analyticsEnabled
}

/** Nothing is kept for later while it is off. Fails when the choice holds for this run alone. */
export function setAnalyticsEnabled(enabled: boolean): boolean {
  decided.isEnabled = enabled
  if (!enabled) saveQueue([])
  const { analyticsEnabled } = setPreferences({ analyticsEnabled: enabled })
  if (analyticsEnabled !== enabled) {
    throw new Error('使用统计的开关现在生效了，但没有保存，重启后会变回原样。检查磁盘空间后再试一次。')
  }
  return enabled
}

/** The installation's random identifier, made when it is first needed. */
export function anonId(): string {
  return decided.anonId || getPreferences().analyticsAnonId || storeAnonId()
}

/** What still waits under the old identifier is dropped, so that nothing ever ties the two together. */
export function resetAnonId(): string {
  const id = storeAnonId()
  saveQueue([])
  track('app_launch')
  return id
}

function storeAnonId(): string {
  const id = randomUUID()
  decided.anonId = id
  setPreferences({ analyticsAnonId: id })
  return id
}

export function analyticsStatus(): AnalyticsStatus {
  return {
    enabled: isAnalyticsEnabled(),
    queued: queue.length,
    anonIdPrefix: (decided.anonId ?? getPreferences().analyticsAnonId).slice(0, ANON_ID_PREFIX),
    hasEndpoint: Boolean(eventsEndpoint()),
  }
}

/** The makers mark their own machines once, by an environment variable; a file remembers it. */
export function telemetryEnvironment(): TelemetryEnvelope['environment'] {
  const marker = path.join(app.getPath('userData'), 'analytics-internal')
  if (process.env.KESTRANE_ANALYTICS_INTERNAL === '1') {
    try {
      fs.mkdirSync(path.dirname(marker), { recursive: true })
      fs.writeFileSync(marker, 'internal\n')
    } catch {
      // It is internal all the same.
    }
    return 'internal'
  }
  if (fs.existsSync(marker)) return 'internal'
  return app.isPackaged ? 'production' : 'development'
}

export function channel(): TelemetryEnvelope['channel'] {
  return process.platform === 'win32' ? 'exe' : process.platform === 'darwin' ? 'dmg' : 'other'
}

/** Events of a machine that was marked later are marked too. */
function readQueue(): TelemetryEnvelope[] {
  const environment = telemetryEnvironment()
  try {
    return queueFile.read().map((event) => ({
      ...event,
      environment: environment === 'production' ? (event.environment ?? environment) : environment,
    }))
  } catch {
    return []
  }
}

function saveQueue(changed: TelemetryEnvelope[]): void {
  queue = changed
  try {
    queueFile.change(() => changed)
  } catch (error) {
    console.error('Failed to persist telemetry queue:', error)
  }
}
