// Laws, notes and case folders as Word files. Sizes of letters are in half points, distances in twentieths of a point,
// images in pixels.

import {
  AlignmentType,
  CarriageReturn,
  Document,
  Footer,
  HeadingLevel,
  type ICommentOptions,
  ImageRun,
  type IParagraphOptions,
  type IRunOptions,
  LineRuleType,
  Packer,
  PageBreak,
  PageNumber,
  Paragraph,
  TextRun,
} from 'docx'
import { type MarkdownSpan, type NoteBlock, parseMarkdown } from '../../shared/base/markdown'
import type {
  FolderExportData,
  ImageResolver,
  LawExportData,
  LawExportItem,
  NotesExportItem,
} from '../../shared/documents/exportData'
import { type CaseReference, noteTitle } from '../../shared/notes/notes'
import {
  articleHeading,
  caseReferenceLines,
  imagePlaceholder,
  isBoldLine,
  lawMetaLine,
  linkedArticlesLine,
  NOTE_COLOR_HEX,
  noteMetaLine,
  splitLines,
} from './exportText'
import { dropForbidden } from './runText'

export function lawToDocxBuffer({ law, items }: LawExportData): Promise<Buffer> {
  return packDocument(law.title, [...makeTitle(law.title, lawMetaLine(law)), ...items.flatMap(makeLawItem)])
}

/** Each note begins on a new page. */
export function notesToDocxBuffer(items: NotesExportItem[], resolveImage?: ImageResolver): Promise<Buffer> {
  const paragraphs = items.flatMap((item, index) => {
    const note = makeNote(item, resolveImage)
    return index === 0 ? note : [new Paragraph({ children: [new PageBreak()] }), ...note]
  })
  return packDocument(items[0] ? noteTitle(items[0].note) : '', paragraphs)
}

export function folderToDocxBuffer(
  { folder, articles, notes }: FolderExportData,
  resolveImage?: ImageResolver,
): Promise<Buffer> {
  return packDocument(folder.name, [
    ...makeTitle(folder.name, folder.description),
    ...(articles.length > 0 ? [makeLine('一、相关法条', {}, { heading: HeadingLevel.HEADING_1 })] : []),
    ...articles.flatMap((article) => [
      makeLine(articleHeading(article), { bold: true }, { spacing: { before: 160 }, keepNext: true }),
      ...splitLines(article.text).map((line) => makeLine(line, {}, { indent: FIRST_LINE_INDENT })),
    ]),
    ...(notes.length > 0 ? [makeLine('二、研究笔记', {}, { heading: HeadingLevel.HEADING_1 })] : []),
    ...notes.flatMap(({ note, linkedArticles }) => [
      makeLine(noteTitle(note), {}, { heading: HeadingLevel.HEADING_2 }),
      ...makeLinkedArticles(linkedArticles, 120),
      ...markdownToDocxParagraphs(note.content, resolveImage),
    ]),
  ])
}

/** The body of a note. */
export function markdownToDocxParagraphs(markdown: string, resolveImage?: ImageResolver): Paragraph[] {
  return parseMarkdown(markdown).flatMap((block) => makeBlock(block, resolveImage))
}

export function spansToRuns(spans: MarkdownSpan[]): TextRun[] {
  return spans.map(({ text, bold, italic, underline, strike, color }) =>
    makeRun(text, {
      ...(bold && { bold }),
      ...(italic && { italics: true }),
      ...(underline && { underline: {} }),
      ...(strike && { strike }),
      ...(color && { color: NOTE_COLOR_HEX[color] }),
    }),
  )
}

export function headingForLevel(level: number): (typeof HeadingLevel)[keyof typeof HeadingLevel] {
  return SECTION_HEADINGS[level - 1] ?? HeadingLevel.HEADING_4
}

/** Never enlarged. Word cuts off what is higher than the page. */
export function fitToPage(width: number, height: number): { width: number; height: number } {
  const scale = Math.min(1, MAX_IMAGE_WIDTH / width, MAX_IMAGE_HEIGHT / height)
  return { width: Math.round(width * scale), height: Math.round(height * scale) }
}

