import type { AiRecord } from '../../shared/ai/records'
import { toastUndo } from '../ui/toast'

/** One click is enough, since another one brings it back. `reload` reads the list in which it stands. */
export async function deleteAiRecord(record: AiRecord, reload: () => void): Promise<void> {
  await kestrane.deleteAiRecord(record.id)
  reload()
  toastUndo(`已删除「${record.title}」`, async () => {
    await kestrane.restoreAiRecord(record)
    reload()
  })
}
