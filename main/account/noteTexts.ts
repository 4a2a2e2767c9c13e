// One note between this computer and the service: how it is read here, opened there and sent.

import type { Database } from 'better-sqlite3'
import { asRecord } from '../../shared/base/asRecord'
import { markdownToNoteDoc, parseNoteDoc } from '../../shared/notes/noteDocument'
import type { SyncedNote } from '../../shared/notes/notes'
import { sha256 } from '../base/hash'
import { applySyncedNote, keepTextInTrash } from '../notes/notes'
import { type CallApi, unanswered } from './accountClient'
import type { StateFile } from './accountState'
import { decryptSyncObject, encryptSyncObject, parseEnvelope } from './syncCrypto'

export type Exchange = {
  db: Database
  file: StateFile
  master: Buffer
  /** Of the master key's wraps. */
  salt: string
  callApi: CallApi
  /** Aborted when the sign-in ends. */
  signal: AbortSignal
}

export type SyncObject = Required<SyncedNote>

/** How often one note is sent again because the service's copy is older than what is known here. */
const MAX_ATTEMPTS = 4

export type PushOutcome =
  | { status: 'stored'; version: number; isNews: boolean }
  | { status: 'differs'; remote: SyncObject; version: number }
  | { status: 'unreadable' }

/** `isOutdated` tells which texts at the service this one may replace. */
export async function pushText(
  { master, salt, callApi, file }: Exchange,
  note: SyncObject,
  knownVersion: number,
  isOutdated: (hash: string) => boolean,
): Promise<PushOutcome> {
  const hash = hashText(note)
  let version = knownVersion
  for (let attempt = 0; attempt < MAX_ATTEMPTS; attempt++) {
    const ciphertext = JSON.stringify(encryptSyncObject(note, master, salt))
    const path = `/v1/sync/note/${encodeURIComponent(note.id)}`
    const answer = asRecord(await callApi(path, { method: 'PUT', body: { ciphertext, version }, tolerate409: true }))
    if (answer.status !== 'conflict') return { status: 'stored', version: readVersion(answer.version), isNews: true }
    version = readVersion(answer.serverVersion)
    // The service has no such note, whatever was known of it.
    if (!answer.serverCiphertext) continue
    const remote = openNote(answer.serverCiphertext, note.id, master)
    if (!remote) {
      const { givenUpSalt } = file.read()
      if (givenUpSalt && parseEnvelope(answer.serverCiphertext)?.salt === givenUpSalt) continue
      return { status: 'unreadable' }
    }
    const remoteHash = hashText(remote)
    if (remoteHash === hash) return { status: 'stored', version, isNews: false }
    if (!isOutdated(remoteHash)) return { status: 'differs', remote, version }
  }
  return { status: 'unreadable' }
}

function readVersion(value: unknown): number {
  if (typeof value === 'number') return value
  throw unanswered('No version in the answer')
}

export function replaceText(db: Database, note: SyncObject, { keepsOld }: { keepsOld: boolean }): void {
  db.transaction(() => {
    if (keepsOld) keepTextInTrash(db, note.id)
    applySyncedNote(db, note)
  })()
}

type StoredNote = SyncObject & { isDeleted: 0 | 1 }

export function readNote(db: Database, id: string): StoredNote | undefined {
  return db
    .prepare<[string], StoredNote>(`
      SELECT id, title, content, content_rich AS contentRich, updated_at AS updatedAt, is_deleted AS isDeleted
      FROM notes WHERE id = ?`)
    .get(id)
}

/** Null for what doesn't open, for another note's text and for anything that is no note. */
export function openNote(ciphertext: unknown, id: string, master: Buffer): SyncObject | null {
  const envelope = parseEnvelope(ciphertext)
  if (!envelope) return null
  try {
    const note = asRecord(decryptSyncObject(envelope, master))
    return isNote(note) && note.id === id ? note : null
  } catch {
    return null
  }
}

function isNote(value: Record<string, unknown>): value is SyncObject {
  const hasTexts = ['title', 'content', 'updatedAt'].every((member) => typeof value[member] === 'string')
  return hasTexts && typeof (value.contentRich ?? '') === 'string'
}

/** Of what the sync carries of a note, without its time. A note that has only Markdown gets its document with the next start
 *  of its computer, which changes nothing of what it says. */
export function hashText({ title, content, contentRich }: SyncObject): string {
  const document = parseNoteDoc(contentRich) ?? markdownToNoteDoc(content)
  return sha256(JSON.stringify([title.trim(), content, JSON.stringify(document)]))
}
