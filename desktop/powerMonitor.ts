// How long the user has been away.

import { EventEmitter } from 'node:events'
import type { Members } from './electronTypes'
import { system } from './system'

class PowerMonitor extends EventEmitter {
  getSystemIdleTime(): number {
    return system.idleSeconds
  }
}

export const powerMonitor = new PowerMonitor() satisfies Members<Electron.PowerMonitor, 'getSystemIdleTime'>
