// The lock of early versions, whose password record lies in the page's own storage. Its first unlock moves the password
// to the main process.

import { asRecord } from '../../../shared/base/asRecord'
import { readFromPage } from '../../ui/pageStorage'

const LEGACY_LOCK_KEY = 'kestrane-app-lock'

export type LegacyLockRecord = { salt: string; hash: string }

export function readLegacyLockRecord(): LegacyLockRecord | null {
  const { salt, hash } = asRecord(readFromPage(LEGACY_LOCK_KEY))
  return typeof salt === 'string' && typeof hash === 'string' && salt && hash ? { salt, hash } : null
}

export function clearLegacyLockRecord(): void {
  localStorage.removeItem(LEGACY_LOCK_KEY)
}

/** False when there is no record: its absence must never let any password pass. */
export async function verifyLegacyLockPassword(password: string): Promise<boolean> {
  const record = readLegacyLockRecord()
  return record !== null && (await sha256Hex(record.salt, password)) === record.hash
}

export async function sha256Hex(salt: string, password: string): Promise<string> {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(`${salt}:${password}`))
  return Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join('')
}
