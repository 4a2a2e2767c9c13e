// Earlier versions kept typed text in the page's own storage.

import { asRecord } from '../../shared/base/asRecord'
import { parseJson } from '../../shared/base/parseJson'
import { markdownToNoteDoc } from '../../shared/notes/noteDocument'
import { keepInPage } from '../ui/pageStorage'

/** By the beginning of its key: where such a text belongs now, and what it is. */
const MOVES: Record<string, (rest: string, text: string) => { place: string; value: unknown }> = {
  'kestrane-note-draft-': (rest, text) => ({
    place: `note ${rest === 'standalone' ? '' : rest}`,
    value: readNoteDraft(parseJson(text)),
  }),
  'kestrane-case-reference-draft-': (rest, text) => ({ place: `case-reference ${rest}`, value: text }),
  'kestrane-unsaved-': (rest, text) => ({ place: `unsaved ${rest}`, value: parseJson(text) }),
}

/** Before any page asks for what was typed there. */
export function moveEarlierTexts(): void {
  for (const key of Object.keys(localStorage)) {
    const [beginning, move] = Object.entries(MOVES).find(([start]) => key.startsWith(start)) ?? []
    const text = localStorage.getItem(key)
    if (!beginning || !move || text === null) continue
    const id = crypto.randomUUID()
    // At once: another window must not move it too. The next start tries again.
    localStorage.removeItem(key)
    kestrane.keepTyped({ id, ...move(key.slice(beginning.length), text) }).catch(() => keepInPage(key, text))
    void kestrane.letGoTyped(id)
  }
}

function readNoteDraft(stored: unknown) {
  const { title, tags, markdown, rich } = asRecord(stored)
  const asText = (value: unknown) => (typeof value === 'string' ? value : '')
  const doc = parseJson(asText(rich)) ?? markdownToNoteDoc(asText(markdown))
  return { title: asText(title), tags: asText(tags), doc }
}
