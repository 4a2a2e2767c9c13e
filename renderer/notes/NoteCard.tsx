// One note: to be read, and to be written on in the same place.

import { ChevronDown, ChevronRight, Download, FolderPlus, Pencil, Trash2 } from 'lucide-react'
import { type RefObject, useState } from 'react'
import type { NotesExportFormat } from '../../shared/documents/exportData'
import type { Note, WholeNote } from '../../shared/notes/notes'
import { AddToFolderDialog } from '../folders/AddToFolderDialog'
import { LawRefsProvider } from '../library/LawRefText'
import { ActionMenu } from '../ui/ActionMenu'
import { IconButton, Star, smallIconButtonClass } from '../ui/Button'
import { classNames } from '../ui/classNames'
import { copyText } from '../ui/copyText'
import { isSelecting } from '../ui/isSelecting'
import { HoverActions } from '../ui/Rows'
import { toastUndo } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { NoteCaseReferences } from './cases/NoteCaseReferences'
import type { NoteChange } from './changedNotes'
import { NoteEditForm } from './editor/NoteEditForm'
import { useNoteEdit } from './editor/useNoteEdit'
import { exportNotesAnonymizedFile, exportNotesAsDocument, NOTES_EXPORT_FAILURE } from './exportNotesAsDocument'
import { NoteContentView } from './NoteContentView'
import { noteFirstLine } from './noteText'
import { formatNoteTime } from './noteTime'
import styles from './NoteCard.module.css'

type NoteCardProps = {
  note: Note
  isActive?: boolean
  isPreview?: boolean
  /** The note has a sheet to itself. */
  isLarge?: boolean
  isCollapsed?: boolean
  /** Without it the card can't be collapsed. */
  onToggleCollapsed?: () => void
  cards?: RefObject<Map<string, HTMLElement>>
  onNoteHover?: (noteId: string | null) => void
  onNoteClick?: (note: Note) => void
  onViewAllCases?: (note: Note) => void
  onChanged: NoteChange
  /** Told when writing begins and ends. */
  onEditing?: (isEditing: boolean) => void
}

export function NoteCard(props: NoteCardProps) {
  const { note, isActive, isPreview, isLarge, cards, onNoteHover, onNoteClick, onChanged, onEditing } = props
  const [opened, setOpened] = useState<WholeNote | null>(null)
  const edit = useNoteEdit(note, onChanged)
  // From the stored note: another window may have written on it since this page has read it.
  const [open] = useAction(async () => {
    const stored = await kestrane.getNote(note.id)
    edit.begin()
    setOpened(stored)
    onEditing?.(true)
  }, '笔记没有打开，请再试一次')
  function close() {
    setOpened(null)
    onEditing?.(false)
  }
  function register(card: HTMLElement) {
    cards?.current.set(note.id, card)
    return () => void cards?.current.delete(note.id)
  }
  return (
    // biome-ignore lint/a11y: the click marks the passage in the text, which the keyboard reaches there.
    <article
      ref={register}
      className={classNames(styles.note, isLarge && styles.large, onNoteClick && styles.clickable)}
      aria-current={isActive || undefined}
      data-preview={isPreview || undefined}
      data-hover
      onPointerEnter={() => onNoteHover?.(note.id)}
      onPointerLeave={() => onNoteHover?.(null)}
      onClick={() => !opened && !isSelecting() && onNoteClick?.(note)}
    >
      {opened ? <NoteEditForm note={opened} edit={edit} onClose={close} /> : <ReadView {...props} onEdit={open} />}
    </article>
  )
}

