// What was typed or ticked in a PDF's form fields, and what was typed over its pages. It stands beside the text of the page.

import type { PDFPageProxy } from 'pdfjs-dist/types/src/display/api'

export type PdfField = {
  text: string
  /** Its lower left corner as one reads, with the direction of its text as text items have it. */
  transform: number[]
  /** How wide the text is, and how high the field. */
  width: number
  size: number
  rise: number
}

/** What the library answers of an annotation, as far as it is read here. It has no type for it. */
type Annotation = {
  subtype?: string
  fieldType?: string
  fieldValue?: string | string[] | null
  options?: { exportValue: string; displayValue: string }[]
  contentsObj?: { str: string }
  checkBox?: boolean
  radioButton?: boolean
  exportValue?: string
  buttonValue?: string
  password?: boolean
  annotationFlags?: number
  rect: number[]
  defaultAppearanceData?: { fontSize: number }
}

export async function readPdfFields(page: PDFPageProxy): Promise<PdfField[]> {
  const annotations: Annotation[] = await page.getAnnotations()
  return annotations
    .filter(({ annotationFlags = 0, password }) => !(annotationFlags & HIDDEN) && !password)
    .flatMap((annotation) => {
      const text = readValue(annotation).trim()
      return text ? [placeField(text, annotation, page.rotate)] : []
    })
}

/** Not shown at all, or only on paper. */
const HIDDEN = 2 | 32

function readValue(annotation: Annotation): string {
  const { subtype, fieldType, fieldValue, options = [], contentsObj } = annotation
  if (subtype === 'FreeText') return contentsObj?.str ?? ''
  if (annotation.checkBox || annotation.radioButton) return isTicked(annotation) ? '☑' : '□'
  if (fieldType !== 'Tx' && fieldType !== 'Ch') return ''
  return [fieldValue ?? []]
    .flat()
    .map((value) => options.find(({ exportValue }) => exportValue === value)?.displayValue ?? value)
    .join('、')
}

function isTicked({ fieldValue, exportValue, buttonValue }: Annotation): boolean {
  return typeof fieldValue === 'string' && (fieldValue === exportValue || fieldValue === buttonValue)
}

const USUAL_SIZE = 10

/** A page that is shown turned has its fields turned too. */
function placeField(text: string, { rect, defaultAppearanceData }: Annotation, rotation: number): PdfField {
  const [left = 0, bottom = 0, right = 0, top = 0] = rect
  const isUpright = rotation % 180 === 0
  const size = defaultAppearanceData?.fontSize || USUAL_SIZE
  const room = isUpright ? right - left : top - bottom
  const isWrapped = text.length * size > room
  return {
    text: text.replace(/\s*[\r\n]+\s*/g, '\n'),
    transform: [
      Math.round(Math.cos((rotation * Math.PI) / 180)),
      Math.round(Math.sin((rotation * Math.PI) / 180)),
      0,
      0,
      rotation === 90 || rotation === 180 ? right : left,
      rotation === 180 || rotation === 270 ? top : bottom,
    ],
    // Of a wrapped text nobody knows where its last line ends.
    width: isWrapped ? 0 : text.length * size,
    size,
    rise: isUpright ? top - bottom : right - left,
  }
}
