// Small rules for the texts that screens show and take.

import { clipExcerpt } from '../../shared/base/clipText'

const MEBIBYTE = 1024 * 1024

/** A size for people: "5.2 MB", "12 KB". */
export function formatBytes(bytes: number): string {
  if (bytes >= MEBIBYTE) return `${(bytes / MEBIBYTE).toFixed(1)} MB`
  return `${Math.max(1, Math.round(bytes / 1024))} KB`
}

/** A number for people: "12,345". */
export function formatCount(count: number): string {
  return count.toLocaleString('zh-CN')
}

/** The items of a field such as the tags of a note, parted by commas of either width. */
export function splitCommaList(text: string): string[] {
  return text
    .split(/[,，]/)
    .map((item) => item.trim())
    .filter(Boolean)
}

const SNIPPET_BEFORE = 14
const SNIPPET_AFTER = 40
const SNIPPET_LENGTH = 60

/** The surroundings of the first place where `query` stands in `text`; the beginning of the text when it doesn't. */
export function snippetAround(text: string, query: string): string {
  const start = text.indexOf(query)
  if (start < 0) return text.slice(0, SNIPPET_LENGTH)
  return text.slice(Math.max(0, start - SNIPPET_BEFORE), start + query.length + SNIPPET_AFTER)
}

/** In one line, for the beginning of a text that has many. */
export function truncateCollapsed(text: string, count: number): string {
  return clipExcerpt(text.replace(/\s+/g, ' '), count)
}
