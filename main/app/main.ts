// The entry of the main process: one program per user, from the first step of its start to the last of its end.

import tls from 'node:tls'
import { app } from 'electron'
import { stopRoutineHost } from '../agent/routineHost'
import { bringToFront, listAppWindows } from '../base/appWindows'
import { closeDatabase } from '../base/database'
import { stopAllTasks } from '../base/tasks'
import { endTelemetry } from '../statistics/telemetry'
import { createAppMenu } from './appMenu'
import { adoptReferenceWindow } from './companionWindows'
import { endAfterFailure, installCrashGuards } from './crashGuards'
import { openLibraryWithUser, reportFailedStart } from './failedDatabase'
import { lockDownRendererNetwork, refusePermissions, registerImageScheme, serveNoteImages } from './pageRequests'
import { isWaitingToEnd, mayEnd } from './programEnd'
import { readWindowStates, saveWindowStatesForQuit } from './windowStates'
import { createWindow } from './windows'
import { connectAreas, openLibrary, prepareAreas, runStartSteps } from './wiring'

const MAX_RESTORED_WINDOWS = 6
/** Windows shows notifications only of a program whose entry in the start menu has this id: an installer must write it there. */
const WINDOWS_APP_ID = 'Kestrane.Kestrane'

installCrashGuards()
registerImageScheme()
// In a checkout Electron's own id serves.
if (process.platform === 'win32' && app.isPackaged) app.setAppUserModelId(WINDOWS_APP_ID)
// Date fields have the order of the program's language, whatever the system speaks.
app.commandLine.appendSwitch('lang', 'zh-CN')
// A change written in one window shows at once in a covered window beside it.
app.commandLine.appendSwitch('disable-renderer-backgrounding')
app.commandLine.appendSwitch('disable-backgrounding-occluded-windows')

if (app.requestSingleInstanceLock()) {
  app.on('second-instance', showFirstWindow)
  app.on('before-quit', saveWindowStatesForQuit)
  // Until the last window has closed, its page may still save what the user wrote.
  app.on('will-quit', (event) => {
    if (!mayEnd()) return event.preventDefault()
    stopRoutineHost()
    stopAllTasks()
    closeDatabase()
    endTelemetry()
  })
  app.on('window-all-closed', () => {
    if (process.platform !== 'darwin') app.quit()
  })
  app
    .whenReady()
    .then(start)
    .catch((error) => endAfterFailure('start-up', error))
} else {
  app.quit()
}

async function start(): Promise<void> {
  lockDownRendererNetwork()
  refusePermissions()
  serveNoteImages()
  try {
    prepareAreas()
    if (!(await openLibraryWithUser(openLibrary))) {
      app.quit()
      return
    }
    // The areas begin with requests of their own.
    runStartSteps([trustSystemCertificates])
    connectAreas()
  } catch (error) {
    reportFailedStart(error)
    app.quit()
    return
  }
  runStartSteps([createAppMenu])
  restoreWindows()
  app.on('activate', () => {
    if (!listAppWindows().length) createWindow()
  })
}

/** A firm that inspects its connections has its certificate in the system's store alone. Node 20 can't ask there. */
function trustSystemCertificates(): void {
  tls.setDefaultCACertificates?.([...tls.getCACertificates('default'), ...tls.getCACertificates('system')])
}

/** The windows opened last. One that cannot open is left out; the program does not go on without any. */
function restoreWindows(): void {
  const states = readWindowStates().slice(-MAX_RESTORED_WINDOWS)
  runStartSteps(
    states.map((state) => () => {
      const window = createWindow({ state })
      if (state.isReference) adoptReferenceWindow(window)
    }),
  )
  if (!listAppWindows().length) createWindow()
}

/** During a first start there may be no window yet; it comes by itself. */
function showFirstWindow(): void {
  const [window] = listAppWindows()
  if (window) bringToFront(window)
  else if (isWaitingToEnd()) createWindow()
}
