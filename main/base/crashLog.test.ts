// The log of failures must stay small, keep the newest entry, and never be a failure itself.

import fs from 'node:fs'
import path from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { appendWithRotation, formatCrashReport } from './crashLog'
import { makeTestFolder } from './testFolder'

let log: string

beforeEach(() => {
  log = path.join(makeTestFolder(), 'logs', 'main.log')
})

test('an entry that would carry the log past its limit begins a new one and keeps one older', () => {
  appendWithRotation(log, 'too long for the limit', 10)
  appendWithRotation(log, '二二二', 10)
  appendWithRotation(log, 'x', 10)
  expect([fs.readFileSync(`${log}.1`, 'utf8'), fs.readFileSync(log, 'utf8')]).toEqual([
    'too long for the limit',
    '二二二x',
  ])
  appendWithRotation(log, '三', 10)
  expect([fs.readFileSync(`${log}.1`, 'utf8'), fs.readFileSync(log, 'utf8')]).toEqual(['二二二x', '三'])
})

test('a log that cannot be written is passed over', () => {
  fs.writeFileSync(path.dirname(log), 'a file where the folder should be')
  expect(() => appendWithRotation(log, 'entry')).not.toThrow()
})

test('an entry names the moment, the program and the failure', () => {
  const meta = { appVersion: '1.2.3', platform: 'linux', arch: 'x64', scope: 'uncaughtException' }
  const entry = formatCrashReport('磁盘已满', meta)
  expect(entry).toMatch(
    /^\[\d{4}-\d\d-\d\dT[\d:.]+Z\] uncaughtException\nversion=1\.2\.3 platform=linux arch=x64\n磁盘已满\n\n$/,
  )
  expect(formatCrashReport(new Error('broken'), meta)).toContain('Error: broken\n    at ')
})
