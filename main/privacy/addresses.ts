// How people call somebody without the whole name: 刘总, 老谭, 曲师傅, Ben何 and, in notes, 陆 alone by the surname; 琳姐, 阿芬, 红红 by
// the given name.

import { isEverydayWord } from './everydayWords'
import { isGreeted, standsForPerson } from './givenNames'
import { startsMinorityName } from './minorityNames'
import { EVERYDAY_SURNAMES, isFunctionWord, isGivenCharacter } from './nameCharacters'
import { CJK, longestFirst } from './partyLabels'
import { COMPOUND_SURNAMES, characters, NAME_FOLLOWER, NOT_IN_NAME, SURNAMES, words } from './partyWords'
import { ALWAYS_APART, hasClearEdges, hasTypicalGivenName, isOrdinaryWord, splitWords, startsWord } from './personShape'
import { isDistrict, isTown } from './places'
import { remember, rememberInText } from './remember'
import { findEach } from './wordSearch'

export type Address = {
  /** 老 in 老谭. */
  before: string
  /** 谭 in 老谭, 琳 in 琳姐. */
  core: string
  /** 总 in 刘总. */
  after: string
  isSurname: boolean
}

/** Alone they call somebody too. */
const BYNAMES = words('胖子 瘦子 拐子 瘸子 麻子 瞎子 聋子 哑巴 老大 老二 老三 老四 老五 老六 老幺')
/** Behind a surname. */
const POSTS = words(`
  董事长 理事长 总经理 副总 老总 总监 督导 工程师 总 老 董 经理 主任 主管 律师(?!费(?![心神力了])|函(?!告)|协会|事务) 法官 检察官 警官 教授 老师 教练 医生 大夫 护士长 护士(?!长) 科长 处长 局长 院长 校长 所长 队长 班长 组长 厂长 店长
  站长 楼长 群主 制片 顾问 月嫂 镇长 乡长 村长 区长 县长 市长 厅长 部长 会长 行长 庭长 书记 会计 出纳 工(?![头人程地作队种]) 师傅 师付 老板娘 老板 掌柜 先生 女士 小姐 太太 夫人 师奶 妈妈 爸爸 老太太 老爷子 老汉 老先生 老师傅 社工 医师 技师 药师 护工 常务 船长 大副 二副 轮机长 水手长 机长 牧师 神父 法师 阿訇 住持 方丈 道长 喇嘛 姊妹 弟兄 执事 导演 编辑 主编 记者 导师 博士 调解员 公证员 仲裁员 审判员 书记员 陪审员 检察员 鉴定员 调查员 业务员 技术员 会计师 总工 总助 助理 秘书 文书 干事 园长 木匠 瓦匠 漆匠 石匠 铁匠 裁缝 同志 连长 场长 馆长 矿长 课长 股长 室长 团长 支书 协理
`)
const TITLES = [...POSTS, ...BYNAMES]
/** Behind a surname or a given name. */
const FAMILIAR = words(
  '伢子 大哥 大姐 大嫂 大爷 大妈 大娘 大叔 大伯 大姨 大婶 阿姨 婆婆 叔叔 伯伯 奶奶 爷爷 嬢嬢 孃孃 爹爹 阿婆 哥 姐 嫂 叔 姨 伯 婶 爷 嬢 孃',
)
/** These call somebody only where the reader finds him: many a word ends like 主公 and 村姑. */
const OTHER_FAMILIAR = words(
  '娭毑 嗲嗲 娘娘 嫲嫲 阿嫲 阿公 公公 叔公 伯公 舅公 姑婆 姨婆 叔婆 婶婆 伯娘 伯爷 妗子 舅舅 姑姑 姨妈 姑妈 舅妈 伯母 伯父 姑父 姨父 舅父 姑夫 姨夫 太公 太婆 大爹 老嬷嬷 嬷嬷 婶娘 嫂子 婶子 老弟 老妹 老表 老哥 老兄 老爹 兄 公 婆 妗 舅 姑 爹 嫲',
)
export const isFamiliar = (title: string) => FAMILIAR.includes(title) || OTHER_FAMILIAR.includes(title)
/** Behind a given name. Many a word ends like that, so that they count for somebody who is known alone. */
const DIMINUTIVES = words('丫头 娃子 娃儿 妮儿 妮子 妹子 妹儿 姑娘 子 仔 娃 伢 弟 妹 儿 崽 囡')
/** 大姐, 二叔, 表哥 and 他哥 are anybody's. */
const KIN = characters(
  '前大二三四五六七八九小老幺表堂师学亲干义空发当长的他她我你您这那哪谁某各位有是和与叫喊找问跟给让帮被把姑伯舅叔姨',
)

