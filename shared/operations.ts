// All that a page may ask of the main process, and all that the main process tells the pages: the tables of all areas.
// The pages' object `kestrane`, the handlers' types and the list of announced channels are computed from them.

import { accountOperations } from './account/operations'
import { agentOperations } from './agent/operations'
import { aiEvents, aiOperations } from './ai/operations'
import { appEvents, appOperations } from './app/operations'
import { backupEvents, backupOperations } from './backup/operations'
import type { CallsOf, Later } from './base/operations'
import { corpusEvents, corpusOperations } from './corpus/operations'
import { documentEvents, documentOperations } from './documents/operations'
import { draftOperations } from './drafts/operations'
import { folderOperations } from './folders/operations'
import { formOperations } from './forms/operations'
import { libraryOperations } from './library/operations'
import { noteOperations } from './notes/operations'
import { privacyEvents, privacyOperations } from './privacy/operations'
import { questionEvents, questionOperations } from './questions/operations'
import { reviewEvents, reviewOperations } from './review/operations'
import { skillOperations } from './skills/operations'
import { statisticsOperations } from './statistics/operations'

export const operations = {
  ...appOperations,
  ...libraryOperations,
  ...corpusOperations,
  ...noteOperations,
  ...folderOperations,
  ...documentOperations,
  ...formOperations,
  ...draftOperations,
  ...reviewOperations,
  ...questionOperations,
  ...aiOperations,
  ...privacyOperations,
  ...skillOperations,
  ...statisticsOperations,
  ...agentOperations,
  ...backupOperations,
  ...accountOperations,
}

/** What the main process pushes. A subscription answers with its undo. */
export const events = {
  ...appEvents,
  ...corpusEvents,
  ...documentEvents,
  ...backupEvents,
  ...reviewEvents,
  ...aiEvents,
  ...privacyEvents,
  ...questionEvents,
}

/** A page's one-way report of the route that it shows. */
export const ROUTE_REPORT_CHANNEL = 'window:route'

export type Calls = CallsOf<typeof operations>
/** What a page's listener of each pushed event receives. */
export type Listeners = { [Name in keyof typeof events]: NonNullable<(typeof events)[Name]['listener']> }

/** The pages' object `kestrane`. */
export type Bridge = {
  // The clipboard is written without waiting, so that a button answers at once.
  [Name in keyof Calls]: Name extends 'writeClipboardText' ? Calls[Name] : Later<Calls[Name]>
} & {
  [Name in keyof Listeners]: (listener: Listeners[Name]) => () => void
} & {
  reportRoute(route: string): void
  /** The path on disk of a dropped or chosen file; empty for one that is not on the disk. */
  getPathForFile(file: unknown): string
}
