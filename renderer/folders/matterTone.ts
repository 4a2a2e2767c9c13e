import type { DeadlineTone } from '../../shared/folders/deadlineTypes'
import { dueTone } from '../../shared/folders/dueState'
import type { FolderEvent } from '../../shared/folders/folders'
import type { Tone } from '../ui/arrangement'

const TONES: Record<DeadlineTone, Tone> = { danger: 'danger', warning: 'warning', normal: 'quiet' }

/** How urgent an open deadline or a hearing looks. */
export function matterTone(event: FolderEvent): Tone {
  return TONES[dueTone(event)]
}
