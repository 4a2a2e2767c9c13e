// The optional account: its devices, and the notes that its devices keep in step.

/** The account service enforces it; the mobile web page counts as a device too. */
export const DEVICE_LIMIT = 3
/** How often the service texts a login code to one number. */
export const OTP_RATE_LIMIT = { perMinute: 1, perDay: 5 }

export const MIN_SYNC_PASSWORD_LENGTH = 8

export type AccountDevice = {
  id: string
  name: string
  /** "mac", "win" or "web". */
  platform: string
  isCurrent: boolean
  lastSeenAt: string
}

export type AccountStatus = {
  isSignedIn: boolean
  syncEnabled: boolean
  /** False after every start, until the sync password or the recovery code was given. */
  isSyncUnlocked: boolean
  lastSyncedAt: string | null
  /** Empty while there is no mobile page. */
  mobileWebUrl: string
}

export type SyncResult = {
  pushed: number
  /** Notes fetched from the service, also those that this computer already had. */
  pulled: number
  conflicts: SyncConflictSummary[]
  /** Notes whose changes did not reach the service. They go out with the next run. */
  failed: number
  /** Notes at the service that don't open with this computer's key. */
  unreadable: number
  /** Why nothing could be fetched, in a sentence for the user; null when the service answered. */
  pullFailure: string | null
  /** Another computer has locked the account's notes with a key of its own. Nothing was sent then. */
  hasOtherKey: boolean
}

/** A note that was changed here and elsewhere. */
export type SyncConflictSummary = {
  /** False when this computer knows of no text that both sides had, as after a restore: only that they differ is certain. */
  hasSharedVersion: boolean
  kind: 'note'
  objectId: string
  localTitle: string
  /** Markdown, as the remote one. */
  localContent: string
  localUpdatedAt: string
  remoteTitle: string
  remoteContent: string
  remoteUpdatedAt: string
}

export const SYNC_RESOLUTIONS = ['keepLocal', 'keepRemote', 'keepBoth'] as const
export type SyncResolution = (typeof SYNC_RESOLUTIONS)[number]

/** One of the two opens the synced notes after a start. */
export type SyncUnlock = { password?: string; recoveryCode?: string }
