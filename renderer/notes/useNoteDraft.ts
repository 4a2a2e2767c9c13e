// What a composer holds, kept in the page's storage until the note is saved or given up. All windows share it.

import { useEffect, useState } from 'react'
import { asRecord } from '../../shared/base/asRecord'
import { parseJson } from '../../shared/base/parseJson'
import { isNoteDocEmpty, markdownToNoteDoc, type NoteDoc } from '../../shared/notes/noteDocument'
import { noteDocToMarkdown } from '../../shared/notes/noteMarkdown'
import { useAppStore } from '../base/store'
import { keepInPage, readFromPage } from '../ui/pageStorage'
import type { NoteText } from './editor/NoteFields'
import { noteEditorDoc } from './editor/noteExtensions'

const WRITE_DELAY_MS = 400

/** What was typed in this window since the last write, by key. */
const unwritten = new Map<string, NoteText>()

/** Of the composers that are drawn. */
const openKeys = new Set<string>()

/** A law may have got another text since a draft was begun: the draft goes to the article that has its words now. */
export function useMovedDrafts(): void {
  const dataVersion = useAppStore((state) => state.dataVersion)
  // biome-ignore lint/correctness/useExhaustiveDependencies: any change may have been one of a law.
  useEffect(() => {
    void moveDrafts()
  }, [dataVersion])
}

async function moveDrafts(): Promise<void> {
  const drafts = Object.entries(localStorage).flatMap(([key, stored]: [string, string]) => {
    const articleId = key.startsWith(KEY_START) ? key.slice(KEY_START.length) : ''
    const { begunAt } = asRecord(parseJson(stored))
    const isMovable = typeof begunAt === 'string' && articleId && articleId !== STANDALONE && !openKeys.has(key)
    return isMovable ? [{ key, stored, articleId, at: begunAt }] : []
  })
  if (drafts.length === 0) return
  const places = await kestrane.findPresentArticles(drafts.map(({ articleId, at }) => ({ articleId, at })))
  // Another window may have moved them meanwhile.
  const moved = drafts
    .map((draft, index) => ({ ...draft, newKey: draftKey(places[index] ?? draft.articleId) }))
    .filter(({ key, newKey, stored }) => newKey !== key && localStorage.getItem(key) === stored)
  for (const { key } of moved) localStorage.removeItem(key)
  for (const { newKey, stored } of moved) {
    const { title, tags, doc } = readStored(stored)
    if (localStorage.getItem(newKey) === null) writeDraft(newKey, { title, tags, doc })
    else addToNoteDraft(newKey.slice(KEY_START.length), doc)
  }
}

/** Begins with the draft of the article. */
export function useNoteDraft(articleId: string) {
  const key = draftKey(articleId)
  const [draft, setDraft] = useState(() => readDraft(key))

  useEffect(() => {
    const writeNow = () => writeTyped(key)
    openKeys.add(key)
    window.addEventListener('beforeunload', writeNow)
    return () => {
      openKeys.delete(key)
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

const KEY_START = 'kestrane-note-draft-'
const STANDALONE = 'standalone'

function draftKey(articleId: string): string {
  return KEY_START + (articleId || STANDALONE)
}

function writeTyped(key: string): void {
  const typed = unwritten.get(key)
  if (typed) writeDraft(key, typed)
  unwritten.delete(key)
}

/** Earlier versions stored the Markdown beside the document, and this one goes on so. */
type StoredDraft = { title: string; tags: string; markdown: string; rich: string | null; begunAt: string }

function readDraft(key: string): NoteText {
  return unwritten.get(key) ?? readStored(localStorage.getItem(key))
}

function readStored(text: string | null): NoteText {
  try {
    const stored = JSON.parse(text ?? '{}') as Partial<StoredDraft>
    const doc = noteEditorDoc(stored.rich ?? null, stored.markdown ?? '')
    return { title: stored.title ?? '', tags: stored.tags ?? '', doc }
  } catch {
    return { title: '', tags: '', doc: markdownToNoteDoc('') }
  }
}

/** Tags alone are no draft. */
function writeDraft(key: string, { title, tags, doc }: NoteText): void {
  const begunAt = String(asRecord(readFromPage(key)).begunAt ?? new Date().toISOString())
  const markdown = noteDocToMarkdown(doc).trim()
  const stored: StoredDraft = { title, tags, markdown, rich: JSON.stringify(doc), begunAt }
  if (title.trim() || !isNoteDocEmpty(doc)) keepInPage(key, JSON.stringify(stored))
  else localStorage.removeItem(key)
}
