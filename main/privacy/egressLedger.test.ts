// What left the machine stays on record through restarts, busy files and a flood of statistics uploads.

import fs from 'node:fs'
import path from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import type { EgressEntry } from '../../shared/privacy/egress'
import { makeTestFolder } from '../base/testFolder'

let file: string
beforeEach(() => {
  file = path.join(makeTestFolder(), 'egress-log.json')
})

/** The ledger as a newly started program has it. */
async function startLedger() {
  vi.resetModules()
  const { app } = await import('electron')
  app.setPath('userData', path.dirname(file))
  return import('./egressLedger')
}

const request = {
  feature: '合同审查·逐条',
  host: 'api.example.cn',
  model: 'm-1',
  bytes: 1200,
  masked: { 当事人: 2 },
  hasImage: false,
  isLocal: false,
}
const upload = { ...request, feature: '使用统计', model: '', masked: {} }

test('the newest 500 requests to models stay, however many uploads follow them', async () => {
  const entries = Array.from({ length: 500 }, (_, index) => ({
    at: '2026-11-09T08:00:00.000Z',
    ...request,
    bytes: index,
  }))
  fs.writeFileSync(file, JSON.stringify(entries))
  const ledger = await startLedger()
  ledger.recordEgressEntry({ ...request, bytes: 500 })
  for (let index = 0; index < 3; index++) ledger.recordEgressEntry(upload)

  const kept = (await startLedger()).listEgressEntries()
  expect(kept).toHaveLength(503)
  expect(kept.slice(0, 4).map(({ feature }) => feature)).toEqual(['使用统计', '使用统计', '使用统计', '合同审查·逐条'])
  expect(kept.filter(({ model }) => model).map(({ bytes }) => bytes)).toEqual(
    Array.from({ length: 500 }, (_, index) => 500 - index),
  )
  expect(ledger.listEgressEntries(1)).toEqual(kept.slice(0, 1))
  expect(ledger.listEgressEntries(0)).toEqual([])
})

test('a busy file loses no entry, old or new', async () => {
  const ledger = await startLedger()
  ledger.recordEgressEntry({ ...request, bytes: 1 })
  const restarted = await startLedger()
  const logged = vi.spyOn(console, 'error').mockReturnValue()
  const read = vi.spyOn(fs, 'readFileSync').mockImplementation(() => {
    throw Object.assign(new Error('EBUSY: resource busy or locked'), { code: 'EBUSY' })
  })
  restarted.recordEgressEntry({ ...request, bytes: 2 })
  expect(restarted.listEgressEntries().map(({ bytes }) => bytes)).toEqual([2])
  expect(() => restarted.clearEgressEntries()).toThrow('EBUSY')
  read.mockRestore()
  expect(logged).toHaveBeenCalled()
  restarted.recordEgressEntry({ ...request, bytes: 3 })
  expect(restarted.listEgressEntries().map(({ bytes }) => bytes)).toEqual([3, 2, 1])
  expect((await startLedger()).listEgressEntries()).toEqual(restarted.listEgressEntries())
})

test('clearing tells how many entries there were, and writes nothing when there are none', async () => {
  const ledger = await startLedger()
  expect(ledger.clearEgressEntries()).toBe(0)
  expect(fs.existsSync(file)).toBe(false)
  ledger.recordEgressEntry(request)
  ledger.recordEgressEntry(upload)
  expect(ledger.clearEgressEntries()).toBe(2)
  expect(fs.readFileSync(file, 'utf8')).toBe('[]')
})

test('an entry is a copy: what the caller counts on afterwards changes nothing', async () => {
  const ledger = await startLedger()
  const masked = { 当事人: 1 }
  ledger.recordEgressEntry({ ...request, masked })
  masked.当事人 = 9
  const [entry] = ledger.listEgressEntries() as [EgressEntry]
  expect(entry.masked).toEqual({ 当事人: 1 })
  expect(Object.keys(entry)[0]).toBe('at')
})
