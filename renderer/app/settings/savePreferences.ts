import type { Preferences } from '../../../shared/app/app'

/** Throws a sentence for the user when the file still holds something else, as on a full disk. */
export async function savePreferences(changes: Partial<Preferences>): Promise<Preferences> {
  const stored = await kestrane.setPreferences(changes)
  const isStored = Object.entries(changes).every(
    ([name, value]) => JSON.stringify(stored[name as keyof Preferences]) === JSON.stringify(value),
  )
  if (!isStored) throw new Error('没有保存成功，配置文件里还是原来的内容。检查磁盘空间后再试一次。')
  return stored
}
