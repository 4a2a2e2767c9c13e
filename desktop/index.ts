// The stand-in for the module `electron`: the part of it that the main process uses, on plain Node and an installed
// Chromium. README.md tells how it works and what it can't do.

import { openControlDoor } from './control'
import { isControlled } from './report'

export { app } from './application'
export { BrowserWindow } from './browserWindow'
export { clipboard } from './clipboard'
export { dialog } from './dialogs'
export { ipcMain } from './ipcMain'
export { Menu, MenuItem } from './menu'
export { nativeTheme } from './nativeTheme'
export { Notification } from './notification'
export { powerMonitor } from './powerMonitor'
export { protocol, session } from './requests'
export { safeStorage } from './safeStorage'
export { screen } from './screen'
export { shell } from './shell'

if (isControlled) openControlDoor()
