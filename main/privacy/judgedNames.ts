// Decides what becomes of the words that the reader takes for names: they are replaced, the user is asked, or they stay.

import { BEFORE_CALLED, goesOnAsWord, isPreposition, isTitle, readAddress } from './addresses'
import { findAddressStart } from './addressStart'
import { isSentenceWord } from './companyNames'
import { ANY_ORGANISATION, PARTY_LABEL } from './labelledNames'
import { isOnlyTrade, withoutWordsAround } from './latinNames'
import { callsPersonsToo, isPlaceInLetters } from './latinPlaces'
import type { MaskTerm } from './maskTerms'
import { isGivenCharacter } from './nameCharacters'
import type { ReadName } from './nameReader'
import { COMPOUND_SURNAMES, GENERIC_CORE, PUBLIC_BODY, ROLE_FOLLOWING_TERM, SURNAMES } from './partyWords'
import { hasClearEdges, hasTypicalGivenName, isOrdinaryWord, readPersonName, splitWords } from './personShape'
import { findPlaceEnds, isDistrict, isPlace, isTown, PROVINCE_CHARACTERS, placeLength } from './places'
import { STATUTE_WORDS } from './statuteWords'
import { divideIntoWords, isBetweenWords, isDictionaryWord, KIND, kindOfWord } from './textWords'
import { isSomePlace } from './townships'
import { findEach, findFirst, findWords } from './wordSearch'

export type JudgedNames = {
  terms: MaskTerm[]
  /** Whoever is called by less than a name, or by a word: 虞女士, 石头. */
  called: MaskTerm[]
  identifiers: Map<string, string>
  unsure: string[]
}

type Context = {
  /** The text without the names in `known`. */
  rest: string
  known: ReadonlySet<string>
  /** The companies that the user has told of. */
  told: readonly string[]
  /** The surnames of all whose whole name is known. */
  families: ReadonlySet<string>
  isVocabulary: (term: string) => boolean
}

export function judgeNames(read: readonly ReadName[], context: Context): JudgedNames {
  const shops = new Set([...context.rest.matchAll(NAMED_SHOP)].flatMap(([, name = '']) => name))
  const found = read
    .map((name) => withClearEdgesInLetters(name, context.rest))
    .map((name) => {
      if (shops.has(name.word)) return { ...name, kind: 'company' as const, most: Math.max(name.most, SURE_OF_SHOP) }
      // 康先生修车
      return name.kind === 'company' && MISTER.test(name.word) && SURNAMES.has(name.word.charAt(0))
        ? { ...name, kind: 'person' as const }
        : name
    })
  const knownText = [...context.known].join('\n')
  // The four, three and two characters before each 某.
  const anonymous = new Set([...context.rest.matchAll(/某(?<=(.(.(..)))某)/g)].flatMap(([, ...before]) => before))
  // 泓泰劳务合同 tells of 泓泰, who is told. But 贵阳黔味源食品 is a whole name, though 黔味源 stands alone too.
  const toldForms = new Set(
    found.flatMap(({ word, most }) => (most > 0.6 && context.told.some((name) => name.includes(word)) ? word : [])),
  )
  const batches = findBatchNumbers(found, context.rest)
  const cases = (context.rest.match(CASE_NUMBER) ?? []).join('\n')
  const possible = found.filter(
    (name) =>
      !batches.has(name.word) &&
      !(name.kind === 'identifier' && cases.includes(name.word)) &&
      !isPartOf(name, knownText, context) &&
      couldBeName(name, context) &&
      !anonymous.has(name.word) &&
      !isNameAndWord(name.word, toldForms),
  )
  const clear = possible.flatMap(({ kind, word, most }) =>
    kind === 'person' && most > 0.6 && !isOnlyWord(word) ? word : [],
  )
  const names = possible.filter(
    ({ kind, word }) => kind !== 'person' || !isOnlyWord(word) || !isEntry(word, context.rest, clear),
  )
  const persons = new Set(names.flatMap(({ kind, word }) => (kind === 'person' ? word : [])))
  const parts = new Set([...persons].flatMap(listParts))
  // 祝永年 and 永年 in one text bear each other out, and so does 托马斯·勃兰特 勃兰特先生.
  const isBorneOut = (word: string) => parts.has(word) || listParts(word).some((part) => persons.has(part))
  const terms: MaskTerm[] = []
  const called: MaskTerm[] = []
  const identifiers = new Map<string, string>()
  const unsure: string[] = []
  for (const name of names) {
    const { kind, word } = name
    if (kind === 'identifier') identifiers.set(word, '编号')
    else if (!isSure(name) && !(kind === 'person' && isBorneOut(word)))
      unsure.push(
        ...(kind === 'address' ||
        HOLIDAY.test(word) ||
        (isHardlyName(name) && !mayBeNamed(name, context)) ||
        isInInstitution(word, context.rest) ||
        isCutOut(word, context.rest) ||
        // 又说是物流
        (kind === 'company' &&
          (isPublic(word) || divideIntoWords(word).some(isSentenceWord) || isPhrase(word, context.rest)))
          ? []
          : [word]),
      )
    else if (kind === 'address') {
      // B1-07号, and 1单元301
      const [before, behind] = textAround(context.rest, word)
      const [number = ''] = (/^(?:单元|号|[栋幢座])/.test(word) && /\d+$/.exec(before)) || []
      const [rest = ''] = (/\d$/.test(word) && /^(?:-\d{1,4}(?!\d)|号楼?|室)/.exec(behind)) || []
      const whole = (number ? number + word : withWholeStart(word, context.rest)) + rest
      for (const address of [whole, withoutFirmBefore(whole, context.told)]) identifiers.set(address, '地址')
    } else {
      const isCalled =
        kind === 'person' && (readAddress(word) !== null || (isOrdinaryWord(word) && !IN_LETTERS.test(word)))
      const list = isCalled ? called : terms
      list.push({ value: word, kind })
    }
  }
  return { terms, called, identifiers, unsure }
}

