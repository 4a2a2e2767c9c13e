// Runs of a Word file: text of one format. A mark or a change stands between two runs, so that a run in its way is cut.

import type { DocxPiece, DocxRun } from './docxPieces'
import { toRunText } from './runText'
import { decodeXmlEntities, escapeXml } from './xml'

/** Some characters of neighbouring pieces. */
export type Stretch = { pieces: DocxPiece[]; start: number; end: number }

/** Some characters of a piece, counted from its beginning. */
export type PieceRange = { piece: DocxPiece; start: number; end: number }

export function splitStretch({ pieces, start, end }: Stretch): PieceRange[] {
  let place = 0
  return pieces.flatMap((piece) => {
    const range = { piece, start: Math.max(start - place, 0), end: Math.min(end - place, piece.text.length) }
    place += piece.text.length
    return range.start < range.end ? range : []
  })
}

/** Only such text can be changed. */
export function canReplace(stretch: Stretch): boolean {
  return splitStretch(stretch).every(({ piece }) => piece.run) && findInsertion(stretch) !== null
}

/** Where new text comes: behind the words, else behind what stands before their place, else before all. */
export function findInsertion({ pieces, start, end }: Stretch): { piece: DocxPiece; place: number } | null {
  const before = splitStretch({ pieces, start: start < end ? start : start - 1, end }).at(-1)
  if (before?.piece.run) return { piece: before.piece, place: before.end }
  const [behind] = splitStretch({ pieces, start: end, end: end + 1 })
  return behind?.piece.run ? { piece: behind.piece, place: behind.start } : null
}

/** Only such text can take a comment. */
export function isPartlyInRuns(stretch: Stretch): boolean {
  return splitStretch(stretch).some(({ piece }) => piece.run)
}

/** Remains where several marks part the same inserted text. */
const EMPTY_CHANGE = /<w:(ins|moveTo)\s[^<>]*><\/w:\1>/g

/** `xml` takes the place of these characters, between two runs. */
export type Cut = { start: number; end: number; xml: string }

/** What takes the place of the piece. It begins and ends within a run, as the piece does. */
export function cutPiece(document: string, piece: DocxPiece, cuts: Cut[]): string {
  const nextRun = `<w:r>${readFormat(document, piece.run)}`
  let place = 0
  let written = ''
  // What takes no room comes before what begins there.
  for (const { start, end, xml } of cuts.toSorted((one, other) => one.start - other.start || one.end - other.end)) {
    written += `${copyText(document, { piece, start: place, end: start })}</w:r>${xml}${nextRun}`
    place = end
  }
  written += copyText(document, { piece, start: place, end: piece.text.length })
  return written.replaceAll(`${nextRun}</w:r>`, '').replace(EMPTY_CHANGE, '')
}

export function deletedRun(document: string, range: PieceRange): string {
  return `<w:r>${readFormat(document, range.piece.run)}${copyText(document, range, 'w:delText')}</w:r>`
}

/** A new text in the format of another run. */
export function newRun(document: string, text: string, like?: DocxRun): string {
  const format = readFormat(document, like).replace(FORMAT_CHANGE, '')
  return `<w:r>${format}<w:t xml:space="preserve">${toRunText(text)}</w:t></w:r>`
}

/** Part of a text, or the whole of another element, such as a tab. As the file has it: a blank may be read as ____. */
function copyText(document: string, { piece, start, end }: PieceRange, name = 'w:t'): string {
  if (start === end) return ''
  const xml = document.slice(piece.start, piece.end)
  const [, written] = /^<w:t(?:\s[^<>]*)?>([^<]*)/.exec(xml) ?? []
  if (written === undefined) return xml
  return `<${name} xml:space="preserve">${escapeXml(decodeXmlEntities(written).slice(start, end))}</${name}>`
}

/** How the format was before somebody's tracked change. */
const FORMAT_CHANGE = /<w:rPrChange[\s\S]*?<\/w:rPrChange>/
const FORMAT = new RegExp(
  `<w:r(?:\\s[^<>]*)?>\\s*(<w:rPr>(?:${FORMAT_CHANGE.source}|(?!</w:rPr>)[\\s\\S])*</w:rPr>)?`,
  'y',
)

function readFormat(document: string, run?: DocxRun): string {
  if (!run) return ''
  FORMAT.lastIndex = run.start
  return FORMAT.exec(document)?.[1] ?? ''
}
