// Small real documents for tests: Word files from the XML of their parts, PDFs from lines of text or from pictures.

import { strToU8, zipSync } from 'fflate'

/** `parts` are other files of the archive, such as `word/styles.xml`. */
export function makeDocx(body: string, parts: Record<string, string> = {}): Uint8Array {
  const files = { 'word/document.xml': `<w:document><w:body>${body}</w:body></w:document>`, ...parts }
  return zipSync(Object.fromEntries(Object.entries(files).map(([name, xml]) => [name, strToU8(xml)])))
}

export function makeParagraph(text: string, format = ''): string {
  return `<w:p>${format && `<w:pPr>${format}</w:pPr>`}<w:r><w:t>${text}</w:t></w:r></w:p>`
}

/** Where a line begins, in points from the lower left corner, and its text. Every character is as wide as high. With a `rise`
 *  it goes up by so much for each point to the right. */
export type PlacedLine = [x: number, y: number, text: string, size?: number, rise?: number]

const TEXT_SIZE = 12
const TO_UNICODE =
  '/CIDInit/ProcSet findresource begin 12 dict begin begincmap /CMapName/X def /CMapType 2 def 1 begincodespacerange <0000><FFFF> endcodespacerange 1 beginbfrange <0000><FFFF><0000> endbfrange endcmap end end'
const FONT = [
  '<</Type/Font/Subtype/Type0/BaseFont/F/Encoding/Identity-H/DescendantFonts[4 0 R]/ToUnicode 5 0 R>>',
  '<</Type/Font/Subtype/CIDFontType2/BaseFont/F/CIDSystemInfo<</Registry(Adobe)/Ordering(Identity)/Supplement 0>>/DW 1000/FontDescriptor<</Type/FontDescriptor/FontName/F/Flags 4/Ascent 880/Descent -120/CapHeight 700/ItalicAngle 0/StemV 80/FontBBox[0 -120 1000 880]>>>>',
  makeStream('', TO_UNICODE),
]

type Jpeg = { data: Buffer; width: number; height: number }

/** Each page holds any lines, look-alikes of characters included. `annotations` stand on every page, as a PDF writes them, and so
 *  does the `picture`. */
export function makeTextPdf(pages: PlacedLine[][], annotations = '', picture?: Jpeg): Buffer {
  const place = 6 + 2 * pages.length
  const sheets = pages.flatMap((lines, index) => [
    `<</Type/Page/Parent 2 0 R/Annots[${annotations}]/MediaBox[0 0 595 842]/Resources<</Font<</F 3 0 R>>/XObject<</I ${place} 0 R>>>>/Contents ${7 + 2 * index} 0 R>>`,
    makeStream('', `${lines.map(drawLine).join('\n')}${picture ? '\nq 400 0 0 500 80 100 cm /I Do Q' : ''}`),
  ])
  return makePdf([...makePageTree(pages.length, 6, 2), ...FONT, ...sheets, ...(picture ? [makePicture(picture)] : [])])
}

function makePicture({ data, width, height }: Jpeg): string {
  return makeStream(
    `/Type/XObject/Subtype/Image/Width ${width}/Height ${height}/ColorSpace/DeviceRGB/BitsPerComponent 8/Filter/DCTDecode`,
    data.toString('latin1'),
  )
}

function drawLine([x, y, text, size = TEXT_SIZE, rise = 0]: PlacedLine): string {
  const codes = Buffer.from(text, 'utf16le').swap16().toString('hex')
  return `BT /F ${size} Tf 1 ${rise} ${-rise} 1 ${x} ${y} Tm <${codes}> Tj ET`
}

/** Each page is one JPEG over the whole sheet, without any text. */
export function makeScanPdf(jpegs: Jpeg[], edge = 842): Buffer {
  const sheets = jpegs.flatMap((jpeg, index) => [
    `<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 ${edge}]/Resources<</XObject<</I ${4 + 3 * index} 0 R>>>>/Contents ${5 + 3 * index} 0 R>>`,
    makePicture(jpeg),
    makeStream('', `q 595 0 0 ${edge} 0 0 cm /I Do Q`),
  ])
  return makePdf([...makePageTree(jpegs.length, 3, 3), ...sheets])
}

function makePageTree(count: number, first: number, objectsPerPage: number): string[] {
  const pages = Array.from({ length: count }, (_, index) => `${first + objectsPerPage * index} 0 R`)
  return ['<</Type/Catalog/Pages 2 0 R>>', `<</Type/Pages/Count ${count}/Kids[${pages.join(' ')}]>>`]
}

function makeStream(entries: string, data: string): string {
  return `<<${entries}/Length ${data.length}>>\nstream\n${data}\nendstream`
}

function makePdf(objects: string[]): Buffer {
  let written = '%PDF-1.7\n'
  const places = objects.map((object, index) => {
    const place = String(written.length).padStart(10, '0')
    written += `${index + 1} 0 obj\n${object}\nendobj\n`
    return `${place} 00000 n \n`
  })
  const table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${places.join('')}`
  const end = `trailer\n<</Size ${objects.length + 1}/Root 1 0 R>>\nstartxref\n${written.length}\n%%EOF`
  return Buffer.from(written + table + end, 'latin1')
}