/** 希腊Petrakos Marine is Petrakos Marine, though the reader begins with 腊, and so is "does Petrakos Marine". Anna Li. T. Bo are two. */
function withClearEdgesInLetters(name: ReadName, text: string): ReadName {
  const person = () =>
    withoutWordsAround(name.word.replace(/(?<=^\p{Lu}.*\p{Ll}{2})\. .*$|['’]s$|^M(?:RS?|S)\.? /u, ''))
  const word = name.kind === 'person' ? person() : name.word
  const isQuoted = BEFORE_LATIN_NAME.test(word) && /[“"「]$/.test(textAround(text, word)[0])
  return { ...name, word: isQuoted ? word : word.replace(BEFORE_LATIN_NAME, '') }
}
const BEFORE_LATIN_NAME =
  /^(?:(?![阿小老大])\p{Script=Han}{1,4}|(?!(?:van|von|de|der|den|di|da|do|dos|del|la|le|el|al|bin|ter|zu|du) )[a-z]+ )(?=\p{Lu}\p{Ll}{2}[^\p{Script=Han}]*$)/u

/** （2024） 粤0305执 23679 号, （2022）浙0106民初22255-22259号, and （2018）浙0106执24745 */
const CASE_NUMBER = new RegExp(
  `(?:[（(〔[]?\\d{4}[）)〕\\]]?\\s{0,2})?(?:最高法|[${PROVINCE_CHARACTERS}兵]\\s?\\d{0,4})\\s?[民刑行执商知破清赔财司劳特外国仲]\\p{Script=Han}{0,4}(?:字第)?` +
    '\\s?\\d{1,7}(?:\\s?号?[-—~、至和及，]\\s?\\d{1,7})*\\s?号?',
  'gu',
)

/** 美容院叫颜如初，老板姓甘 */
const NAMED_SHOP =
  /(?:[店馆厅铺吧坊]|[食药佛]堂|美容院|幼儿园|工作室|[会诊]所|民宿|客栈|超市)名?(?:叫做?|为)[“"]?(\p{Script=Han}{2,6})(?=[”"]?(?:[，。；、,（(\s]|$))/gu
const SURE_OF_SHOP = 0.8
const MISTER = /^..?(?:先生|女士|小姐|阿姨|大爷|师傅)$/

function couldBeName(name: ReadName, context: Context): boolean {
  const { kind, word, most } = name
  const { rest, isVocabulary } = context
  if (kind === 'identifier') return couldBeNumber(name, context)
  const [before, behind] = textAround(rest, word)
  if (kind === 'address') return couldBeAddress(word, before, behind, context)
  const isNone =
    isNowhere(name, before, behind) ||
    isNoName(name, before, behind, context) ||
    (kind === 'person' ? isNobodyThere(name, before, behind, context) : isNoFirmThere(word, before, behind))
  // The reader knows better than what is true of most: 北方龙粮油 312吨 is a firm, and 永兴 one in 永兴印染.
  const isHardly = () => isTerm(word) || areGoods(word, rest) || (kind === 'company' && isNoCompany(word, rest))
  // 卖给兴城一个姓崇的, and 等柯桥那边货款到了
  // 在束河的院子, 合肥肥东
  const isThere = (/[在到去往从]$/.test(before) || isTown(before.slice(-2))) && !/^[家那这处手]/.test(behind)
  const isIn = before.endsWith('在') && !/^[家那这处手]/.test(behind)
  const isAbroad = kind === 'company' && word.length < 4 && kindOfWord(word) === KIND.place
  const isWhere =
    // 房子在闵行七宝
    (most < (kind === 'company' || isThere ? CLEAR : LEAST_OF_PLACE) || (kind === 'person' && isIn)) &&
    (isAbroad || isSomePlace(word) || placeLength(word) === word.length)
  // 于海洋 in the last line has signed, though 关于海洋 stands in statutes.
  const isSigned = kind === 'person' && most > CLEAR && /^$|\n$/.test(before) && /^$|^\n/.test(behind)
  return !isNone && !isWhere && (most > CLEAR || !isHardly()) && (isSigned || !isVocabulary(withNeighbours(rest, word)))
}

/** Norway, Xiamen, the Alegre of Porto Alegre, Yangpu Port, Ningbo Maritime Court and Binhai New Area People's Court */
const isNowhere = ({ kind, word }: ReadName, before: string, behind: string) =>
  /^(?:['’]s)? (?:Court|Procuratorate|Government|Congress|Port|Harbou?r|Airport|Province|County)\b/.test(behind) ||
  / (?:Port|Harbou?r|Airport|Province|County)$/.test(word) ||
  isPlaceInLetters(`${/(\p{Lu}\p{Ll}+) $/u.exec(before)?.[1]} ${word}`) ||
  (isPlaceInLetters(word) &&
    (kind === 'company' ||
      !callsPersonsToo(word) ||
      /(?:\b(?:in|to|from|at|of|near|via) |, |[在到去从])$/.test(before)))

/** Nor 12345, which everybody calls. */
function couldBeNumber({ word, most }: ReadName, { rest, isVocabulary }: Context): boolean {
  // No statute holds a telephone's number, and a table thousands.
  const isTerm = !/^\d{11,}$/.test(word) && isVocabulary(word)
  return (
    /\d.*\d.*\d/.test(word) &&
    word.length > 4 &&
    !mayBeSum(word, rest) &&
    !mayBeModel(word, rest) &&
    !word.includes('*') &&
    !DAY.test(word) &&
    !arePages(word) &&
    // 客服电话95533、95588
    !(
      /^(?:9[56]|1[012])\d{3}$/.test(word) &&
      /(?:电话|客服|热线|[打拨])(?:\d{5}[、，和])*$/.test(textAround(rest, word)[0])
    ) &&
    // 0611-0618 in the name of a file
    !/^[01]\d[0-3]\d-[01]\d[0-3]\d$/.test(word) &&
    most > 0.4 &&
    !isTerm
  )
}

/** 锦江区 and 沟南村 are part of an office's name too. */
function couldBeAddress(word: string, before: string, behind: string, { rest, isVocabulary }: Context): boolean {
  // 海府路大排 of 海府路大排档 is none.
  const start = findFirst(rest, word)
  const isWhole = /\d/.test(word)
    ? word.length > 2
    : start >= 0 && word.length > 4 && IS_HOME.test(word) && hasClearEdges(rest, start, start + word.length)
  // 赛罕 of 赛罕区 is a town's, 南昌市青山 a district's, 江阳 its 民政局's, and 天河区华阳 a school's. 洛阳市涧西区 is many people's home.
  const isTowns =
    !/\d/.test(word) &&
    // 马山县古零镇安善村下弄屯 is a hamlet.
    !/.{8}(?:[村屯寨]|嘎查)$/.test(word) &&
    (placeLength(word) === word.length ||
      /^(?:[\u4e00-\u9fa5]{0,3}[省市县区旗镇乡]|街道|[中小]学|幼儿园|医院|学院|大学)/.test(behind))
  // 船厂3号坞, 农场六队14号林位
  // 住院部12楼 too
  const isWorkplace = WORKPLACE.test(word + behind) || (word.startsWith('院') && before.endsWith('住'))
  return (
    /\p{L}/u.test(word) &&
    isWhole &&
    !isTowns &&
    !isWorkplace &&
    !NO_ADDRESS.test(word) &&
    !NO_HOUSE.test(word + behind.slice(0, 3)) &&
    !isVocabulary(word)
  )
}

/** Neither docx, dir_list nor a number, nor 欧阳某某, nor 小龙虾. */
function isNoName({ word, most }: ReadName, before: string, behind: string, { known, families }: Context): boolean {
  return (
    /^(?:谢谢.?|普工|当[哥姐爹妈爸]|肥胖|委会|小编|老[铁豆]|陈年|苏木|[小中大]班|[库剧场校院厂店馆船车货房园资]方|[美牙]?诊所)$/.test(
      word,
    ) ||
    word.length < 2 ||
    !/\p{L}/u.test(word) ||
    /^[a-z_]+$|^(?:Mr|Mrs|Ms|Dr|Sra?|Frau|Herr|Captain|Mob|Tel|Fax|Attn|Voy)$|^\d{6}|某/.test(word) ||
    isOnlyTrade(word) ||
    isTitle(word) ||
    // 陆续反对和解
    (most < CLEAR && kindOfWord(word) === KIND.manner && !/[“"「叫]$/.test(before)) ||
    // 我去向主任反映, but 分管的向主任
    (isPreposition(word, behind) &&
      !/[的位叫]$/.test(before) &&
      (most < CLEAR || !(families.has(word.charAt(0)) || BEFORE_CALLED.test(before)))) ||
    CALENDAR.test(word) ||
    /^[甲乙丙丁戊己]方$/.test(word) ||
    // 郁母, 田家小子 and 老益家 belong to somebody who is called otherwise, or only to his family.
    families.has(/^老?(.)(?:[父母爸妈]|家(?:[老小妹姐哥弟嫂婶叔].?|闺女)?)$/.exec(word)?.[1] ?? '') ||
    // 胡氏宗亲
    /^.氏(?:宗|家族|祠|兄弟|姐妹|父子)/.test(word + behind) ||
    // 一辆鲁R的轿车
    (PROVINCE_CHARACTERS.includes(word.charAt(0)) && /^.[A-Z]$/.test(word)) ||
    // 邓小平理论, but not 找导游小符理论
    (behind.startsWith('理论') && !/\p{Script=Han}{2}$/u.test(before)) ||
    known.has(word) ||
    ANY_ORGANISATION.includes(word) ||
    EVERYBODYS.test(word)
  )
}

/** What the sentence says of things, though it sounds like somebody. */
const isNobodyThere = (
  { word, most }: ReadName,
  before: string,
  behind: string,
  { rest, known, told, families }: Context,
): boolean =>
  // 霍州 is a town, and 海宁 may be somebody.
  (isTown(word) && !hasTypicalGivenName(word)) ||
  // 砼工 works with concrete, and 美工 is in dictionaries. So is 高工, who is somebody.
  (/^.工$/.test(word) && !SURNAMES.has(word.charAt(0)) && (most < CLEAR || isDictionaryWord(word))) ||
  // 向嘉禾公司付款, where 嘉禾装饰 is known
  (/^[从在去到来回往向由经对]/.test(word) &&
    [...known, ...told].some((name) => name.length > 4 && name.includes(word.slice(1)))) ||
  // 客服和美工
  (/^[和与及跟].$/.test(word) &&
    /\p{Script=Han}$/u.test(before) &&
    isDictionaryWord(word.slice(1) + behind.charAt(0))) ||
  // 予舒芬太尼口服, 元胡止痛片. But 给予王丽口服药物 tells of her.
  (/(?<!给)予$/.test(before + (word.startsWith('予') ? '予' : '')) &&
    /^\p{Script=Han}{0,4}(?:口服|静[滴推]|肌注|注射|外用)/u.test(behind)) ||
  // 桑菊感冒片
  /^(?:胶囊|颗粒|口服液|注射液|滴眼液|(?:感冒|止痛|分散|缓释|肠溶)片|[软药]膏)/.test(behind) ||
  // 老方法
  (/^[老小].$/.test(word) &&
    SURNAMES.has(word.charAt(1)) &&
    Array.from(findEach(rest, word)).every((start) => goesOnAsWord(rest, start + 2))) ||
  (most < CLEAR &&
    // 女儿高烧住院
    ((word.length === 2 && kindOfWord(word) === KIND.verb && !isGivenCharacter(word.charAt(1))) ||
      // 辛苦王律师了
      thanksNext(word, behind) ||
      // 送水师傅
      (isTitle(word.slice(1)) &&
        /[^\P{Script=Han}老小阿大]$/u.test(before) &&
        splitWords(before.slice(-1) + word.charAt(0)).length === 1 &&
        !families.has(word.charAt(0)))))

/** What the sentence says of a place or of anybody's firm. */
const isNoFirmThere = (word: string, before: string, behind: string): boolean =>
  // 珠海华润银行 is a bank, but 鼎川银行账户 an account of 鼎川.
  BANK_BEHIND.test(behind) ||
  // The end of 中国人民财产保险股份有限公司泾阳支公司
  /[省市区县](?:[分支]|中心支)公司$/.test(word) ||
  (/公司[^\P{Script=Han}和与及]{0,3}$/u.test(before) && /(?:中心|[分支])(?:公司)?$/.test(word)) ||
  isStreet(word, before) ||
  /^.{2,4}(?:大[厦桥]|写字楼)$/.test(word) ||
  // 泰和县康 of 泰和县康家, and 岳西县房产
  (/^.{2,3}(?:[县区]|市(?!政))(?:.|房[产屋子]|土地|商铺|厂房)$/.test(word) &&
    isSomePlace(word.replace(/[市县区].{1,2}$/, ''))) ||
  (/[在往到去从]$/.test(before) && isWorkThere(word)) ||
  // 在无锡凌家做住家保姆
  (/^..[市县区镇乡村]?.家$/.test(word) && isTown(word.slice(0, 2)) && SURNAMES.has(word.charAt(word.length - 2))) ||
  // 衡水市, 由舟山衢山开往上海, and 沈阳铁西的一家经销商
  [word, word + behind.charAt(0)].some(isPlace) ||
  (isTown(word.slice(0, 2)) && (isDistrict(word.slice(2)) || kindOfWord(word.slice(2)) === KIND.place))

/** 宏远路, 宏远公园, 在福源巷, 去宏远市场 and 住宏盛胡同. But 新丝路 and 芒果街家政 may be firms. */
const isStreet = (word: string, before: string) =>
  (/^.{2,3}(?:路|公园)$/.test(word) ||
    (/^.{2,3}(?:[街巷弄]|胡同|市场|广场)$/.test(word) && /[在去到往从住]$/.test(before)) ||
    (/^.{2}里$/.test(word) && /住在?$/.test(before))) &&
  /^(?:.|胡同|公园|市场|广场)$/.test(splitWords(word).at(-1) ?? '')

/** 辛苦 and 辛苦王 of 辛苦王律师了. But 高峰王律师 may be two. */
function thanksNext(word: string, behind: string): boolean {
  if (!/^...?$/.test(word) || kindOfWord(word.slice(0, 2)) !== KIND.quality) return false
  const next = word.slice(2) + behind
  return [2, 3].some((length) => readAddress(next.slice(0, length))?.isSurname)
}

const BANK_BEHIND =
  /^(?:保险(?![费金单合理赔])|消费金融|财产?险|人寿)|^(?:农村)?(?:银行(?![账帐流卡存贷回转对承开余利汇收付资保])|信用社|农商行|证券)/

/** Below it a word that is a place too hardly ever names anybody. */
const LEAST_OF_PLACE = 0.75
/** How likely a name is, whatever its words may mean elsewhere. */
const CLEAR = 0.95

/** A sum without its 元 looks like a number by which something is found: only what stands beside it tells. */
const mayBeSum = (word: string, text: string) => BARE_SUMS.test(word) && !isNumbered(word, text)

/** DK7732 and SCB11-1000 are sold by the dozen. What counts single things, as LS-061, begins with zeros. */
const mayBeModel = (word: string, text: string) =>
  /^(?=.*[A-Z])(?!.*(?:\d{5}|20[12]\d|(?<!\d)0\d))[A-Za-z\d]+(?:[-/.][A-Za-z\d]+)*$/.test(word) &&
  !isNumbered(word, text)

/** Somewhere a word beside it tells of a number. */
const isNumbered = (word: string, text: string) =>
  Array.from(findEach(text, word)).some(
    (start) =>
      BEFORE_NUMBER.test(text.slice(Math.max(0, start - 12), start)) ||
      BEHIND_NUMBER.test(text.slice(start + word.length, start + word.length + 8)),
  )

/** 4458356, 借697775还891214, and 1 744 962 */
const BARE_SUMS = /^[1-9](?:\d{4,8}(?:[+*/=\p{Script=Han}]\d{4,9})*|\d{0,2}(?: \d{3})+)$/u

/** 单号4417720, 用户 7730194, PO 70114, uid_5520917, 护照75 4419836 */
const BEFORE_NUMBER =
  /(?:[号码證证群]|[用账帐]户名?|卡|存折|病历|[保订运]单|快递|户口[本簿]|座机|传真|微信|支付宝|[执护]照|[前后][四五六七八]位|直播间|频道|[户电水]表|发票|电话|联系方式|总机|法院|打|扣扣|尾数|工牌|运单|[A-Za-z_#·])[^\p{L}\d\n\t|｜,，。；、+]{0,3}(?:[为是第]|\d\d )?$/u
/** 2716号, and 往事随风(283746105) 21:14 in a chat */
const BEHIND_NUMBER = /^(?: ?号|[)）] ?\d?\d:\d\d)/

/** 批号2405B is on each of its pieces. */
function findBatchNumbers(found: readonly ReadName[], text: string): ReadonlySet<string> {
  const numbers = found.flatMap(({ kind, word }) => (kind === 'identifier' ? word : []))
  const firstPlaces = new Map(
    findWords(text, numbers)
      .map(({ word, start }) => [word, start] as const)
      .reverse(),
  )
  const isBatch = (start: number) => BEFORE_BATCH.test(text.slice(Math.max(0, start - 8), start))
  return new Set([...firstPlaces].flatMap(([word, start]) => (isBatch(start) ? word : [])))
}

const BEFORE_BATCH =
  /(?:[批型款件货图料线]号|版本号?|邮编|邮政编码|(?:HS|商品|海关|税则)编码|示范文本|\b(?:[Ll]ot|[Mm]odel))[:： ]*$/

/** 深沟球轴承12000套, 小熊两万只, 比亚迪汽车一辆 */
export function areGoods(word: string, text: string): boolean {
  const [, behind] = textAround(text, word)
  return /^(?:牌?\p{Script=Han}{1,2}[车机])? ?[\d一二两三四五六七八九十百千万.]+ ?(?:[套只台辆吨件箱条根张米瓶盒袋桶]|(?<![百千万])块)/u.test(
    behind,
  )
}

function isNoCompany(word: string, rest: string): boolean {
  return (
    // 市场监管有限公司
    PUBLIC_BODY.some((body) => word.includes(body)) ||
    /^.{0,2}(?:股份)?有限(?:责任)?公司$/.test(word) ||
    isPublic(word) ||
    // 在玉溪建设的, 在西安曲江买
    isWhere(word, rest) ||
    /(?<!度假)[村镇乡屯寨]$/.test(word)
  )
}

/** Behind 在, 去 or 向 a town with a word or a district is no firm. 杭州鼎川 is. */
function isWhere(word: string, text: string): boolean {
  const [before] = textAround(text, word)
  const [town, next] = [word.slice(0, 2), word.slice(2, 4)]
  const isWord = isOrdinaryWord(next) || isDistrict(next) || isTown(next)
  return /[在去向到从往至回赴]$/.test(before) && isTown(town) && isWord && !COMPANY_END.test(word)
}

/** 在天水种花牛苹果, 往曹妃甸拉煤 */
function isWorkThere(word: string): boolean {
  const end = isDistrict(word.slice(0, 3)) ? 3 : placeLength(word)
  return end > 0 && /^[种拉开买做打干跑送收卖修养租盖]./.test(word.slice(end)) && !COMPANY_END.test(word)
}

const COMPANY_END = /(?:公司|集团|[店厂行社馆部所院坊场园])$/

/** Many are called 国庆, and all have it each year. */
const HOLIDAY = /^(?:国庆|元旦|春节|清明|端午|中秋|重阳|元宵|立[春夏秋冬]|冬至)$/

/** 20240912 in the name of a file, and 20230311200739 in a bank's list */
const DAY = /^(?:19|20)\d\d(?:0[1-9]|1[0-2])(?:[0-2]\d|3[01])(?:[0-2]\d[0-5]\d(?:[0-5]\d)?)?$/
/** 周末, and Thu, 13 June. A June or April may be somebody. */
const CALENDAR =
  /^周[一二三四五六日末]$|^(?:(?:Mon|Tues?|Wednes|Thu(?:rs?)?|Fri|Satur|Sun)(?:day)?|Wed|Sat|Jan(?:uary)?|Feb(?:ruary)?|Mar(?:ch)?|Apr|July?|Aug(?:ust)?|Sept?(?:ember)?|Oct(?:ober)?|Nov(?:ember)?|Dec(?:ember)?)$/

/** 滨江路菜场 is everybody's. */
const IS_HOME = /[村屯寨庄组苑]|花园|小区|公寓|家园|里弄|胡同|嘎查|大院/

/** P23-51, and 71-118 in a list of evidence */
function arePages(word: string): boolean {
  const [, sign, first, last] = /^([Pp]?)(\d{1,4})-(\d{1,4})$/.exec(word) ?? []
  const count = Number(last) - Number(first)
  return sign === 'P' || sign === 'p' || (count > 0 && count < 100 && Number(last) < 1000)
}

/** A floor or a house of any street, 讯问室3, a building site, a crossing, and G5高速 */
const NO_ADDRESS =
  /^大?棚|^[那这][栋幢座层间套个]|^\d+[组套件只台]$|^第?(?:[\dA-Z一二三四五六七八九十]{1,3}(?:[号#]楼?|[栋幢座楼层]|单元))+$|^[楼栋幢座层]\d|期$|(?:[询讯]问|会议|接待)室\d*$|^[GS]\d{1,4}|\d{3}[国省县乡]道?$|^(?:地下)?车位|^(?:厂区|[场厂城园港区])\d|交[叉汇]|路口|路段/

/** 路7家门店, 往东10米, 3室2厅, 小区12期, 路15号下午, 办案中心3号讯问室, 17床, and how many floors a house has */
const NO_HOUSE =
  /\d(?:[家米个]|号?(?:[厅床]|[讯询]问)|公里|号线|号?[上下]午|期(?!.*\d))|^(?:地[上下])?\d+层(?:地下|$)|\d[楼层]大厅/

const WORKPLACE =
  /^\p{Script=Han}{0,8}\d{1,3}[号#](?:[仓坞机]|林[位班]|地块|[鱼虾]塘|网箱|摊位|门(?!\d)|泊位|码头|车间|产线)/u

/** 寄顺丰, 在淘宝买, 京东物流 */
const EVERYBODYS =
  /^(?:(?:中国)?(?:移动|联通|电信|铁塔|邮政|石化|石油|国航)|国家电网|国网|顺丰|中通|圆通|申通|韵达|极兔|德邦|淘宝|天猫|速卖通|亚马逊|巨量千川|千川|虾皮|唯品会|盒马|链家|自如|安居客|闲鱼|抖音|快手|滴滴|携程|饿了么|钉钉|飞书|京东|美团|拼多多|支付宝|微信|财付通|银联|威科|知乎|豆瓣|小红书|哔哩哔哩|微博|百度|高德|大众点评|得物|官方|无讼|天眼查|企查查|启信宝|北大法宝|Steam|Git(?:Hub)?|MacBook|iPhone|iPad|WeChat|Python|Windows|Excel|Word|PowerPoint|Photoshop|YouTube|Instagram|Twitter|ChatGPT|Zoom|Skype|PayPal|Alipay|Android|Office|Zalo|WhatsApp|Telegram|Facebook|TikTok|Douyin|Tmall|Taobao|Alibaba|Amazon|eBay|Shopee|Google|LinkedIn|Tripadvisor|WiFi|DHL|UPS|FedEx|SGS)(?:支付|平台|广告|商城|超市|外卖|物流|冷链|快递|快件|包裹|驿站|旗舰店|专营店|店铺)?$/

/** Or an insurer: everybody has an account or a policy there. Where one is a party, a label tells. */
export const isBank = (company: string) =>
  /银行|农商行|^(?:支付宝|财付通)|[支分]行$|^[工农中建交招]行|信用(?:合作)?社$|农信社$| Bank$/.test(company) ||
  INSURER.test(company)

/** 平安, 人保财险 and 中国平安财产保险股份有限公司绍兴中心支公司, but no broker */
const INSURER =
  /^(?:平安|人保|太保|国寿|泰康)$|(?:保险(?!公估|经纪|代理)|[财寿产]险|人寿|信保)(?:(?:股份)?(?:有限(?:责任)?)?公司)?(?:.{2,12}[分支]公司)?$/

/** Or who sells electricity, petrol or calls to a whole town, or an office of its own: 市畜牧业发展中心. */
export const isEverybodys = (company: string) =>
  isBank(company) ||
  /^国网|^中国(?:移动|联通|联合网络|电信|铁塔|邮政|石化|石油)|省电力(?:有限)?公司$|供电(?:分?公司|[所局])$|^[省市县区](?!.*公司).{3,}中心$/.test(
    company,
  )

/** Or a hospital, school or authority of the state, as 柳州市工人医院, 启工二校 and 通辽市农牧局. 康禾骨科医院 is a company like any other. */
export const isPublic = (company: string) => isEverybodys(company) || PUBLIC_INSTITUTION.test(company)

const PUBLIC_INSTITUTION =
  /(?:人民|工人|职工|中心|妇幼保健|中医|附属|脑科|儿童|肿瘤|胸科|传染病|精神病|急救|第?[一二三四五六七八九十]{1,3})(?:医院|院|[中小]学|[中校])$|大[儿妇口]院$|(?:大学|学院|[中小]学|博物[馆院]|(?:图书|美术|科技|文化|档案|纪念)馆)$|检[验测](?:研究)?[院所]$|(?:管理|监测|监督|推广|防疫|服务)站$|[村居]民?委(?:员会|会)?$|(?<![一二三四五六七八九十程书邮])局$|(?:卫健|发改|住建|经信|国资|教)委$|(?:殡仪馆|电视台|调查队|疾控中心|疾病预防控制中心|监测中心)$/

/** 綦江, 去仁怀法院递, and 四川农 in 四川农大, where everybody can study. */
function isInInstitution(word: string, text: string): boolean {
  const ends = Array.from(findEach(text, word), (start) => start + word.length)
  return isDistrict(word) || (ends.length > 0 && ends.every((end) => INSTITUTION_END.test(text.slice(end, end + 8))))
}

/** 管租 of 钢管租赁, and 具城 of 家具城 */
function isCutOut(word: string, text: string): boolean {
  const start = findFirst(text, word)
  return start >= 0 && /^\p{Script=Han}+$/u.test(word) && !isBetweenWords(text, start, start + word.length)
}

/** 二手数控, and 快手上 in 在快手上打赏, but neither 武汉同济, 热力工场 nor “洱海时光” */
function isPhrase(word: string, text: string): boolean {
  const [before] = textAround(text, word)
  const isWords = () => divideIntoWords(word).every((part) => part.length > 1 && isDictionaryWord(part))
  const couldBeName = isTown(word.slice(0, 2)) || COMPANY_END.test(word) || /[“"「]$/.test(before)
  // 在长沙酒驾, 租在江宁百家湖
  const isPlaced = /[在去到]$/.test(before) && isSomePlace(word.slice(0, 2)) && !COMPANY_END.test(word)
  return isPlaced || (!couldBeName && isWords())
}

const INSTITUTION_END =
  /^\p{Script=Han}{0,4}?(?:大学|学院|医院|附[中小]|附?[一二三四五六]院|[科林农]院|[农林理工科师医财]大|大(?=附))/u

/** Few of these are names, and each question costs attention. */
function isHardlyName({ kind, word, most, least }: ReadName): boolean {
  const isHan = /\p{Script=Han}/u.test(word)
  if (kind === 'person' && isOnlyWord(word) && most < CLEAR_OF_WORD)
    return most < LEAST_OF_WORD || (isOrdinaryWord(word) && !hasTypicalGivenName(word))
  if (isOrdinaryWord(word)) return most < (isHan ? 0.7 : 0.5) || least < 0.05
  if (kind === 'company') return most < 0.45 && !COMPANY_END.test(word)
  return most < 0.7 && !couldBeCalled(word)
}

/** 武汉同济 is perhaps 华中科技大学同济医学院附属同济医院, and 民宿，叫“半山闲” has a name. */
function mayBeNamed({ kind, word }: ReadName, { rest, told }: Context): boolean {
  const brand = word.slice(placeLength(word))
  const isOfParty = kind === 'company' && brand.length > 1 && told.some((name) => name.includes(brand))
  return isOfParty || /(?:叫做?|名为)[“"「]$/.test(textAround(rest, word)[0])
}

/** 世茂蝶湖湾12 for 茂蝶湖湾12 */
function withWholeStart(address: string, text: string): string {
  const start = /^\p{Script=Han}{2,}\d/u.test(address) ? findFirst(text, address) : -1
  return start < 0 ? address : text.slice(Math.min(start, findAddressStart(text, start, address)), start) + address
}

/** 六队14号 of 蓝洋岭农场六队14号, where 国营蓝洋岭农场 is a party and has its pseudonym before addresses are looked for. */
function withoutFirmBefore(address: string, companies: readonly string[]): string {
  let end = 1
  while (end < address.length && companies.some((name) => name.includes(address.slice(0, end + 1)))) end++
  const rest = address.slice(end)
  // 杭州 stands in many a company's name.
  const isFirm = end > 1 && end > (findPlaceEnds(address)[0] ?? 0) && /..\d/.test(rest)
  return isFirm ? rest : address
}

/** 彩凤, 康康, 老窦 and 花想容, but neither 池壁, 扇贝柱 nor 二姐. */
function couldBeCalled(word: string): boolean {
  if (!/^\p{Script=Han}+$/u.test(word)) return /^\p{Lu}\p{Ll}/u.test(word)
  const isPerson = () => readPersonName(word) === word || hasTypicalGivenName(`某${word}`)
  return /^(.)\1$/.test(word) || (!isDictionaryWord(word) && isPerson())
}

/** It will be replaced wherever it stands: of a word, each place counts. */
function isSure({ kind, word, most, least }: ReadName): boolean {
  // 小刘总 would take 刘总 along.
  if (/^[老小]/.test(word) && readAddress(word.slice(1))?.isSurname) return false
  // The limits are those of marked papers, where a name that stays weighs as much as three words that go.
  if (kind === 'person' && most >= (isTerm(word) ? 0.99 : isOnlyWord(word) ? CLEAR_OF_WORD : CLEAR)) return true
  // 和解思路 is made of words.
  const isPhrase =
    kind === 'person' &&
    /^\p{Script=Han}{4}$/u.test(word) &&
    splitWords(word).every((part) => part.length === 2 && isOrdinaryWord(part))
  if (isTerm(word) || isPhrase) return false
  if (kind === 'person' && looksLikeName(word)) return true
  // Sanwa Beans is a firm or somebody.
  if (kind === 'company' && IN_LETTERS.test(word) && least >= 0.9) return true
  // 四叶草 and 椒盐 are sold. A firm that is called like them is clearer: 晨曦.
  if (kind === 'company') return most >= (isDictionaryWord(word) ? 0.85 : 0.6)
  if (kind !== 'person') return most >= 0.45
  // No dictionary tells Lily from a word.
  if (IN_LETTERS.test(word)) return most >= 0.7 || least >= 0.9
  if (isTown(word) || isOnlyWord(word) || HOLIDAY.test(word) || least < 0.05) return false
  // 高兴 has a surname, and 石头 none. Nor has 养蜂人.
  const isWord = isOrdinaryWord(word) || (word.length > 2 && isDictionaryWord(word))
  return isWord ? most >= 0.9 && (SURNAMES.has(word.charAt(0)) || readAddress(word) !== null) : most >= 0.6
}

/** Lily, 이승연 and ワタセイ */
const IN_LETTERS = /^(?!\p{Script=Han})[\p{Lu}\p{Lo}]/u

/** 田地 in 遗产：田地、房屋 and 黄线 in a table: there no sentence tells who is somebody, but the names around them. */
function isEntry(word: string, text: string, persons: readonly string[]): boolean {
  return Array.from(findEach(text, word)).every((start) => {
    const end = start + word.length
    const [lineStart, lineEnd] = [text.lastIndexOf('\n', start - 1), text.indexOf('\n', end)]
    const from = text.lastIndexOf('\n', Math.max(0, lineStart - 1)) + 1
    const to = lineEnd < 0 ? text.length : text.indexOf('\n', lineEnd + 1)
    const around = text.slice(from, to < 0 ? text.length : to)
    const isAlone = !/[\p{L}\d]/u.test(text.charAt(start - 1) + text.charAt(end))
    // 见证人：宿舍, 叫“宿舍”, and who signs with the date
    const before = text.slice(Math.max(0, start - 10), start)
    const [, label = ''] = /(\S+)[:：]\s*$/.exec(before) ?? []
    const line = text.slice(lineStart + 1, lineEnd < 0 ? text.length : lineEnd).trim()
    const isSigned = line.startsWith(word) && /^(?:\s*$|\s+(?:敬上|\S*[年月日]))/.test(line.slice(word.length))
    return (
      isAlone &&
      !isSigned &&
      !/[叫称]["“]$/.test(before) &&
      !PARTY_LABEL.test(label) &&
      !around.includes('王某') &&
      !persons.some((name) => around.includes(name))
    )
  })
}

/** 章鱼, 栗子 and 苏醒: hardly anybody has such a name, unlike 黎明. */
export const isOnlyWord = (word: string) =>
  /^\p{Script=Han}{2,3}$/u.test(word) &&
  SURNAMES.has(word.charAt(0)) &&
  (splitWords(word).length === 1 || kindOfWord(word) !== KIND.none) &&
  !readAddress(word) &&
  !HOLIDAY.test(word) &&
  // 田园, 高原
  !/[园原野]$/.test(word) &&
  (!hasTypicalGivenName(word) || SELDOM_NAMES.includes(kindOfWord(word)))
/** The kinds of 于是, 时常, 万一 and 凌晨, as `KIND` numbers them. */
const SELDOM_NAMES: readonly number[] = [3, KIND.manner, 13, 24]
export const CLEAR_OF_WORD = 0.98
const LEAST_OF_WORD = 0.9

/** 永年 of 祝永年, and 托马斯 and 勃兰特 of 托马斯·勃兰特. */
function listParts(name: string): string[] {
  const given = name.length === 3 && SURNAMES.has(name.charAt(0)) ? [name.slice(1)] : []
  return [...given, ...name.split(/[·•]/).filter((part) => part !== name)]
}

/** 展先生 and 陈国标 need little of the sentence. */
function looksLikeName(word: string): boolean {
  if (isOrdinaryWord(word)) return false
  const address = readAddress(word)
  if (address?.isSurname) return address.before + address.after !== '' && SURNAMES.has(address.core)
  return word.length === 3 && readPersonName(word) === word && hasTypicalGivenName(word)
}

/** 小贷, 陈述 */
const isTerm = (word: string) =>
  GENERIC_CORE.includes(word) || ROLE_FOLLOWING_TERM.includes(word) || STATUTE_WORDS.has(word)

/** 王氏集团 names no 王氏. 鲜又多 alone is short for a company, though. */
function isPartOf({ kind, word }: ReadName, knownText: string, { known, rest }: Context): boolean {
  if (kind !== 'person' && kind !== 'company') return false
  // 张　三. But 苗苗 stands alone beside the account 苗苗不吃鱼.
  const isLatin = IN_LETTERS.test(word)
  // Greg alone may be Gregory Stanton, and is named all the same.
  const standsAlone = () => (isLatin ? findWords(rest, [word]).length > 0 : findFirst(rest, word) >= 0)
  const isInside =
    knownText.includes(word.replace(/\s/g, '')) &&
    ((kind === 'person' && !/^(.)\1$/.test(word) && !isLatin) || !standsAlone())
  const hasCompany = () =>
    word.includes('公司') && [...known].some((name) => name.endsWith('公司') && word.includes(name))
  return isInside || isNameAndWord(word, known) || hasCompany()
}

/** 麦小囤招商, 庞大海院长 and 经理庞大海, where 麦小囤 and 庞大海 are names by themselves. But 李明华 is not 李明, nor 令狐小兵 the 令狐
 *  whom the text tells of alone. */
function isNameAndWord(word: string, names: ReadonlySet<string>): boolean {
  if (COMPOUND_SURNAMES.has(word.slice(0, 2)) && word.length < 5 && !isTitle(word.slice(2))) return false
  const ends = Array.from({ length: Math.max(0, word.length - 3) }, (_, index) => index + 2)
  return ends.some((end) => {
    const [start, rest] = [word.slice(0, end), word.slice(end)]
    return (names.has(start) && isOrdinaryWord(rest)) || (names.has(rest) && isOrdinaryWord(start))
  })
}

/** The library finds nothing shorter than three characters, and 和平 is somebody in 和平说. */
export function withNeighbours(text: string, word: string): string {
  const [before, behind] = textAround(text, word)
  return word.length > 3 ? word : (before.slice(-1) + word + behind.slice(0, 1)).trim()
}

/** Where the word stands first. Nothing around 杨丽君, where the text has lost its 杨丽. */
function textAround(text: string, word: string): [before: string, behind: string] {
  const start = findFirst(text, word)
  const end = start + word.length
  return start < 0 ? ['', ''] : [text.slice(Math.max(0, start - 8), start), text.slice(end, end + 24)]
}
