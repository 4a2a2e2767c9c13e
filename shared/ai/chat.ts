// What one model call consists of, for the main process and the pages alike.

export type TextPart = { type: 'text'; text: string }
/** The image as a data URL. Only text is masked, so an image goes out as it is. */
export type ImagePart = { type: 'image_url'; image_url: { url: string } }
export type ChatContent = string | (TextPart | ImagePart)[]

export type ChatMessage = { role: 'system' | 'user' | 'assistant'; content: ChatContent }