/** Morita-san is called Morita, and in Dear Wilson Wilson. 徐副镇长 is called so, but 书记李先加, 慧明师弟 and 艾尔肯总 are called 李先加, 慧明 and 艾尔肯, and 浩浩妈 is the mother of 浩浩. */
export function withoutTitles(name: string): string {
  // 葛老太太 is no 葛老.
  if (name.charAt(1) === '老' && readAddress(name)?.after === name.slice(1)) return name
  return TITLED_SURNAME.exec(name)?.[0] ?? name.replace(AROUND_LATIN_NAME, '').replace(AROUND_NAME, '')
}

const AROUND_LATIN_NAME = /^(?:Dear|Hi|Hello|Hey|Frau|Herr) (?=\p{Lu})|(?<=\p{Ll})-(?:san|sama)$/gu
const LONG_TITLES = longestFirst([...POSTS, ...FAMILIAR].filter((title) => title.length > 1)).join('|')
const RELATIVES =
  '家[父母兄姐哥嫂姨婆爷]|[父母祖婆翁叔舅姑兄姐夫岳][子女孙媳婿侄甥弟妹嫂妻]|师[父傅兄弟姐妹]|学[长姐弟妹]|同学|大婶|长孙|阿[仔女爸妈爷嫲嬷公婆叔伯婶嫂舅哥姐]|[堂表][哥弟姐妹兄嫂]|小[哥妹弟囡]|老[豆窦]|[大细][仔女]|外[婆公]|[大小二三四五六七八幺][叔伯舅姨姑婶]|(?<![大干姑姨舅伯爸妈])[爸妈]'
/** 学姐 alone is nobody's name, nor is 老会计. */
export const isTitle = (word: string) => TITLE.test(word)
const TITLE = new RegExp(`^(?:老?(?:${LONG_TITLES})|${RELATIVES})$`)
/** 联系人：儿子侯建军, 联系人：甲方小周, 操盘手阿浩 */
const KINSHIP = '儿子|女儿|父亲|母亲|丈夫|妻子|配偶|弟弟|妹妹|哥哥|姐姐'
const AROUND_NAME = new RegExp(
  `^(?:${KINSHIP}|[甲乙丙丁]方|.{0,2}(?:${LONG_TITLES}))(?=..)|^[${CJK}]{2}[手员师工](?=[阿老小][${CJK}]$)|(?<=..)(?<!^.副)副?(?:${LONG_TITLES}|${RELATIVES})$|(?<=[${CJK}]{3})[总董哥姐]$`,
  'g',
)

const SURNAME = `(?:${[...COMPOUND_SURNAMES].join('|')}|[${[...SURNAMES].join('')}])`
/** Hi 王律师 */
const GREETING = '(?!(?:Hi|Hey|Hello|Dear|Thanks|Re|Fwd?)(?![a-z]))'
const FORMS = [
  `(?<surname>${SURNAME})(?<title>[二三四五六七八九幺满][爷叔伯哥姐姨婶娘舅姑嫂嬢孃爹婆]|副?(?:${longestFirst([...TITLES, ...FAMILIAR]).join('|')})|律(?![师函所协])|检(?![察查测验讨修索]))`,
  // 陈：同意。
  `(?<=^|\\n)(?<speaker>${SURNAME})(?<colon>[:：])`,
  `(?<prefix>[老小])(?<short>${SURNAME})(?<rank>助理|律师|法官|会计|老师|经理|师傅)?`,
  `老(?<old>${SURNAME})头`,
  `${GREETING}[A-Z][a-z]+ ?(?<own>${SURNAME})`,
  `(?<left>[和与给跟找问向叫对让由被是欠了人在打、，,。；;（(])(?<alone>${SURNAME})(?!${LONG_TITLES})(?<right>[^\\s*＊某氏老总董工律哥姐嫂叔姨妈爸])`,
  `(?:肥仔|[阿大小老肥尕])(?<dear>[${CJK}])`,
  `(?<twice>[${CJK}])\\k<twice>`,
  `(?<given>[${CJK}]{1,2}?)(?<familiar>${longestFirst([...FAMILIAR, ...DIMINUTIVES]).join('|')})`,
]
/** What many people may be, as 群众代表 and 老太太: they call somebody only where that is known already. */
const OTHER_POSTS = words(
  '董事 监事 副理 董太 同学 社长 主席 法务 监理 兽医 专员 工头 代表 管家 指导 导 监 参谋 干部 主值 副值 老者 老太太 老太 老爷子 老头 老伯 生 太 局 队 处 司机 房东 保安 中介 包工头 店主 班主 窑主 课 嗲',
)
/** 母警官 and Jason粘: whoever has a title has a surname, however rare, but Wendy姐 has none. Of 付什么 nobody remembers more. */
const RARE_SURNAME =
  `(?<rare>${[...COMPOUND_SURNAMES].join('|')}|[${CJK}])(?<post>${longestFirst([...TITLES, ...OTHER_POSTS, '什么']).join('|')})|` +
  `${GREETING}[A-Z][a-z]+ ?(?!${longestFirst([...TITLES, ...FAMILIAR]).join('|')})(?<behind>[${CJK}])`
