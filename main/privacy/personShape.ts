// Tells where a person's name ends in a run of characters, and whether the run begins with a name at all. The words of the
// language decide, as the segmenter of the platform knows them: 李四民间借贷 is 李四 and 民间 借贷, 左腿骨折 is nobody.

import { COMPOUND_SURNAMES, characters, NAME_FOLLOWER, NOT_IN_NAME, SURNAMES, words } from './partyWords'
import { STATUTE_WORDS } from './statuteWords'

/** Surnames that begin so many words that alone they tell of no person: 曾多次, 全家, 常年. */
const EVERYDAY_SURNAMES = characters(`
  时国充经后全计都强应家党解支从房印农水管干平相和空谈广那成游通方简车别单边路符万荆堵步储包劳居越利融于尚东丰向习景
  任项关常衡满毕山左钱幸宰怀迟容仇咸鱼席元井皮乐曾严曲薄双权班余厉羊文程高闻浦牧石尤米冀蒙许濮申季籍巩段阴纪松武养花滑
  寿费红查安盛弓舒古章须龙秋易甘贡仰巴封仲冷宣师盖明牛伏富宗苗苍温诸宁白辛隆麻司沙束池宿宫连祖谷益付代普刀门海木银铁扶暴危勾扶青楚晋占云
`)

/** The characters of which nearly all given names are made. */
const GIVEN_NAME_CHARACTERS = characters(`
  伟芳娜敏静丽强磊军洋勇艳杰娟涛明超秀霞平刚桂英华玉兰红梅建国志文辉力斌波燕玲云飞鹏宇浩轩涵子梓欣怡诗雨佳俊凯博睿晨阳
  天昊思琪雅婷慧颖倩雪琳瑶莹洁媛悦妍萱蕾薇菲露蓉莉莎萍莲菊凤珍珠琴瑛瑜瑾璇璐珊珂玥玮玟琦瑞璟琛琨珺珩瑄春夏秋冬生林森松
  柏枫桐楠梁栋树根柱荣茂盛福禄寿喜庆祥吉安宁康健泰昌兴旺隆丰裕顺达成功胜捷旋仁义礼智信忠孝廉诚德贤善良厚朴正直毅坚恒守
  敬恭谦和睦友爱惠慈光耀煌亮晶晖晓旭日昱曦昕晗晟晴暄朗海江河浪潮湖泉源溪清澜润泽泓沛瀚淼淳深洪济沁沐沫渊湘滢漪潇峰岩石
  岳岭岗峻崇岚崎巍山川龙虎豹鹤鸿雁鹰麟骏骥金银铜铁钢铮锋锐钧钰铭锦鑫鉴镇锡铎钊武章翰墨书词棋画艺学才彦儒哲聪家邦民兵卫东
  西南北中京三四五六七八九立业创新跃红旗向永久长远世代传承继绍先祖宗延一二大小元亨贞启展宏广圆芸芬芝芹苗苑茵茜荷菁萌蓓蔓蕊蓝花卉桃棠杏
  柳杨娇娥娴婉婧婵嫣姣姝姗娅婕妙若依伊语忆恩惜情意冰霜霖雷霓虹风翔翼翎羽翀孔孟曾伯仲叔季兆士仕臣夫宝保全群权政来友少幼尔
  可乐升高腾登攀卓冠魁星辰宸宙乾坤祎祺禧禹尧舜帅彬彪彤影勤俭耕田禾稷穗贵宾赞赐栓锁妞培基城增壮彩绮绣纯素丝绿紫青丹朱碧
  翠黛琼音韵鸣歌舞甜蜜香馨冉希望盼愿尚航帆舟迪铃勋励勉勃洲召君占存竞端竹筠笑策训谊诺谨钦靖靓颂雄雅百万千化如会心兰嘉诒娣
  豪眉珂佩谊淑瑗芙菱芷柔梦蝶盈灵巧滨洛渝璋璧尊崧嵩峥嵘迅逸遥遵迎迈运逊雯霆霏韬韶颐飒骁骋骄鹃黎默龄莘蕙藤衡裕诠谋谱豫赫轶轲
  选郁郎采铠锟键阔隽震霄馥驹骅鸾麒齐晏普暖曙朋朔本材杉桓桥楚楷榜歆毓沅津涌淇滔滕潜澄濂灏炫烈爽牧犇献玄珏琮琰甫申畅疆皓睦砚
  硕祈科秦程稳穆竣精繁纲纪纶羚羲庚寅卯翊聆肃育胤苹茗荃荟葆蒂薪虞蛟衍裳言贝越逵郡铧铸闻阅陆陶颀骐骞高鲲麦
  发财富有余庭廷耘蒙蕴怀进步群彰克勇炳焕炎炜烨烽焰灿熙然煜照焱熠桦桢梧椿榕樱檀柯栩格凡亚弘强弟维绪绵缨美荔莺菡葵蒋蓬蔚
`)

