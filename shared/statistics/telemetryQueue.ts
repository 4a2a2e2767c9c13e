// The rules of the queue in which usage events wait. No function changes the list that it is given.

/** One usage event as it waits and as it is sent. */
export type TelemetryEnvelope = {
  /** A random value of this installation, linked to nothing else. */
  anon_id: string
  environment: 'production' | 'internal' | 'development'
  app_version: string
  os: string
  channel: 'exe' | 'dmg' | 'other'
  event: string
  /** UTC, to the second. */
  at: string
  /** Sent unchanged with each try: it tells two events of one second from one event sent twice. */
  nonce: string
  props: Record<string, unknown>
}

export const MAX_QUEUE = 500
export const FLUSH_BATCH = 20

export function enqueue(
  queue: readonly TelemetryEnvelope[],
  event: TelemetryEnvelope,
  max = MAX_QUEUE,
): TelemetryEnvelope[] {
  return capQueue([...queue, event], max)
}

export function nextBatch(queue: readonly TelemetryEnvelope[], size = FLUSH_BATCH): TelemetryEnvelope[] {
  return queue.slice(0, size)
}

/** Without the events that were sent: these very entries, or that many from the front. */
export function afterFlush(
  queue: readonly TelemetryEnvelope[],
  sent: readonly TelemetryEnvelope[] | number,
): TelemetryEnvelope[] {
  return typeof sent === 'number' ? queue.slice(sent) : queue.filter((event) => !sent.includes(event))
}

/** What a file holds may be anything. */
export function sanitizeQueue(parsed: unknown, max = MAX_QUEUE): TelemetryEnvelope[] {
  if (!Array.isArray(parsed)) return []
  return capQueue(
    parsed.filter((row) => typeof row?.event === 'string'),
    max,
  )
}

/** The newest stay, and the first start of the installation, by which its week is known. */
function capQueue(rows: TelemetryEnvelope[], max: number): TelemetryEnvelope[] {
  if (max <= 0) return []
  if (rows.length <= max) return rows
  const newest = rows.slice(-max)
  const anchor = rows.find(({ event }) => event === 'app_launch')
  if (!anchor) return newest
  const others = max === 1 ? [] : rows.slice(1 - max)
  return others.includes(anchor) ? newest : [anchor, ...others]
}
