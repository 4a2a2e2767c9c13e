const TITLE = /"title"\s*:\s*("(?:[^"\\]|\\.)*")/g

/** The titles that stand whole in a reply which is still being written. */
export function extractStreamedTitles(text: string): string[] {
  return [...text.matchAll(TITLE)].flatMap(([, title = '']) => {
    try {
      return [JSON.parse(title)]
    } catch {
      return []
    }
  })
}
