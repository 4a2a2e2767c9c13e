// What every version of the program must compute alike, or the notes at the service stay shut.

import { expect, test } from 'vitest'
import {
  decryptSyncObject,
  deriveKeyFromRecoveryCode,
  deriveSyncKey,
  encryptSyncObject,
  normalizeRecoveryCode,
} from './syncCrypto'

// The expected keys are fixed: a changed scrypt cost, HKDF info text or normal form of the code
// fails here, and would leave existing wraps unopenable.
test('password and recovery code give the same keys for ever', async () => {
  const salt = Buffer.alloc(16, 7).toString('base64')
  // The blanks at both ends count, as the password is not trimmed.
  expect((await deriveSyncKey(' 口令 correct horse ', salt)).toString('hex')).toBe(
    '56aab5f035d285ca902fed6d4aeaeaa78101f6123afa1887b26c31d3a5f25a79',
  )
  expect(deriveKeyFromRecoveryCode('KESTRANE-ABCD-EFGH-2345-6789-WXYZ', salt).toString('hex')).toBe(
    'e7ec83cbe692dba424f78cfdcfd36f6a4b48c4fee94511f6141a7ba5d9555c05',
  )
})

test('a recovery code is read however it was typed', () => {
  const code = 'KESTRANE-ABCD-EFGH-2345-6789-WXYZ'
  for (const typed of [code, 'abcd efgh 2345 6789 wxyz', `  ${code.toLowerCase().replaceAll('-', ' ')}。`]) {
    expect(normalizeRecoveryCode(typed)).toBe(code)
  }
  // These leave 0, 19 and 21 characters after the prefix is cut, where exactly 20 must remain.
  for (const typed of ['', code.slice(0, -1), `${code}A`])
    expect(() => normalizeRecoveryCode(typed)).toThrow('5 组 4 位')
})

test('an envelope opens only whole', () => {
  const key = Buffer.alloc(32, 1)
  const envelope = encryptSyncObject({ title: '笔记' }, key, 'salt')
  expect(decryptSyncObject(envelope, key)).toEqual({ title: '笔记' })
  // Each call draws a new iv, so equal text gives different data.
  expect(encryptSyncObject({ title: '笔记' }, key, 'salt').data).not.toBe(envelope.data)
  // Four bytes of a tag could be guessed.
  const cutTag = Buffer.from(envelope.tag, 'base64').subarray(0, 4).toString('base64')
  // The short tag is refused for its length. The other iv and the altered data decrypt to
  // something the tag doesn't match, so `final` throws.
  const changes = [{ tag: cutTag }, { iv: envelope.tag }, { data: `AAAA${envelope.data.slice(4)}` }]
  for (const change of changes) expect(() => decryptSyncObject({ ...envelope, ...change }, key)).toThrow()
})