function ReadView({
  note,
  isLarge,
  isCollapsed,
  onToggleCollapsed,
  onViewAllCases,
  onChanged,
  onEdit,
}: NoteCardProps & EditProps) {
  const title = note.title.trim() || (isCollapsed && (noteFirstLine(note.content) || '（无标题）'))
  return (
    <>
      <header>
        {title && <h3 aria-level={isLarge ? 2 : undefined}>{title}</h3>}
        {isCollapsed && <time>{formatNoteTime(note.updatedAt)}</time>}
        <span className={styles.tools}>
          {onToggleCollapsed && (
            <IconButton
              icon={isCollapsed ? <ChevronRight /> : <ChevronDown />}
              isSmall
              isActive={isCollapsed}
              label={isCollapsed ? '展开' : '收起'}
              aria-label={isCollapsed ? '展开笔记' : '收起笔记'}
              onClick={(event) => {
                event.stopPropagation()
                onToggleCollapsed()
              }}
            />
          )}
          <NoteActions note={note} onChanged={onChanged} onEdit={onEdit} />
        </span>
      </header>
      {!isCollapsed && (
        <>
          <LawRefsProvider writtenOn={note.updatedAt}>
            <NoteContentView content={note.content} />
          </LawRefsProvider>
          <footer>
            {note.tags.map((tag) => (
              <span key={tag}>#{tag}</span>
            ))}
            <time>更新于 {formatNoteTime(note.updatedAt)}</time>
          </footer>
          {note.archivedLinks.length > 0 && (
            <small>
              原关联（法条已删除）：
              {note.archivedLinks.map(({ lawTitle, displayNumber }) => `${lawTitle} ${displayNumber}`).join('；')}
            </small>
          )}
          <NoteCaseReferences noteId={note.id} onViewAll={() => onViewAllCases?.(note)} />
        </>
      )}
    </>
  )
}

type EditProps = { onEdit: () => void }

function NoteActions({ note, onChanged, onEdit }: Pick<NoteCardProps, 'note' | 'onChanged'> & EditProps) {
  const [isFolderDialogOpen, setFolderDialogOpen] = useState(false)
  const reload = async () => onChanged(note.id, await kestrane.getNote(note.id))
  const [toggleStar] = useAction(async () => {
    await kestrane.toggleNoteStar(note.id)
    await reload()
  }, '星标没有改变，请再试一次')
  const [remove] = useAction(async () => {
    await kestrane.deleteNote(note.id)
    onChanged(note.id, null)
    toastUndo('笔记已移入回收站', async () => {
      await kestrane.restoreNote(note.id)
      await reload()
    })
  }, '笔记没有删除，请再试一次')
  const [copyMarkdown] = useAction(
    async () => copyText(await kestrane.exportNoteMarkdown(note.id), '已复制 Markdown 到剪贴板'),
    '没有复制成功，请再试一次',
  )
  const [exportAs] = useAction(
    (format: NotesExportFormat) => exportNotesAsDocument([note.id], format),
    NOTES_EXPORT_FAILURE,
  )
  const [exportAnonymized] = useAction(() => exportNotesAnonymizedFile([note.id], 'docx'), NOTES_EXPORT_FAILURE)
  return (
    <>
      <Star
        isSet={note.isStarred}
        isSmall
        label={note.isStarred ? '取消星标' : '设为星标'}
        onClick={(event) => {
          event.stopPropagation()
          void toggleStar()
        }}
      />
      <HoverActions onClick={(event) => event.stopPropagation()}>
        <ActionMenu
          label="导出笔记"
          icon={<Download />}
          buttonClassName={smallIconButtonClass}
          items={[
            { label: '复制 Markdown', onSelect: () => void copyMarkdown() },
            { label: '导出 Word (.docx)', onSelect: () => void exportAs('docx') },
            { label: '导出 PDF', onSelect: () => void exportAs('pdf') },
            { label: '导出 Markdown 文件', onSelect: () => void exportAs('markdown') },
            { label: '导出化名版 Word', onSelect: () => void exportAnonymized() },
          ]}
        />
        <IconButton icon={<FolderPlus />} label="加入案件夹" isSmall onClick={() => setFolderDialogOpen(true)} />
        <IconButton icon={<Pencil />} label="编辑" isSmall onClick={onEdit} />
        <IconButton icon={<Trash2 />} label="删除" isSmall onClick={() => remove()} />
        {isFolderDialogOpen && (
          <AddToFolderDialog targetType="note" targetId={note.id} onClose={() => setFolderDialogOpen(false)} />
        )}
      </HoverActions>
    </>
  )
}
