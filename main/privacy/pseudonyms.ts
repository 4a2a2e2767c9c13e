// The pseudonyms of persons and companies, as judgments write them: 李某甲, 李某乙; 甲公司, 乙医院. Each person has a letter, also who is
// the only 李: so 李某 is nobody for sure, be it a shortened 李某乙, a party of another case that a model cites, or an 李总 of whom the
// text itself doesn't tell which 李 he is. None ends in a figure, since a sum or a year may stand right behind it, in the text and in
// every answer.

import { hallOf } from './committees'
import { COMPANY_ORDINALS, words } from './partyWords'

/** True for 甲公司 and 甲医院, and false for persons and numbers. */
export const callsFirm = (pseudonym: string) => FIRM.test(pseudonym)
const FIRM = new RegExp(`^[${COMPANY_ORDINALS.join('')}]+(?!某)\\p{Script=Han}+$`, 'u')

export type PseudonymWish = {
  /** 李某, or 小 for whom only a nickname is known. Empty for a company. */
  stem: string
  /** From 0, for a company. */
  place: number
  /** All who have the name: 康沅 is 甲乙公司 where 上海康沅 is 甲公司 and 苏州康沅 乙公司. */
  owners?: readonly string[]
  /** He may be any of several: 李某 has no letter. */
  isUnclear?: boolean | undefined
}

/** 李某, and the 李某总 that an answer says of him */
export const isUnclearPerson = (pseudonym: string) => UNCLEAR.test(pseudonym)
const UNCLEAR = new RegExp(`某(?![某${COMPANY_ORDINALS.join('')}])`)

export type Person = { stem: string; name: string }
/** The place of each among all persons of his stem. He has it in every text, and nobody else gets it. */
export type NumberPersons = (persons: readonly Person[]) => number[]

/** For a single text. */
export function createPersonCount(): NumberPersons {
  const namesOf = new Map<string, string[]>()
  return (persons) =>
    persons.map(({ stem, name }) => {
      const names = namesOf.get(stem) ?? []
      namesOf.set(stem, names)
      return names.includes(name) ? names.indexOf(name) : names.push(name) - 1
    })
}

/** `isTaken` tells what is given out and what the text itself holds. */
export function createPseudonyms(
  numberPersons: NumberPersons,
  isTaken: (pseudonym: string) => boolean,
): (name: string, wish: PseudonymWish) => string {
  // 甲公司 beside 甲医院 would seem to belong to it.
  const letters = new Set<string>()
  const letterOfName = new Map<string, string>()
  // What is taken stays so.
  let lowestFree = 0
  const pickCompany = (name: string, place: number, owners: readonly string[] = []): string => {
    // 甲乙单位 for 明德, where 明德小学 is 甲小学 and 明德中学 乙中学
    const [first = kindOf(name), ...others] = new Set(owners.map(kindOf))
    const kind = others.length === 0 ? first : [first, ...others].includes('公司') ? '公司' : '单位'
    // A model may call 甲保险公司 甲公司.
    const isFree = (letter: string) => !letters.has(letter) && !isTaken(letter + kind) && !isTaken(`${letter}公司`)
    const shared = [...new Set(owners.flatMap((owner) => letterOfName.get(owner) ?? []))].join('')
    // A company's letter may be lower than its place on the roster.
    let letter = shared.length > 1 ? shared : writePlace('', place)
    while (!isFree(letter)) letter = writePlace('', lowestFree++)
    letters.add(letter)
    letterOfName.set(name, letter)
    return letter + kind
  }
  const pickPerson = (name: string, stem: string, attempt = 0): string => {
    // Where the text itself has somebody's 李某甲, a person goes by a second letter, which is his alone too.
    const [place = 0] = numberPersons([{ stem, name: attempt === 0 ? name : `${name} ${attempt}` }])
    const pseudonym = writePlace(stem, place)
    return isTaken(pseudonym) ? pickPerson(name, stem, attempt + 1) : pseudonym
  }
  return (name, { stem, place, owners, isUnclear }) => {
    if (!stem) return pickCompany(name, place, owners)
    // Where the text itself has 刘某, 老刘 is 老刘某某.
    const unclear = isUnclear && [stem, `${stem}某`].find((pseudonym) => !isTaken(pseudonym))
    return unclear || pickPerson(name, stem)
  }
}

/**
 * No company fines anybody, teaches or heals, and of a shop the owner pays the debts: a model that reads of a company would judge the
 * case by the wrong law.
 */
function kindOf(name: string): string {
  const [ending] = ENDING.exec(hallOf(name)) ?? []
  const kind = ending ?? KINDS.find(([, pattern]) => pattern.test(name))?.[0] ?? '公司'
  return kind === '机关' ? (name.match(DUTIES)?.at(-1) ?? kind) : kind
}

