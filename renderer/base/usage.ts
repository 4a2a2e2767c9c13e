// Usage events and experiments, as pages see them. Nothing here ever disturbs the screen that calls it: nobody waits, and
// every failure is dropped.

import { useEffect, useState } from 'react'

export function trackEventSafe(name: string, props?: Record<string, unknown>): void {
  void askSafely(() => kestrane.trackEvent(name, props))
}

/** The user has been shown this variant. */
export function trackExposureSafe(expId: string, variant: string): void {
  void askSafely(() => kestrane.trackExposure(expId, variant))
}

const discoveredFeatures = new Set<string>()

/** Reports the first use of a feature since the window's page started; `via` says from where it was opened. */
export function recordFeatureDiscovery(feature: string, via: string): void {
  if (discoveredFeatures.has(feature)) return
  discoveredFeatures.add(feature)
  trackEventSafe('feature_discover', { feature, via })
}

/** `variant` is null until the answer is here, and for who doesn't take part. */
export type ExperimentReading = { variant: string | null; isReady: boolean }

/** Reads the variant to show, and reports that it was shown. */
export function useExperiment(expId: string): ExperimentReading {
  const [answer, setAnswer] = useState<{ expId: string; variant: string | null } | null>(null)
  const variant = answer?.expId === expId ? answer.variant : null

  useEffect(() => {
    let isLatest = true
    async function ask() {
      const assignments = await askSafely(() => kestrane.experimentAssignments())
      if (isLatest) setAnswer({ expId, variant: assignments?.[expId] ?? null })
    }
    void ask()
    return () => {
      isLatest = false
    }
  }, [expId])

  useEffect(() => {
    if (variant !== null) trackExposureSafe(expId, variant)
  }, [expId, variant])

  return { variant, isReady: answer !== null }
}

/** Undefined after a failure. */
async function askSafely<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
  try {
    return await ask()
  } catch {
    return undefined
  }
}
