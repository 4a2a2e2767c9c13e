// The pages' requests about usage statistics and experiments.

import type { statisticsOperations } from '../../shared/statistics/operations'
import type { HandlersOf } from '../base/serve'
import { experimentAssignments } from './experimentsConfig'
import {
  analyticsStatus,
  flush,
  noteActivity,
  resetAnonId,
  setAnalyticsEnabled,
  track,
  trackExposure,
} from './telemetry'

export const statisticsHandlers = {
  trackEvent(name, props) {
    // First, so that after a long pause the event falls into the new session.
    noteActivity()
    track(String(name ?? ''), props ?? {})
  },
  trackExposure: (expId, variant) => trackExposure(String(expId ?? ''), String(variant ?? '')),
  getAnalyticsStatus: () => analyticsStatus(),
  setAnalyticsEnabled: (enabled) => setAnalyticsEnabled(Boolean(enabled)),
  resetAnalyticsId() {
    resetAnonId()
    return analyticsStatus()
  },
  flushAnalytics: () => flush(),
  experimentAssignments: () => experimentAssignments(),
} satisfies HandlersOf<typeof statisticsOperations>
