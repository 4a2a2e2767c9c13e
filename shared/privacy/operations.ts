// What a page may ask about the privacy step, and what the privacy step asks the user.

import type { FileActionResult, Preferences } from '../app/app'
import { pushed, request } from '../base/operations'
import type { EgressDecision, HeldPreview, ImageRedactionRequest } from './egress'
import type { MaskTermList } from './maskTermLists'

export const privacyOperations = {
  exportEgressLog: request<() => FileActionResult>('privacy:exportLog'),
  /** Answers how many entries the ledger held. */
  clearEgressLog: request<() => number>('privacy:clearLog'),
  /** Answers to a question that is no longer open change nothing. */
  respondEgressPreview: request<(id: string, decision: EgressDecision) => void>('privacy:previewDecision'),
  /** `redacted` is the image to send as a data URL, null when none may go. */
  respondImagePreview: request<(id: string, redacted: string | null) => void>('privacy:imageDecision'),
  /** For a page that may have missed something: asks the open question again, and answers its id. */
  repeatPrivacyQuestion: request<() => string | null>('privacy:repeatQuestion'),
  /** Add a word to one of the user's lists, or take it away. Both answer all preferences as they are then. */
  addMaskTerm: request<(list: MaskTermList, term: string) => Preferences>('privacy:addTerm'),
  removeMaskTerm: request<(list: MaskTermList, term: string) => Preferences>('privacy:removeTerm'),
}

export const privacyEvents = {
  onEgressPreview: pushed<(preview: HeldPreview) => void>('privacy:preview'),
  onImagePreview: pushed<(request: ImageRedactionRequest) => void>('privacy:imagePreview'),
  /** It was answered, stopped or came to the end of its time. */
  onPrivacyQuestionClosed: pushed<(id: string) => void>('privacy:questionClosed'),
}
