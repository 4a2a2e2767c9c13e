// The text of a Word document's main part, taken as text: templates are changed in place, so that nothing but their words
// can differ afterwards.

export const DOCUMENT_PART = 'word/document.xml'
/** When the document was made and changed, and by whom. */
export const PROPERTIES_PART = 'docProps/core.xml'

/** An element without content, such as <w:p/>, begins nothing. */
function element(name: string): RegExp {
  return new RegExp(`<${name}(?: [^>]*)?(?<!/)>([\\s\\S]*?)</${name}>`, 'g')
}
export const PARAGRAPH = element('w:p')
export const TABLE_ROW = element('w:tr')
export const TABLE_CELL = element('w:tc')
/** Its group is the text as written in XML. */
export const TEXT = element('w:t')
const RUN = element('w:r')

/** Format and one text, nothing beside them. */
const PLAIN_RUN =
  /^<w:r(?: [^>]*)?>(<w:rPr>(?:(?!<\/w:rPr>)[\s\S])*<\/w:rPr>)?<w:t(?: [^>]*)?(?<!\/)>([^<]*)<\/w:t><\/w:r>$/

/** `text` is written as XML already. */
export function textElement(text: string): string {
  return `<w:t xml:space="preserve">${text}</w:t>`
}

/** Word cuts a text into runs wherever the writer has paused: a label is found only once they are joined. */
export function normalizeDocumentRuns(xml: string): string {
  return xml.replace(PARAGRAPH, mergeRunsInParagraph)
}

/** Joins neighbouring runs of the same format, character for character. */
export function mergeRunsInParagraph(paragraphXml: string): string {
  const runs = paragraphXml.match(RUN) ?? []
  type Entry = { xml: string; format?: string; text: string }
  const entries: Entry[] = []
  for (const xml of runs) {
    const [isPlain, format = '', text = ''] = PLAIN_RUN.exec(xml) ?? []
    const last = entries.at(-1)
    if (isPlain === undefined) entries.push({ xml, text })
    else if (last?.format === format) last.text += text
    else entries.push({ xml, format, text })
  }
  if (entries.length === runs.length) return paragraphXml
  let place = 0
  return paragraphXml.replace(RUN, () => {
    const entry = entries[place++]
    if (!entry) return ''
    return entry.format === undefined ? entry.xml : `<w:r>${entry.format}${textElement(entry.text)}</w:r>`
  })
}
