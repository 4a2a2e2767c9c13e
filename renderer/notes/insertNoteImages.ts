import type { Editor } from '@tiptap/core'
import { ATTACHMENT_PROTOCOL } from '../../shared/base/markdown'
import { NOTE_IMAGE_NODE } from '../../shared/notes/noteDocument'
import { errorMessage } from '../ui/errorMessage'
import { toast } from '../ui/toast'

const INITIAL_WIDTH = 480

/** All images that are on their way into a note of this window. */
let arrival: Promise<unknown> = Promise.resolve()

/** For whoever is about to close an editor: images take a moment, and find none then. */
export const waitForImages = () => arrival

/** Stores the images and shows them at the cursor. Without paths the user is asked for some. */
export function insertNoteImages(editor: Editor, filePaths?: string[]): void {
  arrival = Promise.all([arrival, takeIn(editor, filePaths)])
}

async function takeIn(editor: Editor, filePaths?: string[]): Promise<void> {
  // Not when they are stored, which may take long: the user goes on writing, perhaps in another field.
  editor.view.focus()
  try {
    const result = await kestrane.importNoteImages(filePaths)
    if (result.status !== 'ok') return
    const { attachments, failures } = result
    const images = attachments.map(({ id, width }) => ({
      type: NOTE_IMAGE_NODE,
      attrs: { src: ATTACHMENT_PROTOCOL + id, alt: '', width: Math.min(width || INITIAL_WIDTH, INITIAL_WIDTH) },
    }))
    // Behind what is selected, which stays.
    const { to } = editor.state.selection
    if (images.length > 0) editor.commands.insertContentAt(to, [...images, { type: 'paragraph' }])
    if (failures[0]) toast(`${failures.length} 张图片未能导入：${failures[0].message}`, { tone: 'danger' })
    else if (images.length > 0) toast(`已插入 ${images.length} 张图片`)
  } catch (error) {
    toast(errorMessage(error, '图片没有插入，请再试一次'), { tone: 'danger' })
  }
}
