// The account on this computer against a service that answers late, wrongly, twice or not at all.

import fs from 'node:fs'
import path from 'node:path'
import { app } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import { makeTestFolder } from '../base/testFolder'
import { listEgressEntries } from '../privacy/egressLedger'
import { getStatus, listDevices, login, logout, requestDeletion, requestOtp, revokeDevice } from './account'
import { callApi } from './accountClient'
import { EMPTY_STATE, endSignIn, readState, stateFile } from './accountState'
import { TestService } from './testService'

let service: TestService
let file: string
const OFFLINE = '连不上服务（可能是网络不通）。本机的法律库、笔记与案件夹照常可用；联网后再试。'
const REFUSED = '服务这一次没有响应。本机的法律库、笔记与案件夹不受影响；稍后重试即可。'
const LOST = '登录已失效，请重新登录。本机的数据不受影响。'

beforeEach(async () => {
  const home = makeTestFolder()
  app.setPath('home', home)
  app.setPath('userData', home)
  file = path.join(home, '.kestrane/account.json')
  service = new TestService()
  vi.stubEnv('KESTRANE_API_BASE', await service.listen())
  endSignIn()
})

/** The access token is gone, the file stays. */
const restart = endSignIn
const countLines = () => listEgressEntries().length

test('signing in keeps the tokens where only the user can read them, and never the phone number', async () => {
  expect(getStatus()).toMatchObject({ isSignedIn: false })
  expect(service.log).toEqual([])
  await requestOtp('13800138000')
  await expect(login('13800138000', '000000')).rejects.toThrow('验证码不对，请核对后重试。')
  await login('13800138000', '123456')
  expect(getStatus()).toMatchObject({ isSignedIn: true })
  expect(await listDevices()).toMatchObject([{ isCurrent: true }])
  expect(fs.readFileSync(file, 'utf8')).not.toContain('13800138000')
  expect([file, path.dirname(file)].map((name) => fs.statSync(name).mode & 0o777)).toEqual([0o600, 0o700])
})

test('requests that need a new access token at the same moment wait for the same one', async () => {
  await login('13800138000', '123456')
  restart()
  const linesBefore = countLines()
  const both = await Promise.all([listDevices(), listDevices(), callApi('/v1/devices')])
  expect(both).toMatchObject([[{}], [{}], [{}]])
  expect(service.log.filter(({ path }) => path === '/v1/auth/refresh')).toHaveLength(1)
  expect(countLines() - linesBefore).toBe(3)
  expect(getStatus().isSignedIn).toBe(true)
})

test('a refused renewal signs out, keeps the keys and leaves no line in the ledger', async () => {
  await login('13800138000', '123456')
  stateFile.change((state) => ({ ...state, versions: { 'note:a': 3 } }))
  restart()
  service.devices = []
  const linesBefore = countLines()
  await expect(callApi('/v1/devices')).rejects.toThrow(LOST)
  expect(readState()).toMatchObject({ refresh: '', deviceId: '', versions: { 'note:a': 3 } })
  expect(countLines()).toBe(linesBefore)
})

test('a service that is being repaired signs nobody out', async () => {
  await login('13800138000', '123456')
  restart()
  service.fault = ({ path }) => (path === '/v1/auth/refresh' ? { status: 503, body: '<html>' } : undefined)
  await expect(callApi('/v1/devices')).rejects.toThrow(REFUSED)
  service.fault = () => undefined
  expect(await listDevices()).toHaveLength(1)
})

test('every other failure is a sentence for the user, and changes nothing here', async () => {
  await login('13800138000', '123456')
  const before = fs.readFileSync(file, 'utf8')
  const elsewhere = new TestService()
  const cases = [
    { fault: 'dropped', message: OFFLINE },
    { fault: { status: 200, body: '' }, message: OFFLINE },
    { fault: { status: 200, body: '<html>' }, message: OFFLINE },
    { fault: { status: 500, body: '<html>' }, message: REFUSED },
    { fault: { status: 403, body: { message: '请稍后再试。' } }, message: '请稍后再试。' },
    // Elsewhere nobody gets the token.
    { fault: { status: 307, body: await elsewhere.listen() }, message: REFUSED },
  ] as const
  for (const { fault, message } of cases) {
    service.fault = () => fault
    await expect(callApi('/v1/devices')).rejects.toThrow(message)
  }
  expect(elsewhere.log).toEqual([])
  expect(fs.readFileSync(file, 'utf8')).toBe(before)
})

test('a damaged file counts as signed out, and its keys are kept beside the new one', async () => {
  fs.mkdirSync(path.dirname(file))
  fs.writeFileSync(file, '{"wraps": {"salt"')
  expect(getStatus().isSignedIn).toBe(false)
  await login('13800138000', '123456')
  expect(getStatus().isSignedIn).toBe(true)
  expect(fs.readFileSync(`${file}.damaged`, 'utf8')).toContain('wraps')
})

test('another device is signed out by its id, this one by its own word, and a deleted account leaves nothing', async () => {
  await login('13800138000', '123456')
  const { refresh, deviceId } = readState()
  await login('13800138000', '123456')
  await revokeDevice(deviceId)
  expect(service.devices).toHaveLength(1)
  expect(service.devices.map((device) => device.refresh)).not.toContain(refresh)
  stateFile.change((state) => ({ ...state, syncEnabled: true }))
  logout()
  expect(readState()).toMatchObject({ refresh: '', syncEnabled: true })
  await login('13800138000', '123456')
  service.fault = () => 'dropped'
  await expect(requestDeletion()).rejects.toThrow(OFFLINE)
  expect(readState().syncEnabled).toBe(true)
  service.fault = () => undefined
  expect(await requestDeletion()).toEqual({ days: 30 })
  expect(readState()).toEqual(EMPTY_STATE)
})
