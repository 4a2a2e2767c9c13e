// What a page asks of the usage statistics and the experiments.

import { request } from '../base/operations'
import type { ExperimentAssignments } from './experiments'

export type AnalyticsStatus = {
  enabled: boolean
  queued: number
  /** The first characters of the identifier; empty while there is none. */
  anonIdPrefix: string
  /** False in a build without an address to send to. */
  hasEndpoint: boolean
}

export const statisticsOperations = {
  trackEvent: request<(name: string, props?: Record<string, unknown>) => void>('telemetry:track'),
  trackExposure: request<(expId: string, variant: string) => void>('telemetry:exposure'),
  getAnalyticsStatus: request<() => AnalyticsStatus>('telemetry:status'),
  setAnalyticsEnabled: request<(enabled: boolean) => boolean>('telemetry:setEnabled'),
  resetAnalyticsId: request<() => AnalyticsStatus>('telemetry:resetId'),
  flushAnalytics: request<() => { sent: number }>('telemetry:flush'),
  experimentAssignments: request<() => ExperimentAssignments>('experiments:assignments'),
}
