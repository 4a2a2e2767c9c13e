// How the stand-in is held to Electron's own types.

import type { EventEmitter } from 'node:events'

/**
 * The named members as Electron types them: `satisfies Members<Electron.Clipboard, 'readText'>` fails on a wrong
 * argument or result. Those of EventEmitter stay out, since Electron overloads them once for every event.
 */
export type Members<Real, Name extends Exclude<keyof Real, keyof EventEmitter>> = { [Key in Name]: Real[Key] }

/** Only the names, for members that take or give a class of which the stand-in has its own. */
export type Names<Real, Name extends keyof Real> = Record<Name, unknown>

/** What listeners get first. A listener that prevents the default keeps the stand-in from going on. */
export function newEvent(): Electron.Event {
  let defaultPrevented = false
  return {
    get defaultPrevented() {
      return defaultPrevented
    },
    preventDefault() {
      defaultPrevented = true
    },
  }
}
