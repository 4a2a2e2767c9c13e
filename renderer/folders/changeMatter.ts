import { tellMovedDeadlines } from '../../shared/folders/movedDeadlines'
import { LONG_TOAST_MS, toast } from '../ui/toast'

/** Runs a change of what a case says about itself, and tells which of its deadlines have moved with it. */
export async function changeMatter(folderId: string, change: () => Promise<unknown>): Promise<void> {
  const before = await kestrane.listFolderEvents(folderId)
  await change()
  const moved = tellMovedDeadlines(before, await kestrane.listFolderEvents(folderId))
  if (moved) toast(moved, { duration: LONG_TOAST_MS })
}
