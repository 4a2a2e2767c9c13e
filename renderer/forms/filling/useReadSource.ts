import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { readSource } from '../formDrafts'

/** Fills the form from a document and tells what came of it. */
export function useReadSource(draftId: string) {
  return useAction(async (isRetry: boolean) => {
    const foundCount = await readSource(draftId, isRetry)
    if (foundCount === undefined) return
    const prefix = isRetry ? '云端识别完成，' : ''
    if (foundCount > 0) toast(`${prefix}从原文书认出 ${foundCount} 项要素，还缺的必填项会标黄`, { tone: 'success' })
    else toast(`${prefix}这份文件里没认出可用的要素，可以手工填`, { tone: 'danger' })
  }, '这份文件没有解析成功')
}
