// The readable labels that a note keeps of linked articles that were deleted for good.

import { asRecord } from '../../shared/base/asRecord'
import { parseJson } from '../../shared/base/parseJson'
import type { ArchivedLink } from '../../shared/notes/notes'

/** Damaged JSON gives an empty list; entries that aren't labels are left out. */
export function parseArchivedLinks(json: string | null | undefined): ArchivedLink[] {
  const value = json ? parseJson(json) : null
  return Array.isArray(value) ? value.filter(isArchivedLink) : []
}

function isArchivedLink(value: unknown): value is ArchivedLink {
  const { lawTitle, displayNumber } = asRecord(value)
  return typeof lawTitle === 'string' && typeof displayNumber === 'string'
}
