/** Undefined for a text that is no JSON. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

const TEXT = /"[^"\\]*(?:\\.[^"\\]*)*"/gs

/** The same for what a model has written: within its texts line breaks may stand as they are. */
export function parseModelJson(text: string): unknown {
  const escapeRaw = (character: string) => JSON.stringify(character).slice(1, -1)
  return parseJson(text) ?? parseJson(text.replaceAll(TEXT, (written) => written.replaceAll(/[\n\r\t]/g, escapeRaw)))
}
