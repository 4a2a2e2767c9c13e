// Which field of a form a sum belongs to. The words right before it tell what it is: 支付违约金5000元. They must name the very
// thing that the field names, and say of it what the field says: that it is claimed, owed, paid or agreed.

import type { AskedSum } from '../../shared/forms/asked'
import type { FormSlot } from '../../shared/forms/formTypes'
import { longestFirst } from '../privacy/partyLabels'
import type { FactContext } from './factContext'

/** How sure it is that the field asks for this sum; 0 when it isn't. */
export function rateSum({ names, state, isMonthly = false }: AskedSum, context: FactContext): number {
  const said = readSum(context)
  if (!said || !namesThing(said.words, names)) return 0
  // 月租金 is no rent that is owed, and 每天150元 is the sum of nothing.
  const isOfPeriod = said.period === (isMonthly ? '月' : '') || (names.includes('抚养费') && said.period === '月')
  if (state === 'any') return Number(said.period === '')
  if (!isOfPeriod || said.isPaid !== (state === 'paid' || state === 'advanced')) return 0
  const { isClaim, isContract, before } = context
  switch (state) {
    case 'paid':
      return 1
    case 'advanced':
      return Number(said.words.includes('垫付'))
    case 'owed':
      // What was owed on the day of an IOU or a statement may have been paid since.
      return isClaim && !said.isGivenBack ? 2 : Number(said.words.includes('欠') && !isContract)
    case 'agreed':
      return Number(isContract || /约定|合同|协议|[：:]\s*(?:人民币)?$/.test(before) || /向.*借款$/.test(said.words))
    case 'claimed':
      return Number(isClaim)
    case 'told':
      return Number(!isClaim && !/[应欠未]/.test(said.words))
  }
}

/** Whether whoever files the form asks for this sum. */
export function isOwnClaim({ asks }: FormSlot): boolean {
  return asks?.of === 'sum' && (asks.state === 'claimed' || asks.state === 'owed')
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
/** 二被告各偿还50000元 claims twice as much. */
const IS_EACH = /(?:各自?|分别)[向支偿赔给归返付退]|每[人名位户]/
/** 暂计至今日, but 截至今日的利息 says what it is. */
const HOW_RECKONED = /^(?:(?:以(?!上)|按|自|从|暂|计|截|至)(?!.*(?:息|金|费|损失)$)|[\d年月日]+$)/

/** Null where the sum is one of nothing, or of several things. */
function readSum({ before, behind, isClaim, isContract }: FactContext): SaidOfSum | null {
  if (IS_BASE.test(behind) || (isClaim && IS_EACH.test(before))) return null
  const clauses = before
    .split(CLAUSE_END)
    .map((clause) => clause.replace(/^[\s、及和与或并]+|^\s*(?:[一二三四五六七八九十]+|\d+)\s*[、.．]\s*/, ''))
  const clause = clauses.at(-1) ?? ''
  const [, each = '', ofEach = ''] = PERIOD.exec(clause) ?? /^\s*[/／每]一?个?([天日月季年平])/.exec(behind) ?? []
  const words = clause.replace(/每一?个?[天日月季年]度?/, '').replace(FILLERS, '')
  const isPaid = /已(?:经)?[^，]{0,12}?[付还偿]/.test(words)
  const said = { period: each || ofEach, isPaid, isGivenBack: /退|返还/.test(words) }
  // 今借到张三人民币5000元, 李四向张三借款5000元
  if (/向[^，]{2,16}借款$/.test(words) || (isContract && /^[今兹现]?(?:向.{2,12})?借(?!款)/.test(words))) {
    return { ...said, words: '向借款' }
  }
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
  /(?:^|\d、|\s|平均|[笔批向的了付还偿欠赔担发收清告人方\d年月：:.．]|\d日|公司|期间|逾期|期内|借款|付款|剩余|全部|房屋|双方|约定|合同)$/

function namesThing(words: string, names: string[]): boolean {
  if (names.length === 0) return true
  const [name] =
    new RegExp(`(?:${longestFirst(names).join('|')})(?:用|(?<!付款)损失|本金|数额|金额|总额|总?价?款)?$`).exec(words) ??
    []
  return name !== undefined && NEUTRAL_END.test(words.slice(0, words.length - name.length))
}
