/** Undefined for a text that is no JSON. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/** The same for what a model has written. Within its texts line breaks, backslashes and quotation marks may stand as they are:
 *  {"text":"他说"可以"，法院支持"}. */
export function parseModelJson(text: string): unknown {
  return parseJson(text) ?? parseJson(escapeTexts(text))
}

/** A mark ends its text where JSON goes on behind it. */
const TEXT_END = /"\s*(?:[:}\]]|,\s*["{[\dtfn-]|$)/y

function escapeTexts(json: string): string {
  let isWithin = false
  return json.replace(/\\["\\/bfnrtu]|["\\\n\r\t]/g, (part, index: number) => {
    TEXT_END.lastIndex = index
    const isMark = part === '"' && (!isWithin || TEXT_END.test(json))
    if (isMark) isWithin = !isWithin
    return isMark || !isWithin || part.length > 1 ? part : JSON.stringify(part).slice(1, -1)
  })
}