const MISTER = '(?<mister>(?:Mr|Ms|Mrs|Miss|Dr|Prof)\\.? ?)(?<latin>[A-Z]\\p{L}+)'
/** 谷娭毑 by the surname, 宗炳公 by the given name */
const RELATED = `(?<relative>[${CJK}]{1,2}?)(?<relation>${longestFirst(OTHER_FAMILIAR).join('|')})`
const WHOLE = new RegExp(`^(?:${[...FORMS, RARE_SURNAME, RELATED, MISTER].join('|')})$`, 'u')
/** 戈律师慧鉴 */
const TITLED_SURNAME = new RegExp(`^${SURNAME}(?:${LONG_TITLES})(?=.)(?!傅)`)

/** What stays of it around a pseudonym: the 总 of 刘总, but neither the 老六 of 靳老六, the 生 of 麦生 nor what is around 刘 in 老刘 and 老刘头. */
export const frameOf = ({ before, after }: Address) => ({
  before: before.replace(/^[老小]$/, ''),
  after: BYNAMES.includes(after) || after === '生' || (before === '老' && after === '头') ? '' : after,
})

/** Null for a word that calls nobody so. */
export function readAddress(word: string): Address | null {
  const groups = WHOLE.exec(word)?.groups ?? {}
  const {
    speaker,
    colon = '',
    surname,
    title = '',
    prefix = '',
    rank = '',
    short,
    old,
    own,
    left = '',
    alone,
    right = '',
  } = groups
  if (speaker) return { before: '', core: speaker, after: colon, isSurname: true }
  // 劳工 is one word, and 王工 two. 普工 and 车工 are what workers do.
  if (title === '工' && (splitWords(word).length === 1 || /^[普车木]/.test(word))) return null
  if (surname) return { before: '', core: surname, after: title, isSurname: true }
  if (old) return { before: '老', core: old, after: '头', isSurname: true }
  if (short ?? own) return { before: prefix, core: short ?? own ?? '', after: rank, isSurname: true }
  // 向李强 is 李强 or 向李强, and no 李.
  if (alone && hasTypicalGivenName(alone + right)) return null
  if (alone) return { before: left, core: alone, after: right, isSurname: true }
  // 谢教官 and 桂师母: whatever ends so tells who somebody is. But 何民主 has that name.
  const [first = '', rest] = [word.charAt(0), word.slice(1)]
  const isWord = isOrdinaryWord(rest) || (rest.length === 3 && isEverydayWord(rest.slice(0, 2)))
  if (isWord && SURNAMES.has(first) && /^..?[师员官户母丈医者匠娘]$/.test(rest))
    return { before: '', core: first, after: rest, isSurname: true }
  const { relative, relation = '' } = groups
  if (relative) {
    // 老公 and 外婆 are anybody's, and 葛老婆 is the wife of 葛.
    if (KIN.has(relative) || /^[外家太主办祖]$|老$/.test(relative)) return null
    return { before: '', core: relative, after: relation, isSurname: SURNAMES.has(relative) }
  }
  const { dear = groups.twice, given, familiar = '', rare = groups.behind, post = '', mister = '', latin } = groups
  if (latin) return { before: mister, core: latin, after: '', isSurname: true }
  // 老连长, 前院长
  if (rare && /^[老小大前原副新]$/.test(rare)) return null
  if (rare) return { before: '', core: rare, after: post, isSurname: true }
  if (dear) return { before: '', core: dear, after: '', isSurname: false }
  const [one = '', size = ''] = given ?? ''
  // 莫老伯, 富老弟
  if (size === '老' && !KIN.has(one))
    return { before: '', core: one, after: size + familiar, isSurname: SURNAMES.has(one) }
  // 韦小妹 is a whole name, and 区小姐 none.
  // Nor is 外卖小哥 anybody called 卖.
  if (/[大小]/.test(size) && !KIN.has(one) && !SURNAMES.has(one) && familiar !== '姐') return null
  if (/[大小]/.test(size) && !KIN.has(one))
    return DIMINUTIVES.includes(familiar) ? null : { before: '', core: one, after: size + familiar, isSurname: true }
  // 护士长芳姐, 榜一大哥, who gives most, and 覃家妹子
  if (!given || KIN.has(given) || /^[长的和与给跟找说是了在有发榜].$|^.家$/.test(given)) return null
  // 池依妹 and 蓝敏儿 are whole names, and 金花妹 is 金花.
  const isWhole = SURNAMES.has(one) && !isGivenCharacter(one) && size !== '' && !isFamiliar(size)
  if (isWhole && /^[弟妹儿娃]$/.test(familiar)) return null
  // 大刚哥 is 大刚.
  const core = given.replace(/^[阿大小老肥](?=.)/, '')
  return { before: '', core, after: DIMINUTIVES.includes(familiar) ? '' : familiar, isSurname: false }
}

