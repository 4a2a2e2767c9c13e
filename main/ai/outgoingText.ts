import type { ChatMessage } from '../../shared/ai/chat'

/** All text that a model is to read. An image counts as an empty text. */
export function outgoingText(messages: ChatMessage[]): string {
  return messages.map(({ content }) => (typeof content === 'string' ? content : joinParts(content))).join('\n')
}

export function hasImage(messages: ChatMessage[]): boolean {
  return messages.some(({ content }) => typeof content !== 'string' && content.some(({ type }) => type === 'image_url'))
}

function joinParts(parts: Exclude<ChatMessage['content'], string>): string {
  return parts.map((part) => (part.type === 'text' ? part.text : '')).join('\n')
}
