// The readable labels that a note keeps of linked articles that were deleted for good.

import type { ArchivedLink } from '../../shared/notes/notes'
import { parseJson } from '../base/sql'

/** Damaged JSON gives an empty list; entries that aren't labels are left out. */
export function parseArchivedLinks(json: string | null | undefined): ArchivedLink[] {
  const value = json ? parseJson(json) : null
  return Array.isArray(value) ? value.filter(isArchivedLink) : []
}

function isArchivedLink(value: unknown): value is ArchivedLink {
  if (typeof value !== 'object' || value === null) return false
  const { lawTitle, displayNumber } = value as Partial<Record<string, unknown>>
  return typeof lawTitle === 'string' && typeof displayNumber === 'string'
}
