// What a Word file says, for tests.

import { strFromU8, unzipSync } from 'fflate'
import { decodeXmlEntities } from '../documents/xml'
import { DOCUMENT_PART, PARAGRAPH, TEXT } from './wordXml'

/** Of each paragraph, empty ones included. */
export function docxParagraphTexts(bytes: Uint8Array): string[] {
  const xml = strFromU8(unzipSync(bytes)[DOCUMENT_PART] ?? new Uint8Array())
  if (!xml) throw new Error('无法读取 Word 文档内容，文件可能已损坏')
  return Array.from(xml.matchAll(PARAGRAPH), ([paragraph]) =>
    Array.from(paragraph.matchAll(TEXT), ([, text = '']) => decodeXmlEntities(text)).join(''),
  )
}
