// Finds the names of companies by their legal forms.

import { isTitle } from './addresses'
import { isEverydayWord } from './everydayWords'
import { isLatinPerson } from './latinNames'
import { isTransliterated } from './minorityNames'
import { isGivenCharacter } from './nameCharacters'
import { BRACKETED_NOTE, CJK, PERSON_ROLE } from './partyLabels'
import {
  COMPANY_NAME_HINT,
  COMPOUND_SURNAMES,
  characters,
  GENERIC_CORE,
  NOT_IN_ORG_NAME,
  ORG_LEADING_WORDS,
  ORG_SUFFIX,
  ORG_TRADES,
  PUBLIC_BODY,
  SURNAMES,
  words,
} from './partyWords'
import { hasTypicalGivenName, isOrdinaryWord, readPersonName, splitWords } from './personShape'
import { findPlaceEnds, isDistrict, isPlace, isTown, placeLength } from './places'
import { remember } from './remember'
import { findSeparateWords, replaceWords } from './wordSearch'

export type Company = { value: string; start: number; end: number }

/** All places, in the order of the text. `labelled` are those that stand behind a label somewhere. */
export function findCompanies(
  text: string,
  labelled: readonly string[],
  isVocabulary: (term: string) => boolean,
): Company[] {
  // They are taken out, since some of their characters would end a name for the search below.
  const rest = replaceWords(text, labelled, (name) => ' '.repeat(name.length))
  let lastEnd = 0
  const others = [...rest.matchAll(LEGAL_FORM)].flatMap(({ index, 0: legalForm }) => {
    const end = index + legalForm.length
    const run = NAME_RUN.exec(rest.slice(Math.max(lastEnd, index - MAX_RUN), index))?.[0] ?? ''
    lastEnd = end
    // There everybody has an account: it begins with no 支付, and is as little a party as a bank.
    if (/支付宝[（(]/.test(run)) return []
    const start = index - run.length + countForeignLead(rest, index - run.length)
    if (index - start < 1) return []
    const core = cutSentence(rest.slice(start, index))
    const found = core + legalForm
    // 北京悦塑源健身服务有限公司 has a 朝阳第三分公司, which is nobody else.
    const isItsBranch = /[分支]公司$/.test(found) && text.endsWith('公司', index - run.length)
    // 打到合作社账上
    const isNone =
      isItsBranch ||
      isNobody(found) ||
      (!legalForm.includes('有限') && BEFORE_COMPANY.test(core)) ||
      // 双方协商选定司法鉴定中心, 联系了三家司法鉴定所. One of its own is called after its place, or by no word.
      (legalForm.startsWith('司法') &&
        !findPlaceEnds(core)[0] &&
        splitWords(core).every((word) => word.length === 1 || isOrdinaryWord(word))) ||
      // 厦门一家展览公司
      (/[一这那哪][家间个]$/.test(run.slice(0, -core.length)) && splitWords(core).every(isOrdinaryWord))
    const value = isNone ? null : trimOrgName(found, rest.slice(end, end + 2))
    return value ? [{ value, start: end - value.length, end }] : []
  })
  const places = findSeparateWords(text, labelled).map(({ word, start }) => ({
    value: word,
    start,
    end: start + word.length,
  }))
  return [...places, ...withoutLeadingVerbs(others, isVocabulary)].sort((a, b) => a.start - b.start)
}

/** Between a firm and the branch that it has there. */
const SEAT = '[^的了是在与和及或被告诉向对给将已未由、，。；：\\s]{2,10}?'
const LIMITED = '(?:股份)?有限(?:责任)?公司'
/** Everybody knows these without their legal form. */
const BANKS = `中国[${CJK}]{0,4}|交通|招商|平安|中信|光大|民生|兴业|浦发|华夏|广发|浙商|渤海|恒丰|工商|农业|建设|邮储`
/** 中国工商银行昆山支行 and 平安财险泾阳支公司 are whole with their branch. 银行 alone is any, and so is it in 原告佟立新银行流水. */
const WITH_BRANCH = [
  `(?:银行|农商行|信用社|农信社)(?:${LIMITED}(?:${SEAT}[支分]行)?|${SEAT}[支分]行)`,
  `(?:(?<=${BANKS})银行|农商银?行|农村商业银行|村镇银行)(?:${LIMITED})?(?:${SEAT}[支分]行|(?![卡账帐流存贷]))`,
  `[工农中建交招]行${SEAT}[支分]行`,
  '(?:医院|保健院|卫生院)',
  `(?:保险|[财产寿]险|人寿|人保|移动|联通|电信|邮政)(?:[${CJK}]{0,8}?${LIMITED})?${SEAT}(?:中心支|[支分])公司`,
]

/** 碧桂园集团 is the end of a name, unless a whole legal form follows: 中建集团第三工程有限公司. */
const LEGAL_FORM = new RegExp(
  `(?:${WITH_BRANCH.join('|')}|(?:律师|会计师|税务师)?事务所(?:有限(?:责任)?公司|[（(](?:特殊)?普通合伙[）)])|${ORG_SUFFIX.join('|')}|合伙企业[（(](?:有限|普通|特殊普通)合伙[）)])(?<!(?:集团|研究院|研究所)(?=[^的了是在与和及或被诉向对给将已未由、，。；：\\s]{1,12}?公司))`,
  'g',
)
const MAX_RUN = 30
/** What may stand in a name; of brackets those around a place or a word: 腾讯科技（深圳）. */
const NAME_RUN = new RegExp(`(?:[${CJK}A-Za-z0-9·&-]|[（(][${CJK}]{2,6}[）)])*$`)
const HOUR_BEFORE = /(?:^|[\s日，,；;。])(?:[01]?\d|2[0-3])[:：]$/
const LEADING_MINUTES = new RegExp(`^[0-5]\\d(?=[${CJK}A-Za-z])`)
/** "Your company" and the like. The n, r or t is left of a written-out line break. */
const COMPANY_AS_PRONOUN =
  /(?:[且与向由为是或]贵|[个说]|一人|目标|关联|相关|有关|上述)公司$|^[nrt]?(?:就|现就|致|向|请|烦请|敬请|感谢|关于)?(?:贵|本|我|你|该|双方|对方)公司$/
const STATUTE_NAME = '人民共和国'
/** 公司法, 公司制: the legal form is the beginning of another word. 鼎川有限公司法定代表人 is not. */
const SUFFIX_FOLLOWER = /^(?:法(?![定人务院])|[制则类间内外])/
const ORG_LEADING_NOISE = new RegExp(`^(?:[\\s，。、；：！？（）()《》…—·"']|${ORG_LEADING_WORDS.join('|')})+`)
const LEADING_PARTS = [
  /^[于在]?(?:\d{4}年\d{1,2}月\d{1,2}日|\d{4}[-/]\d{1,2}[-/]\d{1,2})\s*/,
  new RegExp(`^${PERSON_ROLE}${BRACKETED_NOTE}\\s*[:：]?\\s*`),
  /^(?:用于|用以|以便|以)(?:确认|佐证|核实|核对|证明)/,
  // No part of a name, and nor is what stands before it: 原告2021年7月入职远景公司.
  new RegExp(`^.*(?:\\d(?:年|月|日|号|楼|室|人|名|个|次|份|天|台|[十百千万亿]*元|%)|${NOT_IN_ORG_NAME.join('|')})`),
  ORG_LEADING_NOISE,
]
const LONGEST_SUFFIX = new RegExp(`(?:${ORG_SUFFIX.join('|')})$`)
const ORG_CORE = new RegExp(`^(?:[${CJK}A-Za-z0-9·&-]|[（(][${CJK}]{2,6}[）)]){2,}$`)
const ANY_COMPANY = [...GENERIC_CORE, ...ORG_TRADES]
const ONLY_GENERIC_WORDS = new RegExp(`^(?:${ANY_COMPANY.join('|')})+$`)

const ROLE_PATTERN = new RegExp(PERSON_ROLE, 'g')

function isNobody(name: string): boolean {
  return PUBLIC_BODY.some((word) => name.includes(word)) || COMPANY_AS_PRONOUN.test(name)
}

/** How many characters at `index` still belong to what stands before a name. */
function countForeignLead(text: string, index: number): number {
  // The n of a line break as JSON writes it.
  if (text.charAt(index - 1) === '\\' && /[nrt]/.test(text.charAt(index))) return 1
  // 10:30
  const isAfterHour = HOUR_BEFORE.test(text.slice(Math.max(0, index - 4), index))
  if (isAfterHour && LEADING_MINUTES.test(text.slice(index, index + 3))) return 2
  // 诉 ends a name, so that a search begins at the 人 of 上诉人.
  const from = Math.max(0, index - 6)
  const roles = [...text.slice(from, index + 6).matchAll(ROLE_PATTERN)]
  const across = roles.find((role) => from + role.index < index && from + role.index + role[0].length > index)
  return across ? from + across.index + across[0].length - index : 0
}

/** Takes away the sentence before a name, word by word from the right: 在厦门市设立厦门鑫嘉禾贸易 is 厦门鑫嘉禾贸易. */
export function cutSentence(run: string): string {
  const found = splitWords(run)
  for (let index = found.length - 1; index >= 0; index--) {
    const [before = '', word = '', next = ''] = [found[index - 1], found[index], found[index + 1]]
    const behind = found.slice(index + 1).join('')
    // 宁波浩通国际货运代理
    if (isSentenceWord(word) || (behind && word.length > 1 && NOT_IN_ORG_NAME.includes(word))) {
      // 鼎和科技, 北京同创, 安和财产保险: here it belongs to the name.
      const isPair =
        before.length === 1 && !isSentenceWord(before) && (index < 2 || isSentenceWord(found[index - 2] ?? ''))
      // 在夏河县为甘肃牧安围栏工程有限公司安装
      const isBrand =
        BRAND_CHARACTERS.has(word) &&
        !findPlaceEnds(behind)[0] &&
        (isPlace(before) || isPair || (before && ONLY_GENERIC_WORDS.test(behind)))
      // 美丽说（北京）网络科技
      if (!isBrand && !/^[（(]/.test(behind)) return behind
    }
    // 开发 商, 担保 人, but 蓝天 商 贸
    const isTrade = ANY_COMPANY.some((trade) => trade.length > 1 && (word + behind).startsWith(trade))
    if (/^[人方商]$/.test(word) && before.length > 1 && !isPlace(before) && !isTrade) return behind
    // 昨天 云岭. 明天科技有限公司 has no other name behind it.
    if (behind && !ONLY_GENERIC_WORDS.test(behind) && BEFORE_COMPANY.test(run.slice(0, -behind.length))) return behind
    // 兰州 市 城关 区: a place may be two words.
    const isStart = isPlace(word) || PLACE_END.test(next)
    // 中国移动通信集团江苏有限公司
    const goesOn =
      PLACE_END.test(word) || isPlace(before) || before.length < 2 || before === '集团' || ANY_COMPANY.includes(before)
    if (isStart && !goesOn) return word + behind
  }
  return run
}

/** 与, 起诉, 收到: what stands before a company, and begins no name. */
export function isSentenceWord(word: string): boolean {
  // 我在, 还有
  return SENTENCE_WORDS.has(word) || /.[在是有的了向与把被给]$|^[我你您他她咱]/.test(word)
}

const SENTENCE_WORDS = new Set([
  ...'的了是在与和及或并已未将被告诉称述说向从对把给据按则即若此另该其所们为由以不没要须得着过请同应跟找报让叫到经至系属供也都',
  ...'我你他她它使因但而故后前时于等又再就才只去来问催替帮受购租开用谈做想签付欠还收借投有写哪盖某个这那送赴住驻回离抵转入致归含',
  ...words(
    '一个 一家 这家 那家 两家 建议 要求 希望 答应 提醒 催促 督促 联系 配合 协助 帮助 支持 反对 举报 投诉 反映 导致 属于 涉及 通知 通过 请求 应当 告知 设立 成立 注册 收到 作为 关于 针对 根据 依据 接受 以及 其中 同意 委托 授权 包括 或者 并且 如果 因为 人为 用于 换成 变成 判决 判令 裁定 告诉',
  ),
])
/** Of them, those that names are made of. */
const BRAND_CHARACTERS = characters('和同为以向对从应得来前收投经开')

/**
 * What stands right before 公司 or a company's name in chats and statements, and must not go with it, least of all a day: 上周五
 * 公司来电, 快递送到公司, 以下简称云岭公司. Who is really called 明天公司 is known by the whole name.
 */
const BEFORE_COMPANY = new RegExp(
  `(?:${[
    '[昨今明前后当每那这几]天|[昨今当每]晚|[上下中]午|[早晚]上|周[一二三四五六日天末]|(?:星期|礼拜)[一二三四五六日天]?',
    '[前去今明当每一两几]年|第[一二三四五六七]天|[上下本]个?[周月]|月份|[年月]底|[会庭群网书]上|[期周月年]内|[节假]日|期间|.到|老.[说讲话称]|[一两几这那哪每上下]家',
    ...words(`
      其他 其它 原来 到期 对手 后来 当时 现在 目前 刚才 刚刚 然后 结果 所以 但是 不过 于是 另外 最后 最终 终于 已经 突然 一直 其实 反正 只有 只要
      虽然 不管 以下 简称 下称 代表
    `),
  ].join('|')})$`,
)

const PLACE_END = /^[省市县区镇]$/

/** Null when what remains names no organisation. `follower` is what stands behind the match. */
function trimOrgName(found: string, follower: string): string | null {
  if (found.includes(STATUTE_NAME) || SUFFIX_FOLLOWER.test(follower)) return null
  let name = found
  let before: string
  do {
    before = name
    for (const part of LEADING_PARTS) name = name.replace(part, '')
  } while (name !== before)
  name = name.slice(readPersonBefore(name).length).replace(/^-/, '')
  const core = name.replace(LONGEST_SUFFIX, '')
  // 深圳分公司 alone is a branch of somebody, and so is 西安子公司.
  const seat = core.replace(BRANCH_END, '')
  const isBranch = seat !== core && (isPlace(seat) || isTown(seat) || isDistrict(seat))
  // 类型有限责任公司（自然人独资）
  if (/^(?:.{0,4}类型|其他|组织形式)$/.test(core)) return null
  // 赣州市章贡区公司会议室
  const isOnlyPlace = /[市县区]$/.test(core) && placeLength(core) === core.length
  const isNamed = name.length >= 4 && ORG_CORE.test(core) && !ANY_COMPANY.includes(core) && !isBranch && !isOnlyPlace
  return isNamed ? name : null
}

const BRANCH_END = /(?:[分子母总]|中心支|支)$/

/** 合同签订后远景公司 is 远景公司, when that is named elsewhere. 北京远景公司 keeps its town. */
function withoutLeadingVerbs(companies: Company[], isVocabulary: (term: string) => boolean): Company[] {
  const names = [...new Set(companies.map(({ value }) => value))].sort((a, b) => a.length - b.length)
  const isParty = remember((name) => !ONLY_GENERIC_WORDS.test(name.replace(LONGEST_SUFFIX, '')) && !isVocabulary(name))
  const isTown = (lead: string) => splitWords(lead).every(isPlace)
  const properName = remember((value) =>
    names.find(
      (name) => value.endsWith(name) && (name === value || (isParty(name) && !isTown(value.slice(0, -name.length)))),
    ),
  )
  return companies.map(({ value, end }) => {
    const name = properName(value) ?? value
    return { value: name, start: end - name.length, end }
  })
}

/** Who stands before a firm without a sign between them: 郭立新 in 郭立新江苏正衡律师事务所. */
export function readPersonBefore(company: string): string {
  const [name = ''] = /^.{3}/.exec(company) ?? []
  const isPerson = readPersonName(name) === name && hasTypicalGivenName(name) && !findPlaceEnds(company)[0]
  return isPerson && findPlaceEnds(company.slice(name.length).replace('-', ''))[0] ? name : ''
}

/** True for a name that sounds like an organisation's, or is long. 阿依古丽·买买提, 额尔德木图 and Katrin Vollmer are persons. */
export function isCompanyName(name: string): boolean {
  const isForeign = /[·•]/.test(name) || isLatinPerson(name) || isTransliterated(name)
  // 昌隆超市 and 水口林场, but 欧阳建国 is somebody, and so are 陈方安生, 陈家师傅 and 隔壁老王.
  const [before, behind] = [name.slice(0, 2), name.slice(2)]
  const hasSurnames =
    COMPOUND_SURNAMES.has(before) ||
    before === '第五' ||
    ([...before].every((one) => SURNAMES.has(one)) && hasTypicalGivenName(` ${behind}`))
  const isBusiness =
    /^\p{Script=Han}{4}$/u.test(name) &&
    !hasSurnames &&
    !isTitle(behind) &&
    (isEverydayWord(behind) || BUSINESS.test(behind))
  return (
    ((name.length >= 5 || isBusiness) && !isForeign) ||
    // 旅行社, but 扈军社 is somebody.
    (name.endsWith('社') && !(name.length === 3 && SURNAMES.has(name.charAt(0)) && isGivenCharacter(name.charAt(1)))) ||
    /(?:[厅局部署处院寺庙祠庵宫]|海关|[中小]学|附[中小]|学校|天主堂|福音堂|..村|村.{1,4}组)$/.test(name) ||
    // 紫阳观 and 白云观, but 黄大观 is somebody.
    (name.endsWith('观') && (!SURNAMES.has(name.charAt(0)) || isEverydayWord(name.slice(0, -1)))) ||
    name.startsWith('中国') ||
    COMPANY_NAME_HINT.some((hint) => name.includes(hint))
  )
}

/** 驾校, 猪场, 鞋行, 鱼庄, and what hands do: 美甲, 汽修 */
const BUSINESS =
  /[行店铺馆校场厂社坊吧庄]$|^(?:民宿|美[甲容发睫]|汽[修配]|修车|托育|家纺|苗圃|[财寿产]险|人寿|信托|证券)$/