/** Of them, those that hardly ever are a given name alone: 后来, 白天, 文书, 任意. */
const SELDOM_ALONE = characters(`
  来意天元书章水子柱大小家中国生业学政心世余有百千万会如然友才全权群金山石田边东西南北花草木米豆面本材科程言起前后发财富前
  先向能可理性用力气情期时年月日数量分合同开展长地公民主法律行动作运通选量键闻阅键模横领顶顾房屋儿兵存占进步
`)
/** The segmenter doesn't know these. */
const LEGAL_WORDS = words('承揽 居间 析产 分家 典当 名下 讼争 涉案 案涉 立案 举证 质证 受让 出借 借给 转给')
const NO_NAME = new RegExp(`[${[...NOT_IN_NAME].join('')}]`)
/** 李和平 alone. In a sentence 李和 would be 李 and somebody. */
const HARMONY = /^.和.$/
/** Behind a name they are words of their own: 李国平等人 is no 平等, and 陈志远因 no 远因. */
const ALWAYS_APART = characters('与和及等诉因于系在的将对向是被为从由已未称说')

const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })

/** 罗某租赁合同: the judgment has its own. */
const OWN_PSEUDONYM = /^[\u4e00-\u9fa5]某{1,2}(?:[甲乙丙丁戊](?![方公]))?/
/** 高峰民间借贷纠纷: the parties stand right before the cause of action. */
const CASE_TITLE = /^[\u4e00-\u9fa5]{2,16}?(?:纠纷|争议|一案)/
/** So far the words behind a name are looked at. */
const REACH = 6

/** The name with which the text begins, or null. */
export function readPersonName(text: string): string | null {
  const pseudonym = OWN_PSEUDONYM.exec(text)?.[0]
  if (pseudonym) return SURNAMES.has(text.charAt(0)) ? pseudonym : null
  const run = /^[\u4e00-\u9fa5]*/.exec(text.slice(0, 4 + REACH))?.[0] ?? ''
  const isCompound = COMPOUND_SURNAMES.includes(run.slice(0, 2))
  const surnameLength = isCompound ? 2 : 1
  if (!isCompound && !SURNAMES.has(run.charAt(0))) return null
  const candidates = [surnameLength + 2, surnameLength + 1]
    .filter((length) => length <= run.length)
    .map((length) => run.slice(0, length))
    .filter((name) => !NO_NAME.test(name.slice(surnameLength)) || (run === name && HARMONY.test(name)))
    // 被告向法院 is no 向法院, but 向明阳 is one.
    .filter((name) => !NO_NAME.test(name.charAt(0)) || (name.length === 3 && !isOrdinaryWord(name.slice(1))))
    .map((name) => ({ name, cost: costOf(name.slice(surnameLength), run.slice(name.length)) }))
  const [best] = candidates.sort((a, b) => a.cost - b.cost)
  if (!best) return null
  const isInTitle = CASE_TITLE.test(text.slice(best.name.length))
  return isCompound || looksLikeName(best.name, run, isInTitle) ? best.name : null
}

/** A single word of the language, such as 待定 or 现金. */
export function isOrdinaryWord(text: string): boolean {
  return firstWord(text) === text
}

/** The less, the better the words fall apart behind the name. */
function costOf(given: string, rest: string): number {
  const rare = [...given].filter((character) => !GIVEN_NAME_CHARACTERS.has(character)).length
  if (!rest) return rare * 3 - 2
  const words = splitWords(rest.slice(0, REACH))
  const loose = words.filter((word) => word.length === 1 && !NAME_FOLLOWER.has(word) && !NOT_IN_NAME.has(word)).length
  return rare * 3 + (cutsWord(given, rest) ? 2.5 : 0) + words.length * 0.5 + loose * 1.5
}

function cutsWord(name: string, rest: string): boolean {
  return !ALWAYS_APART.has(rest.charAt(0)) && firstWord(name.slice(-1) + rest.slice(0, REACH)).length > 1
}

