// What a finding proposes to write. Models also answer with an order, such as 删除该条款: in the contract it would be a clause.

import type { ReviewFinding } from './report'

const DELETION =
  /^[（(]?(?:建议|应当?|可)?(?:予以|整体|全部)?(?:删除|删去)(?:[该本此原整]?(?:条款|[条款项句段]|表述|内容|约定|规定|文字|部分))*[）)]?[。.]?$/

/** 无, 无需修改 and 同上. */
const NOTHING =
  /^(?:无|暂无|同上|不变|N\/?A|[-—–…./]+|[无不][需须必]要?(?:修改|调整|变更)|[保维][持留]原?(?:文|条款|约定|状|样|不变))[。.]?$/i
/** 建议明确付款期限 and 将“三十日”改为“十日” tell what to write: that is the lawyer's work. */
const ADVICE =
  /^(?:建议(?![零售价书稿方权])|(?:[将把][^“"「，。]{0,20})?[“"「][^”"」]+[”"」] ?(?:修?改|修订|调整|变更|替换)[为成])/

/** What is to stand in the place of the quoted words: nothing when they are to go. Null without a wording. */
export function readSuggestion(finding: Pick<ReviewFinding, 'suggestedText'>): string | null {
  const text = finding.suggestedText
  if (!hasSuggestion(finding)) return null
  if (DELETION.test(text.trim())) return ''
  return ADVICE.test(text.trim()) ? null : text
}

/** Advice without a wording counts: the lawyer must hear of it. */
export function hasSuggestion({ suggestedText }: Pick<ReviewFinding, 'suggestedText'>): boolean {
  return Boolean(suggestedText) && !NOTHING.test(suggestedText.trim())
}
