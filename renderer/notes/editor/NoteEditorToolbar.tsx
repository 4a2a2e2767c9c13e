import type { ChainedCommands, Editor } from '@tiptap/core'
import { useEditorState } from '@tiptap/react'
import {
  Bold,
  ImagePlus,
  IndentDecrease,
  IndentIncrease,
  Italic,
  List,
  ListOrdered,
  Quote,
  Strikethrough,
  Underline,
} from 'lucide-react'
import type { ReactNode } from 'react'
import { NOTE_COLORS, type NoteColor } from '../../../shared/base/markdown'
import { IconButton } from '../../ui/Button'
import { insertNoteImages } from '../insertNoteImages'
import prose from '../../ui/prose.module.css'
import styles from './NoteEditorToolbar.module.css'

const NOTE_COLOR_MEANINGS: Record<NoteColor, string> = { red: '删除', green: '新增', orange: '修改', blue: '重点' }

type Tool = {
  label: string
  icon: ReactNode
  /** The mark or block whose presence makes the button look pressed. */
  name?: string
  run: (chain: ChainedCommands) => ChainedCommands
}

const MARK_TOOLS: Tool[] = [
  { label: '加粗', icon: <Bold />, name: 'bold', run: (chain) => chain.toggleBold() },
  { label: '斜体', icon: <Italic />, name: 'italic', run: (chain) => chain.toggleItalic() },
  { label: '下划线', icon: <Underline />, name: 'underline', run: (chain) => chain.toggleUnderline() },
  { label: '删除线', icon: <Strikethrough />, name: 'strike', run: (chain) => chain.toggleStrike() },
]
const LIST_TOOLS: Tool[] = [
  { label: '无序列表', icon: <List />, name: 'bulletList', run: (chain) => chain.toggleBulletList() },
  { label: '有序列表', icon: <ListOrdered />, name: 'orderedList', run: (chain) => chain.toggleOrderedList() },
]
const INDENT_TOOLS: Tool[] = [
  { label: '缩进（Tab）', icon: <IndentIncrease />, run: (chain) => chain.sinkListItem('listItem') },
  { label: '取消缩进（⇧Tab）', icon: <IndentDecrease />, run: (chain) => chain.liftListItem('listItem') },
]
const QUOTE_TOOLS: Tool[] = [
  { label: '引用', icon: <Quote />, name: 'blockquote', run: (chain) => chain.toggleBlockquote() },
]

export function NoteEditorToolbar({ editor }: { editor: Editor }) {
  const { active, color, isInList } = useEditorState({ editor, selector: readState })
  const draw = ({ label, icon, name, run }: Tool) => (
    <IconButton
      key={label}
      icon={icon}
      label={label}
      isSmall
      isActive={name === undefined ? undefined : active.includes(name)}
      onClick={() => run(focused(editor)).run()}
    />
  )
  function toggleColor(wanted: NoteColor) {
    const chain = focused(editor)
    if (color === wanted) chain.unsetMark('noteColor').run()
    else chain.setMark('noteColor', { color: wanted }).run()
  }
  return (
    <div
      role="toolbar"
      aria-label="文字格式"
      className={styles.toolbar}
      // A press would take the focus, and the selection with it.
      onMouseDown={(event) => event.preventDefault()}
    >
      <span>{MARK_TOOLS.map(draw)}</span>
      <span>
        {LIST_TOOLS.map(draw)}
        {isInList && INDENT_TOOLS.map(draw)}
      </span>
      <span>
        {QUOTE_TOOLS.map(draw)}
        <IconButton icon={<ImagePlus />} label="插入图片" isSmall onClick={() => insertNoteImages(editor)} />
      </span>
      <span>
        {NOTE_COLORS.map((name) => (
          <button
            key={name}
            type="button"
            title={`${NOTE_COLOR_MEANINGS[name]}（文字颜色）`}
            aria-label={`${NOTE_COLOR_MEANINGS[name]}文字`}
            aria-pressed={name === color}
            className={prose[name]}
            onClick={() => toggleColor(name)}
          />
        ))}
      </span>
    </div>
  )
}

/** Now: the editor's own command does it later, when the user may have gone on to another field. */
function focused(editor: Editor): ChainedCommands {
  editor.view.focus()
  return editor.chain()
}

function readState({ editor }: { editor: Editor }) {
  const tools = [...MARK_TOOLS, ...LIST_TOOLS, ...QUOTE_TOOLS]
  return {
    active: tools.flatMap(({ name }) => (name !== undefined && editor.isActive(name) ? name : [])),
    color: NOTE_COLORS.find((color) => editor.isActive('noteColor', { color })),
    isInList: editor.isActive('listItem'),
  }
}
