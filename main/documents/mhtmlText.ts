// The text of a web page that lies inside a Word file as a mail message (MHTML).

import { normalizeSpaces } from '../../shared/corpus/statuteLines'
import { decodeText } from './decodeText'
import { decodeXmlEntities, XML_ENTITIES } from './xml'

export function readMhtmlParagraphs(bytes: Uint8Array): string[] {
  const message = Buffer.from(bytes).toString('latin1')
  const start = message.indexOf('<html')
  const end = message.lastIndexOf('</html>')
  const page = start >= 0 && end > start ? message.slice(start, end) : message
  return readHtmlParagraphs(decodeText(Buffer.from(decodeQuotedPrintable(page), 'latin1')))
}

/** One character stands for one byte. An = that begins no code is one that the writer forgot to escape. */
function decodeQuotedPrintable(text: string): string {
  return text.replace(/=(?:\r?\n|([0-9a-f]{2}))/gi, (_code, hex) =>
    hex ? String.fromCharCode(Number.parseInt(hex, 16)) : '',
  )
}

const HTML_ENTITIES = new Map([...XML_ENTITIES, ['nbsp', ' ']])

/** Every line of the source is a paragraph too. */
function readHtmlParagraphs(html: string): string[] {
  const text = ['head', 'style', 'script']
    .reduce(removeElements, html)
    .replace(/<br\s*\/?>|<\/(?:p|div|li|h[1-6]|tr|td|th)>/gi, '\n')
    .replace(/<[^<>]*>/g, '')
  return decodeXmlEntities(text, HTML_ENTITIES)
    .split(/[\r\n]+/)
    .map(normalizeSpaces)
    .filter(Boolean)
}

/** Cut at the closing tags: a search for each opening tag's end would take minutes on a damaged page. */
function removeElements(html: string, name: string): string {
  const pieces = html.split(new RegExp(`</${name}>`, 'i'))
  const last = pieces.pop() ?? ''
  const opening = new RegExp(`<${name}[\\s>]`, 'i')
  const kept = pieces.map((piece) => piece.slice(0, opening.exec(piece)?.index))
  return [...kept, last].join('')
}
