/** A title as the name that a save dialog proposes. The caller adds the extension. */
export function sanitizeFileName(name: string): string {
  return (
    name
      .replace(/[\\/:*?"<>|]/g, ' ')
      .replace(/\s+/g, ' ')
      .trim() || '未命名'
  )
}
