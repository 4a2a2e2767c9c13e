// The parts of a Word file and how they refer to each other.

import path from 'node:path'
import type { Archive } from './archive'
import { readAttribute, readTags } from './xml'

/** Empty for a part that the file lacks. */
export function readPart(archive: Archive, part: string | null): string {
  const bytes = part === null ? null : archive.read(part)
  return new TextDecoder('utf-8', { ignoreBOM: true }).decode(bytes ?? undefined)
}

/** Most documents have the usual names, but not all. */
export function findDocumentPart(archive: Archive): string {
  return findPart(archive, '', 'officeDocument') ?? 'word/document.xml'
}

/** The part to which `owner` refers as its `type`. */
export function findPart(archive: Archive, owner: string, type: string): string | null {
  for (const tag of readTags(readPart(archive, relationsOf(owner)))) {
    if (tag.name !== 'Relationship' || !readAttribute(tag, 'Type')?.endsWith(`/${type}`)) continue
    return path.posix.resolve('/', path.posix.dirname(owner), readAttribute(tag, 'Target') ?? '').slice(1)
  }
  return null
}

/** The part that holds what `owner` refers to. */
export function relationsOf(owner: string): string {
  const { dir, base } = path.posix.parse(owner)
  return path.posix.join(dir, '_rels', `${base}.rels`)
}
