// The top bar must not say that material stays on the machine when it doesn't, nor the other way round.

import fs from 'node:fs'
import path from 'node:path'
import { app } from 'electron'
import { expect, test } from 'vitest'
import type { AiSettingsInput } from '../../shared/ai/settings'
import type { Preferences } from '../../shared/app/app'
import type { EgressEntry } from '../../shared/privacy/egress'
import { setPreferences } from '../base/preferences'
import { clearEgressEntries, MAX_ENTRIES, recordEgressEntry } from '../privacy/egressLedger'
import { setAiSettings } from './aiSettings'
import { getPrivacyStatus } from './privacyStatus'

const call = {
  feature: '合同审查',
  host: 'api.earlier.cn',
  model: 'm-1',
  bytes: 100,
  masked: {},
  hasImage: false,
  isLocal: false,
}
const upload = { ...call, feature: '使用统计', host: 'events.example.cn', model: '' }
const local = { ...call, host: '127.0.0.1:11434', isLocal: true }

/** The status of a new installation after these requests. */
function readStatus(settings: AiSettingsInput, sent: Omit<EgressEntry, 'at'>[], choices: Partial<Preferences>) {
  clearEgressEntries()
  // A key that can't be encrypted stays in memory.
  setAiSettings({ provider: 'qwen', apiKey: '' })
  setAiSettings(settings)
  setPreferences(choices)
  for (const entry of sent) recordEgressEntry(entry)
  return getPrivacyStatus()
}

const qwen = { provider: 'qwen', apiKey: 'sk-1' } as const
const ollama = { provider: 'ollama', model: 'qwen3:8b' } as const
const cases = [
  { why: 'nothing is set up', settings: {}, mode: 'unconfigured', host: 'dashscope.aliyuncs.com' },
  { why: 'uploads are no model calls', settings: {}, sent: [upload], mode: 'unconfigured' },
  { why: 'the key is gone, but something was sent', settings: {}, sent: [call], mode: 'masked' },
  {
    why: 'the host of the last call stands in for a missing address',
    settings: { provider: 'custom' } as const,
    sent: [call, upload, local],
    choices: { aiMaskIdentifiers: false },
    mode: 'plain',
    host: 'api.earlier.cn',
  },
  { why: 'a cloud service', settings: qwen, mode: 'masked' },
  { why: 'a model on this machine', settings: ollama, sent: [call], mode: 'local', host: '127.0.0.1:11434' },
  { why: 'a local service without a model', settings: { provider: 'ollama' } as const, mode: 'unconfigured' },
  { why: 'the switch forbids the cloud', settings: qwen, choices: { aiLocalOnly: true }, mode: 'local', host: '' },
]
for (const { why, settings, sent = [], choices = {}, ...expected } of cases) {
  test(`${expected.mode}: ${why}`, () => {
    expect(readStatus(settings, sent, choices)).toMatchObject(expected)
  })
}

test('uploads leave room for the calls, and local ones are not counted', () => {
  const sent = [call, local, ...Array.from({ length: 60 }, () => upload)]
  const { recent, todayEgressCount } = readStatus(qwen, sent, {})
  expect(recent.map(({ feature }) => feature)).toEqual([...Array(10).fill('使用统计'), '合同审查', '合同审查'])
  expect(todayEgressCount).toBe(61)
})

test('a day with more requests than the ledger keeps is not told as whole', () => {
  const at = new Date().toISOString()
  const stored = Array.from({ length: MAX_ENTRIES }, () => ({ at, ...upload }))
  readStatus(qwen, [], {})
  fs.writeFileSync(path.join(app.getPath('userData'), 'egress-log.json'), JSON.stringify(stored))
  recordEgressEntry(upload)
  expect(getPrivacyStatus()).toMatchObject({ todayEgressCount: MAX_ENTRIES, hasMoreToday: true })
  expect(readStatus(qwen, [upload], {})).toMatchObject({ todayEgressCount: 1, hasMoreToday: false })
})
