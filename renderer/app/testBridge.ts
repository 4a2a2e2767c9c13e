// A main process for page tests: it answers what the test gives it and can push events to every listener. An operation
// without an answer stays silent, as if it took forever.

import { vi } from 'vitest'
import type { Bridge, Listeners } from '../../shared/operations'
import { events } from '../../shared/operations'

type EventName = keyof Listeners
type Push = { [Name in EventName]: (...payload: Parameters<Listeners[Name]>) => void }
type Listener = (...payload: unknown[]) => void

export function stubBridge(answers: Partial<Bridge>): Push {
  const rows = Object.keys(events).map((name) => [name, new Set<Listener>()] as const)
  const push = rows.map(([name, listeners]) => {
    const tellAll: Listener = (...payload) => {
      for (const tell of [...listeners]) tell(...payload)
    }
    return [name, tellAll]
  })
  const subscriptions = rows.map(([name, listeners]) => {
    function subscribe(listener: Listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    }
    return [name, subscribe]
  })
  const bridge = { reportRoute: () => {}, ...Object.fromEntries(subscriptions), ...answers }
  const silent = () => new Promise(() => {})
  vi.stubGlobal('kestrane', new Proxy(bridge, { get: (target, name) => Reflect.get(target, name) ?? silent }))
  return Object.fromEntries(push)
}
