// The privacy step for tests that are about something else: it stands, and lets everything pass.

import { setPreferences } from '../base/preferences'
import { setMaskRules } from './transportHooks'

/** For a test with a user-data folder of its own. */
export function allowCloud(): void {
  setMaskRules(() => ({ force: [], redact: [], isStatuteVocabulary: () => false }))
  setPreferences({ aiMaskIdentifiers: false, aiHoldOnRisks: false, aiFirstEgressPreviewed: true })
}
