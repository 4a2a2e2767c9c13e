// Cleans what the user enters around a passage of an article: remarks, the quoted text, and where it begins.

export function cleanOptionalText(value: string | null | undefined): string {
  return value?.trim() ?? ''
}

/** On one line; null when nothing is quoted. */
export function cleanAnchorText(text: string | null | undefined): string | null {
  return text?.replace(/\s+/g, ' ').trim() || null
}

/** Null for anything but a whole number of 0 or more. */
export function cleanAnchorStartOffset(value: unknown): number | null {
  return Number.isInteger(value) && (value as number) >= 0 ? (value as number) : null
}
