import type { Preferences, PreferencesInput } from '../../../shared/app/app'
import { asRecord } from '../../../shared/base/asRecord'

/** Throws a sentence for the user when the file still holds something else, as on a full disk. */
export async function savePreferences(changes: PreferencesInput): Promise<Preferences> {
  const stored = await kestrane.setPreferences(changes)
  const { lawyerProfile: details = {}, ...others } = changes
  const holds = (kept: object, given: object) =>
    Object.entries(given).every(([name, value]) => JSON.stringify(asRecord(kept)[name]) === JSON.stringify(value))
  const isStored = holds(stored, others) && holds(stored.lawyerProfile, details)
  if (!isStored) throw new Error('没有保存成功，配置文件里还是原来的内容。检查磁盘空间后再试一次。')
  return stored
}