/** The first and the last one or two characters of all who are known, as people are called by, and the words of foreign names. */
type KnownNames = Record<'beginnings' | 'ends' | 'words', ReadonlySet<string>>

/** `persons` are all who are known. */
export function findAddresses(
  text: string,
  persons: readonly string[],
  isStatuteVocabulary: (term: string) => boolean,
): string[] {
  const called = new Set<string>()
  const known: KnownNames = {
    beginnings: new Set(persons.flatMap((name) => [1, 2].map((length) => name.slice(0, length)))),
    ends: new Set(persons.flatMap((name) => [1, 2].map((length) => name.slice(1).slice(-length)))),
    words: new Set(persons.flatMap((name) => name.split(' '))),
  }
  const surnames = new Set(persons.map((name) => name.charAt(0)).filter((first) => /\p{Script=Han}/u.test(first)))
  const ofKnown = surnames.size > 0 ? [new RegExp(`[${[...surnames].join('')}](?:${KNOWN_TITLES})`, 'g')] : []
  // 老窦 is anybody's father in Cantonese, and 窦志强.
  const read = remember((found) =>
    isTitle(found) && !(found === '老窦' && surnames.has('窦')) ? null : readAddress(found),
  )
  for (const { index, 0: found } of [...SEARCHES, ...ofKnown].flatMap((pattern) => findOverlapping(text, pattern))) {
    const address = called.has(found) ? null : read(found)
    if (address && callsSomebody(text, index, found, address, known, isStatuteVocabulary)) called.add(found)
  }
  return [...called]
}

/** 对方姓李, 胡氏宗亲 and 本姓也是沈 name nobody, and nor do 其孙 and 我母. */
export const isSurnameTold = (text: string, start: number) =>
  text.charAt(start + 1) === '氏' ||
  /姓(?:[也都]?是)?$/.test(text.slice(Math.max(0, start - 3), start)) ||
  /^[其之我你他她外长][孙母伯]/.test(text.slice(start - 1, start + 1))

/** Where the text has 一口老井, 老井 is nobody, unless 老井 speaks. */
const isThing = rememberInText(
  (called, text) =>
    new RegExp(`[口栋幢座条辆扇间处村]${called}`).test(text) &&
    !Array.from(findEach(text, called)).some((start) => standsForPerson(text, start, start + called.length)),
)

