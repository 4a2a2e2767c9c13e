/** Some systems take 255 bytes, and a character has three. */
const MAX_LENGTH = 70

/** A title as the name that a save dialog proposes. The caller adds the extension. */
export function sanitizeFileName(name: string): string {
  return (
    name
      .replace(/[\\/:*?"<>|]/g, ' ')
      .replace(/\s+/g, ' ')
      .slice(0, MAX_LENGTH)
      .trim() || '未命名'
  )
}
