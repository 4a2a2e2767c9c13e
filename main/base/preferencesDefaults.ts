// The values of a new installation. They are part of what the privacy policy promises (that identifiers are masked
// before a text leaves the machine, for example): change them only together with that promise.

import type { Preferences } from '../../shared/app/app'
import { EMPTY_LAWYER_PROFILE } from '../../shared/forms/lawyerProfile'

export const DEFAULTS: Readonly<Preferences> = {
  allowOfficialEdits: false,
  aiLocalOnly: false,
  aiMaskIdentifiers: true,
  startupUpdateCheck: true,
  aiCloudConsent: {},
  aiPreviewBeforeSend: false,
  aiHoldOnRisks: true,
  maskForceTerms: [],
  maskRedactTerms: [],
  aiFirstEgressPreviewed: false,
  preferredRegions: [],
  regionsAskAnswered: false,
  aiOverseasDisabled: false,
  aiDefaultTier: 'fast',
  analyticsEnabled: true,
  analyticsAnonId: '',
  lastRunVersion: '',
  lawyerProfile: { ...EMPTY_LAWYER_PROFILE },
  deadlineRemindersSent: [],
}