/** What stands behind the letter too: the text goes on with 卫生院, 超市 or 装修队. */
const ENDING = new RegExp(
  `(?:${words(`
    医院 卫生院 保健院 保健所 卫生服务中心 卫生中心 门诊部 诊所 血站 养老院 敬老院 护理院 颐养院 福利院 老年公寓
    大学 (?<!科)学院 学校 党校 驾校 中学 小学 幼儿园 研究院 研究所 博物院 (?:图书|博物|美术|科技|文化|档案|纪念)馆 出版社
    公证处 事务所 律所 合作社 供销社 信用社 管理人 协会 商会 学会 联合会 慈善总会 总工?会 红十字会 殡仪馆 电视台 电台 调查队 疾病预防控制中心 疾控中心 监测中心 急救中心 培训中心 鉴定中心 理事会 基金会
    寺 庙 庵 宗?祠 祠堂 教堂 (?:少年|文化)?宫
    林场 农场 牧场 渔场 茶场 果园 (?<=[一二三四五六七八九〇])团 养.场 [猪鸡鸭羊牛]场 加油站 厂 超市 药店 药房 饭店 酒店 宾馆 民宿 餐厅 工作室 救援队 工程队 施工队 装修队 运输队 车队
  `).join('|')})$`,
)

const KINDS: readonly (readonly [kind: string, name: RegExp])[] = [
  ['养老院', /康养中心$/],
  ['事务所', /事务所(?:有限(?:责任)?公司|[（(](?:特殊)?普通合伙[）)])$/],
  ['信用社', /信用(?:合作)?联社$/],
  ['银行', /(?:银行(?:股份)?(?:有限公司)?|[支分]行|银行.*信用卡中心)$/],
  // An insurer pays for others, up to a limit. But 平安保险代理有限公司 only sells policies, and 昆山保险柜有限公司 safes.
  ['保险公司', /(?:保险|[财产寿]险|人寿|人保)(?:[（(]?(?:集团|控股|股份|有限|公司).*|[^有限]{0,8}[分支]公司)?$/],
  ['研究院', /科学院$/],
  ['供销社', /供销.*社$/],
  ['合作社', /(?:联合社|经联社)$/],
  ['小区', /业主委员会$|业主大会$|业委会$|^..\p{Script=Han}{0,2}(?:[湾苑府邸庭郡墅轩阁]|[花家]园|公馆|小区)$/u],
  ['村', /村(?:民委员会|委会|.*组)?$/],
  ['社区', /居民委员会$|居委会$|社区$/],
  // But neither 海港餐厅 nor 中铁十四局.
  [
    '机关',
    /(?:(?<![书邮程票电一二三四五六七八九十])局|(?:省|自治区).{2,14}厅|政府|法院|检察院|海关|派出所|街道(?:办|办事处)|征收.*办公室|管委会|委员会|(?:社会保险|医疗保障|公积金|不动产登记|公共资源).*中心|建设指挥部|环卫处|(?:保护|监督|管理|检疫|救助)[所站]|(?:警|执法|消防|救援|稽查|监察|刑侦|治安)[支大]队|警察.*队)$/,
  ],
  ['道观', /(?<!景)观$/],
  ['教堂', /(?:天主|福音)堂$/],
  [
    '店',
    /(?:[店坊铺庄吧摊档]|客栈|书屋|农家乐|(?<!体育|展览|展示|领事|使|会)馆|酒家|[酒茶影]楼|发廊|网咖|旅社|食堂|健身房|[牌发]室|[商车布粮茶琴]行|[营市务发修理]部|大排档)$/,
  ],
  ['站', /(?:租赁|回收|维修|供应|收购)站$/],
  // 天衡所 has lawyers.
  ['所', /..所$/],
  ['中心', /中心$/],
]

/** By what it does an authority is known to the law, and nobody knows by it which one it is: 甲教育局, but 甲机关 for any other. */
const DUTIES = new RegExp(
  `(?:${words(`
    市场 监督 管理 教育 体育 民政 税务 公安 交通 运输 警察 自然 资源 规划 住房 城乡 城市 建设 人力 社会 保障 保险 医疗 卫生 健康 生态 环境 保护
    水利 水务 农业 农村 综合 行政 执法 烟草 专卖 司法 财政 审计 统计 林业 草原 文化 旅游 广播 电视 应急 消防 救援 海事 气象 商务 科学 技术
    发展 改革 工业 信息化 知识产权 药品 食品 金融 退役 军人 事务 房屋 征收 补偿 公积金 不动产 登记 事业 服务 和 与
  `).join(
    '|',
  )}){1,12}(?:局|厅|委员会|[支大]队|中心|办公室|[所站])|海关|[镇乡]?人民(?:政府|法院|检察院)|派出所|街道办事处`,
  'g',
)

/** 李某甲 to 李某癸, 李某某甲 to 李某某癸, then 李甲某甲, 李甲某乙: a firm has a hundred clients called 李, and nobody counts ten 某. */
function writePlace(stem: string, place: number): string {
  const round = Math.floor(place / LETTERS.length)
  const letter = letterOf(place)
  if (round < 2) return stem + '某'.repeat(round) + letter
  return `${stem.replace(/某$/, '')}${lettersOf(round - 2)}某${letter}`
}

const LETTERS = COMPANY_ORDINALS
const letterOf = (place: number) => LETTERS[place % LETTERS.length] ?? ''

/** 甲 to 癸, 甲甲, 甲乙 */
function lettersOf(round: number): string {
  const before = Math.floor(round / LETTERS.length) - 1
  return (before < 0 ? '' : lettersOf(before)) + letterOf(round)
}
