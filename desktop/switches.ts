// The command line: Electron's own switches, and two of the stand-in's.
//   --user-data-dir=DIR           where the program keeps its files
//   --remote-debugging-port=N     lets a test or another browser look into the pages
//   --resources=DIR               runs the program as an installed one whose resources lie in DIR
//   --control                     opens the door for tests on standard input and output

import type { Members } from './electronTypes'

const switches = new Map<string, string>()
for (const argument of process.argv.slice(1)) {
  const match = /^--([^=]+)(?:=(.*))?$/s.exec(argument)
  if (match?.[1]) switches.set(match[1], match[2] ?? '')
}

/** What the program itself adds is meant for Chromium. */
export const chromiumSwitches: string[] = []

export function hasSwitch(name: string): boolean {
  return switches.has(name)
}

/** Undefined for a switch that is missing or has no value. */
export function switchValue(name: string): string | undefined {
  return switches.get(name) || undefined
}

export const commandLine = {
  appendSwitch: (name, value = '') => void chromiumSwitches.push(value ? `--${name}=${value}` : `--${name}`),
} satisfies Members<Electron.CommandLine, 'appendSwitch'>
