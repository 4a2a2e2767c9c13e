// Checks that the main process uses nothing of `electron` that the stand-in lacks: it is type-checked once more, with the
// stand-in in the place of Electron's module. Electron's own types stay for what is only named.

import { spawnSync } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'

const project = path.resolve(import.meta.dirname, '..')
const types = path.join(project, 'out/types')
const declarations = fs.readFileSync(path.join(project, 'node_modules/electron/electron.d.ts'), 'utf8')

/** Classes of which the stand-in has its own. */
const OWN_CLASSES = ['BrowserWindow', 'Menu', 'MenuItem', 'Notification']

function listTypeNames() {
  const [, module = ''] = /namespace CrossProcessExports \{(.*?)\n {2}\}\n/s.exec(declarations) ?? []
  const names = [...module.matchAll(/^ +type (\w+) = Electron\./gm)].map(([, name]) => name)
  if (!names.length) throw new Error("Electron's types are laid out in a new way: mend this script.")
  return names.filter((name) => !OWN_CLASSES.includes(name))
}

fs.mkdirSync(path.join(types, 'electron'), { recursive: true })
// With its module block in place, TypeScript would prefer it to the stand-in.
const withoutModule = declarations.replace(/declare module 'electron' \{[^}]*\}/, '')
fs.writeFileSync(path.join(types, 'electron/index.d.ts'), withoutModule)
const named = listTypeNames().map((name) => `export type ${name} = Electron.${name}\n`)
fs.writeFileSync(path.join(types, 'module.ts'), `export * from '../../desktop/index'\n${named.join('')}`)

const tsc = path.join(project, 'node_modules/typescript/bin/tsc')
const configuration = path.join(project, 'desktop/tsconfig.members.json')
const { status } = spawnSync(process.execPath, [tsc, '-p', configuration], { stdio: 'inherit' })
process.exitCode = status ?? 1
