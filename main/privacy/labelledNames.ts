// Finds who stands behind a label, in contracts, forms, records and minutes: 出租方（甲方）：王秀兰, 男  方：赵国强、孙玉梅. Any short
// word before a colon may be one. 方式：现金 and 甲方：负责施工 name nobody.

import { isCompanyName, readPersonBefore } from './companyNames'
import { EVERYDAY_SURNAMES } from './nameCharacters'
import { CJK } from './partyLabels'
import { COMPOUND_SURNAMES, NOT_IN_NAME, PUBLIC_BODY, ROLE_FOLLOWING_TERM, SURNAMES, words } from './partyWords'
import { couldBeName, hasTypicalGivenName, isOrdinaryWord, readPersonName, splitWords } from './personShape'
import { CITIES } from './places'
import { listCellsBelow, readHeadedCells } from './tables'

export type LabelledName = {
  value: string
  kind: 'person' | 'company'
  /** Whatever it sounds like: 昵称“老婆我错了”. */
  isCertain?: boolean
}

/** Everybody who stands behind a label, each once. */
export function findLabelledNames(text: string): string[] {
  return [...new Set(findLabelled(text).map(({ value }) => value))]
}

/** What stands below 客户 and 户名, be it a word. */
export const findHeadedWords = (text: string): string[] => listCellsBelow(text, isNameHeading)

/** What stands below 品名 or behind it: 章鱼, 黄桃. */
export const findGoods = (text: string): string[] => [
  ...listCellsBelow(text, isGoodsHeading),
  ...Array.from(text.matchAll(GOODS_LABEL), ([, goods = '']) => goods.split(/[、，,；;\s]/)).flat(),
]

/** What stands below 户籍地 and 岗位 or behind them, whatever it sounds like: 海南, 普工. */
export const findPlacesAndPosts = (text: string): string[] => [
  ...listCellsBelow(text, (cell) => PLACE_OR_POST.test(cell)),
  ...Array.from(text.matchAll(PLACE_OR_POST_LABEL), ([, found = '']) => found),
]

export function findLabelled(text: string): LabelledName[] {
  return [
    ...findBehindColons(text),
    ...[NICKNAME, TALKING, BYNAME, ACCOUNT].flatMap((pattern) =>
      Array.from(
        text.matchAll(pattern),
        ([, value = '', other = '']): LabelledName => ({ value: value || other, kind: 'person', isCertain: true }),
      ),
    ),
    ...[...Array.from(text.matchAll(SHOP), ([, name = '']) => name), ...findWorks(text)].map(
      (value): LabelledName => ({ value, kind: 'company' }),
    ),
    // Behind 姓名 may stand 张三 and 李四, or 入职 and 月数.
    ...readHeadedCells(text, isNameHeading, readNameCell, readNamesBehind),
  ]
}

