// Pictures in a Word file that may hold text: scans, photos of papers, tables from Excel, drawn charts. Nothing of them is read.

import type { Archive } from './archive'
import { findDocumentPart, readPart } from './docxParts'
import { readAttribute, readTags, type XmlTag } from './xml'

/** In square centimetres. A seal, a signature and most logos are smaller; a table of few rows is flat but wide. */
const MIN_AREA = 25

/** By its size in centimetres. */
export function isLargePicture(width: number, height: number): boolean {
  return width * height >= MIN_AREA
}

export function countLargePictures(archive: Archive): number {
  let count = 0
  let skippedDepth = 0
  let isLarge = false
  for (const tag of readTags(readPart(archive, findDocumentPart(archive)))) {
    // The older form of the same drawing, and what was deleted.
    if (/^(?:mc:Fallback|w:del|w:moveFrom)$/.test(tag.name) && !tag.isEmpty) skippedDepth += tag.isClosing ? -1 : 1
    if (skippedDepth > 0 || tag.isClosing) continue
    const size = readSize(tag)
    if (size) isLarge = isLargePicture(...size)
    if (/^(?:a:blip|v:imagedata|c:chart|dgm:relIds)$/.test(tag.name) && isLarge) count += 1
  }
  return count
}

const CM = { emu: 1 / 360_000, pt: 2.54 / 72, in: 2.54, cm: 1, mm: 0.1, px: 2.54 / 96 }

/** Undefined for a tag that begins no drawing. */
function readSize(tag: XmlTag): [width: number, height: number] | undefined {
  if (tag.name === 'wp:extent') {
    const [width = 0, height = 0] = ['cx', 'cy'].map((name) => Number(readAttribute(tag, name)) * CM.emu)
    return [width, height]
  }
  if (tag.name !== 'v:shape') return
  const style = readAttribute(tag, 'style') ?? ''
  const edges = Array.from(style.matchAll(/(?:^|;)\s*(?:width|height):([0-9.]+)(pt|in|cm|mm|px)/g))
  const [width = 0, height = 0] = edges.map(([, length, unit]) => Number(length) * CM[unit as 'pt'])
  return [width, height]
}
