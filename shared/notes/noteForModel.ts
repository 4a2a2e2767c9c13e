import { IMAGE_REFERENCE, readEscapes } from '../base/markdown'

/**
 * A note's Markdown as a model may take it for fact. Red means deleted, and may be only a mark: it goes along as such. What
 * is struck out, the tags and the images stay out.
 */
export function noteForModel(content: string): string {
  const marked = content
    .replace(IMAGE_LINES, '')
    .replace(/~~.+?~~/g, '')
    .replace(/<\/?u>/g, '')
    .replace(/<c red>(.*?)<\/c>/g, (_, text: string) => (text.trim() ? `（标为删除：${text}）` : ''))
    .replace(/<c [a-z]+>|<\/c>/g, '')
  return readEscapes(marked)
}

const IMAGE_LINES = new RegExp(`^${IMAGE_REFERENCE}\\s*?(?:\\n|$)`, 'gm')