/** The words of a short text. */
export function splitWords(text: string): string[] {
  const legal = LEGAL_WORDS.find((word) => text.startsWith(word)) ?? ''
  return [...(legal && [legal]), ...Array.from(segmenter.segment(text.slice(legal.length)), ({ segment }) => segment)]
}

/** False within a word: 妇女儿童 has no 女儿. */
export function startsWord(text: string, start: number): boolean {
  const from = Math.max(0, start - 4)
  return segmenter.segment(text.slice(from, start + 4)).containing(start - from)?.index === start - from
}

function firstWord(text: string): string {
  return LEGAL_WORDS.find((word) => text.startsWith(word)) ?? segmenter.segment(text).containing(0)?.segment ?? ''
}

function looksLikeName(name: string, run: string, isInTitle: boolean): boolean {
  const isEveryday = EVERYDAY_SURNAMES.has(name.charAt(0))
  const isWord = firstWord(run).length > 1
  const rest = run.slice(name.length)
  // 证人经传唤, 翻译人员通晓当地语言. 原告高峰与 is clear.
  const runsOn = rest !== '' && !ALWAYS_APART.has(rest.charAt(0)) && (isWord || cutsWord(name, rest))
  if (isEveryday && runsOn && !isInTitle) return false
  if (hasTypicalGivenName(name)) return !((isWord || isEveryday) && SELDOM_ALONE.has(name.slice(1)))
  return !isEveryday && !isWord
}

/** The surname isn't looked at. */
export function hasTypicalGivenName(name: string): boolean {
  return [...name.slice(1)].every((character) => GIVEN_NAME_CHARACTERS.has(character))
}

/** For two or three characters that stand where a name is expected: 向东 and 李和平 are one there, and so is 逯建华. */
export function couldBeName(value: string): boolean {
  if (hasTypicalGivenName(value)) return SURNAMES.has(value.charAt(0)) || (value.length === 3 && !isOrdinaryWord(value))
  return SURNAMES.has(value.charAt(0)) && !EVERYDAY_SURNAMES.has(value.charAt(0)) && !isOrdinaryWord(value)
}

const UNMISTAKABLE = new RegExp(
  `[${[...SURNAMES].filter((surname) => !EVERYDAY_SURNAMES.has(surname)).join('')}][${[...GIVEN_NAME_CHARACTERS].join('')}]{2}`,
  'g',
)
/** 伍万元 and 伍陆, and a river or a town of such a name. */
const NO_PERSON = /[万千百元]|[伍陆][伍陆]|[河湖镇桥城]$/

/**
 * Persons whom nothing beside them tells, as in chats: three characters that hardly stand together but in a name. In all
 * statutes of the country some fifty words look like one.
 */
export function findUnmistakablePersons(text: string): { value: string; start: number }[] {
  return [...text.matchAll(UNMISTAKABLE)].flatMap(({ index, 0: value }) => {
    const isName = !NO_PERSON.test(value) && !STATUTE_WORDS.has(value.slice(1)) && standsApart(text, index, index + 3)
    return isName && readPersonName(text.slice(index, index + 12)) === value ? [{ value, start: index }] : []
  })
}

/** No word reaches over an edge, and none begins with the surname. */
function standsApart(text: string, start: number, end: number): boolean {
  let position = Math.max(0, start - 6)
  for (const word of splitWords(text.slice(position, end + 6))) {
    const next = position + word.length
    if ((position < start && next > start) || (position < end && next > end) || (position === start && word.length > 1))
      return false
    position = next
  }
  return true
}

const PAIR = new RegExp(
  `[${[...SURNAMES].filter((surname) => !EVERYDAY_SURNAMES.has(surname)).join('')}][${[...GIVEN_NAME_CHARACTERS].filter((character) => !SELDOM_ALONE.has(character)).join('')}]`,
  'g',
)

/** Names of two characters are told by coming back: 胡斌 twice, and each time the words around fall apart from it. */
export function findRecurringPersons(text: string): { value: string; start: number }[] {
  const places = new Map<string, number[]>()
  for (const { index, 0: pair } of text.matchAll(PAIR)) {
    const known = places.get(pair)
    if (known) known.push(index)
    else places.set(pair, [index])
  }
  return [...places].flatMap(([value, starts]) => {
    const [start = 0] = starts
    if (starts.length < 2 || STATUTE_WORDS.has(value) || isOrdinaryWord(value) || NO_PERSON.test(value)) return []
    const isName = starts.slice(0, 6).every((place) => {
      return standsApart(text, place, place + 2) && readPersonName(text.slice(place, place + 12)) === value
    })
    return isName ? [{ value, start }] : []
  })
}
