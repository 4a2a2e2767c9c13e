import { findRecomputed } from '../../shared/folders/deadlines'
import { dueState, restDayNote } from '../../shared/folders/dueState'
import type { FolderEvent } from '../../shared/folders/folders'
import { Hint, toneClass } from '../ui/arrangement'

/** What the date alone doesn't tell: that the period may run on or count no longer, and where the lawyer's own date is no longer
 *  what the law gives, since the key date was corrected. */
export function DateNotes({ event }: { event: FolderEvent }) {
  const restDay = dueState(event).status !== 'overdue' && restDayNote(event)
  const recomputed = findRecomputed(event.explain)
  return (
    <>
      {restDay && <Hint>{restDay}</Hint>}
      {event.overtaken && <Hint>{event.overtaken}</Hint>}
      {recomputed && <p className={toneClass('warning')}>{recomputed}</p>}
    </>
  )
}
