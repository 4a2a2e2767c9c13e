import { formatLawRefText } from '../../../shared/library/lawRefSpans'
import type { Article } from '../../../shared/library/laws'
import { copyText } from '../../ui/copyText'

/** As it is quoted in a document. */
export function copyArticleCitation({ lawTitle, displayNumber, text }: Article): Promise<void> {
  return copyText(`${formatLawRefText(lawTitle, displayNumber)}：${text}`, '已复制规范引用')
}
