// Notes in a line or two, for lists.

import { IMAGE_REFERENCE, stripMarkdown } from '../../shared/base/markdown'

/** The first line that holds text. */
export function noteFirstLine(markdown: string): string {
  return readLines(markdown)[0] ?? ''
}

/** How the text begins, as one line. */
export function notePreviewText(markdown: string): string {
  return readLines(markdown, PREVIEW_LENGTH).join(' ')
}

/** More than any list shows: a line of a hundred thousand characters would take as long to lay out as the note itself. */
const PREVIEW_LENGTH = 400

function readLines(markdown: string, length?: number): string[] {
  const beginning = markdown.replace(IMAGES, '[图片]').trimStart().slice(0, length)
  const lines = stripMarkdown(beginning).split('\n')
  return lines.map((line) => line.trim()).filter(Boolean)
}

const IMAGES = new RegExp(IMAGE_REFERENCE, 'g')