/** 老方法不管用了 and 小马达烧了 hold no 老方 and 小马. But 老方向我借钱, 小马上班 and 小武打的电话 do. */
export function goesOnAsWord(text: string, end: number): boolean {
  const run = /^\p{Script=Han}*/u.exec(text.slice(end - 1, end + 6))?.[0] ?? ''
  const [next, behind] = [run.charAt(1), run.charAt(2)]
  if (NAME_FOLLOWER.has(next) || NOT_IN_NAME.has(next) || ALWAYS_APART.has(next) || /[的过来去]/.test(behind))
    return false
  const countLoose = (part: string) => splitWords(part).filter((word) => word.length === 1).length
  // 老白地里干活
  const isWord = isOrdinaryWord(run.slice(0, 2)) && !isOrdinaryWord(run.slice(1, 3))
  return isWord && countLoose(run) < countLoose(run.slice(1))
}

/** But neither 老人家 nor 老房家具, and 占总人数 tells of no 占总. */
export function callsAnybody(text: string, start: number, called: string): boolean {
  const next = text.charAt(start + called.length)
  // 老贵了，两百六一平
  const isMuch = /^老[贵高远大多长好冷热]$/.test(called) && /^了[，。,！]/.test(text.slice(start + 2, start + 4))
  // 冷家老爷子, 皮家爸爸, 苗家老大
  const before = text.charAt(start - 1)
  const isOfFamily =
    /\p{Script=Han}/u.test(before) && (/^家./.test(called) || (before === '家' && /^老[大二三四五六幺]$/.test(called)))
  return (
    // 鲁老 of 鲁老四, and 葛老 of 葛老太太
    !(
      /^[^老]老$/.test(called) &&
      /^(?:[大二三四五六七八九幺](?!十)|太|爷|师傅|板)/.test(text.slice(start + 2, start + 4))
    ) &&
    // 村西老井南4亩
    !(/^老[楼井房路车桥门]$/.test(called) && (/[东南西北旁侧边]/.test(next) || isThing(called, text))) &&
    !isMuch &&
    !isOfFamily &&
    // 老连长
    !(/^老.$/.test(called) && isTitle(called.charAt(1) + next)) &&
    !(/^[老小].$/.test(called) && goesOnAsWord(text, start + 2)) &&
    // 车主任芳, but 车主任明天来
    !(
      /^[车房楼]主任$/.test(called) &&
      isGivenCharacter(next) &&
      !NAME_FOLLOWER.has(next) &&
      (startsWord(text, start + 4) || startsWord(text, start + 5))
    ) &&
    !APP.test(text.slice(start, start + 5)) &&
    // 停在阿城建材市场
    !(called.startsWith('阿') && isDistrict(called) && /[在去到从]/.test(before)) &&
    !(next === '家' && (/^老[人东楼井房车桥门]$/.test(called) || COMPOUND_SURNAMES.has(called))) &&
    !(called.endsWith('总') && /[人数额量体价面]/.test(next) && EVERYDAY_SURNAMES.has(called.charAt(0)))
  )
}

