// What the reader does with selected text and with highlights that are pressed.

import { type MouseEvent, useEffect, useRef, useState } from 'react'
import { useNavigate } from 'react-router'
import type { Article } from '../../../shared/library/laws'
import type { NoteDoc } from '../../../shared/notes/noteDocument'
import type { Highlight, WholeNote } from '../../../shared/notes/notes'
import { confirmGivingUp } from '../../base/typedTexts'
import type { NoteDraftAnchor } from '../../notes/NoteComposer'
import { addToNoteDraft, keepQuickNote, leaveQuickNote } from '../../notes/useNoteDraft'
import { copyText } from '../../ui/copyText'
import { toast, toastUndo } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import type { SelectionPart } from '../reading/ArticleReadingCard'
import { HighlightMenu, type PressedHighlight } from './HighlightMenu'
import { HIGHLIGHT_COLORS } from './highlightColors'
import { QuickNote } from './QuickNote'
import { SelectionPopover } from './SelectionPopover'
import { captureSelection, type SelectionCapture } from './selection'
import { NONE, type useReaderMarks } from './useReaderMarks'

/** The passage that a quick note is about stays marked while it is written. */
const NOTED_COLOR = '#5a8dee'

type SelectionToolsInput = {
  marks: ReturnType<typeof useReaderMarks>
  onRelate: (passage: SelectionCapture) => void
  onInterpret: (passage: SelectionCapture) => void
}

export function useSelectionTools({ marks, onRelate, onInterpret }: SelectionToolsInput) {
  const [passage, setPassage] = useState<SelectionCapture | null>(null)
  const [pressed, setPressed] = useState<PressedHighlight | null>(null)
  const [color, setColor] = useState<string>(HIGHLIGHT_COLORS[0].value)
  // Outlives the popover: who writes one quick note writes the next one too.
  const [isNoteOpen, setNoteOpen] = useState(false)

  // The words of a quick note are stored nowhere else.
  const written = useRef<NoteDoc | null>(null)
  function write(words: NoteDoc | null) {
    written.current = words
    if (passage) keepQuickNote(passage, words)
  }
  const notedId = passage?.articleId
  useEffect(() => (notedId ? () => leaveQuickNote(notedId) : undefined), [notedId])

  function close() {
    write(null)
    setPassage(null)
    setPressed(null)
  }
  /** For whatever the user does beside the popover: that leaves the words of a quick note alone. */
  function dismiss() {
    if (!written.current) close()
  }
  /** The selection is complete one moment after the release: a click on selected text first empties it. */
  function capture(article: Article, part: SelectionPart, onCaptured: () => void) {
    setTimeout(() => {
      const captured = captureSelection(article, part)
      if (!captured || written.current) return
      onCaptured()
      setPressed(null)
      setPassage(captured)
    })
  }
  const [highlight] = useAction(async (wanted: string) => {
    if (!passage) return
    const { articleId, text, startOffset } = passage
    const added = await kestrane.createHighlight({ articleId, text, startOffset, color: wanted })
    marks.replaceHighlights((old) => [added, ...old])
    // Else the first press on the new highlight counts as the end of the selection.
    getSelection()?.empty()
    dismiss()
    toast('已添加高亮，点击高亮文字可删除')
  }, '高亮没有添加，请再试一次')
  const [deleteHighlight] = useAction(async (id: string) => {
    const highlight = Object.values(marks.highlightsByArticle)
      .flat()
      .find((one) => one?.id === id)
    await kestrane.deleteHighlight(id)
    marks.replaceHighlights((old) => old.filter((one) => one.id !== id))
    close()
    if (!highlight) return
    toastUndo('高亮已删除', async () => {
      const restored = await kestrane.createHighlight(highlight)
      marks.replaceHighlights((old) => [restored, ...old])
    })
  }, '高亮没有删除，请再试一次')

  const noted = isNoteOpen ? passage : null
  return {
    passage,
    pressed,
    color,
    setColor,
    isNoteOpen,
    setNoteOpen,
    written,
    write,
    /** Takes the words of the quick note out; null when there are none. */
    takeWritten(): NoteDoc | null {
      const words = written.current
      write(null)
      return words
    },
    close,
    dismiss,
    capture,
    highlight,
    deleteHighlight,
    reloadDrafts: marks.reloadDrafts,
    relate: onRelate,
    interpret: onInterpret,
    pressHighlight(id: string, { clientX: x, clientY: y }: MouseEvent) {
      if (written.current) return
      setPassage(null)
      setPressed({ id, x, y })
    },
    highlightsOf(articleId: string): readonly Highlight[] {
      const stored = marks.highlightsByArticle[articleId] ?? NONE
      return noted?.articleId === articleId ? [...stored, toHighlight(noted)] : stored
    },
  }
}

