import type { Bridge } from '../../shared/operations'

declare global {
  /** The main process, as a page reaches it. */
  var kestrane: Bridge
}
