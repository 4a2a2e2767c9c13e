// The footnotes and endnotes of a Word file. They often hold what limits a duty, so they follow the text, each behind its mark.

import type { Archive } from './archive'
import { findPart, readPart } from './docxParts'
import { type DocxPiece, readDocxParagraphs } from './docxPieces'
import { formatListNumber } from './listNumbers'
import { readAttribute, readElements, readTags, type XmlTag } from './xml'

const KINDS = [
  { name: 'footnote', format: 'decimal' },
  { name: 'endnote', format: 'lowerRoman' },
]

/** In the order of their marks in the text, with the mark before the first paragraph of each. */
export function readDocxNotes(archive: Archive, documentPart: string, document: string) {
  if (!document.includes('noteReference')) return []
  const tags = [...readTags(document)]
  return KINDS.flatMap(({ name, format }) => {
    const notes = readNotes(readPart(archive, findPart(archive, documentPart, `${name}s`)), name)
    const chosen = readElements(tags, `w:${name}Pr`)
      .flat()
      .find((tag) => tag.name === 'w:numFmt')
    const marks = listReferences(tags, name).map((id) => notes.get(id) ?? [])
    return marks.flatMap((paragraphs, index) => {
      const mark = formatListNumber(index + 1, (chosen && readAttribute(chosen, 'w:val')) ?? format)
      return paragraphs.map((pieces, place) => ({ number: place === 0 ? `${mark} ` : '', pieces }))
    })
  })
}

/** By their ids. */
function readNotes(xml: string, name: string): Map<string, DocxPiece[][]> {
  const notes = new Map<string, DocxPiece[][]>()
  let open: XmlTag | undefined
  for (const tag of readTags(xml)) {
    if (tag.name !== `w:${name}`) continue
    const id = open && readAttribute(open, 'w:id')
    if (tag.isClosing && open && id) notes.set(id, readParagraphs(xml.slice(open.start, tag.start)))
    open = tag.isClosing ? undefined : tag
  }
  return notes
}

/** Without their runs: these stand in another part, where nothing is changed. */
function readParagraphs(xml: string): DocxPiece[][] {
  return readDocxParagraphs(xml)
    .map(({ pieces }) => pieces.map(({ run, ...piece }) => piece))
    .filter((pieces) => pieces.some(({ text }) => text.trim()))
}

/** The ids of the notes whose marks were not deleted. */
function listReferences(tags: XmlTag[], name: string): string[] {
  const ids: string[] = []
  let deletions = 0
  for (const tag of tags) {
    if ((tag.name === 'w:del' || tag.name === 'w:moveFrom') && !tag.isEmpty) deletions += tag.isClosing ? -1 : 1
    if (tag.name === `w:${name}Reference` && !tag.isClosing && !deletions) ids.push(readAttribute(tag, 'w:id') ?? '')
  }
  return ids
}
