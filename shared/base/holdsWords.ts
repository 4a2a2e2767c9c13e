/** Whether the text has each word of the query, in any letter case and width: (2026) finds （2026）. */
export function holdsWords(text: string, query: string): boolean {
  const plain = asTyped(text)
  return asTyped(query)
    .split(/\s+/)
    .every((word) => plain.includes(word))
}

function asTyped(text: string): string {
  return text.normalize('NFKC').toLowerCase()
}
