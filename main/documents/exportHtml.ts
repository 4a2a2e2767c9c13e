// Laws, notes and case folders as pages to be printed. A page holds all that it shows, its images too.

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
import { escapeXml } from './xml'

export function lawToHtml({ law, items }: LawExportData): string {
  return pageHtml(makeTitle(law.title, lawMetaLine(law)) + items.map(makeLawItem).join('\n'))
}

/** The notes follow one another, with a rule between. */
export function notesToHtml(items: NotesExportItem[], resolveImage?: ImageResolver): string {
  return makeNotesPage(() => items.map((item) => makeNote(item, resolveImage)).join('<hr>'))
}

export function folderToHtml({ folder, articles, notes }: FolderExportData, resolveImage?: ImageResolver): string {
  return makeNotesPage(() =>
    [
      makeTitle(folder.name, folder.description),
      articles.length > 0 ? '<h2>一、相关法条</h2>' : '',
      ...articles.flatMap((article) => [
        makeArticleHeading(articleHeading(article)),
        ...splitLines(article.text).map(makeContinuation),
      ]),
      notes.length > 0 ? '<h2>二、研究笔记</h2>' : '',
      ...notes.flatMap(({ note, linkedArticles }) => [
        `<h3 class="note-title">${escapeXml(noteTitle(note))}</h3>`,
        makeNoteMeta(linkedArticlesLine(linkedArticles)),
        markdownToHtmlString(note.content, resolveImage),
      ]),
    ].join(''),
  )
}

/** The printed page around any content. Its title is that of the document. */
export function pageHtml(content: string): string {
  const title = /<h1[^>]*>([^<]*)/.exec(content)?.[1] ?? ''
  return `<!doctype html>
<html lang="zh-CN"><head><meta charset="utf-8"><title>${title}</title><style>${PRINT_STYLE}</style></head>
<body>${content}</body></html>`
}

export function caseReferencesToHtml(references: CaseReference[] = []): string {
  if (references.length === 0) return ''
  const parts = references
    .map(caseReferenceLines)
    .map(({ heading, body }) => makeArticleHeading(heading) + body.map(makeNoteMeta).join(''))
  return `<h3 class="note-title">关联案例（${references.length}）</h3>${parts.join('')}`
}

/** The body of a note. */
export function markdownToHtmlString(markdown: string, resolveImage?: ImageResolver): string {
  return parseMarkdown(markdown)
    .map((block) => makeBlock(block, resolveImage))
    .join('')
}

export function spansToHtml(spans: MarkdownSpan[]): string {
  return spans.map(spanToHtml).join('')
}

/** Some 1,200 large images make a text longer than Node can hold. */
function makeNotesPage(makeContent: () => string): string {
  try {
    return pageHtml(makeContent())
  } catch (error) {
    if (!(error instanceof RangeError)) throw error
    throw new Error('图片太多，一份 PDF 装不下，笔记本身没有变化。请分几次导出，或改为导出 Word。', { cause: error })
  }
}

function makeTitle(title: string, subtitle: string): string {
  return `<h1>${escapeXml(title)}</h1>${subtitle && `<p class="meta">${escapeXml(subtitle)}</p>`}`
}

function makeLawItem(item: LawExportItem): string {
  if (item.kind === 'section') {
    const level = Math.min(Math.max(item.level, 1), 4) + 1
    return `<h${level}>${escapeXml(item.title)}</h${level}>`
  }
  const [first = '', ...others] = splitLines(item.text)
  const start = `<strong>${escapeXml(item.displayNumber)}</strong>\u3000${escapeXml(first)}`
  return `<p class="article">${start}</p>${others.map(makeContinuation).join('')}`
}

function makeArticleHeading(text: string): string {
  return `<p class="article heading"><strong>${escapeXml(text)}</strong></p>`
}

function makeContinuation(line: string): string {
  return `<p class="cont">${escapeXml(line)}</p>`
}

function makeNote({ note, linkedArticles, caseReferences }: NotesExportItem, resolveImage?: ImageResolver): string {
  return [
    `<h1 class="note-title">${escapeXml(noteTitle(note))}</h1>`,
    makeNoteMeta(noteMetaLine(note)),
    makeNoteMeta(linkedArticlesLine(linkedArticles)),
    note.anchorText ? `<blockquote>${escapeXml(note.anchorText)}</blockquote>` : '',
    markdownToHtmlString(note.content, resolveImage),
    caseReferencesToHtml(caseReferences),
  ].join('')
}