const SECTION_HEADINGS = [HeadingLevel.HEADING_1, HeadingLevel.HEADING_2, HeadingLevel.HEADING_3]
const MAX_IMAGE_WIDTH = 600
/** Leaves room for a line of description. */
const MAX_IMAGE_HEIGHT = 860

export const GREY = '666666'
const QUOTE_GREY = '555555'
/** Two characters. */
const FIRST_LINE_INDENT = { firstLine: 480 }

type Line = Omit<IParagraphOptions, 'children'>

function makeTitle(title: string, subtitle: string): Paragraph[] {
  const heading = makeLine(title, {}, { heading: HeadingLevel.TITLE })
  if (!subtitle) return [heading]
  const line = { spacing: { after: 240 }, alignment: AlignmentType.CENTER }
  return [heading, makeLine(subtitle, { color: GREY, size: 20 }, line)]
}

function makeLawItem(item: LawExportItem): Paragraph[] {
  if (item.kind === 'section') {
    return [makeLine(item.title, {}, { heading: headingForLevel(item.level), alignment: AlignmentType.CENTER })]
  }
  const [first = '', ...others] = splitLines(item.text)
  return [
    new Paragraph({
      spacing: { before: 120 },
      indent: FIRST_LINE_INDENT,
      children: [makeRun(`${item.displayNumber}\u3000`, { bold: true }), makeRun(first)],
    }),
    ...others.map((line) => makeLine(line, {}, { indent: FIRST_LINE_INDENT })),
  ]
}

function makeNote({ note, linkedArticles, caseReferences }: NotesExportItem, resolveImage?: ImageResolver) {
  return [
    makeLine(noteTitle(note), {}, { heading: HeadingLevel.HEADING_1 }),
    makeLine(noteMetaLine(note), { color: GREY, size: 18 }, { spacing: { after: 160 } }),
    ...makeLinkedArticles(linkedArticles, 160),
    ...makeCaseReferences(caseReferences),
    ...(note.anchorText ? [makeQuote([makeRun(note.anchorText, QUOTED)], 160)] : []),
    ...markdownToDocxParagraphs(note.content, resolveImage),
  ]
}

function makeLinkedArticles(articles: NotesExportItem['linkedArticles'], after: number): Paragraph[] {
  const text = linkedArticlesLine(articles)
  return text ? [makeLine(text, { color: '444444', size: 20 }, { spacing: { after } })] : []
}

function makeCaseReferences(references: CaseReference[]): Paragraph[] {
  if (references.length === 0) return []
  return [
    makeLine(`关联案例（${references.length}）`, { bold: true, size: 20 }, { spacing: { after: 80 } }),
    ...references
      .map(caseReferenceLines)
      .flatMap(({ heading, body }) => [
        makeLine(heading, { size: 20 }, { spacing: { after: 40 }, keepNext: true }),
        ...body.map((line) => makeLine(line, { color: GREY, size: 18 }, { spacing: { after: 40 } })),
      ]),
    new Paragraph({ spacing: { after: 120 } }),
  ]
}

function makeBlock(block: NoteBlock, resolveImage?: ImageResolver): Paragraph[] {
  switch (block.kind) {
    case 'bullet':
      return block.items.map((item) => makeListItem('• ', item, block.level))
    case 'ordered':
      return block.items.map((item, index) => makeListItem(`${block.start + index}. `, item, block.level))
    case 'quote':
      return [
        makeQuote(
          block.spans.map(({ text, bold }) => makeRun(text, { ...QUOTED, ...(bold && { bold }) })),
          80,
        ),
      ]
    case 'image':
      return makeImage(block, resolveImage)
    case 'paragraph':
      return [
        new Paragraph({
          spacing: { after: 80 },
          keepNext: isBoldLine(block.spans),
          children: spansToRuns(block.spans),
        }),
      ]
  }
}

