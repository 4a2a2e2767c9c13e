// What the preview of a law import says about the file.

const IMPORT_FORMAT_LABELS = new Map([
  ['docx', 'Word (docx)'],
  ['doc', 'Word (doc)'],
  ['pdf', 'PDF'],
  ['pages', 'Pages'],
])

export function importFormatLabel(format: string): string {
  return IMPORT_FORMAT_LABELS.get(format) ?? format
}

type ImportWarning = { message: string; suggestion: string }

/** Warnings as records; those that say nothing are dropped. */
export function normalizeImportWarnings<Warning extends ImportWarning>(
  warnings: readonly (string | Warning | null | undefined)[],
): (ImportWarning | Warning)[] {
  return warnings.flatMap((warning) => {
    const record = typeof warning === 'string' ? { message: warning, suggestion: '' } : warning
    return record?.message ? [record] : []
  })
}
