// Names of Tibetans, Mongols and Uyghurs, who have no Han surname. They are made of few parts, as Han names begin with few
// surnames: 次仁旺堆, 乌云其其格, and 艾力 alone.

import { isGivenCharacter } from './nameCharacters'
import { words } from './partyWords'
import { findFirst } from './wordSearch'

const PARTS = words(`
  扎西 次仁 旺堆 旺久 达瓦 尼玛 卓玛 格桑 洛桑 央金 平措 多吉 顿珠 丹增 旦增 巴桑 边巴 普布 米玛 拉姆 曲珍 白玛 仁青 索朗 强巴 加措 嘉措 贡布 贡嘎 罗布 罗桑 桑珠
  桑吉 德吉 拉巴 阿旺 土登 益西 晋美 江白 欧珠 群培 群宗 卓嘎 坚赞 坚参 次旺 次旦 仓决 措姆 才让 才旦 才仁 卓尕 更登 更尕 公保 南杰 朗杰 旺姆 旺扎 旺杰 班觉 班丹 赤列
  多杰 拉毛 娘吉 尕藏 南加 完德 桑杰
  尤素夫 尤素福 优素福 索菲亚 索非亚 法图麦 阿伊舍 尤努斯 伊布拉
  江措 西绕 泽仁 泽旺 志玛 降央 仁增 珠扎
  巴特尔 巴图 巴雅尔 其其格 图雅 高娃 萨仁 娜仁 乌云 毕力格 格日勒 苏日娜 那日苏 阿古拉 斯琴 托娅 通拉嘎 吉日嘎拉 额尔敦 额尔德尼 道尔吉 宝音 敖登 乌日娜 牧仁 特木尔 铁木尔 孟根
  青格勒 乌兰 其木格 图门 那顺 朝克图 宝力道 苏布德 阿拉坦 呼日勒
  赛力克 赛里克 叶尔肯 叶尔兰 努尔兰 巴合提 达吾列提 哈那提 加娜尔 古丽娜 沙吾列
  艾力 买买提 麦麦提 艾买提 艾合买提 阿不都 阿卜杜 热合曼 热合木 吐尔逊 吐尔洪 古丽 阿依 努尔 玉苏甫 依明 肉孜 帕提古丽 亚森 卡德尔 木拉提 阿迪力 热依汗 夏木 吾甫尔 库尔班 艾尼瓦尔 艾山 热孜
`)
const ANY = `(?:${PARTS.toSorted((a, b) => b.length - a.length).join('|')})`

/** 萨仁其木格 */
export function isMinorityName(name: string): boolean {
  return WHOLE_NAME.test(name)
}

/** 额尔德木图 has parts that nobody has listed, and yet no character that stands for anything but its sound. */
export const isTransliterated = (name: string) => isMinorityName(name) || SOUNDS.test(name)

/** Of four characters or more, and at most one is no sound: 曲比阿乌, 敖日格乐. Titles and whatever else goes on behind a name have others.
 *  But 吉克国强 is called like a Han behind his clan. */
export const isForeignName = (name: string) =>
  /^\p{Script=Han}{4,}$/u.test(name) &&
  (name.replace(ANY_SOUND, '').length < 2 || (BEGINS_FOREIGN.test(name) && [...name.slice(2)].every(isGivenCharacter)))

