// The identifiers that are replaced wherever they stand, in the order in which they are looked for: first those behind a
// sure word, which would otherwise go to a later, more general rule; then those that their own shape gives away; last
// those that mean nothing without the word before them. Amounts, dates, case numbers, articles and courts stay.

import { FACTS } from '../../shared/documents/facts'
import {
  isPlausibleVin,
  isValidLuhn,
  isValidOrgCode,
  isValidUscc,
  readsAsIdCard,
} from '../../shared/privacy/identifiers'
import { AddressPattern } from './addressEnd'
import { CJK } from './partyLabels'
import { CITIES, PROVINCE_CHARACTERS } from './places'

export type IdentifierRule = {
  /** The word in the placeholder, which is also the category that is counted. */
  tag: string
  /** Searched through the whole text. What the group `before` has caught stays. */
  pattern: RegExp
  /** A text without it is passed by, where the pattern would be tried at nearly every character. */
  needs?: RegExp
  validate?: (value: string) => boolean
}

/** Between a word and its value: blanks, a colon, and the quotes, bars and written-out line breaks of JSON and tables. A fact
 *  of a case may also come as {"field":"住址","value":"…"}. */
const GAP = String.raw`(?:\\[nrt]|[\s"'“”‘’|\\])*(?:(?:[:：]|,[\s"\\]*value[\s"\\]*:)(?:\\[nrt]|[\s"'“”‘’|\\])*)?`
/** The same with its colon, or the bar or quotes of a table or of JSON. */
const COLON = String.raw`(?:\\[nrt]|[\s"'“”‘’|\\]){0,6}(?:[:：|"]|,[\s"\\]{0,4}value[\s"\\]{0,4}:)(?:\\[nrt]|[\s"'“”‘’|\\]){0,6}`
/** What stands below the last heading of a table belongs to the first one. */
const NOT_LAST_HEADING = String.raw`(?!(?<=(?:[\t|｜,]|  )[^\t|｜,\n]{0,16})[ \t|｜"]*\r?\n)`
/** People write long numbers in groups. */
const SPACE = '[ \\u00a0-]?'
/** 注册资本15000000000元 is no telephone number, and 监管账户300000000元 no account. */
const NO_SUM = '(?!(?:\\.\\d{1,2})? ?[美港]?[元圆](?![旦月宵]))'
const PROVINCE = `[${PROVINCE_CHARACTERS}]`
const OCTET = '(?:25[0-5]|2[0-4]\\d|1\\d\\d|\\d{1,2})'
/** A certificate that stands as one replaced part is no longer looked at. */
const CERTIFICATE_CHARACTER = String.raw`[^\s，。；、"“”\\|（(\ue000-\uf8ff]`
/** Readers need the addresses of official sources, to check what is quoted from there. */
const OFFICIAL_SOURCES = ['court.gov.cn', 'wenshu', 'pkulaw', 'npc.gov.cn', 'gov.cn/', '//flk.']

/** 都安瑶族自治县, 新巴尔虎右旗 and 第八师石河子市 have longer names than others. No 国旗 has a town behind it. */
const AREA =
  `(?:(?:(?![在于到从住至去与及的了是受])[${CJK}]){2,16}?自治[州县旗]|(?:(?![在于到从住至去与及的了是])[${CJK}]){2,7}?[旗盟](?=[${CJK}]{2,8}?(?:[市县旗镇乡]|苏木|街道))|` +
  `(?:新疆)?(?:(?:生产建设)?兵团)?第[一二三四五六七八九十]{1,3}师(?=[${CJK}\\d]{1,6}?[市团连]))`
/** Where a place may begin in a sentence. */
const PLACE_START = `(?:(?<![${CJK}])|(?<=[在于到从至住是为赴往址地用将把以就租由离]))`

// The characters left out are in no place's name, but in 居住区, 住宿费以及省 and 居住密集区域.
const REGION =
  `(?:${AREA}|中国[（(][${CJK}]{2,4}[）)]自由贸易试验区|(?:${CITIES.join('|')})|` +
  `(?![在于到从与和及的了是为就])(?:(?![的受属由级接证在以不所区条停核需均])[${CJK}]){2,4}` +
  '(?:省|市|自治区|特别行政区|区(?!域)|县))'
/** Behind a blank a place goes on only with more of its kind: 住王店乡陈老家村 我叫… */
const PLACE_PART = String.raw`[ \u3000]*(?![${CJK}]{2,8}[:：])[^\s，。；、,;:：]{0,12}(?:[\dA-Z省市县区旗镇乡村街路巷弄楼栋幢室组苑厦]|号(?!码))`
/** What a place is called, up to the next sign, word or label. */
const PLACE_CHARACTER = String.raw`(?![ \u3000](?!${PLACE_PART})|[甲乙丙丁]方)[^，。；？！：、,;:?!\n（()）〔《的"“”\\\t|]`
/** Where its house is told first. */
const HOUSE_END =
  '(?:[\\d一二三四五六七八九十][甲乙丙丁]? ?(?:号|[弄栋幢座室]|单元)|\\d-\\d{1,4}(?:-\\d{1,4})*(?!\\d)|村.{1,2}组)'
