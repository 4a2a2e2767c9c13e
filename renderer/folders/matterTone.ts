import { deadlineTone } from '../../shared/folders/deadlines'
import type { DeadlineTone } from '../../shared/folders/deadlineTypes'
import type { Tone } from '../ui/arrangement'

const TONES: Record<DeadlineTone, Tone> = { danger: 'danger', warning: 'warning', normal: 'quiet' }

/** How urgent an open deadline looks. */
export function matterTone(daysLeft: number): Tone {
  return TONES[deadlineTone(daysLeft)]
}
