// Connects the areas of the main process at start-up: the privacy step first, then the database, what the areas ask of the
// shell, the pages' requests, and at last what runs in the background.

import { app } from 'electron'
import { startRoutineHost, wakeRoutineHost } from '../agent/routineHost'
import { askModelForText } from '../ai/imageRecognition'
import { setAiTaskRecorder, setArticleReader, setMaskAuditRecorder, setMaskRules } from '../ai/transportHooks'
import { attachWorkflowAudit } from '../audit/workflowRuns'
import { setDatabaseReopener } from '../backup/replaceLibrary'
import { scheduleAutoBackup } from '../backup/snapshots'
import { listAppWindows, pushEventToAll } from '../base/appWindows'
import { logMainError } from '../base/crashLog'
import { getDatabase, setDatabaseOpener } from '../base/database'
import { getPreferences } from '../base/preferences'
import { removeLeftovers } from '../base/temporaryFiles'
import { setPlaceFinder } from '../base/typedTexts'
import { letLawsTakeEffect, watchPendingLaws } from '../corpus/officialTexts'
import { seedGazetteCasesIfNeeded, seedGuidingCasesIfNeeded } from '../corpus/seedCases'
import { seedLawsIfNeeded } from '../corpus/seedLaws'
import { dataUpdatePublicKey } from '../corpus/signedFiles'
import { openDatabase } from '../database/openDatabase'
import { setCloudOcrCaller } from '../documents/cloudRecognition'
import { setOcrRunRecorder } from '../documents/recognizeImage'
import { createMaskAuditRecorder, readMaskRules } from '../folders/maskRules'
import { startDeadlineReminders } from '../folders/reminders'
import { refreshDeadlines } from '../folders/startedDeadlines'
import { refreshFolderWatchers, startFolderWatchers } from '../folders/watchers'
import { findAskedArticles } from '../library/citedArticles'
import { findDraftPlace } from '../library/draftPlaces'
import { isRepealed } from '../library/repeals'
import { scheduleFirstPass } from '../privacy/firstPass'
import { setOwnMessages } from '../privacy/maskTermLists'
import { refreshExperimentsConfig } from '../statistics/experimentsConfig'
import { initTelemetry, track, trackAiTask } from '../statistics/telemetry'
import { initAppLock, isAppLocked } from './appLock'
import { showPage } from './companionWindows'
import { handlers } from './handlers'
import { readOwnMessages } from './ownMessages'
import { registerHandlers } from './registerHandlers'
import { checkAppUpdate, startUpdateRecheck } from './releaseCheck'

/** What must stand before the library is opened. */
export function prepareAreas(): void {
  setDatabaseOpener(openDatabase)
  setDatabaseReopener(reopenDatabase)
  connectModelServices()
}

/** Call it with the library open. Throws when the program cannot work: no lock or no gate. */
export function connectAreas(): void {
  setOcrRunRecorder((run) => track('ocr_run', run))
  initAppLock()
  registerHandlers(handlers)
  runStartSteps([
    scheduleAutoBackup,
    scheduleFirstPass,
    startReleaseRecheck,
    startReminders,
    startWatchers,
    watchPendingLaws,
    startStatistics,
    startRoutines,
    removeLeftovers,
  ])
}

/** Without the rules for names nothing goes to another machine. */
function connectModelServices(): void {
  setMaskRules(readMaskRules)
  setMaskAuditRecorder(createMaskAuditRecorder())
  setOwnMessages(readOwnMessages)
  setPlaceFinder(findDraftPlace)
  setAiTaskRecorder(trackAiTask)
  setArticleReader(
    (ref) => findAskedArticles(getDatabase(), [ref])[0]?.text,
    (lawTitle) => isRepealed(getDatabase(), lawTitle),
  )
  setCloudOcrCaller((base64, mimeType, signal) =>
    askModelForText(`data:${mimeType};base64,${base64}`, '扫描件云端识别', signal),
  )
}

/** Opens the database and brings the library up to date; run again after a restore has replaced the file. */
export function openLibrary(): void {
  const db = getDatabase()
  attachWorkflowAudit(db)
  seedLawsIfNeeded(db)
  letLawsTakeEffect(db)
  // A case is linked to articles that the library already holds.
  seedGuidingCasesIfNeeded(db)
  seedGazetteCasesIfNeeded(db)
}

function reopenDatabase(): void {
  openLibrary()
  // The version that made the backup may have known fewer holidays and rules.
  runStartSteps([() => refreshDeadlines(getDatabase())])
  // At the start there is no window yet, and the watchers start later.
  if (listAppWindows().length > 0) refreshFolderWatchers()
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
  startDeadlineReminders({ isLocked: isAppLocked, openPage: showPage })
}

function startWatchers(): void {
  startFolderWatchers(wakeRoutineHost)
}

function startRoutines(): void {
  startRoutineHost({ database: getDatabase, isLocked: isAppLocked, openPage: showPage })
}

function startStatistics(): void {
  initTelemetry()
  void refreshExperimentsConfig()
}

function startReleaseRecheck(): void {
  startUpdateRecheck({
    isEnabled: () => getPreferences().startupUpdateCheck,
    check: () => checkAppUpdate(app.getVersion(), dataUpdatePublicKey()),
    notify: (update) => pushEventToAll('onAppUpdateAvailable', update),
  })
}
