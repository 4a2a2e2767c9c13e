// What a finding proposes to write. Models also answer with an order, such as 删除该条款: in the contract it would be a clause.

import { HIDDEN_WORD } from '../privacy/maskTermLists'
import type { ReviewFinding } from './report'

const DELETION =
  /^[（(]?(?:[该本此][条款项句处]{1,2})?(?:建议|应当?|可)?(?:予以?|整体|全部|直接)?(?:删除|删去)(?:[该本此原整]?(?:条款|[条款项句段]|表述|内容|约定|规定|文字|部分))*[）)]?[。.]?$/

/** 无, 无修改建议, 保留原约定, 同上, and with a reason before it: 该条款有效，无需修改. */
const NOTHING = new RegExp(
  '^(?:[^，。；]{0,8}(?:条款?|约定|表述|内容)[^，。；]{0,8}[，,])?(?:建议|可以?)?(?:暂?无|没有|同上|不变|N/?A|[-—–…./]+|' +
    '(?:暂?无|没有|[无不][需须必予作做]*要?)(?:修改|调整|变更)(?:建议|意见)?|' +
    '[保维][持留][原该本此]?(?:文|条款?|约定|状|样)?(?:不变)?)[。.]?$',
  'i',
)

/** 将“九十日”, 第二款, 在“到货”后, 九十日 and 应: what may stand before an order. */
const PLACE =
  '(?:应当?|[需宜可]|[将把由][^，。；]{0,20}|(?:(?:[本该此]|第[\\d一二三四五六七八九十]+)[条款项句])+|在[^，。；]{1,30}[前后尾]|[“"「（(][^”"」）)]+[”"」）)] ?|[\\d.%％一二三四五六七八九十百千万元年月日天内]+)?'
const ORDER =
  '(?:(?:修?改|修订|调整|变更|替换|缩短|延长|提高|降低|减少)[为成至到]|删[除去]|新增|增[加设]|加[上入]|补充(?!协议)|明确|细化|完善|[写列注]明|核[实对])(?!的|无误)'

/** What the model tells the lawyer beside the wording: （注：…）, 理由：…, （新增）, and several wordings to choose from. */
const REMARK =
  '[（(](?:建议(?![零售价书稿方权])|新增)|(?:^|[（(\\[【。；\\n])\\s*(?:修改|修订)?(?:备?注|说明|理由|依据|原因)[：:]|方案[一二12ABab][：:]|或者?[：:]'

/** What to do instead of what to write: that is the lawyer's work. So is a wording with a remark in it, and one that leaves out
 *  what stays. */
const ADVICE = new RegExp(
  `^请(?![求示款假])|^[该此]条(?!件)|^建议(?![零售价书稿方权])|${REMARK}|^${PLACE}${ORDER}|…|其[余他][^，。；]{0,6}不变`,
)

/** What is to stand in the place of the quoted words: nothing when they are to go. Null without a wording. */
export function readSuggestion(finding: Pick<ReviewFinding, 'originalText' | 'suggestedText'>): string | null {
  const { originalText, suggestedText: text } = finding
  // Its hole would take the place of the contract's own word.
  if (!hasSuggestion(finding) || HIDDEN_WORD.test(text)) return null
  if (DELETION.test(text.trim())) return ''
  // A contract that changes another one is written so itself.
  return ADVICE.test(text.trim()) && !ADVICE.test(originalText) ? null : text
}

/** Advice without a wording counts: the lawyer must hear of it. */
export function hasSuggestion({ suggestedText }: Pick<ReviewFinding, 'suggestedText'>): boolean {
  return Boolean(suggestedText) && !NOTHING.test(suggestedText.trim())
}
