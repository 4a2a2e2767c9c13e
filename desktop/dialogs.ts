// File dialogs, message boxes and error boxes. Nobody sits before the stand-in: a test answers in advance through the
// door, and a dialog without an answer is cancelled.

import { setTimeout as wait } from 'node:timers/promises'
import type { Members } from './electronTypes'
import { isControlled, reportWish, WrongCommand } from './report'

const answers = new Map<string, object[]>()

/** An answer that was sent just before the click may still be on its way. */
const ANSWER_GRACE_MS = 100

/** The answer may lack what it has in common with a cancelled one. */
export function queueAnswer(dialogName: string, answer: object = {}): void {
  if (!Object.hasOwn(CANCELLED, dialogName)) throw new WrongCommand(`No such dialog: ${dialogName}`)
  answers.set(dialogName, [...(answers.get(dialogName) ?? []), answer])
}

/** Those that no dialog has asked for. */
export function forgetAnswers(): void {
  answers.clear()
}

const CANCELLED = {
  showOpenDialog: { canceled: true, filePaths: [] as string[] },
  showSaveDialog: { canceled: true, filePath: '' },
  showMessageBox: { response: 0, checkboxChecked: false },
}

type DialogName = keyof typeof CANCELLED
type Owner = { id: number }
/** The window that a dialog belongs to may be left out. */
type DialogArguments<Options> = [Options] | [Owner, Options]

async function ask<Name extends DialogName>(name: Name, args: unknown[]): Promise<(typeof CANCELLED)[Name]> {
  const options = args.at(-1) as Electron.MessageBoxOptions | undefined
  const owner = args.length > 1 ? (args[0] as Owner) : undefined
  reportWish(name, { window: owner?.id, ...options, ...(isControlled && { options }) })
  if (isControlled && !answers.get(name)?.length) await wait(ANSWER_GRACE_MS)
  const cancelled = name === 'showMessageBox' ? { response: options?.cancelId ?? 0 } : {}
  return { ...CANCELLED[name], ...cancelled, ...answers.get(name)?.shift() }
}

export const dialog = {
  showOpenDialog: (...args: DialogArguments<Electron.OpenDialogOptions>) => ask('showOpenDialog', args),
  showSaveDialog: (...args: DialogArguments<Electron.SaveDialogOptions>) => ask('showSaveDialog', args),
  showMessageBox: (...args: DialogArguments<Electron.MessageBoxOptions>) => ask('showMessageBox', args),
  /** Works before the program is ready, as a failed start needs it. */
  showErrorBox(title: string, content: string): void {
    reportWish('showErrorBox', { title, content })
    if (isControlled) console.error(`${title}\n${content}`)
  },
} satisfies Members<Electron.Dialog, 'showOpenDialog' | 'showSaveDialog' | 'showMessageBox' | 'showErrorBox'>