const ADDRESS = `${REGION}(?:(?:${PLACE_CHARACTER}){1,44}?${HOUSE_END}|(?:${PLACE_CHARACTER}){2,46}(?<!\\s))`
const HOUSE_NUMBER = String.raw`(?: ?(?:[甲乙丙丁]?\d{1,5}|[一二三四五六七八九十百]{1,4})(?:[-－之]\d{1,4})? ?号|(?:[A-Z]\d?|\d[A-Z])-\d{2,4}号|\d{1,3}(?:[栋幢座]|号楼)(?:\d单元)?\d{3,4}[室房号]?)`
const HOUSE = /[\d一二三四五六七八九十百] ?号|\d[栋幢座]/
const STREET = '(?:[路街巷弄里村镇园城]|大道|[^街]道|胡同)'
/** From its place to its house: no other word is needed to know it. */
const FULL_ADDRESS =
  `(?:(?:${CITIES.join('|')})|${PLACE_START}(?![从住址所地系为把将给])(?:${AREA}|(?:(?![在于到至与和及的了是])[${CJK}]){2,3}[省市县区镇乡]))(?:[（(]原[${CJK}]{1,6}[）)])?` +
  `(?:(?![条例法规])${PLACE_CHARACTER}){0,24}?${STREET}(?:(?!公司)[${CJK}]){0,8}(?:[A-Z]区)?${HOUSE_NUMBER}`
/** 桃花坞大街218弄6号302室, without its town. */
const HOUSE_ADDRESS =
  // Nearly all places fail here, before more is tried.
  `(?=[${CJK}]{2,5}?[街道同路巷弄])[${CJK}]{2,4}(?:大街|大道|胡同|[路街巷弄])(?:[东西南北中]?[一二三四五六七八九十]?[段里])?` +
  `(?: ?\\d{1,4} ?弄)?${HOUSE_NUMBER}(?![线文令]|[上下]午|早上|晚上|那天)`
const NOT_IN_HOME =
  '(?:[在于到从住至去系与及的了是租用买卖购我你他她们该哪每各有送回接欠付封押占]|和(?![村平睦美谐顺悦泰庭园])|家(?![园和居])|名下|(?<=名)下)'
const VILLAGE_GROUP = '(?:[一二三四五六七八九十]{1,2}|\\d{1,2})(?:村民小)?[组社队]'
/** 住熊口镇赵脑村五组 */
const VILLAGE_HOME = `[${CJK}]{2,12}?[村屯寨]${VILLAGE_GROUP}(?:\\d{1,4}号)?`
/** 光华逸景7-1-603, 锦澜公寓2栋, “江南一品”小区5栋, 柳树沟村三组 and 六冬屯21号 */
const HOME =
  `(?:${PLACE_START}${AREA})?(?=[${CJK}“”"]{2,20}?[\\dA-Z村屯寨])` +
  `(?:[“"][${CJK}]{2,8}[”"]|(?:(?!${NOT_IN_HOME})[${CJK}]){2,6}(?:街道|镇))?(?!小区|公寓|新村|村|楼[上下]|隔壁|对面)(?:(?!${NOT_IN_HOME})[${CJK}]){2,8}(?:\\d{1,3}-\\d{1,2}-\\d{3,4}(?![\\d-])|\\d{1,3}(?:[栋幢座]|号楼)\\d单元\\d{3,4}[室号]?|` +
  `(?<=花园|小区|家园|公寓|新村|公馆|[苑园城府邸湾庭墅]|[壹一]号|[^街]城)(?:\\d{1,3}|[A-Z](?=座))(?:号楼|[栋幢座]|单元)|[村屯寨](?:${VILLAGE_GROUP}(?:\\d{1,4}号|(?=人|村民))|\\d{1,4}号(?![文线令楼])))`
/** 住沈阳市骨科医院, and 住金乡县化雨镇, where thousands live. */
const NOBODYS_HOME =
  /(?:医院|酒店|宾馆|旅馆|招待所)[^，。\d]{0,8}$|^(?:\p{Script=Han}{1,12}?(?:[省市县旗盟镇乡路街]|自治[区州]|街道|大道|(?<!小)区))+$/u
const ADDRESS_WORDS =
  '住所地|经常居住地|户籍所在地|户籍地|现住址|送达地址|住址|地址|居住地|住(?![所址处房宅院户地进过了建])'

const SERIAL_NUMBER =
  '(?:[A-Z][A-Za-z\\d]{0,11}(?:[-/][A-Za-z\\d]{1,12}){1,5}|[A-Z]{1,6}\\d{4,20}|0\\d{4}|\\d{6,20})(?![A-Za-z\\d/-]|[年月日元万.])'

