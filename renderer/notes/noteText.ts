// Notes in a line or two, for lists.

import { IMAGE_REFERENCE, stripMarkdown } from '../../shared/base/markdown'

/** The first line that holds text. */
export function noteFirstLine(markdown: string): string {
  return readLines(markdown)[0] ?? ''
}

/** The whole text as one line. */
export function notePreviewText(markdown: string): string {
  return readLines(markdown).join(' ')
}

function readLines(markdown: string): string[] {
  const lines = stripMarkdown(markdown.replace(IMAGES, '[图片]')).split('\n')
  return lines.map((line) => line.trim()).filter(Boolean)
}

const IMAGES = new RegExp(IMAGE_REFERENCE, 'g')
