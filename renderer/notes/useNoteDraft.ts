// What a composer holds, kept in the page's storage until the note is saved or given up. All windows share it.

import { useEffect, useState } from 'react'
import { isNoteDocEmpty, markdownToNoteDoc, type NoteDoc } from '../../shared/notes/noteDocument'
import { noteDocToMarkdown } from '../../shared/notes/noteMarkdown'
import { keepInPage } from '../ui/pageStorage'
import type { NoteText } from './editor/NoteFields'
import { noteEditorDoc } from './editor/noteExtensions'

const WRITE_DELAY_MS = 400

/** What was typed in this window since the last write, by key. */
const unwritten = new Map<string, NoteText>()

/** Begins with the draft of the article. */
export function useNoteDraft(articleId: string) {
  const key = draftKey(articleId)
  const [draft, setDraft] = useState(() => readDraft(key))

  useEffect(() => {
    const writeNow = () => writeTyped(key)
    window.addEventListener('beforeunload', writeNow)
    return () => {
      window.removeEventListener('beforeunload', writeNow)
      writeNow()
    }
  }, [key])
  // biome-ignore lint/correctness/useExhaustiveDependencies: every change starts the wait anew.
  useEffect(() => {
    const timer = setTimeout(() => writeTyped(key), WRITE_DELAY_MS)
    return () => clearTimeout(timer)
  }, [key, draft])

  return {
    draft,
    change(changes: Partial<NoteText>) {
      // Two changes may come before the next drawing.
      const changed = { ...(unwritten.get(key) ?? draft), ...changes }
      unwritten.set(key, changed)
      setDraft(changed)
    },
    discard() {
      unwritten.delete(key)
      localStorage.removeItem(key)
    },
  }
}

/** Words that were begun elsewhere go on in the article's draft, below what it holds. A composer that is open for it has to be
 *  drawn anew. */
export function addToNoteDraft(articleId: string, added: NoteDoc): void {
  const key = draftKey(articleId)
  const draft = readDraft(key)
  const content = isNoteDocEmpty(draft.doc) ? [] : (draft.doc.content ?? [])
  unwritten.set(key, { ...draft, doc: { ...draft.doc, content: [...content, ...(added.content ?? [])] } })
  writeTyped(key)
}

function draftKey(articleId: string): string {
  return `kestrane-note-draft-${articleId || 'standalone'}`
}

function writeTyped(key: string): void {
  const typed = unwritten.get(key)
  if (typed) writeDraft(key, typed)
  unwritten.delete(key)
}

/** Earlier versions stored the Markdown beside the document, and this one goes on so. */
type StoredDraft = { title: string; tags: string; markdown: string; rich: string | null }

function readDraft(key: string): NoteText {
  const typed = unwritten.get(key)
  if (typed) return typed
  try {
    const stored = JSON.parse(localStorage.getItem(key) ?? '{}') as Partial<StoredDraft>
    const doc = noteEditorDoc(stored.rich ?? null, stored.markdown ?? '')
    return { title: stored.title ?? '', tags: stored.tags ?? '', doc }
  } catch {
    return { title: '', tags: '', doc: markdownToNoteDoc('') }
  }
}

/** Tags alone are no draft. */
function writeDraft(key: string, { title, tags, doc }: NoteText): void {
  const stored: StoredDraft = { title, tags, markdown: noteDocToMarkdown(doc).trim(), rich: JSON.stringify(doc) }
  if (title.trim() || !isNoteDocEmpty(doc)) keepInPage(key, JSON.stringify(stored))
  else localStorage.removeItem(key)
}
