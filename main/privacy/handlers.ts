// What serves the pages' requests about the privacy step. An answer that a page may have made up counts as a refusal.

import type { MaskTermList } from '../../shared/privacy/maskTermLists'
import type { privacyOperations } from '../../shared/privacy/operations'
import type { HandlersOf } from '../base/serve'
import { clearEgressEntries } from './egressLedger'
import { exportEgressLog } from './exportEgressLog'
import { addMaskTerm, removeMaskTerm } from './maskTermLists'
import { answerQuestion, repeatPrivacyQuestion } from './userQuestions'

export const privacyHandlers: HandlersOf<typeof privacyOperations> = {
  exportEgressLog: () => exportEgressLog(),
  clearEgressLog: () => clearEgressEntries(),
  respondEgressPreview: (id, decision) =>
    answerQuestion(id, decision === 'send' || decision === 'rework' ? decision : 'cancel'),
  respondImagePreview: (id, redacted) =>
    answerQuestion(id, typeof redacted === 'string' && redacted.startsWith('data:image/') ? redacted : null),
  repeatPrivacyQuestion,
  addMaskTerm: (list, term) => addMaskTerm(toList(list), String(term)),
  removeMaskTerm: (list, term) => removeMaskTerm(toList(list), String(term)),
}

/** A page could name any preference. */
function toList(list: unknown): MaskTermList {
  return list === 'maskRedactTerms' ? list : 'maskForceTerms'
}