/** Those of which such names are made, by the marked texts. */
const SOUND =
  '[丁万且东丹丽乃久么义乌乎乙买云亚什仁仓仡代仰伊伍伦佐体何余作佟佳依俄保健克兰其兹内再凯列则利别力加努勃勒十千华卓南卜占卡卢古叭史叶各合吉吐君启吾呷呼和哈喀喇嘉嘎图圣坦埃培基堆塔塞增夏多夫央奇奈奥如姆威娃娅娜孔孜孟宁守安完宗宝宾富察尔尕尤尼居山巴布希帕平广库廖延张彭彼得德志忠恒恩惠惹戈成才扎托拉拜拥排措提摩撒支敏敖敦文斯新日旦旺昂明晋晓普智曲更曹曼朗朝木朱杜来杨杰松林果查柯根格桑梁梅楚楞次比毕毛氏民永汗江池沃沙法波泰泽洛洪浩海渣温潘濮热牛特玉玛珍珠班琪琳瓦甫登白益盖真祖祜禄科程穆策米素索红约维罕罗翁者耶肖肯胡腾舍色艾芝苍苏苦英茸茹荣荪莎莫菲萨蒂蒙西觉让诺谢谷贝贡费贺赛赫辛达远迪逊道那郎郭都鄂里野金钦钮铁门阿陈陶隆雅雷霍青韩音顺顿额香马高鲁麦黑齐]'
const SOUNDS = new RegExp(`^${SOUND}{4,}$`)
const BEGINS_FOREIGN = new RegExp(`^${SOUND}{2}..$`)
const ANY_SOUND = new RegExp(SOUND, 'g')

/** The 里斯 of 斯塔夫罗斯·卡利耶里斯, where only the name before it is known. 和, 都 and 让 rather go on in the sentence. */
export const readLastSounds = (behind: string) => LAST_SOUNDS.exec(behind)?.[0] ?? ''
const LAST_SOUNDS = new RegExp(`^(?:(?![和都多才让比朝道高古])${SOUND}){2,4}(?!${SOUND})`)

/** 哈力木拉提 and 才仁加甫: one part tells enough of the other. */
const WHOLE_NAME = new RegExp(`^(?:${ANY}{2,3}|${ANY}${SOUND}{2,3}|${SOUND}{2,3}${ANY})$`)

/** Of a Kazakh or Uyghur the second name is the father's: 木拉提别克 is not his son 叶尔兰·木拉提别克. */
export const hasFathersName = (name: string) => /[·•]/.test(name) && ANY_PART.test(name)
const ANY_PART = new RegExp(ANY)

/** 田尤素夫 has a Han surname before it. */
const readMinorityName = (text: string) => new RegExp(`^${ANY}`).exec(text)?.[0] ?? ''

/** 买买提 is nobody called 买买. */
export const startsMinorityName = (text: string) => readMinorityName(text) !== ''

/** 那顺 and 巴雅尔 side by side are 那顺巴雅尔, and 沙依兰.巴合提 is one too. */
export function joinMinorityNames(words: readonly string[], text: string): string[] {
  const isPart = (word: string) => PART.test(word)
  const sounds = words.filter((word) => isPart(word) || ALL_SOUNDS.test(word))
  const dotted = Array.from(text.matchAll(DOT_WITHIN)).flatMap(({ index }) => {
    const first = words.find((word) => text.slice(Math.max(0, index - word.length), index) === word)
    const second = words.find((word) => text.startsWith(word, index + 1))
    return first && second && (isPart(first) || isPart(second)) ? `${first}${text.charAt(index)}${second}` : []
  })
  // One part tells enough of the other: 特格希吉日嘎拉.
  const joined = sounds.flatMap((first) =>
    sounds.flatMap((second) => (isPart(first) || isPart(second) ? first + second : [])),
  )
  return [...dotted, ...joined.filter((name) => findFirst(text, name) >= 0)]
}

const PART = new RegExp(`^${ANY}$`)
const ALL_SOUNDS = new RegExp(`^${SOUND}{2,}$`)
const DOT_WITHIN = /(?<=\p{Script=Han})[.．](?=\p{Script=Han})/gu

/** 次仁旺堆 is called by either part. */
export function splitMinorityName(name: string): string[] {
  const [, first, second] = TWO_PARTS.exec(name) ?? []
  return first && second ? [first, second] : []
}

const TWO_PARTS = new RegExp(`^(${ANY})(${ANY})$`)
