// A main process for page tests: it answers what the test gives it and can push events to every listener. An operation
// without an answer stays silent, as if it took forever.

import { vi } from 'vitest'
import type { TypedText } from '../../shared/app/typedTexts'
import type { Bridge, Listeners } from '../../shared/operations'
import { events } from '../../shared/operations'

type EventName = keyof Listeners
type Push = { [Name in EventName]: (...payload: Parameters<Listeners[Name]>) => void }
type Listener = (...payload: unknown[]) => void

/** What was typed is there again, as the main process keeps it. */
function makeTypedTexts() {
  const texts = new Map<string, TypedText>()
  const listFree = (heldIds: string[]) => [...texts.values()].filter(({ id }) => !heldIds.includes(id))
  return {
    keepTyped: async (text: TypedText) => void (text.value === null ? texts.delete(text.id) : texts.set(text.id, text)),
    takeTyped: async (place: string, heldIds: string[]) =>
      listFree(heldIds).findLast((text) => text.place === place) ?? null,
    takeAllTyped: async (beginning: string, heldIds: string[]) =>
      listFree(heldIds).filter(({ place }) => place.startsWith(beginning)),
    letGoTyped: async () => {},
    listTypedPlaces: async (beginning: string) =>
      [...texts.values()].map(({ place }) => place).filter((place) => place.startsWith(beginning)),
  } satisfies Partial<Bridge>
}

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
  const bridge = { reportRoute: () => {}, ...makeTypedTexts(), ...Object.fromEntries(subscriptions), ...answers }
  const silent = () => new Promise(() => {})
  vi.stubGlobal('kestrane', new Proxy(bridge, { get: (target, name) => Reflect.get(target, name) ?? silent }))
  return Object.fromEntries(push)
}
