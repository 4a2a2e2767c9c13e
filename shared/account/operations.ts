// What a page asks of the account and of the note sync.

import { request } from '../base/operations'
import type { AccountDevice, AccountStatus, SyncResolution, SyncResult, SyncUnlock } from './account'

export const accountOperations = {
  getAccountStatus: request<() => AccountStatus>('account:status'),
  /** Fails when the service doesn't answer. */
  listAccountDevices: request<() => AccountDevice[]>('account:devices'),
  requestAccountOtp: request<(phone: string) => void>('account:otp'),
  accountLogin: request<(phone: string, code: string) => void>('account:login'),
  accountLogout: request<() => void>('account:logout'),
  requestAccountDeletion: request<() => Record<string, unknown>>('account:delete'),
  revokeAccountDevice: request<(deviceId: string) => void>('account:revokeDevice'),
  /** Whether another computer has already locked the account's notes: its recovery code is needed then. */
  findSharedSyncKey: request<() => boolean>('account:findSyncKey'),
  /** Answers the recovery code, which is shown once. */
  prepareSync: request<(password: string) => string>('account:prepareSync'),
  /** `notedCode` is the one that the user has noted: another window may have made a newer one. */
  confirmSyncEnabled: request<(notedCode: string) => void>('account:confirmSync'),
  /** With the recovery code of another computer, and a sync password for this one. */
  joinSync: request<(recoveryCode: string, password: string) => void>('account:joinSync'),
  regenerateRecoveryCode: request<(password: string) => string>('account:regenerateRecoveryCode'),
  unlockSync: request<(input: SyncUnlock) => void>('account:unlockSync'),
  syncNow: request<() => SyncResult>('account:syncNow'),
  resolveSyncConflict: request<(objectId: string, resolution: SyncResolution) => void>('account:resolveSyncConflict'),
}