function makeNoteMeta(text: string): string {
  return text && `<p class="note-meta">${escapeXml(text)}</p>`
}

function makeBlock(block: NoteBlock, resolveImage?: ImageResolver): string {
  switch (block.kind) {
    case 'bullet':
      return `<ul${indent(block)}>${makeItems(block.items)}</ul>`
    case 'ordered':
      return `<ol start="${block.start}"${indent(block, block.start + block.items.length - 1)}>${makeItems(block.items)}</ol>`
    case 'quote':
      return `<blockquote>${spansToHtml(block.spans)}</blockquote>`
    case 'image':
      return makeImage(block, resolveImage)
    case 'paragraph':
      return `<p${isBoldLine(block.spans) ? ' class="heading"' : ''}>${spansToHtml(block.spans)}</p>`
  }
}

/** The paper would cut off a long number that reaches into its margin. */
function indent({ level = 0 }: { level?: number }, lastNumber = 0): string {
  const margin = level * 1.8 + Math.max(String(lastNumber).length - 2, 0) * 0.6
  return margin ? ` style="margin-left: ${margin}em"` : ''
}

function makeItems(items: MarkdownSpan[][]): string {
  return items.map((spans) => `<li>${spansToHtml(spans)}</li>`).join('')
}

function makeImage({ attachmentId, alt }: NoteBlock & { kind: 'image' }, resolveImage?: ImageResolver): string {
  const image = resolveImage?.(attachmentId)
  if (!image) return `<p><em>${escapeXml(imagePlaceholder(alt))}</em></p>`
  const caption = alt.trim() && `<div class="image-caption">${escapeXml(alt)}</div>`
  const data = Buffer.from(image.data).toString('base64')
  return `<figure><img src="data:${escapeXml(image.mime)};base64,${data}">${caption}</figure>`
}

/** A web address. It may be broken anywhere: else the words before it would be stretched over a whole line. */
const LONG_WORD = /[!-~]{30,}/g

function spanToHtml({ text, bold, italic, strike, underline, color }: MarkdownSpan): string {
  let html = escapeXml(text).replace(LONG_WORD, '<span class="address">$&</span>')
  if (bold) html = `<strong>${html}</strong>`
  if (italic) html = `<em>${html}</em>`
  if (strike) html = `<s>${html}</s>`
  if (underline) html = `<u>${html}</u>`
  return color ? `<span style="color:#${NOTE_COLOR_HEX[color]}">${html}</span>` : html
}

const PRINT_STYLE = `
body { margin: 0; color: #1a1a1a; font: 12pt/1.9 "Songti SC", "Noto Serif CJK SC", "SimSun", serif; }
h1 { margin: 0 0 6pt; font-size: 20pt; text-align: center; }
h2, h3, h4, h5 { margin: 14pt 0 6pt; text-align: center; }
h2 { font-size: 15pt; }
h3 { font-size: 14pt; }
h4 { font-size: 13pt; }
h5 { font-size: 12.5pt; }
h1, h2, h3, h4, h5 { line-height: 1.5; }
h1, h2, h3, h4, h5, .heading { break-after: avoid; }
p { margin: 0 0 6pt; text-align: justify; }
/* Line breaks and blanks to fill in stay as they were typed. */
p, li, blockquote { white-space: pre-wrap; }
p:empty { height: 1lh; }
.address { word-break: break-all; }
.meta { margin-bottom: 18pt; color: #666; font-size: 10pt; text-align: center; }
.note-title { margin-top: 0; font-size: 16pt; text-align: left; }
.note-meta { margin-bottom: 10pt; color: #666; font-size: 10pt; }
.article { margin-top: 6pt; text-indent: 2em; }
.cont { text-indent: 2em; }
blockquote { margin: 6pt 0 10pt; padding: 2pt 12pt; border-left: 3px solid #bbb; color: #444; }
ul, ol { margin: 0 0 6pt; padding-left: 1.8em; }
li { margin-bottom: 2pt; }
hr { margin: 18pt 0; border: 0; border-top: 1px solid #ddd; }
figure { margin: 12px 0; break-inside: avoid; }
/* No higher than a page with its description: what crosses the edge of the paper is cut in two. */
img { display: block; max-width: 100%; max-height: 240mm; }
.image-caption { margin-top: 4px; color: #666; font-size: 12px; }
`
