// Which field of a form a sum belongs to. The words right before it tell what it is: 支付违约金5000元. They must name the very
// thing that the field names, and say of it what the field says: that it is claimed, owed, paid or agreed.

import { type FormSlot, splitSlotLabel } from '../../shared/forms/formTypes'
import { type FactContext, plainLabel } from './factContext'

/** How sure it is that the field asks for this sum; 0 when it isn't. `isClaimed`: the form asks for it among the claims. */
export function rateSum({ label }: FormSlot, isClaimed: boolean, context: FactContext): number {
  const { state, thing } = readField(plainLabel(splitSlotLabel(label).field))
  const said = readSum(context)
  if (!said || !namesThing(said.words, thing)) return 0
  // 月租金 is no rent that is owed, and 每天150元 is the sum of nothing.
  const isMonthly = /月$/.test(state)
  if (said.period !== (isMonthly ? '月' : '') && !(thing === '抚养费' && said.period === '月')) return 0
  if (state.startsWith('已')) return Number(said.isPaid && (state !== '已垫付' || said.words.includes('垫付')))
  if (said.isPaid) return 0
  const { isClaim, before } = context
  if (/欠|未付/.test(state)) return isClaim && !said.isGivenBack ? 2 : Number(said.words.includes('欠'))
  const isLoan = thing === '借款' && /向.*借款$/.test(said.words)
  if (state === '约定' || thing.startsWith('合同'))
    return Number(isLoan || /约定|合同|协议|[：:]\s*(?:人民币)?$/.test(before))
  return Number(isClaimed === isClaim && !/[应欠未]/.test(isClaim ? '' : said.words))
}

/** 尚欠本金 says of the 本金 that it is owed. */
function readField(field: string): { state: string; thing: string } {
  const [, state = '', thing = ''] = /^(尚欠|欠付|拖欠|未付|已垫付|已.|约定|实际|每?月)?(.*)$/.exec(field) ?? []
  return { state, thing: simplify(thing) }
}

type SaidOfSum = {
  /** Up to the thing that the sum is the sum of: 判令被告支付违约金. */
  words: string
  /** 月 for a sum that is due each month. */
  period: string
  isPaid: boolean
  isGivenBack: boolean
}

/** A comma within a sum parts nothing, and nor does the 、 of 货款、违约金350000元. */
const CLAUSE_END = /[，（）()]|,(?!\d{3})|(?<=元)\s*[、及和与或]/
/** Tell no more of the sum than its size. */
const FILLERS = /(?:[合共总累]计|共|计|为|是|约|暂定|人民币|[：:￥¥\s])+$/
const PERIOD = /每一?个?([天日月季年])度?|(?<!\d)([月年])(?=租|工资|平均|均)/
/** What it is reckoned from: 以100000元为基数, 100000元的利息. */
const IS_BASE = /^\s*(?:的|为(?:基数|本金|标准|限)|[以之][内上下])/
const HOW_RECKONED = /^(?:以(?!上)|按|自|从|暂|计|截|至|[\d年月日]+$)/

/** Null where the sum is one of nothing, or of several things. */
function readSum({ before, behind }: FactContext): SaidOfSum | null {
  if (IS_BASE.test(behind)) return null
  const clauses = before
    .split(CLAUSE_END)
    .map((clause) => clause.replace(/^[\s、及和与或并]+|^\s*(?:[一二三四五六七八九十]+|\d+)\s*[、.．]\s*/, ''))
  const clause = clauses.at(-1) ?? ''
  const [, each = '', ofEach = ''] = PERIOD.exec(clause) ?? /^\s*[/／每]一?个?([天日月季年平])/.exec(behind) ?? []
  const words = clause.replace(/每一?个?[天日月季年]度?/, '').replace(FILLERS, '')
  const isPaid = /已(?:经)?[^，]{0,12}?[付还偿]/.test(words)
  const said = { period: each || ofEach, isPaid, isGivenBack: /退|返还/.test(words) }
  if (!isPartial(words)) return { ...said, words: words + readThingBehind(behind) }
  // 以上共计5000元 tells of all that stands before.
  if (/[合共总累]/.test(clause)) return null
  const earlier = clauses.slice(0, -1).findLast((other) => !isPartial(other)) ?? ''
  return { ...said, words: earlier.replace(/[\d,.]+[万亿]?元.*$/, '').replace(FILLERS, '') }
}

/** 已付200元 and 暂计至今日为2300元 leave it to the words before them what is paid or reckoned. */
function isPartial(words: string): boolean {
  return words === '' || HOW_RECKONED.test(words) || /^[^，]{0,4}已(?:经)?(?:支付|归还|偿还|付|还)$/.test(words)
}

/** 尚欠350000元货款 */
function readThingBehind(behind: string): string {
  return /^([^，、；（()及和与并]{2,6})(?=[，、；（(及和与并]|[尚至]?[今未]|$)/.exec(behind)?.[1] ?? ''
}

/** What may stand before the thing without changing it. 双倍工资 and 后续医疗费 are others. */
const NEUTRAL_END =
  /(?:^|\d、|[的了付还偿欠赔担发收清告人方\d年月：:.．]|\d日|公司|期间|逾期|期内|借款|付款|剩余|全部|房屋|双方|约定|合同)$/

function namesThing(words: string, thing: string): boolean {
  if (thing === '') return true
  const said = simplify(words)
  return thing.split(/或者|[、和]/).some((name) => {
    const [place] = [...said.matchAll(new RegExp(`${toPattern(name)}$`, 'g'))]
    return place !== undefined && NEUTRAL_END.test(said.slice(0, place.index))
  })
}

/** 精神抚慰金 is called 精神损害抚慰金 too, and 迟延履行利息 is 迟延履行期间的债务利息. */
function toPattern(name: string): string {
  if (name === '款') return '(?:合同)?总?[货价]?款'
  // 偿还借款100000元
  if (name === '本金') return '(?:本金|借款)'
  if (name === '合同总款') return '总款'
  // 以上合计162740元
  if (/^标的|^申请执行/.test(name)) return `(?:${name}(?:总?款)?|(?:以上|上述).{0,6})`
  const words = name.length > 3 ? (name.match(/..(?=..)|.+/g) ?? []) : [name]
  return words.join('.{0,6}?') + (/[款金费息资偿]$/.test(name) ? '' : '(?:总?款)?')
}

/** One word for each thing: 医疗费用 is 医疗费, 误工损失 is 误工费, 工程价款 is 工程款. */
function simplify(words: string): string {
  return words
    .replace(/(?:数额|金额|总额|标准|额)$/, '')
    .replace(/费用$|损失$/, '费')
    .replace(/价款?$/, '款')
    .replace(/补偿金$/, '补偿')
    .replace(/物业.{2}费$/, '物业费')
}
