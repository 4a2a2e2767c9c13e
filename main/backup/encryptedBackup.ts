// The encrypted backup file: mark, salt, nonce, tag, then the database. It is read and written as a stream, since a library
// may be larger than what memory or one buffer holds.

import { createCipheriv, createDecipheriv, randomBytes, scrypt } from 'node:crypto'
import fs from 'node:fs'
import { pipeline } from 'node:stream/promises'
import { promisify } from 'node:util'
import { REMOVE_PATIENTLY } from '../base/heldFiles'

/** Its number stands for the layout and the cost of the key: files with another are not read. */
const MAGIC = Buffer.from('KESTRANE-BACKUP-1\n')
const SALT_LENGTH = 16
const IV_LENGTH = 12
const TAG_LENGTH = 16
const SALT_END = MAGIC.length + SALT_LENGTH
const NONCE_END = SALT_END + IV_LENGTH
const HEADER_LENGTH = NONCE_END + TAG_LENGTH

const KEY_LENGTH = 32
const SCRYPT = { N: 65_536, r: 8, p: 1, maxmem: 128 * 1024 * 1024 }
const CIPHER = 'aes-256-gcm'

const SQLITE_MAGIC = Buffer.from('SQLite format 3\0')

const deriveKey = (password: string, salt: Buffer) =>
  promisify<string, Buffer, number, typeof SCRYPT, Buffer>(scrypt)(password, salt, KEY_LENGTH, SCRYPT)

/** `target` is written anew. */
export async function encryptBackup(source: string, target: string, password: string): Promise<void> {
  const salt = randomBytes(SALT_LENGTH)
  const nonce = randomBytes(IV_LENGTH)
  const cipher = createCipheriv(CIPHER, await deriveKey(password, salt), nonce, { authTagLength: TAG_LENGTH })
  const header = Buffer.concat([MAGIC, salt, nonce])
  // The tag is known at the end, and stands before what it vouches for.
  fs.writeFileSync(target, Buffer.concat([header, Buffer.alloc(TAG_LENGTH)]), { mode: 0o600 })
  await pipeline(
    fs.createReadStream(source),
    cipher,
    fs.createWriteStream(target, { flags: 'r+', start: HEADER_LENGTH }),
  )
  const file = await fs.promises.open(target, 'r+')
  try {
    await file.write(cipher.getAuthTag(), 0, TAG_LENGTH, header.length)
    // All of the library may still be on its way to a slow USB stick.
    await file.sync()
  } finally {
    await file.close()
  }
}

/** False for a wrong password and for a damaged file, which can't be told apart. Nothing is left at `target` then. */
export async function decryptBackup(source: string, target: string, password: string): Promise<boolean> {
  const header = readStart(source, HEADER_LENGTH)
  if (header.length < HEADER_LENGTH) return false
  const salt = header.subarray(MAGIC.length, SALT_END)
  const nonce = header.subarray(SALT_END, NONCE_END)
  const tag = header.subarray(NONCE_END)
  const decipher = createDecipheriv(CIPHER, await deriveKey(password, salt), nonce, { authTagLength: TAG_LENGTH })
  decipher.setAuthTag(tag)
  let isSound = true
  // Only the last step of the cipher knows whether all of it was genuine.
  decipher.once('error', () => (isSound = false))
  try {
    await pipeline(
      fs.createReadStream(source, { start: HEADER_LENGTH }),
      decipher,
      fs.createWriteStream(target, { mode: 0o600 }),
    )
    return true
  } catch (error) {
    fs.rmSync(target, REMOVE_PATIENTLY)
    if (!isSound) return false
    throw error
  }
}

export function isEncryptedBackup(file: string): boolean {
  return readStart(file, MAGIC.length).equals(MAGIC)
}

export function isSqliteDatabase(file: string): boolean {
  return readStart(file, SQLITE_MAGIC.length).equals(SQLITE_MAGIC)
}

function readStart(file: string, length: number): Buffer {
  const descriptor = fs.openSync(file, 'r')
  try {
    const bytes = Buffer.alloc(length)
    return bytes.subarray(0, fs.readSync(descriptor, bytes, 0, length, 0))
  } finally {
    fs.closeSync(descriptor)
  }
}
