// What the transport has of the areas that stand on it: start-up installs each hook once.

import type { LawRef } from '../../shared/library/search'
import type { MaskAudit } from '../../shared/privacy/egress'
import type { MaskRules } from '../privacy/maskTerms'
import type { FailureClass } from './transportErrors'

export type AiTaskRecord = { feature: string; tier?: string } & (
  | { phase: 'start' }
  | { phase: 'done'; durationMs: number }
  | { phase: 'fail'; durationMs: number; reason: FailureClass }
)

type Hooks = {
  readMaskRules: () => MaskRules
  recordAudit: (audit: MaskAudit) => void
  recordTask: (record: AiTaskRecord) => void
  readArticle: (ref: LawRef) => string | undefined
  isRepealed: (lawTitle: string) => boolean
}

const hooks: Partial<Hooks> = {}

export const installedHooks: Readonly<typeof hooks> = hooks

/** Asked anew for each pass, since a preview may have added to them. Without them nothing goes to another machine. */
export function setMaskRules(readMaskRules: () => MaskRules): void {
  hooks.readMaskRules = readMaskRules
}

/** Hears what an approved request still contains. */
export function setMaskAuditRecorder(recordAudit: (audit: MaskAudit) => void): void {
  hooks.recordAudit = recordAudit
}

/** Hears of the begin and the end of each real call, and nothing of what it says. */
export function setAiTaskRecorder(recordTask: (record: AiTaskRecord) => void): void {
  hooks.recordTask = recordTask
}

/** Gives the text of an article that a model cites; undefined when the library lacks it. `isRepealed` tells of a law that it lacks
 *  whether another one has ended it. */
export function setArticleReader(
  readArticle: (ref: LawRef) => string | undefined,
  isRepealed: (lawTitle: string) => boolean = () => false,
): void {
  Object.assign(hooks, { readArticle, isRepealed })
}