function makeListItem(marker: string, spans: MarkdownSpan[], level = 0): Paragraph {
  return new Paragraph({
    indent: { left: 240 + 420 * level },
    spacing: { after: 60 },
    children: [makeRun(marker), ...spansToRuns(spans)],
  })
}

const QUOTED = { italics: true, color: QUOTE_GREY }

function makeQuote(children: TextRun[], after: number): Paragraph {
  return new Paragraph({ indent: { left: 360 }, spacing: { after }, children })
}

function makeImage({ attachmentId, alt }: NoteBlock & { kind: 'image' }, resolveImage?: ImageResolver): Paragraph[] {
  const image = resolveImage?.(attachmentId)
  if (!image) return [makeLine(imagePlaceholder(alt), { italics: true }, { spacing: { after: 80 } })]
  const picture = new ImageRun({
    type: image.mime === 'image/png' ? 'png' : 'jpg',
    data: image.data,
    transformation: fitToPage(image.width, image.height),
    altText: { name: dropForbidden(alt), description: dropForbidden(alt) },
  })
  const hasCaption = alt.trim() !== ''
  return [
    // The body's line spacing would add half the picture's height above it.
    new Paragraph({
      spacing: { after: 120, line: 240, lineRule: LineRuleType.AUTO },
      keepNext: hasCaption,
      children: [picture],
    }),
    ...(hasCaption ? [makeLine(alt, { italics: true, size: 18 }, { spacing: { after: 120 } })] : []),
  ]
}

/** A paragraph of one run. */
export function makeLine(text: string, format: IRunOptions = {}, line: Line = {}): Paragraph {
  return new Paragraph({ ...line, children: [makeRun(text, format)] })
}

/** Text within a paragraph. Its own line breaks stay. */
export function makeRun(text: string, format: IRunOptions = {}): TextRun {
  return new TextRun(runOptions(text, format))
}

/** The same for runs of other kinds, such as tracked changes. */
export function runOptions(text: string, format: IRunOptions = {}): IRunOptions {
  const lines = dropForbidden(text).split(/\r?\n/)
  const children = lines.flatMap((line, index) => (index === 0 ? [line] : [new CarriageReturn(), line]))
  // Without the hint Word sets quotation marks, dashes and dots in the Latin font.
  return { ...format, font: { hint: 'eastAsia' }, children }
}

/** In the middle of the foot of each page. */
export function makePageNumber(format: IRunOptions = { size: 18 }): Footer {
  const number = new TextRun({ ...format, children: [PageNumber.CURRENT] })
  return new Footer({ children: [new Paragraph({ alignment: AlignmentType.CENTER, children: [number] })] })
}

export async function packDocument(
  title: string,
  children: Paragraph[],
  comments: ICommentOptions[] = [],
): Promise<Buffer> {
  const heading = (size: number) => ({
    run: { size, bold: true, color: '000000' },
    paragraph: { spacing: { before: 240, after: 120 }, keepNext: true },
  })
  const document = new Document({
    title: dropForbidden(title),
    creator: 'Kestrane',
    lastModifiedBy: 'Kestrane',
    styles: {
      default: {
        document: {
          run: {
            font: { ascii: 'Times New Roman', hAnsi: 'Times New Roman', cs: 'Times New Roman', eastAsia: 'SimSun' },
            size: 24,
            language: { value: 'en-US', eastAsia: 'zh-CN' },
          },
          paragraph: { spacing: { line: 360, lineRule: LineRuleType.AUTO }, alignment: AlignmentType.JUSTIFIED },
        },
        title: {
          run: { size: 36, bold: true, color: '000000' },
          paragraph: { spacing: { after: 160 }, alignment: AlignmentType.CENTER },
        },
        heading1: heading(30),
        heading2: heading(28),
        heading3: heading(26),
        heading4: heading(24),
      },
    },
    // A line that ends in a break would be stretched to the margin.
    compatibility: { doNotExpandShiftReturn: true },
    ...(comments.length && { comments: { children: comments } }),
    sections: [{ children, footers: { default: makePageNumber() } }],
  })
  return Packer.toBuffer(document)
}