function callsSomebody(
  text: string,
  index: number,
  found: string,
  address: Address,
  known: KnownNames,
  isStatuteVocabulary: (term: string) => boolean,
): boolean {
  // 乐妈妈 of 乐乐妈妈, and 兰大娘 of 秀兰大娘, where 慕容秀兰 is somebody
  const [last, isWithin] = [text.charAt(index - 1), address.isSurname && address.before === '']
  if (isWithin && (last === address.core || known.ends.has(last + address.core))) return false
  // 送水师傅
  if (
    isWithin &&
    address.after.length > 1 &&
    EVERYDAY_SURNAMES.has(address.core) &&
    splitWords(last + address.core).length === 1
  )
    return false
  // 患者肥胖, and “肥城布款”
  const isOther = !address.isSurname && /^[大小肥].$/.test(found) && (isTown(found) || found === '肥胖')
  if (isOther && !known.ends.has(address.core)) return false
  if (/^(?:班老师|车队长|小班)$/.test(found) || !callsAnybody(text, index, found)) return false
  const isAlone = address.before !== '' && address.after !== ''
  const start = index + (isAlone ? 1 : 0)
  const end = isAlone ? start + address.core.length : start + found.length
  const isMeant = () => standsForPerson(text, start, end)
  const isBare = isAlone || /[:：]/.test(address.after)
  const isSure = address.isSurname
    ? (!isFunctionWord(address.core) || isCalledSo(address, known)) &&
      // 和女士 is 和丽华.
      (!isPreposition(found, text.slice(end, end + 2)) ||
        (/^(?:女士|先生|小姐|太太)$/.test(address.after) && isCalledSo(address, known))) &&
      (!isBare || isKnownSurname(address.core, known))
    : isGivenName(address, found, known, isMeant)
  // Where Oliver is somebody, 跟Oliver通了电话 tells of no Oliver通.
  const latin = /^[A-Z]/.test(found) ? found.slice(0, -1).trim() : ''
  if (latin && known.words.has(latin)) return false
  if (isAlone && isSurnameTold(text, start)) return false
  if (isOfficeOrMoney(text.slice(Math.max(0, index - 1), index), found, text.slice(end, end + 1))) return false
  // 和陆路 is no 陆, and 在金州区 no 金.
  if (isAlone && (isEverydayWord(address.core + address.after) || /[区县镇市]/.test(text.charAt(end + 1)))) return false
  // 老路 beside 路长生, as the reader will tell
  const mayBeOld = address.before === '老' && known.beginnings.has(address.core)
  if (!isSure || (isOrdinaryWord(found) && !mayBeOld && !isMeant())) return false
  // 老纪要了好几回 holds no 纪要 where 纪宝田 is somebody, and 仝总会后 no 总会 beside 仝卫东.
  const isKnown = (address.before !== '' || address.after === '总') && !/\p{Script=Han}/u.test(text.charAt(start - 1))
  // 房东欧阿姨, where 东欧 is a word
  const isBehindRole = BEHIND_ROLE.test(text.slice(Math.max(0, start - 3), start))
  const hasEdges = isBehindRole
    ? hasClearEdges(text.slice(start, end + 6), 0, end - start)
    : hasClearEdges(text, start, end)
  const isWhole =
    !startsMinorityName(text.slice(start, start + 6)) &&
    (isBehindRole || startsWord(text, start)) &&
    // 汤老三种的西瓜, where 三种 is a word
    (hasEdges ||
      address.after === '律师' ||
      /^老[二三四五六]$/.test(address.after) ||
      (isKnown && isCalledSo(address, known))) &&
    !UNIT.test(text.slice(start - 1, start + 1))
  // 童工, 水工程
  const isTerm = () =>
    (!isLawyer(found) && isStatuteVocabulary(found)) || isStatuteVocabulary(text.slice(start, end + 1))
  return (
    isWhole && (!mayBeWord(address, found) || beginsThere(text, start)) && (!isTerm() || isGreeted(text, start, end))
  )
}

/** 由代理人范律师出席, 工长老胡, and 房东欧阿姨, where one reads 东欧 */
export const BEHIND_ROLE =
  /(?:(?:代理|代表|辩护|委托|联系|负责)人|[房股]东|邻居|客户|[业店货车雇]主|司机|会计|护工|保姆|中介|同[事学]|[工病室]友|[工队班线店组厂家村镇科处局院校所船护]长)$/

/** 范律师 is in statutes only for 规范律师执业. */
export const isLawyer = (word: string) => /^[^于任方时]律师$/.test(word)

/** 昨天向律师咨询了 and 应老师要求 name nobody. But 向教授：可以 does, and so does 打到向老师那里. */
export const isPreposition = (word: string, behind: string) =>
  (/^[应和由经向与从连过及原同]../.test(word) &&
    isTitle(word.slice(1)) &&
    !(/^[应向过]/.test(word) && ENDS_NAME.test(behind))) ||
  (isTitle(word.slice(1)) && VERB_AND_TITLE.test(word.charAt(0) + behind))
/** 付老板三万定金, 谢师傅了, 祝老师节日快乐. But 付老板来过, and 谢老师好. */
const VERB_AND_TITLE =
  /^付(?: ?\d| ?[一二两三四五六七八九十几][十百千万块]|[定押租现]金|工[资钱]|货款|[尾余]款|[车运]费)|^谢们?了|^祝(?:们|[节生]日|身体|新[年春婚]|工作|早[日生]|一切|万事|[开安]心|快乐|健康|平安|顺利|春节|中秋|元旦|国庆|周末|阖家|全家)/
