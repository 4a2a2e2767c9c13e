// What the tabs of a case can do besides showing it.

import { isOpen } from '../../../shared/folders/dueState'
import type { FolderDetail, FolderEvent } from '../../../shared/folders/folders'
import { errorMessage } from '../../ui/errorMessage'
import { toast } from '../../ui/toast'
import type { FolderTab } from '../FolderDetailPage'

export type FolderActions = {
  /** Runs a change, tells its outcome and reads the case again. Never fails: whoever calls goes on afterwards. False when the
   *  change has. */
  run: (action: () => Promise<unknown>, message?: string) => Promise<boolean>
  openTab: (tab: FolderTab) => void
  addKeyDate: () => void
  pasteShorthand: () => void
}

export type TabProps = { detail: FolderDetail; actions: FolderActions }

export async function runFolderAction(action: () => Promise<unknown>, message?: string): Promise<boolean> {
  try {
    await action()
    if (message) toast(message, { tone: 'success' })
    return true
  } catch (error) {
    toast(errorMessage(error, '这一步没有完成，请再试一次'), { tone: 'danger' })
    return false
  }
}

/** Deadlines to meet and hearings to attend, the earliest first. */
export function openDates({ events }: FolderDetail): FolderEvent[] {
  return events.filter(isOpen)
}

/** In place of the open dates. */
export function tellNoneOpen({ events }: FolderDetail): string {
  return events.some(({ kind }) => kind === 'deadline') ? '期限都已完成。' : '还没有期限。'
}

/** A calendar keeps what was imported once. */
export const CALENDAR_STAYS = '导出过日历的话，请重新导出并核对旧的条目'

export function heading(title: string, count: number): string {
  return count > 0 ? `${title}（${count}）` : title
}
