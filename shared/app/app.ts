// What the pages and the main process share of the program's shell: lock, preferences, releases, file actions.

import type { LawyerProfile } from '../forms/lawyerProfile'
import type { Article, Law } from '../library/laws'
import type { Note } from '../notes/notes'

export type AppLockStatus = { enabled: boolean; locked: boolean; idleMinutes: number }
export type AppLockResult = { ok: true } | { ok: false; message: string }

export type AppUpdateInfo = {
  currentVersion: string
  /** Null when nothing could be learned. */
  latestVersion: string | null
  hasUpdate: boolean
  notes: string
  downloadUrl: string
  checkedAt: string
}

/** The result of every action with a file dialog. `Own` is what an action tells of its success besides the file. */
export type FileActionResult<Own = unknown> =
  | ({ status: 'success'; path: string; message?: string } & Own)
  | { status: 'canceled' }
  | { status: 'failed'; message: string }

/** The switches and states that the main process enforces. Values come from a file and may have been edited by hand. */
export type Preferences = {
  allowOfficialEdits: boolean
  aiLocalOnly: boolean
  aiMaskIdentifiers: boolean
  startupUpdateCheck: boolean
  aiCloudConsent: Record<string, boolean>
  aiPreviewBeforeSend: boolean
  aiHoldOnRisks: boolean
  maskForceTerms: string[]
  maskRedactTerms: string[]
  aiFirstEgressPreviewed: boolean
  preferredRegions: string[]
  regionsAskAnswered: boolean
  aiOverseasDisabled: boolean
  aiDefaultTier: string
  analyticsEnabled: boolean
  analyticsAnonId: string
  lastRunVersion: string
  lawyerProfile: LawyerProfile
  deadlineRemindersSent: string[]
}

/** What is to change. */
export type PreferencesInput = Partial<Omit<Preferences, 'lawyerProfile'>> & { lawyerProfile?: Partial<LawyerProfile> }

export type Dashboard = {
  laws: Law[]
  recentNotes: Note[]
  /** Those that have lain untouched for longest. */
  untouchedNotes: Note[]
  favoriteArticles: Article[]
  recentArticles: Article[]
  stats: { lawCount: number; articleCount: number; noteCount: number; folderCount: number }
}
