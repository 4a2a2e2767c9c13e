// The pages' requests about the account and the sync. Arguments are passed on as texts, a missing one as the empty text.

import type { accountOperations } from '../../shared/account/operations'
import { getDatabase } from '../base/database'
import type { HandlersOf } from '../base/serve'
import { getStatus, listDevices, login, logout, requestDeletion, requestOtp, revokeDevice } from './account'
import { resolveSyncConflict, syncNow } from './noteSync'
import {
  confirmSyncEnabled,
  findSharedSyncKey,
  joinSync,
  prepareSync,
  regenerateRecoveryCode,
  unlockSync,
} from './syncKeys'

export const accountHandlers = {
  getAccountStatus: () => getStatus(),
  listAccountDevices: () => listDevices(),
  requestAccountOtp: (phone) => requestOtp(asText(phone)),
  accountLogin: (phone, code) => login(asText(phone), asText(code)),
  accountLogout: () => logout(),
  requestAccountDeletion: () => requestDeletion(),
  revokeAccountDevice: (deviceId) => revokeDevice(asText(deviceId)),
  findSharedSyncKey: () => findSharedSyncKey(),
  prepareSync: (password) => prepareSync(asText(password)),
  confirmSyncEnabled: (notedCode) => confirmSyncEnabled(asText(notedCode)),
  joinSync: (recoveryCode, password) => joinSync(asText(recoveryCode), asText(password)),
  regenerateRecoveryCode: (password) => regenerateRecoveryCode(asText(password)),
  unlockSync: (input) =>
    unlockSync({ password: asText(input?.password), recoveryCode: asText(input?.recoveryCode) || undefined }),
  syncNow: () => syncNow(getDatabase()),
  resolveSyncConflict: (objectId, resolution) => resolveSyncConflict(getDatabase(), asText(objectId), resolution),
} satisfies HandlersOf<typeof accountOperations>

function asText(value: unknown): string {
  return value ? String(value) : ''
}
