import { formatLawRefText } from '../../../shared/library/lawRefSpans'
import type { Article } from '../../../shared/library/laws'
import { copyText } from '../../ui/copyText'
import { toast } from '../../ui/toast'

/** As it is quoted in a document. */
export async function copyArticleCitation({ lawTitle, displayNumber, text }: Article): Promise<void> {
  await copyText(`${formatLawRefText(lawTitle, displayNumber)}：${text}`)
  toast('已复制规范引用')
}
