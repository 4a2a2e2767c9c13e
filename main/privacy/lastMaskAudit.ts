// What the last request to a model still contained. It names people, so it lives in memory only.

import type { MaskAudit } from '../../shared/privacy/egress'

let last: MaskAudit | null = null

export function recordMaskAudit(audit: MaskAudit): void {
  last = audit
}

/** Null before the first request of a run. */
export function getLastMaskAudit(): MaskAudit | null {
  return last
}
