// What a page may ask about the privacy step.

import type { FileActionResult } from '../app/app'
import { request } from '../base/operations'

export const privacyOperations = {
  exportEgressLog: request<() => FileActionResult>('privacy:exportLog'),
  /** Answers how many entries the ledger held. */
  clearEgressLog: request<() => number>('privacy:clearLog'),
}
