// Files of the data host are believed only with a valid signature. A local server stands for the host.

import { generateKeyPairSync, sign } from 'node:crypto'
import http from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { fetchBytes, fetchSignedJson } from './signedFiles'

const { publicKey, privateKey } = generateKeyPairSync('ed25519')
const publicKeyPem = publicKey.export({ type: 'spki', format: 'pem' }).toString()
const files = new Map<string, Buffer>()
const server = http.createServer((request, response) => {
  const body = files.get(request.url ?? '')
  response.writeHead(body ? 200 : 404).end(body)
})
let base: string

beforeAll(async () => {
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  base = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})

afterAll(() => server.close())

function publish(name: string, text: string, context = 'kestrane-data/v1\n'): void {
  const signature = sign(null, Buffer.from(context + text), privateKey)
  files.set(`/${name}`, Buffer.from(text))
  files.set(`/${name}.sig`, Buffer.from(`\n${signature.toString('base64url')}\n`))
}

test('a signed file is read', async () => {
  publish('release.json', '{"version":"1.2.0"}')
  await expect(fetchSignedJson(base, 'release.json', publicKeyPem)).resolves.toEqual({ version: '1.2.0' })
})

test('nothing else is', async () => {
  publish('changed.json', '{"version":"1.2.0"}')
  files.set('/changed.json', Buffer.from('{"version":"6.6.6"}'))
  publish('otherUse.json', '{}', 'another-program/v1\n')
  files.set('/unsigned.json', Buffer.from('{}'))
  publish('broken.json', '{')
  const failed = (file: string) => `Signature verification failed for ${file}`
  await expect(fetchSignedJson(base, 'changed.json', publicKeyPem)).rejects.toThrow(failed('changed.json'))
  await expect(fetchSignedJson(base, 'otherUse.json', publicKeyPem)).rejects.toThrow(failed('otherUse.json'))
  await expect(fetchSignedJson(base, 'unsigned.json', publicKeyPem)).rejects.toThrow('HTTP 404')
  await expect(fetchSignedJson(base, 'broken.json', publicKeyPem)).rejects.toThrow(SyntaxError)
  await expect(fetchSignedJson(base, 'broken.json', 'no key')).rejects.toThrow(failed('broken.json'))
})

test('a body that never ends is given up at the limit', async () => {
  files.set('/large', Buffer.alloc(20 * 1024 * 1024 + 1))
  await expect(fetchBytes(`${base}/large`)).rejects.toThrow(`Response too large for ${base}/large`)
})
