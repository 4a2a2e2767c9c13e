// What a page asks of the program's shell, and what the shell tells the pages.

import { pushed, request } from '../base/operations'
import type { AppLockResult, AppLockStatus, AppUpdateInfo, Preferences } from './app'

export const appOperations = {
  getAppLockStatus: request<() => AppLockStatus>('applock:status'),
  unlockAppLock: request<(password: string) => boolean>('applock:unlock'),
  setAppLockPassword: request<(currentPassword: string, newPassword: string) => AppLockResult>('applock:setPassword'),
  disableAppLock: request<(password: string) => AppLockResult>('applock:disable'),
  setAppLockIdleMinutes: request<(minutes: number) => AppLockStatus>('applock:setIdle'),
  getPreferences: request<() => Preferences>('prefs:get'),
  setPreferences: request<(input: Partial<Preferences>) => Preferences>('prefs:set'),
  checkAppUpdate: request<() => AppUpdateInfo>('app:checkUpdate'),
  openWindow: request<(route?: string) => void>('window:open'),
  openReferenceWindow: request<(route: string) => void>('window:openReference'),
  writeClipboardText: request<(text: string) => void>('clipboard:writeText'),
}

export const appEvents = {
  onDataChanged: pushed<() => void>('data:changed'),
  onAppLockChanged: pushed<(status: AppLockStatus) => void>('applock:changed'),
  onAppLockSetupHint: pushed<() => void>('applock:setupHint'),
  onWindowNavigate: pushed<(route: string) => void>('window:navigate'),
  onLayoutToggleNotesOnly: pushed<() => void>('layout:toggleNotesOnly'),
  onAppUpdateAvailable: pushed<(update: AppUpdateInfo) => void>('app:updateAvailable'),
}
