// Where notes are written. The host gets the document after every change and decides when it is stored.

import type { Editor } from '@tiptap/core'
import type { EditorState } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import { EditorContent, useEditor } from '@tiptap/react'
import { type DragEvent, type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { ATTACHMENT_PROTOCOL } from '../../shared/base/markdown'
import { markdownToNoteDoc, type NoteDoc } from '../../shared/notes/noteDocument'
import { noteDocToMarkdown } from '../../shared/notes/noteMarkdown'
import { IMAGE_EXTENSIONS } from '../../shared/notes/notes'
import { droppedPaths } from '../base/fileDrops'
import { classNames } from '../ui/classNames'
import { toast } from '../ui/toast'
import { NoteEditorToolbar } from './editor/NoteEditorToolbar'
import { isKnownDoc, noteExtensions, placeholderExtension } from './editor/noteExtensions'
import { cleanPastedHtml } from './editor/pastedHtml'
import { insertNoteImages } from './insertNoteImages'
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
  const { newerDoc, onChange } = props
  const [fixedOptions] = useState(() => makeFixedOptions(props))
  const editor = useEditor({
    ...fixedOptions,
    onUpdate: (event: { editor: Editor }) => onChange(event.editor.getJSON() as NoteDoc),
  })
  const box = useRef<HTMLDivElement>(null)
  useCursor(editor, box)

  // Once: after a lock effects run again, and the user may have written on it.
  const shownDoc = useRef(newerDoc)
  useEffect(() => {
    if (!newerDoc || shownDoc.current === newerDoc) return
    shownDoc.current = newerDoc
    showDoc(editor, newerDoc)
  }, [editor, newerDoc])

  /** Before the editor sees the drop: it would take a picture for a link to a file. */
  function takeImages(event: DragEvent) {
    const paths = droppedPaths(event).filter(isImagePath)
    if (paths.length === 0) return
    event.preventDefault()
    insertNoteImages(editor, paths)
  }
  return (
    <div ref={box} tabIndex={-1} className={styles.editor} onDropCapture={takeImages}>
      <NoteEditorToolbar editor={editor} />
      <EditorContent editor={editor} />
    </div>
  )
}

/** Not anew with each letter: the editor takes over every option that is another object than before. */
function makeFixedOptions({ initialDoc = EMPTY_DOC, placeholder = '', isTall }: NoteRichEditorProps) {
  return {
    extensions: [...noteExtensions, placeholderExtension(placeholder)],
    content: isKnownDoc(initialDoc) ? initialDoc : markdownToNoteDoc(noteDocToMarkdown(initialDoc)),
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
      transformPastedHTML: cleanPastedHtml,
      handlePaste(_: EditorView, { clipboardData }: ClipboardEvent) {
        if (clipboardData && hasPictures(clipboardData)) toast(PICTURES_LEFT_OUT)
      },
      // An undo in the title must stay there: the browser would take back what was last written here.
      handleDOMEvents: {
        beforeinput(view: EditorView, event: InputEvent) {
          if (event.inputType.startsWith('history') && !view.hasFocus()) event.preventDefault()
        },
      },
    },
  }
}

/**
 * Writing begins at the text's end. The focus moves while the editor is drawn: a moment later the user may be in the title,
 * and the rest of it would land in the text. A lock ends the editor, and the next one goes on where it was.
 */
function useCursor(editor: Editor, box: RefObject<HTMLElement | null>): void {
  const last = useRef<EditorState>(null)
  useLayoutEffect(() => {
    // After a lock the next one isn't there yet.
    if (!editor || editor.isDestroyed) return
    if (last.current) {
      const { doc, selection } = last.current
      const chain = editor.chain().setMeta('addToHistory', false)
      chain.setContent(doc.toJSON(), { emitUpdate: false }).setTextSelection(selection).run()
    } else {
      editor.commands.setTextSelection(editor.state.doc.content.size)
    }
    // The title and the tools stay in sight: this doesn't scroll to the end of a long note.
    if (!last.current || box.current?.contains(document.activeElement)) editor.view.focus()
    return () => {
      last.current = editor.state
    }
  }, [editor, box])
}

/** Changes only what differs: the cursor stays in its sentence. */
function showDoc({ state, schema, view }: Editor, doc: NoteDoc): void {
  const next = schema.nodeFromJSON(doc)
  const start = state.doc.content.findDiffStart(next.content)
  const end = state.doc.content.findDiffEnd(next.content)
  if (start === null || !end) return
  // Where a letter stands twice, the end is found before the start.
  const overlap = Math.max(0, start - Math.min(end.a, end.b))
  const change = state.tr.replace(start, end.a + overlap, next.slice(start, end.b + overlap))
  view.dispatch(change.setMeta('preventUpdate', true).setMeta('addToHistory', false))
}

const PICTURES_LEFT_OUT = '粘贴的内容里有图片，没有带进来。把图片存成文件，再拖进笔记或点「插入图片」。'

/** Those of a note come along. */
function hasPictures(pasted: DataTransfer): boolean {
  const isImage = ({ type }: File) => type.startsWith('image/')
  const html = new DOMParser().parseFromString(pasted.getData('text/html'), 'text/html')
  const images = [...html.querySelectorAll('img')]
  return images.some(({ src }) => !src.startsWith(ATTACHMENT_PROTOCOL)) || [...pasted.files].some(isImage)
}

function isImagePath(path: string): boolean {
  return IMAGE_EXTENSIONS.some((extension) => path.toLowerCase().endsWith(extension))
}
