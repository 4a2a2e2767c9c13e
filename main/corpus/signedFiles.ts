// Reads the files of the maker's data host. It is a plain file store: trust rests on a file's signature, never on the
// host.

import { createPublicKey, verify } from 'node:crypto'
import fs from 'node:fs'
import { findResource } from '../base/resources'
import { putRefusalIntoWords } from '../base/storageTrouble'
import { toUserMessage } from '../base/userMessages'

/** Without a slash at its end. */
export const DEFAULT_DATA_BASE_URL = process.env.KESTRANE_DATA_BASE_URL ?? 'https://data.kestrane.example'

const FETCH_JSON_MAX_BYTES = 20 * 1024 * 1024
const FETCH_TIMEOUT_MS = 20_000

/** Stands before the bytes in every signed message, so that a signature made for another purpose never fits. */
const SIGNATURE_CONTEXT = 'kestrane-data/v1\n'

/** The host has answered, so the network is not to blame. */
export class HostFault extends Error {}
/** Nothing came, or not all of it in time. */
export class HostSilence extends Error {}

/** `fallback` speaks of the network. */
export function describeFetchFailure(error: unknown, fallback: string): string {
  if (error instanceof HostFault) return '数据服务有应答，但暂时给不出可用的数据。请过一会儿再试'
  return toUserMessage(putRefusalIntoWords(error), fallback)
}

/** The publisher's Ed25519 key as PEM; empty in a build without one, in which no signature verifies. */
export function dataUpdatePublicKey(): string {
  const file = findResource('data/data-signing.pem')
  return fs.existsSync(file) ? fs.readFileSync(file, 'utf8') : ''
}

/** The content of a file whose detached signature, the same name with ".sig" appended, fits the key. Throws otherwise. */
export async function fetchSignedJson(baseUrl: string, file: string, publicKeyPem: string): Promise<unknown> {
  const bytes = await fetchBytes(`${baseUrl}/${file}`)
  const signature = await fetchBytes(`${baseUrl}/${file}.sig`)
  if (!verifyDistributedFile(bytes, signature.toString('utf8'), publicKeyPem)) {
    throw new HostFault(`Signature verification failed for ${file}`)
  }
  return JSON.parse(bytes.toString('utf8'))
}

/** Throws for a bad status, a body beyond the limit and a transfer that takes too long. */
export async function fetchBytes(url: string): Promise<Buffer> {
  const transfer = new AbortController()
  const timer = setTimeout(() => transfer.abort(), FETCH_TIMEOUT_MS)
  try {
    const response = await fetch(url, { headers: opsHeaders(), signal: transfer.signal })
    if (!response.ok) throw new HostFault(`HTTP ${response.status} for ${url}`)
    return await readBody(response, url)
  } catch (error) {
    throw error instanceof HostFault ? error : new HostSilence(`No answer for ${url}`, { cause: error })
  } finally {
    clearTimeout(timer)
    transfer.abort() // Ends what is left of a refused transfer.
  }
}

/** The signature is base64url text. Never throws: whatever is malformed is not valid. */
export function verifyDistributedFile(bytes: Uint8Array, signature: string, publicKeyPem: string): boolean {
  try {
    const message = Buffer.concat([Buffer.from(SIGNATURE_CONTEXT), bytes])
    return verify(null, message, createPublicKey(publicKeyPem), Buffer.from(signature.trim(), 'base64url'))
  } catch {
    return false
  }
}

async function readBody(response: Response, url: string): Promise<Buffer> {
  const chunks: Uint8Array[] = []
  let size = 0
  for await (const chunk of response.body ?? []) {
    size += chunk.byteLength
    if (size > FETCH_JSON_MAX_BYTES) throw new HostFault(`Response too large for ${url}`)
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}

/** The maker marks its own requests, so that they can be told from the users'. */
function opsHeaders(): Record<string, string> {
  const userAgent = process.env.KESTRANE_OPS_UA
  return userAgent ? { 'User-Agent': userAgent } : {}
}
