// Light or dark: what the system prefers, unless the program decides. The pages see the same by `prefers-color-scheme`.

import { EventEmitter } from 'node:events'
import type { Members } from './electronTypes'
import { system, systemChanges } from './system'

class NativeTheme extends EventEmitter {
  get shouldUseDarkColors(): boolean {
    return system.dark
  }
}

export const nativeTheme = new NativeTheme() satisfies Members<Electron.NativeTheme, 'shouldUseDarkColors'>

systemChanges.on('dark', () => nativeTheme.emit('updated'))
