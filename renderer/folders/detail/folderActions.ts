// What the tabs of a case can do besides showing it.

import { isOpen } from '../../../shared/folders/dueState'
import type { FolderDetail, FolderEvent } from '../../../shared/folders/folders'
import type { FolderTab } from '../FolderDetailPage'

export type FolderActions = {
  /** Runs a change, tells its success and reads the case again. Fails when the change has: whoever waits for it neither goes
   *  on nor says that it is done. */
  run: (action: () => Promise<unknown>, message?: string) => Promise<void>
  openTab: (tab: FolderTab) => void
  addKeyDate: () => void
  pasteShorthand: () => void
}

export type TabProps = { detail: FolderDetail; actions: FolderActions }

/** Deadlines to meet and hearings to attend, the earliest first. */
export function openDates({ events }: FolderDetail): FolderEvent[] {
  return events.filter(isOpen)
}

/** A calendar keeps what was imported once. */
export const CALENDAR_STAYS = '导出过日历的话，请重新导出并核对旧的条目'

export function heading(title: string, count: number): string {
  return count > 0 ? `${title}（${count}）` : title
}
