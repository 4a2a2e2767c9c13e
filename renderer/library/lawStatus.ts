// How the validity of a law is shown.

import type { LawStatus } from '../../shared/library/laws'
import type { BadgeTone } from '../ui/Badge'

export const LAW_STATUS_OPTIONS: readonly { value: LawStatus; label: string; tone: BadgeTone }[] = [
  { value: 'effective', label: '现行有效', tone: 'success' },
  { value: 'pending', label: '尚未生效', tone: 'warning' },
  { value: 'amended', label: '已被修改', tone: 'warning' },
  { value: 'repealed', label: '已废止', tone: 'danger' },
]

/** A law without a status counts as current; an unknown status is shown as it is. */
export function lawStatusLabel(status: string | null | undefined): string {
  const wanted = status || 'effective'
  return LAW_STATUS_OPTIONS.find((option) => option.value === wanted)?.label ?? wanted
}

export function lawStatusTone(status: string | null | undefined): BadgeTone {
  return LAW_STATUS_OPTIONS.find((option) => option.value === status)?.tone ?? 'success'
}