export const RULES: readonly IdentifierRule[] = [
  {
    // Behind a colon or in a bracket all that follows belongs to it.
    tag: '地址',
    pattern: new AddressPattern(
      `(?<before>(?:${ADDRESS_WORDS}|住所|经营场所|营业场所|办公地点)(?:${COLON}|[（(]))${ADDRESS}`,
      'g',
    ),
    validate: (value) => value.length >= 6 && !NOBODYS_HOME.test(value),
  },
  // 地址：Warehouse 14, Street 23B, Dubai, UAE, of which parts may be replaced by now
  {
    tag: '地址',
    pattern:
      /(?<before>(?<!网络?|邮[箱件]|IP|钱包|链接)(?:地址|住所|[Aa]ddress)[:：] ?)(?=[^\n,]*\d)[A-Z\d][^\n\u3000-\u9fa5\uff00-\uffef;|\t]{2,60}(?:, ?[^\n\u3000-\u9fa5\uff00-\uffef;,|\t]{2,40})+/g,
  },
  { tag: '地址', pattern: new AddressPattern(FULL_ADDRESS, 'g'), needs: HOUSE },
  { tag: '地址', pattern: new AddressPattern(HOUSE_ADDRESS, 'g'), needs: HOUSE },
  {
    tag: '地址',
    pattern: new AddressPattern(HOME, 'g'),
    needs: /\d-\d|[\dA-Z](?:号|[栋幢座]|单元)|[村屯寨][\d一二三四五六七八九十]/,
  },
  // “湖映华庭”3-2-901室
  { tag: '地址', pattern: /(?<![\d-])\d{1,3}(?:-\d{1,3}){1,2}-\d{3,4}室/g },
  // 碧水湾8-1-302 and 碧水湾3-1702的业主, where 碧水湾 is replaced by now
  {
    tag: '地址',
    pattern:
      /(?<=[\ue000-\uf8ff])\d{1,3}(?:-\d{1,2}-(?!(?:19|20)\d\d)\d{3,4}(?![\d-])|-\d{3,4}(?=[室房]|的?(?:业主|住户|房主|租客)))/g,
  },
  // 3栋1702, and 恒大绿洲32栋2701
  {
    tag: '地址',
    pattern: new AddressPattern(
      /(?<![\dA-Za-z])\d{1,3}(?:[栋幢#]|号楼)(?:\d单元)?\d{3,4}(?:[室号]|(?![\d年月元万平]))/g,
    ),
  },
  { tag: '地址', pattern: anchored('房间?号|户号|室号', '\\d{1,3}(?:-\\d{1,4}){1,3}(?![\\d-])') },
  {
    tag: '地址',
    pattern: new AddressPattern(anchored(ADDRESS_WORDS, `(?:${ADDRESS}|${VILLAGE_HOME})`)),
    validate: (value) => value.length >= 6 && !NOBODYS_HOME.test(value),
  },
  {
    // A house that is let or sold is somebody's home. A city or a road without a number is none.
    tag: '地址',
    pattern: new AddressPattern(
      anchored(
        '位于|[坐座]落(?:于|在)?|[居家]?住[在于]|家在|搬[到至]|[送寄运][到至往]',
        `${REGION}(?:(?!${NOT_IN_HOME})${PLACE_CHARACTER}){0,30}?${HOUSE_END}`,
      ),
    ),
  },
  {
    // Neighbours call each other by their flats: 3-1702 喻姐：收到, and 住同楼401.
    tag: '地址',
    pattern: new RegExp(
      `(?=\\d)(?:(?<=^|@)\\d{1,2}(?:-\\d{1,2})?-\\d{3,4}(?= [${CJK}\\ue000-\\uf8ff]{1,8}(?:[:：\\s]|$))|(?<=住(?:同楼|本楼|楼[上下]|在)?)\\d{1,2}(?:-\\d{1,2})*(?:-\\d{1,4}|\\d{2})(?=[，,。；;]|$))`,
      'gm',
    ),
  },
  {
    // Hafenstraße 114, 26789 Leer, and 12 Baker Street, London.
    tag: '地址',
    pattern:
      /(?<![A-Za-z\d])(?:[A-Z][a-zß-ü]+(?:straße|strasse|weg|platz|allee) \d+[a-z]?|\d+[A-Z]? (?:[A-Z][a-z]+ ){1,3}(?:Street|St\.|Road|Rd\.?|Avenue|Ave\.?|Lane|Drive|Place|Boulevard))(?:, ?[A-Za-zß-ü\d][A-Za-zß-ü\d -]*){0,4}/g,
  },
  // Strandgaten 41, 5004 Bergen
  {
    tag: '地址',
    pattern:
      /(?<![\p{L}\d])(?:\p{Lu}\p{Ll}+ ){1,3}\d{1,4}[a-zA-Z]?, ?(?:[A-Z]{1,2}-)?(?!20[012]\d )\d{4,5}(?: [A-Z]{2})? \p{Lu}\p{Ll}+(?:, ?\p{Lu}\p{Ll}+)?(?![\p{L}\d])/gu,
    validate: (value) =>
      !/\b(?:Section|Clause|Article|Page|Order|(?:Jan|Febr)uary|March|April|May|June|July|August|(?:Septem|Octo|Novem|Decem)ber) \d/.test(
        value,
      ),
  },
  {
    tag: '微信',
    pattern: anchored(
      '微信(?:号码|账号|号|好友)?|(?<![A-Za-z])[VvWw][Xx]号?(?=[ :：])|[Ww]e[Cc]hat(?: ?(?:ID|id))?|微信[^\\n，。；:：]{0,14}?号|微信[^\\n，。；:：]{0,6}(?=[:：])',
      // Of jiangwen_design the name has its mark already. WeChat messages are no account.
      '(?:(?:(?<![Cc]hat )|(?=[a-z]*[0-9_-]))[A-Za-z][A-Za-z0-9_-]{4,29}|[A-Za-z0-9_-]*[\ue000-\uf8ff][A-Za-z0-9_-]+)(?![A-Za-z0-9_-])',
    ),
  },
  { tag: 'QQ', pattern: anchored('[Qq][Qq](?:号码|号)?', '\\d{5,12}(?!\\d)') },
  // 2023-08-16 21:58:10 龙猫(384610927)
  { tag: 'QQ', pattern: /(?<=^\d{4}-\d\d-\d\d +\d{1,2}:\d\d:\d\d [^\n()]{1,20}\()\d{5,11}(?=\)\s*$)/gm },
  {
    tag: '身份证',
    pattern: new RegExp(FACTS.idCard.written, 'g'),
    validate: readsAsIdCard,
  },
  {
    // Behind its name a number counts whatever it holds: it may have been copied wrongly.
    tag: '身份证',
    pattern: anchored(FACTS.idCard.label, `(?:${FACTS.idCard.written}|\\d{17}×)`),
  },
  // Of Taiwan, Hong Kong and Macau: A123456789, Z683365(5), 5124876(3).
  {
    tag: '身份证',
    pattern: anchored(
      '身[份分]证(?:统一编号|字号|号码|号)?|HKID(?: [Nn]o\\.?)?',
      '(?:[A-Z]{1,2}\\d{6,9}(?:[（(][\\dA][）)])?|\\d{7}[（(]\\d[）)])(?![\\dA-Za-z])',
    ),
  },
  {
    // Also in small letters.
    tag: '信用代码',
    pattern: /(?<![第\dA-Za-z])[\dA-Za-z]{18}(?![\dA-Za-z])/g,
    validate: (value) => isValidUscc(value.toUpperCase()),
  },
  {
    tag: '信用代码',
    pattern: anchored(`${FACTS.uscc.label}|税号|纳税人识别号`, '(?:[\\dA-Za-z] ?){17}[\\dA-Za-z](?![\\dA-Za-z])'),
  },
  {
    tag: '银行卡',
    // In groups only as cards print them: four years in a row of a table are no card.
    pattern: new RegExp(
      `(?<!\\d)(?:\\d{16,19}|[3-6]\\d{3}(?:[ \\u00a0-]\\d{4}){3}(?:${SPACE}\\d{1,3})?|[3-6]\\d{5}[ \\u00a0-]\\d{10,13})(?!\\d)`,
      'g',
    ),
    validate: (value) => isValidLuhn(withoutSpaces(value)),
  },
  { tag: '银行卡', pattern: /(?<!\d)[3-6]\d{3}(?: \d{4}){3}(?: \d{1,3})?(?!\d| \d)/g },
  // All cards of the country begin like this, and have 16 or 19 figures.
  { tag: '银行卡', pattern: /(?<!\d)62\d{2}(?:[ \u00a0-]?\d{4}){3}(?:[ \u00a0-]?\d{3})?(?!\d)/g },
  // 建行卡6217…: a slip in it doesn't matter behind its name.
  { tag: '银行卡', pattern: anchored('卡(?:号码|号)?', `\\d(?:${SPACE}\\d){14,18}(?!\\d)`) },
  {
    tag: '手机号',
    pattern: new RegExp(`(?<![¥￥$] ?|\\d{4} \\d{4} )(?:[（(]\\+?86[）)] ?)?${FACTS.phone.written}${NO_SUM}`, 'g'),
  },
  // 就诊人手机 189****6307
  { tag: '手机号', pattern: anchored('(?:手机|电话)(?:号码?)?', '1[3-9]\\d\\*{4}\\d{4}(?!\\d)') },
  // 152.4215.1388
  { tag: '手机号', pattern: /(?<![\d.,])1[3-9]\d\.\d{4}\.\d{4}(?![\d.,]\d|\d)/g },
  // 一三五八六五四零七一九 and 一三八，零零一三，八零零零, as somebody says it
  {
    tag: '手机号',
    pattern:
      /(?<![零〇幺一二两三四五六七八九])(?:[幺一] ?[三四五六七八九](?: ?[零〇幺一二两三四五六七八九]){9,11}|[幺一][三四五六七八九][零〇幺一二两三四五六七八九][，,、 ][零〇幺一二两三四五六七八九]{3,5}[，,、 ][零〇幺一二两三四五六七八九]{3,5})(?![零〇幺一二两三四五六七八九十百千万])/g,
  },
  // 13757 580 316
  { tag: '手机号', pattern: /(?<![\d.,])1[3-9]\d{3} \d{3} \d{3}(?![\d.,]\d|\d)/g },
  {
    tag: '电话',
    pattern:
      /(?<![\d-]|(?<!\d)\d{4} )(?:0\d{2,3}-\d{7,8}|[(（]0\d{2,3}[)）] ?\d{3,4}[ -]?\d{4}|0(?:10|2\d|[3-9]\d\d)[ -]\d{3,4}[ -]?\d{4})(?:-\d{1,6}| ?转 ?\d{2,6}(?![\d元万]))?(?![\d-])/g,
  },
  // 分机8016
  { tag: '电话', pattern: anchored('分机号?|(?<![A-Za-z])[Ee]xt\\.?', '\\d{2,6}(?![\\d年月元万.])') },
  // 0415-7148 226
  { tag: '电话', pattern: /(?<![\d-])0\d{3}-\d{4} \d{3}(?![\d-])/g },
  {
    tag: '邮箱',
    pattern:
      /(?<![A-Za-z0-9._%+-])[A-Za-z0-9._%+-][A-Za-z0-9._%+*-]{0,63}@[A-Za-z0-9-]{1,63}(?:\.[A-Za-z0-9-]{1,63})*\.[A-Za-z]{2,10}(?![A-Za-z0-9-]|\.[A-Za-z0-9])/g,
  },
  // Of an old trailer or tractor, in a list with other plates: 桂柳05136.
  {
    tag: '车牌',
    pattern: new RegExp(`(?<=^|[\\s，、|｜])${PROVINCE}[${CJK}]\\d{5}(?=$|[\\s，、|｜])`, 'gm'),
    needs: new RegExp(`[\\s，、|｜]${PROVINCE}[A-Z][\\dA-Z]{5}`),
  },
  {
    tag: '车牌',
    pattern: new RegExp(
      `(?<![\\dA-Z])${PROVINCE} ?[A-Z](?:[ ·•.-]?[\\dA-Z]{5,6}| ?(?=[A-Z ]*\\d)[\\dA-Z]{1,4} [\\dA-Z]{1,4}(?: [\\dA-Z]{1,3})?(?<=[A-Z] ?(?:[\\dA-Z] ?){5,6}))(?![\\dA-Z]| ?[年月日元万])`,
      'g',
    ),
  },
  // Of a tractor: 黑01-73652.
  { tag: '车牌', pattern: new RegExp(`${PROVINCE}\\d{2}[-·]\\d{5}(?![\\d-])`, 'g') },
  // Of a trailer: 鲁H93D5挂.
  { tag: '车牌', pattern: new RegExp(`${PROVINCE}[A-Z][ ·•-]?[\\dA-Z]{4}[挂学警港澳]`, 'g') },
  // Of an electric bicycle: 徐州A308517号电动自行车.
  {
    tag: '车牌',
    pattern: new RegExp(
      `[${CJK}]{2}[A-Z]?\\d{5,7}(?=号?牌?(?:普通)?[二两三]?轮?(?:电动|轻便|摩托))|(?<=车牌号?[:：]?)[${CJK}]{2}[A-Z]\\d{5,7}`,
      'g',
    ),
  },
  // 车牌尾数可见“湘H3K7”, of which somebody saw no more
  {
    tag: '车牌',
    pattern: new RegExp(`(?<=[车号]牌[^\\n，。,]{0,8})${PROVINCE}[A-Z][·•]?[\\dA-Z*?？]{3,5}(?![\\dA-Z])`, 'g'),
  },
  { tag: '机构代码', pattern: /(?<![A-Za-z\d-])[A-Za-z\d]{8}-[A-Za-z\d](?![A-Za-z\d-])/g, validate: isValidOrgCode },
  { tag: '车架号', pattern: /(?<![A-Za-z\d])[\dA-HJ-NPR-Z]{17}(?![A-Za-z\d])/g, validate: isPlausibleVin },
  { tag: '备案号', pattern: new RegExp(`[${CJK}]{1,3}[Ii][Cc][Pp][备证]\\d{5,10}号?(?:-\\d{1,3})?`, 'g') },
  { tag: '专利号', pattern: /(?<![\d.])(?:19|20)\d{10}\.[\dX](?!\d)|(?<![A-Z])PCT\/[A-Z]{2}\d{4}\/\d{5,6}(?!\d)/g },
  { tag: '专利号', pattern: /(?<![A-Za-z\d])[Zz][Ll]\s?\d{8,13}(?:\.\d)?(?!\d)/g },
  {
    tag: 'IP',
    pattern: new RegExp(`(?<![\\d.])${OCTET}(?:\\.${OCTET}){3}(?![\\d.])`, 'g'),
    // 1.2.3.4 is the number of a section.
    validate: (value) => value.split('.').some((part) => Number(part) >= 100),
  },
  {
    tag: '网址',
    pattern: new RegExp(`https?://[A-Za-z\\d.-]+(?::\\d{2,5})?/[^\\s${CJK}，。；、）)"']{1,200}`, 'g'),
    validate: (value) => !OFFICIAL_SOURCES.some((source) => value.toLowerCase().includes(source)),
  },
  // Of a firm, with its name.
  {
    tag: '网址',
    pattern: anchored(
      '域名|网址|官网|网站|地址栏(?:[中内里])?(?:输入|键入)',
      '(?:[A-Za-z\\d-]+\\.)+(?:com|cn|net|org|shop|vip|top|cc)(?![A-Za-z\\d])',
    ),
    validate: (value) => !/\.gov\.cn$/.test(value),
  },
  {
    tag: '账号',
    pattern: anchored(
      '银行账号|银行账户|开户账号|收款账号|付款账号|对公账号|基本户|账号|账户|卡号|银行卡|信用卡|储蓄卡|借记卡|工资卡|存折|存单|存折号',
      `\\d(?:${SPACE}\\d){8,24}(?!\\d)${NO_SUM}`,
    ),
  },
  // Behind the name of the bank, which is replaced by now.
  {
    tag: '账号',
    pattern:
      /(?<before>[\ue000-\uf8ff行][ ,，:：、/]{1,3}|(?:银行|信用社|[支分]行|[工农中建交招]行))(?:\d{12,20}|\d{4,6}\*{2,12}\d{4}|(?!(?:19|20)\d\d (?:19|20)\d\d )(?:\d{4} ){3,4}\d{1,4})(?![\d年月元万.]| \d)/g,
  },
  {
    tag: '船号',
    pattern: /[京津冀辽沪苏浙闽鲁粤桂琼]\p{Script=Han}{1,3}渔(?:运|养)?(?:\d{4,6}|\d{1,3}(?=[”"]?[号轮船]))/gu,
  },
  // 皖芜顺货2867, but not 苏州到货2000件
  {
    tag: '船号',
    pattern:
      /[京津冀辽沪苏浙皖闽赣鲁鄂湘粤桂琼渝川]\p{Script=Han}{1,3}(?<![发到送提订退来供交出卖换运补收装卸拿进存旅])[货游]\d{4,5}(?![\d.,]| ?[年月元万吨件箱个批公台套只袋人])/gu,
  },
  // “金山166”轮, “赣新货0366”船, but not “复赛第2轮”. The 岱蓬 of 岱蓬16轮 is the firm whose ship it is, and has its mark already.
  // 他的船“琼海口03127”
  { tag: '船号', pattern: /(?<=船[“"])\p{Script=Han}{2,6}\d{1,5}(?=[”"])/gu },
  { tag: '船号', pattern: /(?<=[“"])\p{Script=Han}{2,6}\d{1,5}(?=[”"](?:轮|[^，。；]?船))/gu },
  { tag: '船号', pattern: /(?<=船[名号][:：为是]?)[\p{Script=Han}A-Z]{2,6}\d{1,5}(?![年月日\d])/gu },
  // 第3187652号注册商标, 注册号第18273645号
  {
    tag: '商标号',
    pattern:
      /(?=\d)(?:(?<=第)\d{6,9}(?=号[^。；\n]{0,12}商标)|(?<=(?:商标|注册)(?:注册)?号[:：为是]?第?)\d{6,9}(?!\d))/g,
  },
  // 国作登字-2022-F-10158837 tells whose work it is.
  { tag: '编号', pattern: new RegExp(`[${CJK}]作登字-\\d{4}-[A-Z]-\\d{6,10}`, 'g') },
  { tag: '账号', pattern: anchored('IBAN', '[A-Z]{2}\\d{2}(?: ?[A-Z\\d]{3,4}){3,8}(?![A-Za-z\\d])') },
  { tag: '账号', pattern: anchored('SWIFT(?: ?(?:[Cc]ode|代码))?', '[A-Z]{6}[A-Z\\d]{2,5}(?![A-Za-z\\d])') },
  {
    tag: '证券账户',
    pattern: anchored(
      '(?:股东账户|股东账号|证券账户|证券账号|资金账户|资金账号|基金账户)(?:号码|号)?',
      `[A-Za-z]?\\d{8,12}(?!\\d)${NO_SUM}`,
    ),
  },
  {
    tag: '证件号',
    pattern: anchored(
      '(?:证件|护照|通行证|回乡证|台胞证|军官证|士兵证|警官证|工作证|社保卡|医保卡|居住证|驾驶证|驾照)(?:号码|号|编号)?',
      `[${CJK}]{0,3}?(?:[A-Za-z\\d]{0,2}?\\d{6,12}(?: \\d\\d)?|[A-Z]{1,2} ?\\d{4} ?\\d{4})(?![A-Za-z\\d])`,
    ),
  },
  {
    tag: '证件号',
    pattern: anchored('护照(?:号码|号)?|[Pp]assport(?: [Nn]o\\.?)?', '(?=[A-Z\\d]*\\d)[A-Z\\d]{8,9}(?![A-Za-z\\d])'),
  },
  {
    // 执业证号, 许可证编号: whatever the paper is.
    tag: '证件号',
    pattern: anchored(
      '(?:[证照](?:书|件)?|保单|保险单|学|工)(?:号码|编号|号)',
      '(?=[A-Za-z-]{0,6}\\d)[A-Za-z\\d][A-Za-z\\d-]{5,24}(?![A-Za-z\\d-])',
    ),
  },
  {
    // However it is grouped: 13826 047 715.
    tag: '电话',
    pattern: anchored(
      '(?:电话|手机|座机|传真)(?:号码?)?|致电|拨打|打|(?<![A-Za-z])(?:T[Ee][Ll]|F[Aa][Xx]|Mob(?:ile)?)\\.?',
      '[01]\\d(?:[ -]?\\d){8,10}(?![\\d年月元万.])',
    ),
  },
  { tag: '电话', pattern: /(?<![\d+])\+\d{1,3}(?:[ -]?(?:\d|\(\d{1,4}\))){7,12}(?!\d)/g },
  // Without its town's number only in a form. In a sentence it may be a hotline.
  {
    tag: '电话',
    pattern:
      /(?<before>(?:电话|手机|座机|传真|T[Ee][Ll]|F[Aa][Xx])(?:号码)?\s*[:：]\s*)[2-9]\d{2,3}[ -]?\d{4}(?![\d年元万.-])/g,
  },
  // 地址、电话：昆山市长江中路88号 57331268
  {
    tag: '电话',
    pattern: /(?<before>地址[、和及]?电话[:：]? ?[\ue000-\uf8ff][ ,，、/]{0,3})[2-9]\d{6,7}(?![\d年元万.-])/g,
  },
  {
    tag: '病历号',
    pattern: anchored('住院号|门诊号|病历号|病案号|就诊卡号|医保编号', '[A-Za-z\\d-]{4,20}(?![A-Za-z\\d-])'),
  },
  { tag: '注册号', pattern: anchored('工商注册号|营业执照注册号|注册号', '\\d{13,15}(?!\\d)') },
  {
    // Papers of the last century have 15 figures, without the century of the birthday.
    tag: '身份证',
    pattern: /(?<![第\d])[1-8]\d{7}(?:0[1-9]|1[0-2])(?:0[1-9]|[12]\d|3[01])\d{3}(?![\dXx])/g,
  },
  {
    // 京（2020）海淀区不动产权第0012345号
    tag: '权证号',
    pattern: new RegExp(
      `${PROVINCE}?[（(][12]\\d{3}[）)][${CJK}]{2,12}(?:不动产权|房地产权)(?:证明)?第\\s?\\d{4,10}\\s?号|` +
        `(?<before>(?:房产证|产权证)?)(?:(?![证号])[${CJK}]){0,4}(?:房权证|房地证|房产证|国用|房字)[${CJK}\\d（）()字-]{0,16}?第?\\s?[\\d-]{4,14}\\s?号|` +
        `${PROVINCE}房地[${CJK}]{0,3}字[（(]\\d{4}[）)]第\\s?\\d{4,10}\\s?号`,
      'g',
    ),
    needs: /(?:产权|房[权地产字]|国用).{1,40}[\d-]\s?号/s,
  },
  {
    tag: '权证号',
    pattern: anchored(
      '不动产权证书号|不动产权证号|房产证号|产权证号|土地证号',
      `${CERTIFICATE_CHARACTER}{2,38}?\\d号|${CERTIFICATE_CHARACTER}{4,40}`,
    ),
  },
  // Of a notary or a forest: （2019）辽沈诚证民字第4172号, 海林证字(2009)第04417号.
  {
    tag: '权证号',
    pattern: new RegExp(
      `(?:[（(〔]\\d{4}[）)〕])?(?:(?![证号])[${CJK}]){1,6}证[${CJK}]{0,2}字(?:[（(〔]?\\d{4}[）)〕]?)?第?\\d{3,12}号`,
      'g',
    ),
    needs: /证.{0,2}字/,
  },
  { tag: '权证号', pattern: anchored('证书?号', `[${CJK}]{2,12}第\\d{3,10}号`) },
  { tag: '发票号', pattern: anchored('发票号码|发票号|票号', `\\d(?:${SPACE}\\d){5,19}(?!\\d)`) },
  // Whatever has a number by which it is found: a contract, an order, a container, a cashier. A model and a standard are no
  // secret, and nor is the 号 of a day. What follows in a list is one too.
  {
    tag: '编号',
    pattern: anchored(
      `(?<!标准|文件|商品)编号|报案号|[${CJK}](?<![编型标批文字期序信符楼房门条款项几案第])号码?|[知定]书第?|合同|协议|借据|收据|保函|柜员`,
      SERIAL_NUMBER,
    ),
  },
  { tag: '编号', pattern: new RegExp(`(?<before>[\\ue000-\\uf8ff]、)${SERIAL_NUMBER}`, 'g') },
  {
    tag: '编号',
    pattern: anchored('尾号|(?:[账帐卡]号?|手机号?|电话)尾数|[末后][四4]位', '\\d{3,6}(?![\\d年月元万])'),
  },
  // 尾号4410、0926、7783
  { tag: '编号', pattern: /(?<=尾号(?:(?:[\ue000-\uf8ff]+|\d{4})[、，,和及] ?)+)\d{4}(?![\d年月元万.])/g },
  // A letter of a law firm: （2024）宁贺律函字第061号.
  {
    tag: '编号',
    pattern: new RegExp(
      `[（(〔]?[12]\\d{3}[）)〕]?[${CJK}]{1,8}(?:函[${CJK}]{0,3}|律字)第\\s?\\d{1,6}\\s?号|[${CJK}]{0,6}律函字?[（(〔]\\d{4}[）)〕]第?\\d{1,6}号`,
      'g',
    ),
  },
  { tag: '编号', pattern: /(?<before>(?<![A-Za-z])N[Oo][.．:：] ?)[A-Z\d-]{5,20}(?![A-Za-z\d-])/g },
  { tag: '编号', pattern: /(?<before>(?<![A-Za-z])(?:ID|Id|id)[:： ]?)(?=[\w-]*\d)[\w-]{5,30}(?![\w-])/g },
  // A container, and an order as RB24-0311. GB50300-2013 is a standard.
  {
    tag: '编号',
    pattern:
      /(?<![A-Za-z\d-])(?:[A-Z]{3}[UJZ] ?\d{6} ?\d|[A-Z]{2,6}(?:20)?2\d-(?:0\d{2,5}|(?!(?:19|20)\d\d(?!\d))\d{4,6}))(?![A-Za-z\d-])/g,
  },
  // An account of a company, an invoice or a parcel: no sum has so many figures, and no moment as 20240912 1030.
  {
    tag: '编号',
    pattern: new RegExp(
      `(?<![第〕A-Za-z\\d.,-])(?!(?:19|20)\\d\\d[01]\\d[0-3]\\d)(?:\\d{12,14}|\\d{17}|\\d{19,24})(?![\\d-]|[.,]\\d)${NO_SUM}`,
      'g',
    ),
  },
  // An order of a platform.
  { tag: '编号', pattern: /(?<![\d-])\d{6}-\d{10,16}(?![\d-])/g },
  // A wallet of digital money
  {
    tag: '账号',
    pattern:
      /(?<![A-Za-z\d])(?:T(?=[A-Za-z]*\d)[1-9A-HJ-NP-Za-km-z]{32,34}|0x[\da-fA-F]{40}|bc1[a-z\d]{25,60})(?![A-Za-z\d])/g,
  },
  // 建设银行(0938), as WeChat tells of a card
  { tag: '账号', pattern: /(?<before>银行[（(])(?!(?:19|20)\d\d)\d{4}(?=[）)])/g },
  // 工行6621
  { tag: '账号', pattern: /(?<before>[工农中建交招]行)\d{4}(?![\d年月元万.])/g },
  // 账号：tongtong_0917, 抖音号：laowang.88
  {
    tag: '账号',
    pattern: new RegExp(
      `(?<before>(?:账号|[账帐]户名|会员名|掌柜名|用户名|登录名|[${CJK}](?<![编型标批文期字序信符楼房门条款项几案第])号)(?: ?[:：为是] ?| ?(?=[a-z\ue000-\uf8ff]+[_-])))(?=[\ue000-\uf8ff\\w.-]*[\\d_-])[A-Za-z\ue000-\uf8ff][\\w.-]{4,29}(?![\\w.-])`,
      'g',
    ),
  },
  // miaomiao0416, beijia_0411 and gmj_zunyi88, whatever stands before them.
  {
    tag: '账号',
    pattern: /(?<![\w./@"-])(?:[a-z]{5,20}\d{3,8}|[a-z]{3,20}_\d{4,8}|[a-z]{2,20}_[a-z]{1,20}\d{2,8})(?![\w./@"-])/g,
  },
  // “闽南小辣椒”(mnxlj_0592)
  { tag: '账号', pattern: /(?<before>[”"」][（(])[A-Za-z][\w.-]{4,29}(?=[）)])/g },
  // PZDQ20243702001196 and EJ4471920, whatever stands before it. A standard has fewer figures, and RMB1000000 is a sum.
  {
    tag: '编号',
    pattern:
      /(?<![A-Za-z\d/-])(?!(?:RMB|CNY|USD|HKD|EUR|GBP|JPY|TWD|NTD|SGD|AUD|CAD|KRW|US|HK)\d)[A-Z]{2,6}\d{7,24}(?![A-Za-z\d-])/g,
  },
  // Of a bank: 苏银昆借字（2024）第4297号, 2023年工银昆山借字02255号
  {
    tag: '编号',
    pattern: new RegExp(
      `(?:\\d{4}年)?(?:(?![编为是的证])[${CJK}]){2,10}[借贷保抵质授承]字(?:[（(〔]?\\d{4}[）)〕]?年?)?第?[\\d-]{3,12}号`,
      'g',
    ),
    needs: /[借贷保抵质授承]字/,
  },
  // 合同编号：HT〔2023〕650号, 订单编号：20230406-8959
  {
    tag: '编号',
    pattern: anchored(
      '(?:合同|协议|订单|单据)(?:编号|号)',
      '(?:[A-Z]{2,6}[〔（(]\\d{4}[〕）)]\\d{1,6}号|(?:20\\d{6}|20\\d\\d)-\\d{3,6}(?![\\d-]))',
    ),
  },
  // 12345678号发票
  { tag: '发票号', pattern: /(?<!\d)\d{8}(?=号(?:增值税)?(?:专用|普通)?发票)/g },
  // PO 70114 and Order MD-4471, but no order 2026-09-01 and no order 10000 pieces.
  {
    tag: '编号',
    pattern: new RegExp(
      '(?<before>(?<![A-Za-z])(?:(?:P/?O|B/L|AWB)(?= )|(?:[Ii]nvoice|[Oo]rder|[Nn]ote|[Cc]laim|[Pp]olicy|[Bb]ooking)(?=\\S* [\\d-]*[A-Z])) ?(?:[Nn]o\\.? ?)?[:：#]? ?)' +
        '(?!\\d{4}-\\d\\d?-\\d)(?=[A-Z-]*\\d)[A-Z\\d-]{5,20}(?![A-Za-z\\d-])',
      'g',
    ),
  },
  // NH-24-0317, but neither KR-80B nor the standard DBJ14-022-2003.
  {
    tag: '编号',
    pattern:
      /(?<![A-Za-z\d/-])[A-Z]{1,6}\d{0,4}(?:-(?:[A-Z\d]{1,8}|[\u4e00-\u9fa5]{1,4})){1,4}-(?!(?:19|20)\d\d(?!\d))\d{2,12}(?![A-Za-z\d-])/g,
  },
]

type FoundIdentifier = { tag: string; start: number; end: number; isChecked: boolean }

/** What the rules of these tags find in a short text. `isChecked` when the value itself proves it. */
export function findIdentifiers(text: string, tags: readonly string[]): FoundIdentifier[] {
  return RULES.filter(({ tag }) => tags.includes(tag)).flatMap(({ tag, pattern, validate }) =>
    findMatches(text, pattern).flatMap(({ index, 0: match, groups }) => {
      const [start, end] = [index + (groups?.before?.length ?? 0), index + match.length]
      if (validate && !validate(text.slice(start, end))) return []
      return { tag, start, end, isChecked: validate !== undefined }
    }),
  )
}

/** As `matchAll`, which makes a new pattern each time: to compile the long ones for each block takes longer than to search it. */
export function findMatches(text: string, pattern: RegExp): RegExpExecArray[] {
  const found: RegExpExecArray[] = []
  pattern.lastIndex = 0
  for (let match = pattern.exec(text); match; match = pattern.exec(text)) found.push(match)
  return found
}

/** The word is read forwards, since a look-behind for it starts anew at each blank of a long run. 护照（号码E12345678） has two, and 微信叫“qin_88” a name. */
function anchored(words: string, value: string): RegExp {
  return new RegExp(
    `(?<before>(?:${words})${NOT_LAST_HEADING}[是为叫]?${GAP}(?:[（(](?:号码?[:：]?)?|[“"「])?)(?:${value})`,
    'g',
  )
}

function withoutSpaces(value: string): string {
  return value.replace(/[ \u00a0-]/g, '')
}
