// What serves each request of a page. A page's arguments are unknown data: those that steer the shell are converted here,
// the others are checked by the area that they go to.

import { app, clipboard } from 'electron'
import type { AppUpdateInfo } from '../../shared/app/app'
import type { appOperations } from '../../shared/app/operations'
import type { operations } from '../../shared/operations'
import { accountHandlers } from '../account/handlers'
import { agentHandlers } from '../agent/handlers'
import { aiHandlers } from '../ai/handlers'
import { backupHandlers } from '../backup/handlers'
import { getPreferences, setPreferences } from '../base/preferences'
import type { HandlersOf } from '../base/serve'
import { keepTyped, letGoTyped, listTypedPlaces, takeAllTyped, takeTyped } from '../base/typedTexts'
import { corpusHandlers } from '../corpus/handlers'
import { dataUpdatePublicKey } from '../corpus/signedFiles'
import { documentHandlers } from '../documents/handlers'
import { draftHandlers } from '../drafts/handlers'
import { folderHandlers } from '../folders/handlers'
import { formHandlers } from '../forms/handlers'
import { libraryHandlers } from '../library/handlers'
import { noteHandlers } from '../notes/handlers'
import { privacyHandlers } from '../privacy/handlers'
import { questionHandlers } from '../questions/handlers'
import { reviewHandlers } from '../review/handlers'
import { skillHandlers } from '../skills/handlers'
import { statisticsHandlers } from '../statistics/handlers'
import { disableAppLock, getAppLockStatus, setAppLockIdleMinutes, setAppLockPassword, unlockApp } from './appLock'
import { openCompanionWindow, openReferenceWindow } from './companionWindows'
import { checkAppUpdate, noUpdate } from './releaseCheck'
import { createWindow } from './windows'

const shellHandlers = {
  getAppLockStatus: () => getAppLockStatus(),
  unlockAppLock: (password) => unlockApp(asText(password)),
  setAppLockPassword: (currentPassword, newPassword) =>
    setAppLockPassword(asText(currentPassword), asText(newPassword)),
  disableAppLock: (password) => disableAppLock(asText(password)),
  setAppLockIdleMinutes: (minutes) => setAppLockIdleMinutes(Number(minutes) || 0),
  getPreferences: () => getPreferences(),
  setPreferences: (input) => setPreferences(input),
  checkAppUpdate: () => checkAppUpdateIfAllowed(),
  openWindow: (route) => openWindow(asText(route)),
  // The page does not wait for the window.
  openReferenceWindow: (route) => void openReferenceWindow(asText(route)),
  writeClipboardText: (text) => clipboard.writeText(typeof text === 'string' ? text : ''),
  keepTyped: ({ windowId }, text) => keepTyped(windowId, text),
  takeTyped: ({ windowId }, place, heldIds) => takeTyped(windowId, place, heldIds),
  takeAllTyped: ({ windowId }, beginning, heldIds) => takeAllTyped(windowId, beginning, heldIds),
  letGoTyped,
  listTypedPlaces: ({ windowId }, beginning) => listTypedPlaces(windowId, beginning),
} satisfies HandlersOf<typeof appOperations>

export const handlers: HandlersOf<typeof operations> = {
  ...shellHandlers,
  ...libraryHandlers,
  ...corpusHandlers,
  ...noteHandlers,
  ...folderHandlers,
  ...documentHandlers,
  ...formHandlers,
  ...draftHandlers,
  ...reviewHandlers,
  ...questionHandlers,
  ...aiHandlers,
  ...privacyHandlers,
  ...skillHandlers,
  ...statisticsHandlers,
  ...agentHandlers,
  ...backupHandlers,
  ...accountHandlers,
}

/** A route opens beside the focused window; without one the window is a plain new one, as the menu's command opens. */
async function openWindow(route: string): Promise<void> {
  if (route) await openCompanionWindow(route)
  else createWindow()
}

async function checkAppUpdateIfAllowed(): Promise<AppUpdateInfo> {
  if (!getPreferences().startupUpdateCheck) return noUpdate(app.getVersion())
  return checkAppUpdate(app.getVersion(), dataUpdatePublicKey())
}

function asText(value: unknown): string {
  return value === undefined || value === null ? '' : String(value)
}
