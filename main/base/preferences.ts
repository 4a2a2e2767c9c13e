// The switches that the main process enforces, in `preferences.json`. A page could call the bridge and bypass a switch
// kept on its side, so only settings of pure presentation live there. Every read goes to the file.

import type { Preferences, PreferencesInput } from '../../shared/app/app'
import { asRecord, isRecord } from '../../shared/base/asRecord'
import { type LawyerProfile, sanitizeLawyerProfile } from '../../shared/forms/lawyerProfile'
import { soundMaskTerms } from '../../shared/privacy/maskTermLists'
import { DEFAULTS } from './preferencesDefaults'
import { settingsFile } from './settingsFile'

const preferencesFile = settingsFile('preferences.json', withDefaults, { indent: 2 })
/** What was stored last, for a damaged file: with it the words that the user never sends would be gone without a sign. */
const lastGoodFile = settingsFile('preferences.last.json', asRecord, { indent: 2, flush: false })

/** The defaults under what the file holds, key by key. */
export function getPreferences(): Preferences {
  return preferencesFile.read()
}

/** Stores the given keys and leaves the others, those of the lawyer's details too: two windows may change them. Answers what the
 *  file then holds: the old state when it refused. */
export function setPreferences(input: PreferencesInput): Preferences {
  const { lawyerProfile: details, ...changes } = asRecord(input) // A page may send anything.
  try {
    const stored = preferencesFile.change((old) => ({
      ...old,
      ...changes,
      lawyerProfile: details
        ? sanitizeLawyerProfile({ ...old.lawyerProfile, ...asRecord(details) })
        : old.lawyerProfile,
    }))
    lastGoodFile.change(() => stored)
    return stored
  } catch (error) {
    console.error('Failed to save preferences:', error)
    return getPreferences()
  }
}

function withDefaults(stored: unknown): Preferences {
  const isSound = stored === undefined || isRecord(stored)
  // What a damaged file forbade last is unknown: until the user decides anew, nothing goes to the cloud.
  const known = isSound ? asRecord(stored) : { ...lastGoodFile.read(), aiLocalOnly: true }
  return { ...structuredClone(DEFAULTS), ...known }
}

export function allowOfficialEdits(): boolean {
  return getPreferences().allowOfficialEdits
}

export function aiLocalOnly(): boolean {
  return getPreferences().aiLocalOnly
}

export function aiMaskIdentifiers(): boolean {
  return getPreferences().aiMaskIdentifiers
}

export function aiPreviewBeforeSend(): boolean {
  return getPreferences().aiPreviewBeforeSend
}

export function aiHoldOnRisks(): boolean {
  return getPreferences().aiHoldOnRisks
}

export function aiFirstEgressPreviewed(): boolean {
  return getPreferences().aiFirstEgressPreviewed
}

/** The user's terms that are always pseudonymised. */
export function maskForceTerms(): string[] {
  return soundMaskTerms(getPreferences().maskForceTerms)
}

/** The user's terms that are never sent, not even as a pseudonym. */
export function maskRedactTerms(): string[] {
  return soundMaskTerms(getPreferences().maskRedactTerms)
}

export function lawyerProfile(): LawyerProfile {
  return sanitizeLawyerProfile(getPreferences().lawyerProfile)
}

export function hasAiCloudConsent(provider: string): boolean {
  return asRecord(getPreferences().aiCloudConsent)[provider] === true
}

export function grantAiCloudConsent(provider: string): void {
  setPreferences({ aiCloudConsent: { ...getPreferences().aiCloudConsent, [provider]: true } })
}

export function withdrawAiCloudConsent(provider: string): void {
  const { [provider]: _withdrawn, ...others } = asRecord(getPreferences().aiCloudConsent)
  setPreferences({ aiCloudConsent: others as Preferences['aiCloudConsent'] })
}
