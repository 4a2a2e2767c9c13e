import { renderHook, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { recordFeatureDiscovery, trackEventSafe, useExperiment } from './usage'

test('nothing disturbs the screen: no bridge, no such operation, a refusal', async () => {
  trackEventSafe('search')
  vi.stubGlobal('kestrane', {})
  trackEventSafe('search')
  vi.stubGlobal('kestrane', { trackEvent: () => Promise.reject(new Error('locked')) })
  trackEventSafe('search')
  const { result } = renderHook(() => useExperiment('exp-1'))
  await waitFor(() => expect(result.current).toEqual({ variant: null, isReady: true }))
})

test('a feature is discovered once', () => {
  const trackEvent = vi.fn()
  vi.stubGlobal('kestrane', { trackEvent })
  recordFeatureDiscovery('notes', 'sidebar')
  recordFeatureDiscovery('notes', 'palette')
  expect(trackEvent).toHaveBeenCalledExactlyOnceWith('feature_discover', { feature: 'notes', via: 'sidebar' })
})

test('a variant is reported as shown, each under its own experiment', async () => {
  const trackExposure = vi.fn()
  const experimentAssignments = async () => ({ 'exp-1': 'a', 'exp-2': 'b' })
  vi.stubGlobal('kestrane', { trackExposure, experimentAssignments })
  const { result, rerender } = renderHook((expId: string) => useExperiment(expId), { initialProps: 'exp-1' })
  await waitFor(() => expect(result.current.variant).toBe('a'))
  rerender('exp-2')
  await waitFor(() => expect(result.current.variant).toBe('b'))
  rerender('exp-3')
  await waitFor(() => expect(result.current).toEqual({ variant: null, isReady: true }))
  expect(trackExposure.mock.calls).toEqual([
    ['exp-1', 'a'],
    ['exp-2', 'b'],
  ])
})
