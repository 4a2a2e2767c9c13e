// Signing in and out, and the devices of the account. No local feature depends on it.

import os from 'node:os'
import type { AccountDevice, AccountStatus } from '../../shared/account/account'
import { asRecord } from '../../shared/base/asRecord'
import { callApi, readTokens, unanswered } from './accountClient'
import { EMPTY_STATE, endSignIn, held, readState, stateFile } from './accountState'

/** None yet. */
const DEFAULT_MOBILE_URL = ''

export async function requestOtp(phone: string): Promise<void> {
  await callApi('/v1/auth/otp', { method: 'POST', body: { phone }, auth: false })
}

export async function login(phone: string, code: string): Promise<void> {
  const isMac = process.platform === 'darwin'
  const deviceInfo = { name: `${os.hostname()}（${isMac ? 'Mac' : 'Windows'}）`, platform: isMac ? 'mac' : 'win' }
  const answer = await callApi('/v1/auth/login', { method: 'POST', body: { phone, code, deviceInfo }, auth: false })
  const { accessJWT, refresh } = readTokens(answer)
  const { deviceId } = asRecord(answer)
  if (typeof deviceId !== 'string') throw unanswered('No device id in the answer')
  stateFile.change((state) => ({ ...state, refresh, deviceId, isKeyUnchecked: true }))
  endSignIn()
  held.accessToken = accessJWT
}

/** The notes' keys and versions stay, so that the next login goes on with the same notes. */
export function logout(): void {
  stateFile.change((state) => ({ ...state, refresh: '', deviceId: '' }))
  endSignIn()
  held.masterKey = null
}

/** Nothing of the account is left here then; all notes are. Answers what the service says. */
export async function requestDeletion(): Promise<Record<string, unknown>> {
  const answer = await callApi('/v1/account/delete', { method: 'POST' })
  stateFile.change(() => EMPTY_STATE)
  endSignIn()
  held.masterKey = null
  return asRecord(answer)
}

/** Signs another device out. */
export async function revokeDevice(deviceId: string): Promise<void> {
  await callApi(`/v1/devices/${encodeURIComponent(deviceId)}`, { method: 'DELETE' })
}

/** What this computer knows by itself, at once and without fail. */
export function getStatus(): AccountStatus {
  const { refresh, syncEnabled, lastSyncedAt } = readState()
  return {
    isSignedIn: refresh !== '',
    syncEnabled,
    isSyncUnlocked: held.masterKey !== null,
    lastSyncedAt,
    mobileWebUrl: process.env.KESTRANE_MOBILE_URL ?? DEFAULT_MOBILE_URL,
  }
}

export async function listDevices(): Promise<AccountDevice[]> {
  const answer = await callApi('/v1/devices')
  return Array.isArray(answer) ? answer.filter(isDevice) : []
}

function isDevice(value: Partial<AccountDevice> | null): value is AccountDevice {
  return typeof value?.id === 'string' && typeof value.name === 'string' && typeof value.lastSeenAt === 'string'
}
