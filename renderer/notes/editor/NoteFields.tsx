import type { NoteDoc } from '../../../shared/notes/noteDocument'
import { NoteRichEditor } from '../NoteRichEditor'

/** A note as it is being written. Its tags stand as typed, with commas. */
export type NoteText = { title: string; tags: string; doc: NoteDoc }

type NoteFieldsProps = {
  written: NoteText
  newerDoc?: NoteDoc
  onChange: (changes: Partial<NoteText>) => void
  isTall?: boolean
  placeholder?: string
}

/** Title, text and tags. */
export function NoteFields({ written, newerDoc, onChange, isTall, placeholder }: NoteFieldsProps) {
  const { title, tags, doc } = written
  return (
    <>
      <input
        type="text"
        placeholder="标题（可选）"
        aria-label="笔记标题"
        value={title}
        onChange={(event) => onChange({ title: event.target.value })}
      />
      <NoteRichEditor
        isTall={isTall}
        initialDoc={doc}
        newerDoc={newerDoc}
        placeholder={placeholder}
        onChange={(changed) => onChange({ doc: changed })}
      />
      <input
        type="text"
        placeholder="标签，用逗号分隔"
        aria-label="笔记标签"
        value={tags}
        onChange={(event) => onChange({ tags: event.target.value })}
      />
    </>
  )
}
