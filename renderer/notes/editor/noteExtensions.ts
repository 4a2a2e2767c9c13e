// What a note can hold, and the way in for stored documents.

import { type Extensions, getSchema, Mark } from '@tiptap/core'
import { Image } from '@tiptap/extension-image'
import { Placeholder } from '@tiptap/extensions'
import StarterKit from '@tiptap/starter-kit'
import { ATTACHMENT_PROTOCOL, NOTE_COLORS } from '../../../shared/base/markdown'
import {
  isImage,
  markdownToNoteDoc,
  NOTE_IMAGE_NODE,
  type NoteDoc,
  type NoteNode,
  noteImageWidth,
  parseNoteDoc,
} from '../../../shared/notes/noteDocument'
import prose from '../../ui/prose.module.css'

const NoteColorMark = Mark.create({
  name: 'noteColor',
  addAttributes: () => ({
    color: {
      default: null,
      parseHTML: (element) => NOTE_COLORS.find((color) => color === element.dataset.noteColor) ?? null,
      renderHTML: ({ color }) => ({ 'data-note-color': color, class: prose[color] }),
    },
  }),
  parseHTML: () => [{ tag: 'span[data-note-color]' }],
  renderHTML: ({ HTMLAttributes }) => ['span', HTMLAttributes, 0],
})

/** Pictures from the web or the clipboard would be seen in the editor and nowhere else. */
const NoteImage = Image.extend({
  name: NOTE_IMAGE_NODE,
  parseHTML: () => [{ tag: `img[src^="${ATTACHMENT_PROTOCOL}"]` }],
}).configure({ resize: { enabled: true, minWidth: 40, minHeight: 20, alwaysPreserveAspectRatio: true } })

export const noteExtensions: Extensions = [StarterKit.configure({ link: false }), NoteColorMark, NoteImage]

export function placeholderExtension(placeholder: string) {
  return Placeholder.configure({ placeholder })
}

const schema = getSchema(noteExtensions)

/**
 * The document that the editor starts with. One that it doesn't know whole, written by another version, would open as an
 * empty page: then the note's Markdown is taken.
 */
export function noteEditorDoc(rich: string | null, markdown: string): NoteDoc {
  const stored = parseNoteDoc(rich)
  if (!stored) return markdownToNoteDoc(markdown)
  const doc = withPlainImages(stored)
  return isKnownDoc(doc) ? doc : markdownToNoteDoc(markdown)
}

/** Whether the editor knows all that is in it. */
export function isKnownDoc(doc: NoteDoc): boolean {
  try {
    schema.nodeFromJSON(doc).check()
    return true
  } catch {
    return false
  }
}

/** Older documents carry an image's width in its styles, which nothing should bring into a page. */
function withPlainImages(node: NoteNode): NoteNode {
  if (isImage(node)) {
    const { src, alt } = node.attrs ?? {}
    return { type: NOTE_IMAGE_NODE, attrs: { src, alt, width: noteImageWidth(node) } }
  }
  return node.content ? { ...node, content: node.content.map(withPlainImages) } : node
}
