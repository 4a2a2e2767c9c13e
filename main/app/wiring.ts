// Connects the areas of the main process at start-up: the database first, then what the areas ask of the shell, then the
// pages' requests, at last what runs in the background.

import { app } from 'electron'
import { attachWorkflowAudit } from '../audit/workflowRuns'
import { pushEventToAll } from '../base/appWindows'
import { logMainError } from '../base/crashLog'
import { getDatabase, setDatabaseOpener } from '../base/database'
import { allowOfficialEdits, getPreferences } from '../base/preferences'
import { seedGazetteCasesIfNeeded, seedGuidingCasesIfNeeded } from '../corpus/seedCases'
import { seedLawsIfNeeded } from '../corpus/seedLaws'
import { dataUpdatePublicKey } from '../corpus/signedFiles'
import { openDatabase } from '../database/openDatabase'
import { removeLeftovers } from '../documents/temporaryFiles'
import { startDeadlineReminders } from '../folders/reminders'
import { startFolderWatchers } from '../folders/watchers'
import { setOfficialEditGuard } from '../library/officialEdits'
import { initAppLock, isAppLocked } from './appLock'
import { handlers } from './handlers'
import { registerHandlers } from './registerHandlers'
import { checkAppUpdate, startUpdateRecheck } from './releaseCheck'

/** Throws when the program cannot work: no database, no lock or no gate. */
export function registerIpcHandlers(): void {
  setDatabaseOpener(openDatabase)
  initializeService()
  setOfficialEditGuard(allowOfficialEdits)
  initAppLock()
  registerHandlers(handlers)
  runStartSteps([startReleaseRecheck, startReminders, startFolderWatchers, removeLeftovers])
}

/** Opens the database and brings the library up to date; run again after a restore has replaced the file. */
export function initializeService(): void {
  const db = getDatabase()
  attachWorkflowAudit(db)
  seedLawsIfNeeded(db)
  // A case is linked to articles that the library already holds.
  seedGuidingCasesIfNeeded(db)
  seedGazetteCasesIfNeeded(db)
}

/** The program also works without one of these steps: one that fails is logged, and the next one runs. */
export function runStartSteps(steps: (() => void)[]): void {
  for (const step of steps) {
    try {
      step()
    } catch (error) {
      logMainError('start-up', error)
    }
  }
}

function startReminders(): void {
  startDeadlineReminders(isAppLocked)
}

function startReleaseRecheck(): void {
  startUpdateRecheck({
    isEnabled: () => getPreferences().startupUpdateCheck,
    check: () => checkAppUpdate(app.getVersion(), dataUpdatePublicKey()),
    notify: (update) => pushEventToAll('onAppUpdateAvailable', update),
  })
}