/** 微信名是“山高路远慢慢走”: whatever stands there, somebody is called so. */
const NICKNAME =
  /(?:微信名字?|微博名|网名|昵称|群名片|(?<![A-Za-z])ID(?=[叫是])|搜索用户|[账帐]号名|花名|艺名|笔名|外号|绰号|诨名|主播|博主|用户名)(?:[叫是为]|[:：])?[“"「]([^“”"「」\n]{2,16})[”"」]/g

/** “香客”说“跟着文爷走”, 是“救世主”叫我建的 and 一个叫“春日迟迟”的, but not “通知”说 */
const TALKING =
  /(?:(?<=[个人位]叫)[“"「]([^“”"「」\n]{2,12})[”"」](?=的?[，,。])|[“"「]([^“”"「」，。！？\n]{2,12})(?<![书函单表知告明据款约同证信群文案])[”"」](?=说[“"「:：]|叫我|是谁[？?]|即[原被]告(?!的)))/g

/** 外号博士，管电脑, and 微信昵称：萍水相逢 */
const BYNAME =
  /(?:(?:外号|绰号|诨名)[叫是为]?|(?:微信名|网名|昵称|花名|发帖人|发布者|推荐名片)[:：] ?[[【]?|网名(?:[叫是为]| ))((?!未|无|匿名|是|什么|啥)\p{Script=Han}{2,3}|(?<=[:：] ?[[【]?|网名[叫是为 ])(?!未|无|匿名|是|什么|啥)\p{Script=Han}[^\s“”"「」，。、；,;:：（()）\]】]{3,11})(?=[，。、；,;）)\]】\s]|$)/gu

/** 快手号“老毕说茶” is found by it, but 账号“注销”功能 by nobody. */
const ACCOUNT =
  /(?:[账帐]号|快手号?|抖音号?|小红书号?|公众号|视频号)(?:名?[叫是为])?[“"「]([^“”"「」\n]{3,16})[”"」](?!功能|按钮|选项|页面|字样|的)/g
const SHOP = /(?:店名|网店|淘宝店|店铺)(?:名?[叫是为])?[“"「]([^“”"「」\n]{2,16})[”"」]/g

/** 原抚顺市第二水泵厂. Its town is looked for last, which is much quicker. */
const findWorks = (text: string) =>
  Array.from(text.matchAll(WORKS)).flatMap(({ index, 0: works }) => {
    const [, before = '', city = ''] = /((.{0,5}?)市?)$/su.exec(text.slice(Math.max(0, index - 5), index)) ?? []
    const own = CITIES.find((one) => city.endsWith(one))
    return own ? before.slice(city.length - own.length) + works : []
  })
const WORKS = /第[一二三四五六七八九十]{1,2}(?![届次个家批季])\p{Script=Han}{2,5}厂/gu

/** And 业主, 患者, 学生, 司机, 姓名/名称. */
const PERSON_COLUMN = '业主|户主|租客|客户|乘客|患者|学生|司机|家长|员工'
const NAME_COLUMN = new RegExp(
  `^(?!(?:货物|设备|商品|产品|物品|材料|药品|项目|工程|课程)名称)(?:[${CJK}/]{0,6}(?:姓名|户名|名称)|[${CJK}]{1,4}[方人员东]|[农承]包?户主?|${PERSON_COLUMN})$`,
)
const GOODS =
  '(?:品|货|药|菜)名(?:规格)?|品种|类别|材质|医嘱|处方|用药|(?:[产商物药菜样展食礼奖赠]品|货物|设备|材料|物资|原料|配料|标的物)(?:名称?|明细)?'
const GOODS_COLUMN = new RegExp(`^(?:${GOODS}|(?:服务|项目|工程|课程)(?:名称|明细))$`)
const GOODS_LABEL = new RegExp(`(?<![${CJK}])(?:${GOODS})[:：] ?([^\\n。]+)`, 'g')
const PLACES_AND_POSTS =
  '(?:户籍|出生|目的|始发|所在|[产发到装卸收]货?)地区?|籍贯|户籍|地区|省份|城市|岗位|工种|职[务位称]|学历|民族|考勤|颜色|状态'
const PLACE_OR_POST = new RegExp(`^(?:${PLACES_AND_POSTS})$`)
const PLACE_OR_POST_LABEL = new RegExp(`(?<![${CJK}])(?:${PLACES_AND_POSTS})[:：] ?([${CJK}]{2,4})(?![${CJK}])`, 'g')
/** 名称 beside 数量 and 单价 */
const isGoodsHeading = (cell: string, row: readonly string[]) =>
  GOODS_COLUMN.test(cell) ||
  (/^(?:名称|品目)$/.test(cell) && row.some((one) => /^(?:数量|单价|规格|型号|件数)/.test(one)))
/** But 户主 beside 男 tells who somebody is, and 长子 may stand below it. */
const isNameHeading = (cell: string, row: readonly string[]) =>
  NAME_COLUMN.test(cell) && !isGoodsHeading(cell, row) && !row.some((one) => /^[男女]$/.test(one))

/** But not 货物名称. */
const HOLDER_COLUMN = new RegExp(`(?:姓名|户名|[收付]款[人方]|[方人位司业户商东/]名称|${PERSON_COLUMN})$`)

/** Through them anybody pays. */
export const PAYMENT_SERVICE = /财付通|支付宝|微信|京东|美团|拼多多|银联|备付金/

/** Whatever stands below 对方户名 is a name: 昆山好又鲜超市. */
function readNameCell(cell: string, heading: string): LabelledName[] {
  if (PAYMENT_SERVICE.test(cell)) return []
  const names = readNamesBehind(cell, heading)
  // 田野 is somebody there.
  const mayBeCalled =
    (!isOrdinaryWord(cell) || (SURNAMES.has(cell.charAt(0)) && cell.length < 4)) && !MOVEMENT.test(cell)
  const isName = HOLDER_COLUMN.test(heading) && ONE_NAME.test(cell) && mayBeCalled
  return names.length > 0 || !isName ? names : [{ value: cell, kind: isCompanyName(cell) ? 'company' : 'person' }]
}

/** Whom the column 对方户名 names where the bank itself pays: 利息, 现金存入, ATM取款. And 未到场(井海霞). */
const MOVEMENT = /^(?:未(?!来)|已|缺席)|取款|存[入款]|转[账存入出]|利息|结息|手续费|工资|房租|现金|^ATM/
const ONE_NAME = new RegExp(`^(?:[${CJK}A-Za-z·（）()]{2,40}|[A-Z][A-Za-z]+(?: [A-Z][A-Za-z]*){1,3})$`)

function findBehindColons(text: string): LabelledName[] {
  return [...text.matchAll(COLON)].flatMap(({ index, 0: colon }) => {
    const label = readLabel(text.slice(Math.max(0, index - MAX_LABEL_LENGTH), index))
    return label ? readNamesBehind(text.slice(index + colon.length, index + colon.length + MAX_READ_LENGTH), label) : []
  })
}

/** Or the blanks behind whoever signs a judgment or a record: 书　记　员　　周婷. */
const COLON =
  /[:：]|(?=[ \u3000])(?<=(?:审[ \u3000]*判|书[ \u3000]*记|陪[ \u3000]*审|侦[ \u3000]*查|检[ \u3000]*察|记[ \u3000]*录|仲[ \u3000]*裁)[ \u3000]*[长员](?:[（(]签[名字][）)])?|法[ \u3000]*官[ \u3000]*助[ \u3000]*理)[ \u3000]+(?=[\u4e00-\u9fa5])/g

const MAX_LABEL_LENGTH = 30
/** More than the names of three parties. */
const MAX_READ_LENGTH = 160
const LABEL = new RegExp(
  `([${CJK}][${CJK} \\u3000]{0,16})\\d{0,2}(?:\\s?[（(][^（()）：:\\n]{1,14}[）)])?["”’|\\s]{0,3}$`,
)
/** Whoever such a word calls has a name: 借款方, 监护人, 审判长, 法定代表人, 母亲. */
export const PARTY_LABEL =
  /(?:[方人者员长官师总主客属东]|助理|签[名字]|代表|姓名|户名|名称|全称|抬头|单位|企业|公司|经理|主任|董事|监事|出纳|会计|股东|原告|被告|申请|父亲|母亲|丈夫|妻子|配偶|主持|记录|制表|制单|经办|到会|出席|列席|与会|参会|在场|[儿女长次]子|[长次]?女儿?|[长次]女|^[自致])[一二三四五六七八九十]?$/
/** 双方：, 每人：, 时长：, 西界：, and whoever speaks in what a machine has written down. */
const NO_LABEL =
  /(?:[东西南北][界至侧面端]|[双各对三]方|地方|每人|他人|本人|说话人|时长|全长|总长|面积单位|计量单位|金额单位|延长|增长)$/

function readLabel(before: string): string | null {
  const [, label = ''] = LABEL.exec(before) ?? []
  const word = label.replace(/[ \u3000]/g, '')
  return word && word.length <= 12 && !NO_LABEL.test(word) && !GOODS_COLUMN.test(word) && !PLACE_OR_POST.test(word)
    ? word
    : null
}

/** Behind one of these nobody speaks, as 被告 does in a record. */
const SURE_LABEL =
  /(?:姓名|户名|签[名字]|[医药技]师|护士|法定代表人|法人代表|代理人|辩护人|负责人|经营者|联系人|监护人|持卡人|审判[长员]|书记员|助理)$/

const BLANKS = /^[ \t\u3000"“”‘’|_＿]*/
const NOTE = /^ ?[（(][^（()）\n]{0,24}[）)]/
const SEPARATOR = /^(?:[ \t\u3000]*[、，,；;/和与及][ \t\u3000]*|[ \t\u3000]+)/

const IN_CAPITALS =
  /^(?!.*\b(?:BANK|CO|LTD|LIMITED|INC|LLC|CORP|GMBH|GROUP|TRADING|COMPANY)\b)[A-Z]{2,}(?: [A-Z]{2,}){1,2}(?=[，。、,;；（(\s]|$)/
const PLATE = /^[A-Z][·•]?[A-Z\d]{5}/

/** Behind the label of a party stands whatever could be a name, behind others only what can be nothing else. */
export function readNamesBehind(behind: string, label: string): LabelledName[] {
  const isParty = PARTY_LABEL.test(label)
  // 旅客姓名：LI NA
  const [capitals] = (SURE_LABEL.test(label) && IN_CAPITALS.exec(behind.replace(BLANKS, ''))) || []
  if (capitals) return [{ value: capitals, kind: 'person' }]
  const names: LabelledName[] = []
  let rest = behind.replace(BLANKS, '')
  let isExpected = true
  while (rest) {
    const name = readName(rest, isParty, isExpected, SURE_LABEL.test(label))
    // 车牌川S·2N7F5
    if (!name || PLATE.test(rest.slice(name.length))) break
    names.push({ value: name.value, kind: name.kind })
    rest = rest.slice(name.length).replace(NOTE, '')
    const separator = SEPARATOR.exec(rest)?.[0]
    // 甲方：远景公司，住所地…
    if (!separator || !isParty || (name.kind === 'company' && /[，,；;]/.test(separator))) break
    isExpected = separator.includes('、')
    rest = rest.slice(separator.length)
  }
  return names
}

type ReadName = LabelledName & { length: number }

function readName(text: string, isParty: boolean, isFirst: boolean, isSure: boolean): ReadName | null {
  const company = isParty ? readOrganisation(text) : null
  const before = company ? readPersonBefore(company) : ''
  if (before) return { value: before, kind: 'person', length: before.length }
  if (company) return { value: company, kind: 'company', length: company.length }
  const [printed = ''] = PRINTED_NAME.exec(text) ?? []
  // 客户签字：彭磊代, 收件人：赵敏收
  const value = printed.replace(/[ \u3000]|(?<=^\S{2,3})[代收]$/g, '')
  const behind = text.slice(printed.length)
  const isName = isParty && isFirst ? isExpectedName(value, behind, isSure) : isUnmistakable(value)
  if (printed && isName) return { value, kind: 'person', length: printed.length }
  // The columns of a form close up: 王秀兰身份证号
  const first = isParty && !printed ? readPersonName(text) : null
  const isColumn = first && OTHER_COLUMN.test(text.slice(first.length))
  return isColumn ? { value: first, kind: 'person', length: first.length } : null
}

/** Behind any other label, and in a list: 夫：王军, but not 颜色：金黄, 模型：云端, 小谭：明天发 or 小谭：那明天. */
function isUnmistakable(value: string): boolean {
  const isPhrase =
    value.length > 2 &&
    (isOrdinaryWord(value.slice(0, 2)) || (NOT_IN_NAME.has(value.charAt(0)) && isOrdinaryWord(value.slice(1))))
  const isName = readPersonName(value) === value && hasTypicalGivenName(value) && !isOrdinaryWord(value) && !isPhrase
  return isName && (value.length > 2 || !EVERYDAY_SURNAMES.has(value.charAt(0)))
}

/** Alone up to the next sign; a label such as 乙方： is no name. Two characters may stand apart, as in print. */
const PRINTED_NAME = new RegExp(
  `^(?:[${CJK}]{2,8}|[${CJK}][ \\u3000]{1,4}[${CJK}]|[${CJK}]{1,8}(?:[·•][${CJK}]{1,8}){1,3})(?![${CJK}·•:：]|[ \\u3000]*[:：])`,
)
/** And what joins two names: 张三和李四. */
const OTHER_COLUMN = /^(?:[和与及]|身份证|公民身份|性别|[男女]|联系|电话|手机|住址|住所|地址|出生|职务|法定代表人)/

/** In a record of a hearing, words stand behind the same labels: 被告：都有。 */
function isExpectedName(value: string, behind: string, isSure: boolean): boolean {
  // 第五文娟, 单于飞
  const maxLength = [...COMPOUND_SURNAMES, '第五', '单于', '百里'].includes(value.slice(0, 2)) ? 4 : 3
  if (/[·•]/.test(value)) return true
  // 助理：严重吗, 被告：有有有
  if (/[吗呢吧啊呀嘛么]$|^(.)\1\1$/.test(value)) return false
  if (TITLES.some((title) => value.startsWith(title))) return false
  // 主持人：挂靠对外也要负责，贺律师你比我清楚
  const isSentence = value.length > 4 && !isForeignName(value)
  if (!isSentence && ABOUT_PERSON.test(behind)) return SURNAMES.has(value.charAt(0)) || !isOrdinaryWord(value)
  // 联系人：甲方 许工
  if (isSure && !PARTY_LABEL.test(value) && isForeignName(value)) return true
  if ([...value].length > maxLength) return false
  // 书记员：章程, with nothing behind
  if (isSure && value.length === 2 && SURNAMES.has(value.charAt(0)) && /^[ \t\u3000]*(?:\n|$)/.test(behind)) return true
  if (ROLE_FOLLOWING_TERM.includes(value)) return false
  if (readPersonName(value) === value) return true
  const hasSurname = SURNAMES.has(value.charAt(0)) && !isOrdinaryWord(value) && !IN_PHRASE.test(value)
  return !/^[。？！?!…]/.test(behind) && (couldBeName(value.slice(maxLength - 3)) || (isSure && hasSurname))
}

/** 巴特尔, 乌云毕力格: hardly any of their characters make a word. Two characters may be 客服 or 对公. */
function isForeignName(value: string): boolean {
  const words = splitWords(value)
  const rest = value.length - words.filter((word) => word.length === 1).length
  return (
    value.length > 2 &&
    words.length > 1 &&
    (rest === 0 || value.length === 3 || rest < value.length / 2) &&
    !IN_PHRASE.test(value)
  )
}

const IN_PHRASE = /^有|[之的了是在和与或不没无未由见详我你他她待暂另缺同已]/

/** 法定代表人：计划，董事长. With this behind it any word is a name. */
const ABOUT_PERSON =
  /^[，,、 （(]*(?:男|女|[\u4e00-\u9fa5]{1,5}族|身份证|公民身份|(?<=[，,、 （(])\d{4}年\d|电话|手机|以下|下称|该?[\u4e00-\u9fa5]{0,6}(?:董事|经理|律师|校长|主任|厂长|经营者))/

const TITLES = words('经理 主任 主管 店长 会计 律师 万元')

const ORGANISATION = new RegExp(
  `^[${CJK}A-Za-z0-9·&.-](?:[${CJK}A-Za-z0-9·&.-]|(?<=[A-Za-z.]) (?=[A-Za-z])|[（(][${CJK}]{2,8}[）)]){1,38}?` +
    `(?:公司|集团|事务所|研究院|研究所|合作社|合伙企业|企业|基金会|协会|中心|银行|[支分]行|医院|学校|大学|[中小]学|幼儿园|工作室|经营部|` +
    `门市部|项目部|委员会|[厂店场馆社部行站园铺坊庄]|[网酒书茶水氧咖陶迪]吧)(?:[（(](?:(?:特殊)?(?:普通|有限)合伙|个体工商户)[）)])?` +
    // 开户行：is the next label.
    `(?=[^${CJK}A-Za-z0-9:：]|$|法定代表人|负责人|经营者|住所|地址|统一社会)`,
)
/** 公证员：那必须通知金虎到场 */
const SENTENCE_END = /[到在现进退出当]场$|[不可]行$/
const DUTY = /^(?:那|这|就|先|再|必须|负责|应|按|提供|配合|支付|承担|保证|承诺|同意|有权|不得|在|由|向|将|须|需)/
export const ANY_ORGANISATION = words(
  '本公司 该公司 公司 开曼公司 离岸公司 本单位 原单位 本店 本厂 无此公司 贵公司 我公司 医院 学校 银行 业委会 居委会 村委会 合作社 幼儿园 养老院',
)

function readOrganisation(text: string): string | null {
  const [name = ''] = ORGANISATION.exec(text) ?? []
  const isNobody =
    DUTY.test(name) ||
    SENTENCE_END.test(name) ||
    ANY_ORGANISATION.includes(name) ||
    PUBLIC_BODY.some((word) => name.includes(word))
  return name.length < 3 || isNobody || isOrdinaryWord(name) ? null : name
}
