// What goes with an article or a law that is deleted for good, for the question before.

import type { AttachedTo } from '../../shared/library/laws'

/** Empty when nothing hangs on it but notes, which stay. */
export async function describeAttached(target: AttachedTo): Promise<string> {
  const { highlights, relations, folderItems, favorites } = await kestrane.countAttached(target)
  const parts = [
    highlights > 0 && `${highlights} 处高亮`,
    relations > 0 && `${relations} 个法条关联`,
    folderItems > 0 && `${folderItems} 处案件收录`,
    favorites > 0 && `${favorites} 个收藏`,
  ].filter(Boolean)
  return parts.length > 0 ? `一并删除的还有 ${parts.join('、')}。` : ''
}
