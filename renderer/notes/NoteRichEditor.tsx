// Where notes are written. The host gets the document after every change and decides when it is stored.

import type { Editor } from '@tiptap/core'
import { EditorContent, useEditor } from '@tiptap/react'
import { type DragEvent, useEffect, useRef, useState } from 'react'
import { markdownToNoteDoc, type NoteDoc } from '../../shared/notes/noteDocument'
import { IMAGE_EXTENSIONS } from '../../shared/notes/notes'
import { droppedPaths } from '../base/fileDrops'
import { classNames } from '../ui/classNames'
import { insertNoteImages } from './editor/insertNoteImages'
import { NoteEditorToolbar } from './editor/NoteEditorToolbar'
import { noteExtensions, placeholderExtension } from './editor/noteExtensions'
import { writeTablesAsLines } from './editor/pastedTables'
import prose from '../ui/prose.module.css'
import textStyles from './NoteContentView.module.css'
import styles from './NoteRichEditor.module.css'

type NoteRichEditorProps = {
  /** Read once: a host that shows another note draws another editor. */
  initialDoc?: NoteDoc
  /** A text that came from elsewhere takes the place of what is shown, and counts as nothing typed. */
  newerDoc?: NoteDoc
  /** Shown while the editor is empty. */
  placeholder?: string
  /** For a note that has the panel or sheet to itself. */
  isTall?: boolean
  onChange: (doc: NoteDoc) => void
}

const EMPTY_DOC = markdownToNoteDoc('')

export function NoteRichEditor(props: NoteRichEditorProps) {
  const { initialDoc = EMPTY_DOC, newerDoc, placeholder = '', isTall, onChange } = props
  // A lock ends the editor, and after it another one goes on.
  const [written, setWritten] = useState(initialDoc)
  const editor = useEditor({
    extensions: [...noteExtensions, placeholderExtension(placeholder)],
    content: written,
    // The title and the tools stay in sight: a long note doesn't scroll to its end before anybody types there.
    onCreate: ({ editor: created }) => created.commands.focus('end', { scrollIntoView: false }),
    // 100 * 4 * 15% stays what it is.
    enableInputRules: false,
    enablePasteRules: false,
    editorProps: {
      attributes: {
        class: classNames(prose.prose, textStyles.content, styles.text, isTall && styles.tall),
        role: 'textbox',
        'aria-multiline': 'true',
        'aria-label': '笔记内容',
      },
      transformPastedHTML: writeTablesAsLines,
    },
    onUpdate(event: { editor: Editor }) {
      const doc = event.editor.getJSON() as NoteDoc
      setWritten(doc)
      onChange(doc)
    },
  })

  // Once: after a lock effects run again, and the user may have written on it.
  const shownDoc = useRef(newerDoc)
  useEffect(() => {
    if (!newerDoc || shownDoc.current === newerDoc) return
    shownDoc.current = newerDoc
    setWritten(newerDoc)
    editor.commands.setContent(newerDoc, { emitUpdate: false })
  }, [editor, newerDoc])

  /** Before the editor sees the drop: it would take a picture for a link to a file. */
  function takeImages(event: DragEvent) {
    const paths = droppedPaths(event).filter(isImagePath)
    if (paths.length === 0) return
    event.preventDefault()
    void insertNoteImages(editor, paths)
  }
  return (
    <div className={styles.editor} onDropCapture={takeImages}>
      <NoteEditorToolbar editor={editor} />
      <EditorContent editor={editor} />
    </div>
  )
}

function isImagePath(path: string): boolean {
  return IMAGE_EXTENSIONS.some((extension) => path.toLowerCase().endsWith(extension))
}
