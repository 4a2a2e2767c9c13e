// Where requests to models go now, how they are protected, and what has left so far.

import { AI_PROVIDERS } from '../../shared/ai/providers'
import { localDateString } from '../../shared/base/dates'
import type { EgressEntry, PrivacyStatus } from '../../shared/privacy/egress'
import { aiLocalOnly, aiMaskIdentifiers } from '../base/preferences'
import { listEgressEntries, MAX_ENTRIES } from '../privacy/egressLedger'
import { getLastMaskAudit } from '../privacy/lastMaskAudit'
import type { ChatEndpoint } from './chatRequest'
import { isKeyMissing, isWebAddress, readEndpoint } from './endpoint'
import { hostOf, isLoopbackUrl } from './loopback'

const RECENT_COUNT = 50
/** Of them: uploads of usage statistics would leave no room for the requests to models. */
const RECENT_OTHERS = 10

export function getPrivacyStatus(): PrivacyStatus {
  const endpoint = readEndpoint()
  const entries = listEgressEntries()
  const today = localDateString(Date.now())
  const isToday = ({ at }: EgressEntry) => localDateString(new Date(at)) === today
  const localOnly = aiLocalOnly()
  const maskEnabled = aiMaskIdentifiers()
  const lastCloudCall = entries.find(({ isLocal, model }) => !isLocal && model)
  return {
    mode: modeOf(endpoint, { localOnly, maskEnabled, hasCloudCall: lastCloudCall !== undefined }),
    providerLabel: AI_PROVIDERS[endpoint.provider].label,
    // Nothing goes to a service that the switch forbids.
    host: localOnly && !isLoopbackUrl(endpoint.baseUrl) ? '' : hostOf(endpoint.baseUrl) || (lastCloudCall?.host ?? ''),
    localOnly,
    maskEnabled,
    todayEgressCount: entries.filter((entry) => !entry.isLocal && isToday(entry)).length,
    hasMoreToday: [true, false].some((hasModel) => {
      const oldestWithRoom = entries.filter(({ model }) => Boolean(model) === hasModel)[MAX_ENTRIES - 1]
      return oldestWithRoom !== undefined && isToday(oldestWithRoom)
    }),
    recent: listRecent(entries),
    lastMask: getLastMaskAudit(),
  }
}

type Facts = { localOnly: boolean; maskEnabled: boolean; hasCloudCall: boolean }

/** Half a setting hides no earlier request to the cloud. */
function modeOf(endpoint: ChatEndpoint, { localOnly, maskEnabled, hasCloudCall }: Facts): PrivacyStatus['mode'] {
  const isConfigured = isWebAddress(endpoint.baseUrl) && endpoint.model !== '' && !isKeyMissing(endpoint)
  if (!isConfigured && !hasCloudCall) return 'unconfigured'
  if (localOnly || (isConfigured && isLoopbackUrl(endpoint.baseUrl))) return 'local'
  return maskEnabled ? 'masked' : 'plain'
}

function listRecent(entries: EgressEntry[]): EgressEntry[] {
  let others = 0
  return entries.filter(({ model }) => model || ++others <= RECENT_OTHERS).slice(0, RECENT_COUNT)
}
