// A main process for page tests: it answers what the test gives it and can push events. An operation without an answer
// stays silent, as if it took forever.

import { vi } from 'vitest'
import type { Bridge } from '../../shared/operations'
import { events } from '../../shared/operations'

type Push = { [Name in keyof typeof events]: (...payload: Parameters<Parameters<Bridge[Name]>[0]>) => void }

export function stubBridge(answers: Partial<Bridge>): Push {
  const push = {} as Push
  const subscriptions = Object.keys(events).map((name) => {
    const subscribe = (listener: (...payload: unknown[]) => void) => {
      push[name as keyof Push] = listener
      return () => {}
    }
    return [name, subscribe]
  })
  const bridge = { reportRoute: () => {}, ...Object.fromEntries(subscriptions), ...answers }
  const silent = () => new Promise(() => {})
  vi.stubGlobal('kestrane', new Proxy(bridge, { get: (target, name) => Reflect.get(target, name) ?? silent }))
  return push
}
