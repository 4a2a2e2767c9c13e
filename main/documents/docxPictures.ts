// Pictures in a Word file that may hold text: scans, photos of papers, tables from Excel. Nothing of them is read.

import type { Archive } from './archive'
import { findDocumentPart, readPart } from './docxParts'
import { readAttribute, readTags, type XmlTag } from './xml'

/** In centimetres. A seal, a signature and most logos are smaller on one side. */
const MIN_EDGE = 5

export function countLargePictures(archive: Archive): number {
  let count = 0
  let skippedDepth = 0
  let edge = 0
  for (const tag of readTags(readPart(archive, findDocumentPart(archive)))) {
    // The older form of the same drawing, and what was deleted.
    if (/^(?:mc:Fallback|w:del|w:moveFrom)$/.test(tag.name) && !tag.isEmpty) skippedDepth += tag.isClosing ? -1 : 1
    if (skippedDepth > 0 || tag.isClosing) continue
    edge = readShorterEdge(tag) ?? edge
    if (/^(?:a:blip|v:imagedata)$/.test(tag.name) && edge >= MIN_EDGE) count += 1
  }
  return count
}

const CM = { emu: 1 / 360_000, pt: 2.54 / 72, in: 2.54, cm: 1, mm: 0.1, px: 2.54 / 96 }

/** Undefined for a tag that begins no drawing. */
function readShorterEdge(tag: XmlTag): number | undefined {
  if (tag.name === 'wp:extent') {
    return Math.min(...['cx', 'cy'].map((name) => Number(readAttribute(tag, name)) * CM.emu))
  }
  if (tag.name !== 'v:shape') return
  const style = readAttribute(tag, 'style') ?? ''
  const edges = Array.from(style.matchAll(/(?:^|;)\s*(?:width|height):([0-9.]+)(pt|in|cm|mm|px)/g))
  return Math.min(...edges.map(([, length, unit]) => Number(length) * CM[unit as 'pt']))
}
