// The road from the maker's data host into the library, against a host on this machine.

import type { Database } from 'better-sqlite3'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { regionPackFile } from '../../shared/corpus/provinces'
import type { Task } from '../base/serve'
import { useTestDatabase } from '../database/testDatabase'
import { deleteLaw, permanentlyDeleteLaw } from '../library/laws'
import { makeTestLaw, storeTestLaw } from '../library/testLaw'
import { track } from '../statistics/telemetry'
import {
  applyLawDataUpdates,
  checkLawDataUpdates,
  getRegionCatalog,
  getRegionTitles,
  listOutdatedLaws,
  shelveRegion,
} from './lawData'
import { type DataHost, startDataHost } from './testDataHost'
import { upsertLaw } from './writeLaw'

const place = vi.hoisted(() => ({ url: '', publicKeyPem: '' }))
vi.mock('./signedFiles', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  get DEFAULT_DATA_BASE_URL() {
    return place.url
  },
  dataUpdatePublicKey: () => place.publicKeyPem,
}))
const notified = vi.hoisted(() => [] as string[])
vi.mock('electron', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  Notification: class {
    static isSupported = () => true
    constructor(readonly options: { title: string }) {}
    on() {}
    show() {
      notified.push(this.options.title)
    }
  },
}))
vi.mock('../statistics/telemetry', () => ({ track: vi.fn() }))

let host: DataHost
let db: Database

beforeAll(async () => {
  host = await startDataHost()
  Object.assign(place, host)
})
afterAll(() => host.close())

const company = makeTestLaw('company', '公司法', [1, 2, 1001])
const trade = makeTestLaw('trade', '对外贸易法', [1])
const old = { ...makeTestLaw('old', '经济合同法', [1]), status: 'repealed' }
const river = { ...makeTestLaw('river', '某省河道条例', [1, 2]), region: '广东' }
const dogs = { ...makeTestLaw('dogs', '某市养犬条例', [1]), region: '广东' }

