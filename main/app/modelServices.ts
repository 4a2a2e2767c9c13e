// What the road to the model services has of the rest of the program. While a hook of the privacy step is missing, nothing
// goes to another machine: this must be done before any request can come, and its failure ends the start.

import { getAiCacheEntry, putAiCacheEntry } from '../ai/aiCache'
import { aiStreamsUsage } from '../ai/aiSettings'
import { askModelForText } from '../ai/imageRecognition'
import { setChatCache } from '../ai/replayCache'
import {
  setChatUsageRecorder,
  setEgressApprover,
  setEgressRecorder,
  setLocalOnlyMode,
  setMaskAuditRecorder,
  setMaskRules,
  setPayloadMasking,
  setStreamUsageOptIn,
} from '../ai/transportHooks'
import { recordAiUsage } from '../ai/usage'
import { getDatabase } from '../base/database'
import { aiLocalOnly, aiMaskIdentifiers } from '../base/preferences'
import { setCloudOcrCaller } from '../documents/cloudRecognition'
import { createMaskAuditRecorder, readMaskRules } from '../folders/maskRules'
import { approveEgress } from '../privacy/egressApprover'
import { recordEgressEntry } from '../privacy/egressLedger'

export function connectModelServices(): void {
  setPayloadMasking(aiMaskIdentifiers)
  setLocalOnlyMode(aiLocalOnly)
  setMaskRules(readMaskRules)
  setMaskAuditRecorder(createMaskAuditRecorder())
  setEgressApprover(approveEgress)
  setEgressRecorder(recordEgressEntry)
  setStreamUsageOptIn(aiStreamsUsage)
  setChatUsageRecorder(recordAiUsage)
  // Asked at each use: after a restore the connection is another one.
  setChatCache({
    get: (fingerprint) => getAiCacheEntry(getDatabase(), fingerprint),
    put: (entry) => putAiCacheEntry(getDatabase(), entry),
  })
  setCloudOcrCaller((base64, mimeType, signal) =>
    askModelForText(`data:${mimeType};base64,${base64}`, '扫描件云端识别', signal),
  )
}
