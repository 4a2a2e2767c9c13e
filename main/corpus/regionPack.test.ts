// A province's file arrives whole or is refused. The host is a function here, since servers misbehave in ways of their own.

import { gzipSync } from 'node:zlib'
import { expect, test, vi } from 'vitest'
import { sha256 } from '../base/hash'
import { openTestDatabase } from '../database/testDatabase'
import { makeTestLaw } from '../library/testLaw'
import {
  downloadRegionPack,
  importRegionPack,
  parseRegionPack,
  RegionPackCorrupt,
  RegionPackTooLarge,
} from './regionPack'
import { hashLaw } from './writeLaw'

/**
 * Tries the download of a province's pack, the checks on its content and its import. For the
 * download a false `fetch` hands out prepared answers and a false `sleep` notes the pauses, so
 * neither network nor waiting is involved. The later tests vary one small pack by spreading
 * changes over it, and those that import look into a fresh database.
 */
const bytes = Buffer.from('0123456789')
/**
 * Size and hash are those of the ten bytes above, so a download succeeds only with exactly these.
 */
const info = { file: 'pack.gz', sha256: sha256(bytes), sizeBytes: 10, rawBytes: 10, lawCount: 1 }

type Answer = { status?: number; body?: string; breaks?: boolean }

/** Gives one answer after the other, and the ranges that were asked for. */
function download(...answers: Answer[]) {
  const ranges: (string | null)[] = []
  const waits: number[] = []
  const fetchImpl = async (_url: unknown, init?: RequestInit) => {
    ranges.push(new Headers(init?.headers).get('range'))
    // When the prepared answers run out, every further attempt gets a 503.
    const { status = 200, body = '', breaks } = answers.shift() ?? { status: 503 }
    const stream = new ReadableStream({
      pull(controller) {
        // The first pull hands over the body, and the next comes once the reader has taken it.
        // Breaking any sooner would discard the queued chunk, and its bytes would never count as
        // received.
        if (stream.locked && sent) return breaks ? controller.error(new Error('broken')) : controller.close()
        sent = true
        controller.enqueue(Buffer.from(body))
      },
    })
    // The stream doesn't call `pull` until the running code has finished, so `sent` has its value
    // by then.
    let sent = false
    return new Response(stream, { status })
  }
  const sleep = async (ms: number) => waits.push(ms)
  return { ranges, waits, pack: downloadRegionPack('http://host', info, { fetchImpl, sleep }) }
}

test('a source that ignores the range is read from its start', async () => {
  // Five bytes arrive before the break, so the second request asks from byte 5. Its answer has
  // status 200, not 206: the five are thrown away, or else 15 bytes would exceed the 10 declared.
  const { pack, ranges } = download({ body: '01234', breaks: true }, { body: '0123456789' })
  expect((await pack).toString()).toBe('0123456789')
  expect(ranges).toEqual([null, 'bytes=5-'])
})

test('a connection that breaks after the last byte is not asked again', async () => {
  const { pack, ranges } = download({ body: '0123456789', breaks: true })
  expect((await pack).toString()).toBe('0123456789')
  expect(ranges).toHaveLength(1)
})

test('four attempts are made, with growing pauses', async () => {
  // Three bytes, a refusal, two more bytes and then the 503 make four attempts. The pauses are 500
  // times 1, 2 and 4, and the error thrown is that of the last attempt.
  const { pack, waits } = download({ body: '012' }, { status: 500 }, { status: 206, body: '34' })
  await expect(pack).rejects.toThrow('HTTP 503')
  expect(waits).toEqual([500, 1000, 2000])
})

test('too many bytes and a wrong hash end it at once', async () => {
  const large = download({ body: '0123456789X' })
  await expect(large.pack).rejects.toThrow(RegionPackTooLarge)
  // The length is right here, so only the hash can tell. The text before is one byte too long and
  // fails while it is being read.
  const wrong = download({ body: '012345678X' })
  await expect(wrong.pack).rejects.toThrow(RegionPackCorrupt)
  expect([large.waits, wrong.waits]).toEqual([[], []])
})

test('a connection that delivers nothing is given up', async () => {
  vi.useFakeTimers()
  // This answers only when its signal is aborted, which the stall timer in `receive` does.
  const fetchImpl = (_url: unknown, init?: RequestInit) =>
    new Promise<Response>((_, reject) => init?.signal?.addEventListener('abort', () => reject(new Error('stalled'))))
  const pack = downloadRegionPack('http://host', info, { fetchImpl, retries: 0, stallMs: 30_000 })
  // The expectation is attached before the clock moves; otherwise the promise would be rejected
  // with nobody listening.
  const failure = expect(pack).rejects.toThrow('stalled')
  await vi.advanceTimersByTimeAsync(30_000)
  await failure
  vi.useRealTimers()
})

const law = makeTestLaw('river', '河道条例', [1])
const entry = { id: law.id, title: law.title, file: '', sourceHash: hashLaw(law), articleCount: 1, sectionCount: 0 }
const pack = { schemaVersion: 1, generatedAt: '', region: '广东', laws: [entry], contents: [law] }

// Each change trips one check of `parseRegionPack`. With empty `contents` there is one law in the
// index, none in the texts and one expected by `info`.
test.each([
  [{ schemaVersion: 2 }, '整省包版本是 2，这个版本的Kestrane读不了'],
  [{ region: '广西' }, '整省包里是广西，要的是广东'],
  [{ contents: null }, '整省包内容不对头：pack.gz'],
  [{ contents: [] }, '整省包件数对不上：索引 1 / 正文 0 / 清单 1'],
])('a pack with %o is refused', (change, message) => {
  expect(() => parseRegionPack(gzipSync(JSON.stringify({ ...pack, ...change })), info, '广东')).toThrow(message)
})

test('one law that is not as listed keeps all others out', () => {
  const db = openTestDatabase()
  const other = makeTestLaw('lake', '湖泊条例', [1])
  const listed = { ...entry, id: other.id, sourceHash: hashLaw(other) }
  // The list carries the hash of the unchanged law, so the new date makes the text differ from it.
  // The first law has been stored by then and must vanish with the transaction.
  const changed = { ...other, effectiveDate: '2030-01-01' }
  expect(() => importRegionPack(db, { ...pack, laws: [entry, listed], contents: [law, changed] })).toThrow('lake')
  expect(() => importRegionPack(db, { ...pack, contents: [law, other] })).toThrow('整省包里有不在索引里的法规：lake')
  expect(db.prepare('SELECT COUNT(*) FROM laws').pluck().get()).toBe(0)
})

test('who fetches the rest of a province keeps what he has mended in the laws that were here', () => {
  const db = openTestDatabase()
  importRegionPack(db, pack)
  // The edit leaves the remembered hash of the official text alone, so the second import still
  // knows that text and passes the law over.
  db.exec("UPDATE articles SET text = '河道由水务部门管理。', is_user_modified = 1")
  const other = makeTestLaw('lake', '湖泊条例', [1])
  const listed = { ...entry, id: other.id, sourceHash: hashLaw(other) }
  // The answer counts the pack's laws that are on the desk, so it is 2 although only one was
  // written this time.
  expect(importRegionPack(db, { ...pack, laws: [entry, listed], contents: [law, other] })).toBe(2)
  const text = db.prepare("SELECT text FROM articles WHERE id = 'river-0001'").pluck().get()
  expect(text).toBe('河道由水务部门管理。')
})
