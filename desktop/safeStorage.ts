// The secret store. Its key is a file that only the user can read, beside the program's data: enough to build and test
// with, and no match for the store of a real system.

import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import fs from 'node:fs'
import path from 'node:path'
import { app } from './application'
import type { Members } from './electronTypes'
import { isReady } from './readiness'
import { system } from './system'

const CIPHER = 'aes-256-gcm'
const NONCE_BYTES = 12
const TAG_BYTES = 16

export const safeStorage = {
  isEncryptionAvailable: () => isReady() && system.secretStore,
  encryptString(text) {
    requireStore()
    const nonce = randomBytes(NONCE_BYTES)
    const cipher = createCipheriv(CIPHER, readKey(), nonce)
    const encrypted = [cipher.update(text, 'utf8'), cipher.final()]
    return Buffer.concat([nonce, cipher.getAuthTag(), ...encrypted])
  },
  decryptString(encrypted) {
    requireStore()
    const text = encrypted.subarray(NONCE_BYTES + TAG_BYTES)
    const decipher = createDecipheriv(CIPHER, readKey(), encrypted.subarray(0, NONCE_BYTES))
    decipher.setAuthTag(encrypted.subarray(NONCE_BYTES, NONCE_BYTES + TAG_BYTES))
    return Buffer.concat([decipher.update(text), decipher.final()]).toString('utf8')
  },
} satisfies Members<Electron.SafeStorage, 'isEncryptionAvailable' | 'encryptString' | 'decryptString'>

function requireStore(): void {
  if (!safeStorage.isEncryptionAvailable()) throw new Error('Encryption is not available.')
}

function readKey(): Buffer {
  const file = path.join(app.getPath('userData'), 'secret-store.key')
  if (!fs.existsSync(file)) {
    // Renamed when it is whole: half a key would lock the store for good.
    fs.writeFileSync(`${file}.tmp`, randomBytes(32), { mode: 0o600, flush: true })
    fs.renameSync(`${file}.tmp`, file)
  }
  return fs.readFileSync(file)
}
