// What the tabs of a case can do besides showing it.

import type { FolderDetail, FolderEvent } from '../../../shared/folders/folders'
import { errorMessage } from '../../ui/errorMessage'
import { toast } from '../../ui/toast'
import type { FolderTab } from '../FolderDetailPage'

export type FolderActions = {
  /** Runs a change, tells its outcome and reads the case again. Never fails: whoever calls goes on afterwards. */
  run: (action: () => Promise<unknown>, message?: string) => Promise<void>
  openTab: (tab: FolderTab) => void
  addKeyDate: () => void
  pasteShorthand: () => void
}

export type TabProps = { detail: FolderDetail; actions: FolderActions }

export async function runFolderAction(action: () => Promise<unknown>, message?: string): Promise<void> {
  try {
    await action()
    if (message) toast(message, { tone: 'success' })
  } catch (error) {
    toast(errorMessage(error, '这一步没有完成，请再试一次'), { tone: 'danger' })
  }
}

/** The earliest first. */
export function openDeadlines({ events }: FolderDetail): FolderEvent[] {
  return events.filter(({ kind, status }) => kind === 'deadline' && status === 'open')
}

export function heading(title: string, count: number): string {
  return count > 0 ? `${title}（${count}）` : title
}
