// How the validity of a law is shown.

import { LAW_STATUS_LABELS } from '../../shared/library/lawStatus'
import type { LawStatus } from '../../shared/library/laws'
import type { BadgeTone } from '../ui/Badge'

export const LAW_STATUS_OPTIONS: readonly { value: LawStatus; label: string; tone: BadgeTone }[] = [
  { value: 'effective', label: LAW_STATUS_LABELS.effective, tone: 'success' },
  { value: 'pending', label: LAW_STATUS_LABELS.pending, tone: 'warning' },
  { value: 'amended', label: LAW_STATUS_LABELS.amended, tone: 'warning' },
  { value: 'repealed', label: LAW_STATUS_LABELS.repealed, tone: 'danger' },
]

/** A law without a status counts as current; an unknown status is shown as it is. */
export function lawStatusLabel(status: string | null | undefined): string {
  const wanted = status || 'effective'
  return LAW_STATUS_OPTIONS.find((option) => option.value === wanted)?.label ?? wanted
}

export function lawStatusTone(status: string | null | undefined): BadgeTone {
  return LAW_STATUS_OPTIONS.find((option) => option.value === status)?.tone ?? 'success'
}
