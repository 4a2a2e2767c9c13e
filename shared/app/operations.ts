// What a page asks of the program's shell, and what the shell tells the pages.

import { pushed, request, sideBySide, task } from '../base/operations'
import type { AppLockResult, AppLockStatus, AppUpdateInfo, Preferences, PreferencesInput } from './app'
import type { TypedText } from './typedTexts'

export const appOperations = {
  getAppLockStatus: request<() => AppLockStatus>('applock:status'),
  unlockAppLock: request<(password: string) => boolean>('applock:unlock'),
  setAppLockPassword: request<(currentPassword: string, newPassword: string) => AppLockResult>('applock:setPassword'),
  disableAppLock: request<(password: string) => AppLockResult>('applock:disable'),
  setAppLockIdleMinutes: request<(minutes: number) => AppLockStatus>('applock:setIdle'),
  getPreferences: request<() => Preferences>('prefs:get'),
  setPreferences: request<(input: PreferencesInput) => Preferences>('prefs:set'),
  checkAppUpdate: request<() => AppUpdateInfo>('app:checkUpdate'),
  openWindow: request<(route?: string) => void>('window:open'),
  openReferenceWindow: request<(route: string) => void>('window:openReference'),
  writeClipboardText: request<(text: string) => void>('clipboard:writeText'),
  /** Answers nothing, so that it works behind the lock too. A value of null forgets the text. */
  keepTyped: task<(text: TypedText) => void>('typed:keep', sideBySide),
  /** The newest text of the place that no window has open; it then belongs to this one, until it lets go. `heldIds` are those
   *  that this page has open itself. */
  takeTyped: task<(place: string, heldIds: string[]) => TypedText | null>('typed:take', sideBySide),
  /** The same for all places that begin so. */
  takeAllTyped: task<(beginning: string, heldIds: string[]) => TypedText[]>('typed:takeAll', sideBySide),
  letGoTyped: request<(id: string) => void>('typed:letGo'),
  /** Where `takeTyped` would find something for this window, or has found it. */
  listTypedPlaces: task<(beginning: string) => string[]>('typed:places', sideBySide),
}

export const appEvents = {
  onDataChanged: pushed<() => void>('data:changed'),
  onAppLockChanged: pushed<(status: AppLockStatus) => void>('applock:changed'),
  onAppLockSetupHint: pushed<() => void>('applock:setupHint'),
  onWindowNavigate: pushed<(route: string) => void>('window:navigate'),
  onLayoutToggleNotesOnly: pushed<() => void>('layout:toggleNotesOnly'),
  onAppUpdateAvailable: pushed<(update: AppUpdateInfo) => void>('app:updateAvailable'),
}
