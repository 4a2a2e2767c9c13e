// The mistakes of form that need no judgement: they are found on this machine, before any model reads the contract. A rule
// that cries wolf is soon ignored, so each keeps silent where it can't be sure.

import type { ContractClause } from '../../shared/review/contract'
import type { ReviewFinding } from '../../shared/review/report'
import { checkAmounts } from './amountRule'
import { checkDates } from './dateRules'
import { checkIdentityNumbers } from './identityRule'
import { checkNumbering } from './numberingRule'
import { checkParties } from './partyRule'
import { checkPlaceholders } from './placeholderRule'
import { type ContractRuleResult, makeResult, type RuleKey } from './ruleResult'
import { checkShares } from './shareRule'

export function runContractRules(clauses: ContractClause[], contractType = 'generic'): ContractRuleResult[] {
  return [
    ...clauses.flatMap((clause, index) => [
      ...checkAmounts(clause),
      ...checkDates(clause),
      ...checkPlaceholders(clause, index === clauses.length - 1),
      ...checkIdentityNumbers(clause),
      ...checkShares(clause),
    ]),
    ...checkParties(clauses),
    ...checkEssentials(clauses, contractType),
    ...checkNumbering(clauses),
  ]
}

type Essential = {
  title: string
  /** By which words a contract shows that it has them. */
  words: RegExp
  analysis: string
}

const BREACH: Essential = {
  title: '缺少违约责任约定',
  // Also what follows a breach without these words.
  words:
    /违约|赔偿|(?:违反|逾期|迟延|[不未]履行|未按)[^。；\n]{0,60}(?:利息|[年月日罚]息|利率|解除|退还|返还|滞纳金|责任)/,
  analysis:
    '全文未见违约责任条款。对方违约时只能依法定标准追责，损失须自行举证；建议补充违约情形、违约金或赔偿计算方式。',
}
const DISPUTE: Essential = {
  title: '缺少争议解决约定',
  words: /仲裁|管辖|法院|诉讼|起诉|纠纷|争议的?解决|争议的?处理|协商解决/,
  analysis: '全文未见争议解决条款。发生纠纷时只能依法定管辖，建议明确约定诉讼管辖法院或仲裁机构。',
}
/** Leases of buildings and construction: 民事诉讼法第三十四条, and article 28 of its interpretation. */
const DISPUTE_OF_PROPERTY: Essential = {
  ...DISPUTE,
  analysis:
    '全文未见争议解决条款。这类纠纷的诉讼由不动产所在地法院专属管辖，不能另选法院；希望仲裁的，须写明仲裁机构。',
}
const SIGNING: Essential = {
  title: '缺少签署与生效约定',
  words: /签[字名章署]|盖章|[捺按摁]印|手印|生效|[一壹]式.{1,3}份/,
  analysis: '全文未见签署或生效条款。建议明确签署方式、份数与生效时间。',
}

function checkEssentials(clauses: ContractClause[], contractType: string): ContractRuleResult[] {
  const contract = clauses.map(({ text }) => text).join('\n')
  return listEssentials(contract, contractType)
    .filter(({ words }) => !words.test(contract))
    .map(({ title, analysis }) => makeResult('整体/缺失', { key: 'essential', severity: 'medium', title, analysis }))
}

const EMPLOYMENT = /劳动合同(?!法)|聘用合同|竞业限制/
/** What it doesn't change stands in the first contract. */
const AMENDMENT = /补充协议|变更协议/
const OF_PROPERTY =
  /(?:房屋?|商铺|店铺|门面|厂房|写字楼|办公[室楼]|公寓|住宅)[^。\n]{0,4}租赁|租房|土地承包|(?:工程|施工|装修|装饰)[^。\n]{0,6}(?:合同|协议)/
/** Of marriage, support and inheritance nobody may arbitrate: 仲裁法第三条. Courts decide without a clause. */
const OF_FAMILY = /(?:离婚|婚[前内]|[抚扶赡]养|收养|监护|继承|遗产|分家)[^，。；：\n]{0,8}(?:协议|合同|约定)/
/** In characters. Titles stand in them. */
const HEAD_LENGTH = 200

/** The lawyer may have left the type as it was: the title tells too. */
function listEssentials(contract: string, contractType: string): Essential[] {
  const head = contract.slice(0, HEAD_LENGTH)
  // Its statute settles what follows a breach, forbids most penalties (劳动合同法第二十五条), and names who decides
  // (劳动争议调解仲裁法第五条、第二十一条).
  if (contractType === 'labor' || EMPLOYMENT.test(head) || AMENDMENT.test(head)) return [SIGNING]
  if (OF_FAMILY.test(head)) return [BREACH, SIGNING]
  const isOfProperty = contractType === 'lease' || OF_PROPERTY.test(head)
  return [BREACH, isOfProperty ? DISPUTE_OF_PROPERTY : DISPUTE, SIGNING]
}

const DIFFERS = /大小写|不一致|不符|矛盾/
const IS_WRONG = /不存在|[错有]误|无效|颠倒|倒置|[早晚]于|不符|不一致|矛盾/

/** By which words a model's title tells that it repeats a rule. An amount, a date or a party is the subject of many a finding:
 *  only one that speaks of the same mistake is the rule's. */
const DUPLICATE_SIGNALS: Partial<Record<RuleKey, RegExp[]>> = {
  amount: [/金额|大写|小写|数额/, DIFFERS],
  date: [/日期|起止|年月日/, IS_WRONG],
  party: [/主体|名称|当事人|甲方与/, DIFFERS],
  placeholder: [/占位|未填|空白|待定|下划线/],
  numbering: [/编号|跳号|序号/],
  reference: [/引用|援引|条款不存在/, IS_WRONG],
  identity: [/身份证/, /有误|错误|无效|位数|不符/],
}

export function isDuplicateOfRule(
  { clauseIndex, title }: Pick<ReviewFinding, 'clauseIndex' | 'title'>,
  rules: ContractRuleResult[],
): boolean {
  return rules.some((rule) => {
    const signals = DUPLICATE_SIGNALS[rule.key]
    return rule.clauseIndex === clauseIndex && signals !== undefined && signals.every((signal) => signal.test(title))
  })
}
