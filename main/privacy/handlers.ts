// What serves the pages' requests about the privacy step.

import type { privacyOperations } from '../../shared/privacy/operations'
import type { HandlersOf } from '../base/serve'
import { clearEgressEntries } from './egressLedger'
import { exportEgressLog } from './exportEgressLog'

export const privacyHandlers: HandlersOf<typeof privacyOperations> = {
  exportEgressLog: () => exportEgressLog(),
  clearEgressLog: () => clearEgressEntries(),
}
