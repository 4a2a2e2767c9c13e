// What a composer holds, kept in the page's storage until the note is saved or given up. All windows share it.

import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { isNoteDocEmpty, markdownToNoteDoc } from '../../../shared/notes/noteDocument'
import { noteDocToMarkdown } from '../../../shared/notes/noteMarkdown'
import { keepInPage } from '../../ui/pageStorage'
import type { NoteText } from './NoteFields'
import { noteEditorDoc } from './noteExtensions'

const WRITE_DELAY_MS = 400

/** Begins with the draft of the article, or with `seedContent` in place of any. */
export function useNoteDraft(articleId: string, seedContent?: string) {
  const key = `kestrane-note-draft-${articleId || 'standalone'}`
  const [draft, setDraft] = useState(() =>
    seedContent === undefined ? readDraft(key) : { title: '', tags: '', doc: markdownToNoteDoc(seedContent) },
  )
  const unwritten = useRef<NoteText | null>(null)

  const write = useEffectEvent(() => {
    if (unwritten.current) writeDraft(key, unwritten.current)
    unwritten.current = null
  })
  useEffect(() => {
    const writeNow = () => write()
    window.addEventListener('beforeunload', writeNow)
    return () => {
      window.removeEventListener('beforeunload', writeNow)
      writeNow()
    }
  }, [])
  // biome-ignore lint/correctness/useExhaustiveDependencies: every change starts the wait anew.
  useEffect(() => {
    const timer = setTimeout(() => write(), WRITE_DELAY_MS)
    return () => clearTimeout(timer)
  }, [draft])

  return {
    draft,
    change(changes: Partial<NoteText>) {
      // Two changes may come before the next drawing.
      const changed = { ...(unwritten.current ?? draft), ...changes }
      unwritten.current = changed
      setDraft(changed)
    },
    discard() {
      unwritten.current = null
      localStorage.removeItem(key)
    },
  }
}

/** Earlier versions stored the Markdown beside the document, and this one goes on so. */
type StoredDraft = { title: string; tags: string; markdown: string; rich: string | null }

function readDraft(key: string): NoteText {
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
