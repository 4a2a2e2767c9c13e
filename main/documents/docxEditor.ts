// Writes comments and changes into a copy of a Word file. Only the runs in their way are cut: whatever else the file holds
// stays as it is.

import { strToU8, zipSync } from 'fflate'
import type { Archive } from './archive'
import { addComments } from './docxComments'
import { findDocumentPart, findPart, readPart } from './docxParts'
import type { DocxPiece } from './docxPieces'
import { type Cut, cutPiece, deletedRun, findInsertion, newRun, type Stretch, splitStretch } from './docxRuns'
import { escapeXml } from './xml'

type EditorOptions = {
  author: string
  /** Whether changes are marked, to be accepted or rejected in Word. */
  isTracked: boolean
}

export class DocxEditor {
  readonly #archive: Archive
  readonly #documentPart: string
  readonly #document: string
  readonly #isTracked: boolean
  /** Who made a comment or change, and when. */
  readonly #origin: string
  readonly #usedIds: Set<number>
  #lastId = -1
  readonly #cuts = new Map<DocxPiece, Cut[]>()
  #comments = ''

  constructor(archive: Archive, { author, isTracked }: EditorOptions) {
    this.#archive = archive
    this.#documentPart = findDocumentPart(archive)
    this.#document = readPart(archive, this.#documentPart)
    this.#isTracked = isTracked
    this.#origin = `w:author="${escapeXml(author)}" w:date="${new Date().toISOString().replace(/\.\d+/, '')}"`
    const known = this.#document + readPart(archive, findPart(archive, this.#documentPart, 'comments'))
    this.#usedIds = new Set(Array.from(known.matchAll(/\sw:id="(\d+)"/g), ([, id]) => Number(id)))
  }

  /** The new text has the format in which the old one begins, or without an old one that of what it follows. What stands
   *  among the old words without being text, such as a footnote's mark, stays. */
  replaceText(stretch: Stretch, text: string): void {
    const ranges = splitStretch(stretch)
    for (const range of ranges) {
      const { piece, start, end } = range
      this.#cut(piece, { start, end, xml: this.#isTracked ? this.#mark('del', deletedRun(this.#document, range)) : '' })
    }
    const insertion = findInsertion(stretch)
    if (!text || !insertion) return
    const { piece, place } = insertion
    const run = newRun(this.#document, text, (ranges[0]?.piece ?? piece).run)
    this.#insert(piece, place, this.#isTracked ? this.#mark('ins', run) : run)
  }

  /** Each line is a paragraph. Comes after the changes on the same words, so that it holds the new ones too. */
  addComment(lines: string[], words: Stretch[]): void {
    const ranges = words.flatMap(splitStretch).filter(({ piece }) => piece.run)
    const first = ranges[0]
    const last = ranges.at(-1)
    if (!first || !last) throw new Error('No comment can stand here')
    const id = this.#nextId()
    const paragraphs = lines.map((line) => `<w:p>${newRun(this.#document, line)}</w:p>`)
    this.#comments += `<w:comment w:id="${id}" ${this.#origin}>${paragraphs.join('')}</w:comment>`
    this.#insert(
      first.piece,
      this.#leaveChange(first.piece, first.start, 'start'),
      `<w:commentRangeStart w:id="${id}"/>`,
    )
    const reference = `<w:r><w:commentReference w:id="${id}"/></w:r>`
    this.#insert(
      last.piece,
      this.#leaveChange(last.piece, last.end, 'end'),
      `<w:commentRangeEnd w:id="${id}"/>${reference}`,
    )
  }

  save(): Uint8Array {
    const { names, read } = this.#archive
    const files = Object.fromEntries(names.map((name) => [name, read(name) ?? new Uint8Array()]))
    const comments = this.#comments ? addComments(this.#archive, this.#documentPart, this.#comments) : {}
    const changed = { ...comments, [this.#documentPart]: this.#writeDocument() }
    for (const [name, xml] of Object.entries(changed)) files[name] = strToU8(xml)
    return zipSync(files)
  }

  #writeDocument(): string {
    let place = 0
    let written = ''
    for (const [piece, cuts] of [...this.#cuts].sort(([one], [other]) => one.start - other.start)) {
      written += this.#document.slice(place, piece.start) + cutPiece(this.#document, piece, cuts)
      place = piece.end
    }
    return written + this.#document.slice(place)
  }

  /** Nothing goes into the text that somebody else has inserted: it may yet be refused. */
  #insert(piece: DocxPiece, place: number, xml: string): void {
    const { name = '', attributes = '' } = piece.run?.parent ?? {}
    const isInserted = name === 'w:ins' || name === 'w:moveTo'
    this.#cut(piece, { start: place, end: place, xml: isInserted ? `</${name}>${xml}<${name}${attributes}>` : xml })
  }

  /** A comment holds the whole of a change in which it would begin or end. */
  #leaveChange(piece: DocxPiece, place: number, side: 'start' | 'end'): number {
    const change = this.#cuts.get(piece)?.find(({ start, end }) => start < place && place < end)
    return change ? change[side] : place
  }

  #cut(piece: DocxPiece, cut: Cut): void {
    this.#cuts.set(piece, [...(this.#cuts.get(piece) ?? []), cut])
  }

  #mark(kind: 'ins' | 'del', run: string): string {
    return `<w:${kind} w:id="${this.#nextId()}" ${this.#origin}>${run}</w:${kind}>`
  }

  #nextId(): number {
    do {
      this.#lastId += 1
    } while (this.#usedIds.has(this.#lastId))
    return this.#lastId
  }
}
