import { findRecomputed } from '../../shared/folders/deadlines'
import type { FolderEvent } from '../../shared/folders/folders'
import { toneClass } from '../ui/arrangement'

/** Where the lawyer's own date is no longer what the law gives: the key date was corrected since. */
export function RecomputedNote({ event }: { event: FolderEvent }) {
  const note = findRecomputed(event.explain)
  return note && <p className={toneClass('warning')}>{note}</p>
}