function toHighlight({ articleId, text, startOffset }: SelectionCapture): Highlight {
  return { id: 'selection', articleId, text, startOffset, color: NOTED_COLOR, createdAt: '', updatedAt: '' }
}

type SelectionToolsProps = {
  tools: ReturnType<typeof useSelectionTools>
  onNoteSaved: (note: WholeNote) => void
  /** A quick note that grows goes on in the notes tab. */
  onComposeNote: (anchor: NoteDraftAnchor) => void
}

export function SelectionTools({ tools, onNoteSaved, onComposeNote }: SelectionToolsProps) {
  const navigate = useNavigate()
  const { passage, pressed, color, setColor, isNoteOpen, setNoteOpen, close } = tools
  if (pressed) {
    return <HighlightMenu pressed={pressed} onClose={close} onDelete={() => void tools.deleteHighlight(pressed.id)} />
  }
  if (!passage) return null
  function leaveNote() {
    setNoteOpen(false)
    close()
  }
  const { articleId, displayNumber, text, startOffset } = passage
  const anchor = { articleId, displayNumber, text, startOffset }
  /** What leads away from the quick note leaves its words in the draft of a whole one. */
  function handOver() {
    const words = tools.takeWritten()
    if (!words) return
    void addToNoteDraft(anchor, words)
    onComposeNote(anchor)
  }
  async function giveUp() {
    if (tools.written.current && !(await confirmGivingUp())) return
    tools.takeWritten()
    setNoteOpen(false)
  }
  async function copy(text: string) {
    await copyText(text, '已复制到剪贴板')
    tools.dismiss()
  }
  return (
    <SelectionPopover
      key={`${passage.articleId} ${passage.startOffset} ${passage.text}`}
      capture={passage}
      color={color}
      onColorChange={setColor}
      onClose={() => {
        const words = tools.takeWritten()
        if (words) {
          void addToNoteDraft(anchor, words).then(tools.reloadDrafts)
          toast(`没写完的笔记留在${displayNumber}下面，可以接着写`)
        }
        close()
      }}
      onPressBeside={tools.dismiss}
      onCopy={() => void copy(passage.text)}
      onHighlight={(wanted) => void tools.highlight(wanted)}
      onInterpret={() => {
        handOver()
        tools.interpret(passage)
        leaveNote()
      }}
      onSearch={() => {
        handOver()
        void navigate(`/search?q=${encodeURIComponent(passage.text)}&type=all`)
      }}
      onRelate={() => {
        handOver()
        tools.relate(passage)
        close()
      }}
      isNoteOpen={isNoteOpen}
      onToggleNote={() => setNoteOpen(!isNoteOpen)}
    >
      <QuickNote
        passage={passage}
        written={tools.written}
        onWrite={tools.write}
        onSaved={(note) => {
          leaveNote()
          onNoteSaved(note)
        }}
        onCancel={() => void giveUp()}
        onExpand={() => {
          onComposeNote(anchor)
          handOver()
          leaveNote()
        }}
      />
    </SelectionPopover>
  )
}