/** 时任经理不在, 收了钱老板就走了, 那个钱老三也用了 */
export const isOfficeOrMoney = (before: string, word: string, behind: string) =>
  (isTitle(word.slice(1)) || BYNAMES.includes(word.slice(1))) &&
  ((word.startsWith('任') && /[时原现前历]$/.test(before)) ||
    (word.startsWith('钱') && /[了笔个些]$/.test(before) && /^[就才还也没都便]/.test(behind)))
/** 找和经理, 分管的向主任 and 叫应老师: there stands who is meant, and no preposition. */
export const BEFORE_CALLED = /[的跟找给问叫让被请对是位喊]$/
const ENDS_NAME =
  /^(?:[^\p{Script=Han}]|$|那[里边]|[你您答问]|表示|手里|电话|不[肯给愿]|说(?![明清])|称|讲|[看签审]过)/u

/** 由大哥 and 老由, where 由守业 is known. */
function isCalledSo({ before, core, after }: Address, known: KnownNames): boolean {
  return (/^总$|../.test(after) || /[老小]/.test(before)) && known.beginnings.has(core)
}

/** 8日兰姐, 甲方律师, and who writes on 小红书, has 阿尔茨海默症 or is any 小编 */
const UNIT = /\d[年月日号时点元楼室栋]|[对甲乙丙丁双买卖各]方/
const APP = /^(?:小红书|小编|老[铁豆]|阿尔茨海默)/

/** 陆 alone is 陆海涛, but 钱 and 张 are mostly other words. */
function isKnownSurname(surname: string, known: KnownNames): boolean {
  return !EVERYDAY_SURNAMES.has(surname) && known.beginnings.has(surname)
}

/** Behind the surname of somebody who is known, be it 母 or 带. */
const KNOWN_TITLES = longestFirst([...POSTS, ...FAMILIAR, ...OTHER_POSTS.filter((post) => post.length > 1)]).join('|')

/** 一位先生, 老先生, 男女士 */
const NOBODY = `[请给为问有由让从在要使把位名个的老大小二三四五男女各和与或及对被本该此某叫是这那哪谁您你我他她]`

const SEARCHES = [...FORMS, `(?!${NOBODY})[${CJK}](?:先生|女士|小姐)`].map((form) => new RegExp(form, 'g'))

/** Also what begins within another match: 号勇哥 doesn't hide 勇哥. A pattern that looks ahead for that is much slower. */
function findOverlapping(text: string, pattern: RegExp): RegExpExecArray[] {
  const found: RegExpExecArray[] = []
  pattern.lastIndex = 0
  for (let match = pattern.exec(text); match; match = pattern.exec(text)) {
    found.push(match)
    pattern.lastIndex = match.index + 1
  }
  return found
}

/** 大刚, 英子 and 红红 count where somebody has such a name, 小敏 where somebody is meant, 琳姐 and 阿芬 always. */
function isGivenName({ core, after }: Address, found: string, known: KnownNames, isMeant: () => boolean): boolean {
  // 老托 is 托合托努尔.
  const isKnown = known.ends.has(core) || (found.startsWith('老') && known.beginnings.has(core))
  // 向勇哥支付
  if (!isKnown && core.length > 1 && /^[向让被把由对叫请]/.test(core)) return false
  const isClear =
    after !== '' ||
    /^[阿肥](?!仔$)/.test(found) ||
    ((found.startsWith('小') || (found === core + core && !isOrdinaryWord(found))) && isMeant())
  // 胖姐, 黑娃
  const isLook = /^[胖瘦黑矮](?:[哥姐叔婶姨]|娃$)/.test(found)
  return isKnown || isLook || (isClear && [...core].every(isGivenCharacter))
}

function mayBeWord({ isSurname, before, after }: Address, found: string): boolean {
  return isSurname && !before && after.length < 2 && EVERYDAY_SURNAMES.has(found.charAt(0))
}

/** 于总 and 护工满姐, but not what one character before it may make a word. */
function beginsThere(text: string, start: number): boolean {
  const before = text.charAt(start - 1)
  return !/\p{Script=Han}/u.test(before) || CONNECTOR.has(before) || !startsWord(text, start - 1)
}

const CONNECTOR = characters('等经报送交催的给找和跟请让由向被与及同对称诉问派雇聘叫喊是说')
