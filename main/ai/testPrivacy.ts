// The privacy step for tests that are about something else: it stands, and lets everything pass.

import {
  setEgressApprover,
  setEgressRecorder,
  setLocalOnlyMode,
  setMaskAuditRecorder,
  setMaskRules,
  setPayloadMasking,
} from './transportHooks'

export function allowCloud(): void {
  setPayloadMasking(() => false)
  setLocalOnlyMode(() => false)
  setMaskRules(() => ({ force: [], redact: [], isStatuteVocabulary: () => false }))
  setMaskAuditRecorder(() => {})
  setEgressRecorder(() => {})
  setEgressApprover(async () => 'send')
}
