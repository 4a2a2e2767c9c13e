// What a finding proposes to write. Models also answer with an order, such as 删除该条款: in the contract it would be a clause.

import type { ReviewFinding } from './report'

const DELETION =
  /^[（(]?(?:建议|应当?|可)?(?:予以|整体|全部)?(?:删除|删去)(?:[该本此原整]?(?:条款|[条款项句段]|表述|内容|约定|规定|文字|部分))*[）)]?[。.]?$/

/** What is to stand in the place of the quoted words: nothing when they are to go. Null without a suggestion. */
export function readSuggestion({ suggestedText }: Pick<ReviewFinding, 'suggestedText'>): string | null {
  if (!suggestedText) return null
  return DELETION.test(suggestedText.trim()) ? '' : suggestedText
}

export function hasSuggestion(finding: Pick<ReviewFinding, 'suggestedText'>): boolean {
  return readSuggestion(finding) !== null
}
