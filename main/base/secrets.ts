// Secrets in the program's files are locked by the system's secret store, whose key other programs and users don't have.

import { safeStorage } from 'electron'

/** Undefined for an empty one, and where the system has no store or refuses it: then a secret may be kept in memory alone. */
export function lockSecret(secret: string): string | undefined {
  if (!secret || !safeStorage.isEncryptionAvailable()) return undefined
  try {
    return `enc:${safeStorage.encryptString(secret).toString('base64')}`
  } catch {
    // macOS asks the user whether the program may use his keychain.
    return undefined
  }
}

/** Empty when it can't be read, after the store was reset for example. Older files also hold "plain:". */
export function unlockSecret(stored: string): string {
  const [form, content = ''] = stored.split(':', 2)
  const bytes = Buffer.from(content, 'base64')
  if (form === 'plain') return bytes.toString('utf8')
  if (form !== 'enc') return ''
  try {
    return safeStorage.decryptString(bytes)
  } catch {
    return ''
  }
}
