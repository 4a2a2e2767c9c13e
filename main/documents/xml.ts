// XML read from left to right, tag by tag: what a document holds decides neither the time nor the memory that it takes.

export type XmlTag = {
  name: string
  isClosing: boolean
  /** <w:t/>: opens nothing. */
  isEmpty: boolean
  attributes: string
  /** What stands between this tag and the next, as written. */
  text: string
  /** Where the tag begins in the XML, and where the next one does. */
  start: number
  end: number
}

export function* readTags(xml: string): Generator<XmlTag> {
  for (const match of xml.matchAll(/<(\/?)([\w.:-]+)([^<>]*)>([^<]*)/g)) {
    const [{ length }, slash, name = '', attributes = '', text = ''] = match
    const place = { start: match.index, end: match.index + length }
    yield { name, isClosing: slash === '/', isEmpty: attributes.endsWith('/'), attributes, text, ...place }
  }
}

/** Undefined when the tag has no such attribute. */
export function readAttribute({ attributes }: XmlTag, name: string): string | undefined {
  const value = new RegExp(`\\s${name}\\s*=\\s*(?:"([^"]*)"|'([^']*)')`).exec(attributes)
  return value ? decodeXmlEntities(value[1] ?? value[2] ?? '') : undefined
}

export const XML_ENTITIES: ReadonlyMap<string, string> = new Map([
  ['lt', '<'],
  ['gt', '>'],
  ['amp', '&'],
  ['quot', '"'],
  ['apos', "'"],
])

/** A reference that names no character stays as it is written. */
export function decodeXmlEntities(text: string, entities = XML_ENTITIES): string {
  return text.replace(/&(?:#x([0-9a-f]+)|#([0-9]+)|([a-z]+));/gi, (written, hex, decimal, name) => {
    if (name) return entities.get(name) ?? written
    const code = hex ? Number.parseInt(hex, 16) : Number(decimal)
    const isCharacter = code > 0 && code <= 0x10ffff && !(code >= 0xd800 && code <= 0xdfff)
    return isCharacter ? String.fromCodePoint(code) : written
  })
}

/** For text and attributes, of HTML too. */
export function escapeXml(text: string): string {
  return text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('"', '&quot;')
}

/** Each element called `name`: its opening tag and all tags inside it. Not for elements that hold others of their name. */
export function readElements(tags: Iterable<XmlTag>, name: string): XmlTag[][] {
  const elements: XmlTag[][] = []
  let open: XmlTag[] | null = null
  for (const tag of tags) {
    if (tag.name !== name) {
      if (!tag.isClosing) open?.push(tag)
    } else {
      open = tag.isClosing ? null : [tag]
      if (open) elements.push(open)
      if (tag.isEmpty) open = null
    }
  }
  return elements
}