beforeEach(() => {
  db = useTestDatabase()
  host.files.clear()
  host.breaks.clear()
  host.requests.length = 0
  notified.length = 0
  host.publish([company, trade, old, river, dogs])
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

function makeTask() {
  const stop = new AbortController()
  const told: unknown[] = []
  const task: Task = { signal: stop.signal, push: (_event, ...payload) => void told.push(...payload) }
  return { task, told, stop }
}
const pull = (...ids: string[]) => applyLawDataUpdates(makeTask().task, ids)
const desk = () => db.prepare<[], string>('SELECT id FROM laws WHERE is_deleted = 0 ORDER BY id').pluck().all()
const checked = async () => {
  const result = await checkLawDataUpdates()
  if (result.status !== 'ok') throw new Error(result.message)
  return result
}

test('a check names what the library lacks and what is newer, but nothing that the user deleted', async () => {
  storeTestLaw(db, company)
  expect(await checked()).toMatchObject({
    updates: [{ lawId: 'trade', kind: 'new' }, { lawId: 'old' }],
    manifestDate: '2026-12-01',
    totalLaws: 2,
    archivedLaws: 1,
    localLaws: 1,
    regions: [{ region: '广东', lawCount: 2, articleCount: 3, archivedCount: 0 }],
  })
  host.publish([{ ...company, effectiveDate: '2027-01-01' }, trade, old])
  storeTestLaw(db, trade)
  deleteLaw(db, 'trade')
  storeTestLaw(db, old)
  permanentlyDeleteLaw(db, 'old')
  const { updates, catalog } = await checked()
  expect(updates.map(({ lawId, kind }) => [lawId, kind])).toEqual([['company', 'changed']])
  expect(listOutdatedLaws('')).toEqual(['company'])
  expect(catalog).toHaveLength(3)
})

test('an official text that is older than the own one of the user is no update', async () => {
  storeTestLaw(db, company)
  db.exec("UPDATE laws SET effective_date = '2026-01-01'; UPDATE articles SET is_user_modified = 1")
  host.publish([{ ...company, effectiveDate: '2025-01-01' }])
  expect(await checked()).toMatchObject({ updates: [] })
  host.publish([{ ...company, effectiveDate: '2026-06-01' }])
  expect(await checked()).toMatchObject({ updates: [{ lawId: 'company' }] })
})

test('a list from before the release offers none of its laws in an earlier text', async () => {
  const stored = { ...company, effectiveDate: '2026-01-01' }
  db.transaction(() => upsertLaw(db, stored, 'seed', { dataDate: '2026-12-10T08:00:00.000Z' }))()
  const earlier = { ...company, effectiveDate: '2025-01-01' }
  host.publish([earlier], '2026-12-01')
  expect(await checked()).toMatchObject({ updates: [] })
  expect(listOutdatedLaws('')).toEqual([])
  // The maker has taken his own text back.
  host.publish([earlier], '2026-12-11')
  expect(await checked()).toMatchObject({ updates: [{ lawId: 'company' }] })
})

test('laws are pulled one by one, also out of the trash, and a stop keeps those that are there', async () => {
  storeTestLaw(db, trade)
  deleteLaw(db, 'trade')
  const { task, told, stop } = makeTask()
  const push = task.push
  task.push = (event, ...payload) => {
    push(event, ...payload)
    if (told.length === 2) stop.abort()
  }
  await checked()
  const result = await applyLawDataUpdates(task, ['old', 'company', 'trade', 'trade', 'unknown'])
  expect(result).toEqual({ status: 'ok', importedCount: 2, failedTitles: [], canceled: true })
  expect(told).toEqual([
    { done: 1, total: 3, title: '公司法' },
    { done: 2, total: 3, title: '对外贸易法' },
  ])
  expect(desk()).toEqual(['company', 'trade'])
  expect(db.prepare('SELECT COUNT(*) FROM articles_fts').pluck().get()).toBe(4)
  expect(await pull()).toEqual({ status: 'ok', importedCount: 0, failedTitles: [], canceled: false })
})

test('a full disk ends the downloads and is named', async () => {
  await checked()
  db.pragma(`max_page_count = ${db.pragma('page_count', { simple: true })}`)
  host.publish([
    makeTestLaw(
      'long',
      '长法',
      Array.from({ length: 900 }, (_, index) => index + 1),
    ),
    trade,
  ])
  await checked()
  expect(await pull('long', 'trade')).toEqual({
    status: 'ok',
    importedCount: 0,
    failedTitles: ['长法', '对外贸易法'],
    canceled: false,
    refusal: expect.stringContaining('磁盘空间不足'),
  })
})

test('a network that is gone is not tried anew for each of a thousand laws', async () => {
  const laws = ['一', '二', '三', '四', '五'].map((number) => makeTestLaw(`law-${number}`, `法${number}`, [1]))
  host.publish(laws)
  await checked()
  const ids = laws.map(({ id }) => id)
  for (const id of ids.slice(1)) host.breaks.set(`laws/${id}.json`, [5])
  expect(await pull(...ids)).toMatchObject({
    importedCount: 1,
    failedTitles: ['法二', '法三', '法四', '法五'],
    refusal: expect.stringContaining('没有应答'),
  })
  expect(host.requests).not.toContain('laws/law-五.json')
})

const [first, ...others] = company.articles
const forgeries = {
  'another text': { ...company, articles: [{ ...first, text: '无须偿还。' }, ...others] },
  'another title': { ...company, title: '民法典' },
  'another province': { ...company, region: '广东' },
  'another number of an article': { ...company, articles: [{ ...first, articleNumber: 7 }, ...others] },
}
for (const [what, forged] of Object.entries(forgeries)) {
  test(`a law with ${what} than the signed list says stays out`, async () => {
    await checked()
    host.files.set('laws/company.json', Buffer.from(JSON.stringify(forged)))
    expect(await pull('company', 'trade')).toMatchObject({ importedCount: 1, failedTitles: ['公司法'] })
    expect(desk()).toEqual(['trade'])
  })
}

test('after a new publication the held list is given up', async () => {
  await checked()
  await getRegionCatalog('广东')
  const newer = { ...company, effectiveDate: '2027-01-01' }
  host.publish([newer, { ...river, effectiveDate: '2027-01-01' }])
  expect(await pull('company')).toMatchObject({ importedCount: 0 })
  expect(await pull('company')).toMatchObject({ importedCount: 1 })
  host.publish([newer, river, dogs])
  expect(await getRegionCatalog('广东')).toMatchObject({ status: 'ok', catalog: [{}, {}] })
})

test("a province's laws can be fetched by id once its list is here", async () => {
  await checked()
  expect(await pull('river')).toMatchObject({ importedCount: 0, failedTitles: [] })
  expect(await getRegionCatalog('广东')).toMatchObject({ catalog: [{ lawId: 'river', region: '广东' }, {}] })
  expect(await pull('river')).toMatchObject({ importedCount: 1 })
  expect(db.prepare('SELECT region, origin FROM laws').raw().get()).toEqual(['广东', 'cloud'])
  expect(await getRegionCatalog('西藏')).toEqual({ status: 'failed', message: '云端还没有西藏的地方性法规' })
  const titles = await getRegionTitles()
  expect(titles).toMatchObject({ status: 'ok', laws: [{ lawId: 'river', region: '广东', articleCount: 2 }, {}] })
  host.files.clear()
  expect(await getRegionTitles()).toBe(titles)
})

test('a province comes in whole though the connection breaks twice', async () => {
  const file = regionPackFile('广东')
  host.breaks.set(file, [100, 50])
  const { task, told } = makeTask()
  await checked()
  expect(await shelveRegion(task, '广东')).toEqual({ status: 'ok', region: '广东', importedCount: 2 })
  expect(desk()).toEqual(['dogs', 'river'])
  expect(host.requests.filter((request) => request.startsWith(file))).toEqual([
    file,
    `${file} bytes=100-`,
    `${file} bytes=150-`,
  ])
  expect(told.at(-1)).toMatchObject({ region: '广东', phase: 'import', done: 2, total: 2 })
  expect(notified).toEqual(['广东已上架'])
  const event = { province: '广东', result: 'ok', law_count: 2 }
  expect(track).toHaveBeenCalledExactlyOnceWith('region_pack_download', event)
})

test('a thorough check also names the newer texts of provincial laws that are here, and they can be pulled', async () => {
  await checked()
  await shelveRegion(makeTask().task, '广东')
  permanentlyDeleteLaw(db, 'dogs')
  db.prepare('DELETE FROM forgotten_seed_laws').run()
  host.publish([{ ...river, effectiveDate: '2025-01-01' }, dogs])
  expect(await checkLawDataUpdates()).toMatchObject({ updates: [], totalLaws: 0 })
  const changed = { updates: [{ lawId: 'river', kind: 'changed', region: '广东' }], catalog: [], totalLaws: 0 }
  expect(await checkLawDataUpdates(true)).toMatchObject(changed)
  expect([listOutdatedLaws(''), listOutdatedLaws('广东')]).toEqual([[], ['river']])
  expect(await pull('river')).toMatchObject({ importedCount: 1 })
  expect(await checkLawDataUpdates(true)).toMatchObject({ updates: [] })
  expect(listOutdatedLaws('广东')).toEqual([])
})

test('of a province only what lies on the desk is counted', async () => {
  await checked()
  await shelveRegion(makeTask().task, '广东')
  deleteLaw(db, 'river')
  const result = await shelveRegion(makeTask().task, '广东')
  expect(result).toEqual({ status: 'ok', region: '广东', importedCount: 1, trashedCount: 1 })
  expect(desk()).toEqual(['dogs'])
})

test('one wrong byte in a pack changes nothing', async () => {
  const file = regionPackFile('广东')
  const bytes = Buffer.from(host.files.get(file) ?? '')
  bytes.writeUInt8(bytes.readUInt8(60) ^ 1, 60)
  host.files.set(file, bytes)
  const result = await shelveRegion(makeTask().task, '广东')
  expect(result).toMatchObject({ status: 'failed', message: expect.stringContaining('广东的整省包校验没过') })
  expect([desk(), notified]).toEqual([[], []])
  expect(host.requests.filter((request) => request === file)).toHaveLength(1)
})

test('a stopped download leaves no law, and a host that has nothing gets the blame', async () => {
  const { task, stop } = makeTask()
  task.push = () => stop.abort()
  expect(await shelveRegion(task, '广东')).toEqual({ status: 'canceled', region: '广东' })
  expect(desk()).toEqual([])
  host.files.delete(regionPackFile('广东'))
  expect(await shelveRegion(makeTask().task, '广东')).toMatchObject({ message: expect.stringContaining('有应答，但') })
  host.files.clear()
  expect(await checkLawDataUpdates()).toEqual({
    status: 'failed',
    message: expect.stringContaining('有应答，但'),
  })
})

test('an old signed list brings no repealed text back', async () => {
  storeTestLaw(db, company)
  await checked()
  const older = makeTestLaw('company', '公司法', [1])
  host.publish([older], '2025-01-01')
  expect(await checkLawDataUpdates()).toEqual({
    status: 'failed',
    message: '数据服务这次给出的法规清单比上次的旧，没有采用，法律库没有变化。请过一天再试。',
  })
  host.publish([older], '2027-01-01')
  expect(await checked()).toMatchObject({ manifestDate: '2027-01-01' })
})
