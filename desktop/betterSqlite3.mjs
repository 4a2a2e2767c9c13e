// Takes the place of better-sqlite3 on plain Node. The package runs as it comes, in Electron too, but it crashes Node
// before 22.14. There version 12 serves, which `scripts/setup.mjs` compiles.

import { createRequire } from 'node:module'

export const packageName = Number(process.versions.napi) < 10 ? 'better-sqlite3-12' : 'better-sqlite3'

export default createRequire(import.meta.url)(packageName)
