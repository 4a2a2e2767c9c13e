// The migration files that the program writes as JSON. Each names its kind and version at its top level.

import { asRecord } from '../base/asRecord'
export const LAW_FILE_KIND = 'kestrane-law'
export const NOTES_FILE_KIND = 'kestrane-notes'
export const CHECKLIST_FILE_KIND = 'kestrane-checklist'
export type FileKind = typeof LAW_FILE_KIND | typeof NOTES_FILE_KIND | typeof CHECKLIST_FILE_KIND

/** Raised only when a format changes. */
export const KESTRANE_FILE_VERSION = 1

const DESCRIPTIONS: Record<FileKind, { label: string; destination: string }> = {
  [LAW_FILE_KIND]: { label: '法规', destination: '请到法律库页导入' },
  [NOTES_FILE_KIND]: { label: '笔记', destination: '请到笔记页导入' },
  [CHECKLIST_FILE_KIND]: { label: '审查清单', destination: '请到合同审查的审查清单里导入' },
}

/** Null for a JSON value that is none of the program's files. */
export function detectFileKind(raw: unknown): FileKind | null {
  const { kind } = asRecord(raw)
  return typeof kind === 'string' && Object.hasOwn(DESCRIPTIONS, kind) ? (kind as FileKind) : null
}

/** What an import says of a JSON value that it can't use: where it belongs, or that it isn't one of the program's. */
export function wrongKindMessage(raw: unknown, expected: FileKind): string {
  const place = detectFileKind(raw) === expected ? null : tellWhereItBelongs(raw)
  return place ?? `这不是Kestrane导出的${DESCRIPTIONS[expected].label}文件`
}

/** Null for a JSON value that is none of the program's files. */
export function tellWhereItBelongs(raw: unknown): string | null {
  const kind = detectFileKind(raw)
  return kind && `这是Kestrane的${DESCRIPTIONS[kind].label}文件，${DESCRIPTIONS[kind].destination}`
}

/** The name of a migration file. Its date is that of UTC. */
export function kestraneFileName(kind: FileKind, now: Date, suffix = ''): string {
  return `${kind}${suffix && `-${suffix}`}-${now.toISOString().slice(0, 10)}.json`
}
