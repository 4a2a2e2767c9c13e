import { IMAGE_REFERENCE, withoutFormats } from '../base/markdown'

/**
 * A note's Markdown as a model may take it for fact. Red means deleted, and may be only a mark: it goes along as such. What
 * is struck out and the images stay out, and so do all formats: 张**丽华** would pass for 张 alone, and leave so.
 */
export function noteForModel(content: string): string {
  const marked = content
    .replace(IMAGE_LINES, '')
    .replace(/~~.+?~~/g, '')
    .replace(/<c red>(.*?)<\/c>/g, (_, text: string) => (text.trim() ? `（标为删除：${text}）` : ''))
  return withoutFormats(marked)
}

const IMAGE_LINES = new RegExp(`^${IMAGE_REFERENCE}\\s*?(?:\\n|$)`, 'gm')
