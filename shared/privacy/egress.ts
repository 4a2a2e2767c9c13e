// What the privacy step tells of a request that leaves the machine: what it replaced, what may still name somebody,
// and the line that stays in the ledger.

/** How often something was replaced, by category, such as 当事人 or 身份证. */
export type MaskCounters = Record<string, number>

/** A word in the outgoing text that may still name a party. */
export type MaskRisk = {
  text: string
  reason: string
  /** Names can be added to the list of names to pseudonymise; numbers only to the words that are never sent. */
  canAddTerm: boolean
}

/** A kind of personal information that the law calls sensitive, and the words that gave it away. */
export type SensitiveHit = { category: string; note: string; samples: string[] }

/** What one masking pass left in the outgoing text. It is never written to a file. */
export type MaskAudit = {
  at: string
  /** The task in the user's words, such as 合同审查. */
  feature: string
  counters: MaskCounters
  risks: MaskRisk[]
  categories: SensitiveHit[]
  /** The outgoing text of all messages. */
  payload: string
  /** Where in it the material begins, behind what the program itself tells the model. */
  materialStart: number
  hasImage: boolean
  /** Masking was switched off, or it went to this machine itself: at most never-send words were replaced. */
  isPlain?: boolean
  /** It went to this machine itself: nothing has left. */
  isLocal?: boolean
}

/** A request that waits for the user's word. */
export type EgressPreview = MaskAudit & {
  /** Empty for a copy that goes into a file. */
  host: string
  /** It is the assistant's, whatever feature it goes by. */
  askedBy?: 'assistant'
  /** Such as a connection test. */
  isWithoutMaterial?: boolean
}
/** With "rework" the request is masked once more by rules that the user has just changed. */
export type EgressDecision = 'send' | 'cancel' | 'rework'
export type EgressHold = 'risks' | 'always' | 'first'
export type HeldPreview = EgressPreview & {
  id: string
  heldFor: EgressHold
  /** The material, for reading: of a long one the beginning. */
  shownPayload: string
  /** The user has had it masked anew and looks at it once more. */
  isReworked: boolean
}

/** `dataUrl` is the image, `host` where it is about to go. */
export type ImageRedactionRequest = { id: string; dataUrl: string; host: string }

/** A line of the ledger: sizes and counts, no content. */
export type EgressEntry = {
  at: string
  feature: string
  host: string
  /** Empty for requests that are no model calls. */
  model: string
  bytes: number
  masked: MaskCounters
  /** It left without masking, but for never-send words. */
  isPlain?: boolean
  hasImage: boolean
  /** It went to this machine itself. */
  isLocal: boolean
}

export type PrivacyStatus = {
  mode: 'unconfigured' | 'local' | 'masked' | 'plain'
  providerLabel: string
  /** Empty while nothing may be sent. */
  host: string
  localOnly: boolean
  maskEnabled: boolean
  todayEgressCount: number
  /** There were more: the ledger has no room for all of today's. */
  hasMoreToday: boolean
  recent: EgressEntry[]
  lastMask: MaskAudit | null
}
