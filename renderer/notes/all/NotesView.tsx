import { useMemo, useState } from 'react'
import type { Note } from '../../../shared/notes/notes'
import { Hint } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Chip, Chips } from '../../ui/Chips'
import { EmptyState } from '../../ui/EmptyState'
import { QuietSelect, SearchField } from '../../ui/fields'
import { LoadingScreen } from '../../ui/LoadingScreen'
import { LongList } from '../../ui/LongList'
import { Pane, Panes } from '../../ui/Panes'
import { Sheet } from '../../ui/Sheet'
import { Toolbar } from '../../ui/Toolbar'
import { formatCount } from '../../ui/text'
import { useSettled } from '../../ui/useSettled'
import { useStableActions } from '../../ui/useStableActions'
import type { NoteChange } from '../changedNotes'
import { ImportExportMenu } from './ImportExportMenu'
import { NoteListEntry } from './NoteListEntry'
import { filterNotes, type NoteFilter } from './noteFilter'
import { ShownNote } from './ShownNote'
import { useArticleLabels } from './useArticleLabels'
import { useNotesWithText } from './useNotesWithText'

type NotesViewProps = {
  notes: readonly Note[]
  /** The one that is asked for, whatever the filter says. */
  focusedId: string | null
  /** The one that was written here last. */
  composedId: string | null
  tags: [tag: string, count: number][]
  filter: NoteFilter
  onFilter: (filter: NoteFilter) => void
  /** What an import is doing. */
  busyText: string | null
  /** Further notes are on their way. */
  isReading: boolean
  onCompose: () => void
  onChanged: NoteChange
  onImportDocuments: () => void
}

const SCOPES = { all: '全部', linked: '关联法条', standalone: '独立笔记' }
const SORTS = { updated: '最近更新', created: '最近创建', oldest: '最早创建', title: '标题' }

export function NotesView(props: NotesViewProps) {
  const { notes, focusedId, composedId, tags, filter, onFilter, busyText, isReading } = props
  const { onCompose, onChanged, onImportDocuments } = props
  const found = useNotesWithText(useSettled(filter.text).trim())
  const { scope, sort, isStarred } = filter
  // Its last note may have lost it: then nothing would be left to see, nor the button that ends the filter.
  const tag = tags.some(([name]) => name === filter.tag) ? filter.tag : null
  const shown = useMemo(
    () => filterNotes(notes, { scope, sort, tag, isStarred }, found),
    [notes, scope, sort, tag, isStarred, found],
  )
  const labels = useArticleLabels()
  const [selectedId, setSelectedId] = useState(focusedId)
  const [lastComposedId, setLastComposedId] = useState(composedId)
  if (composedId !== lastComposedId) {
    setLastComposedId(composedId)
    setSelectedId(composedId)
  }
  // The note under the typing hand stays, whatever the filter says of its new words.
  const [writtenId, setWrittenId] = useState(focusedId)
  const written = writtenId === null ? undefined : notes.find(({ id }) => id === writtenId)
  const note = written ?? shown.find(({ id }) => id === selectedId) ?? shown[0]
  // The one that is being read stays when another window or computer brings a newer one.
  if (selectedId === null && note) setSelectedId(note.id)
  const isMissing = focusedId !== null && selectedId === focusedId && !notes.some(({ id }) => id === focusedId)
  const { select } = useStableActions({
    select(id: string) {
      setWrittenId(null)
      setSelectedId(id)
    },
  })
  return (
    <>
      <Toolbar
        search={
          <SearchField
            label="搜索笔记"
            placeholder="搜索笔记标题、内容或标签"
            value={filter.text}
            onChange={(value) => onFilter({ ...filter, text: value })}
          />
        }
        count={busyText ?? (isReading ? READING_ALL : `${formatCount(shown.length)} / ${formatCount(notes.length)}`)}
      >
        <Choice
          label="笔记范围"
          options={SCOPES}
          value={scope}
          onChange={(value) => onFilter({ ...filter, scope: value })}
        />
        <Choice
          label="笔记排序"
          options={SORTS}
          value={sort}
          onChange={(value) => onFilter({ ...filter, sort: value })}
        />
        <Button onClick={onCompose}>新建笔记</Button>
        <ImportExportMenu notes={shown} onImportDocuments={onImportDocuments} />
      </Toolbar>
      {tags.length > 0 && (
        <Chips label="标签" isOneLine>
          <Chip label="全部" isPressed={tag === null} onToggle={() => onFilter({ ...filter, tag: null })} />
          {tags.map(([name, count]) => (
            <Chip
              key={name}
              label={`#${name}`}
              count={count}
              isPressed={name === tag}
              onToggle={() => onFilter({ ...filter, tag: name === tag ? null : name })}
            />
          ))}
        </Chips>
      )}
      {note ? (
        <Panes>
          <Pane label="笔记列表" kind="list">
            <LongList items={shown}>
              {(item) => (
                <NoteListEntry
                  note={item}
                  labels={labels}
                  isCurrent={!isMissing && item.id === note.id}
                  onSelect={select}
                />
              )}
            </LongList>
            {shown.length === 0 && <Hint>没有符合筛选的笔记。</Hint>}
          </Pane>
          <Sheet hasText>
            {isMissing ? (
              <MissingNote isReading={isReading} />
            ) : (
              <ShownNote
                key={note.id}
                note={note}
                onChanged={onChanged}
                onEditing={(isEditing) => setWrittenId(isEditing ? note.id : null)}
              />
            )}
          </Sheet>
        </Panes>
      ) : (
        <NoNotes hasOthers={notes.length > 0} isReading={isReading} />
      )}
    </>
  )
}

const READING_ALL = '正在读取全部笔记…'

/** In its place no other note is shown. */
function MissingNote({ isReading }: { isReading: boolean }) {
  if (isReading) return <LoadingScreen label={READING_ALL} />
  return <EmptyState title="要找的笔记已经不在了" hint="它可能在回收站里。" />
}

function NoNotes({ hasOthers, isReading }: { hasOthers: boolean; isReading: boolean }) {
  if (isReading) return <LoadingScreen label={READING_ALL} />
  if (hasOthers) return <EmptyState title="没有符合筛选的笔记" />
  return <EmptyState title="还没有笔记" hint="在法条页划选文字，或点上方「新建笔记」。" />
}

type ChoiceProps<Value extends string> = {
  label: string
  options: Record<Value, string>
  value: Value
  onChange: (value: Value) => void
}

function Choice<Value extends string>({ label, options, value, onChange }: ChoiceProps<Value>) {
  return (
    <QuietSelect aria-label={label} value={value} onChange={(event) => onChange(event.target.value as Value)}>
      {Object.entries<string>(options).map(([id, name]) => (
        <option key={id} value={id}>
          {name}
        </option>
      ))}
    </QuietSelect>
  )
}
