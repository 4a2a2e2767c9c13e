// Browsers print look-alikes of common characters into their PDFs: the radical ⼀ for the character 一. They look the same,
// but no search finds them and no rule knows them.

/** Each look-alike with the character that it stands for. */
const PAIRS = `
  ⺁厂 ⺂乛 ⺃乚 ⺄乙 ⺅亻 ⺆冂 ⺈刀 ⺉刂 ⺊卜 ⺋㔾 ⺌小 ⺍小 ⺎兀 ⺏尣 ⺐尢 ⺒巳 ⺓幺 ⺔彑 ⺕彐 ⺖忄 ⺗心 ⺘扌 ⺙攵 ⺛旡 ⺜日 ⺝月 ⺞歺 ⺟母 ⺠民 ⺡氵
  ⺢氺 ⺣灬 ⺤爫 ⺥爫 ⺦丬 ⺧牛 ⺨犭 ⺩王 ⺫目 ⺬示 ⺭礻 ⺯糹 ⺰纟 ⺱罓 ⺲罒 ⺳㓁 ⺴冗 ⺶羊 ⺹耂 ⺺肀 ⺻聿 ⺼肉 ⺾艹 ⺿艹 ⻀艹 ⻁虎 ⻂衤 ⻃覀 ⻄西 ⻅见
  ⻆角 ⻈讠 ⻉贝 ⻋车 ⻌辶 ⻍辶 ⻎辶 ⻏邑 ⻐钅 ⻑長 ⻒镸 ⻓长 ⻔门 ⻖阝 ⻗雨 ⻘青 ⻙韦 ⻚页 ⻛风 ⻜飞 ⻝食 ⻟飠 ⻠饣 ⻢马 ⻣骨 ⻤鬼 ⻥鱼 ⻦鸟 ⻧卤 ⻨麦
  ⻩黄 ⻪黾 ⻫斉 ⻬齐 ⻭歯 ⻮齿 ⻯竜 ⻰龙 ⻱龜 ⻲亀 ⻳龟 ⼾户 㬵胶
`
const COMMON = new Map([
  ...PAIRS.trim()
    .split(/\s+/)
    .map((pair): [string, string] => [pair.charAt(0), pair.charAt(1)]),
  // Escaped, since editors would normalize them.
  ['\u2329', '〈'],
  ['\u232a', '〉'],
  ['\u2015', '—'],
  ['\u2e3a', '——'],
])

/** What the table lacks of the two blocks of radicals, Unicode itself can tell. */
export function toCommonCharacters(text: string): string {
  return text.replace(
    /[\u2e80-\u2fdf\u2329\u232a\u2015\u2e3a㬵]/g,
    (char) => COMMON.get(char) ?? char.normalize('NFKC'),
  )
}

const OPENING = '（(〈<【［[{'
const CLOSING = '）)〉>】］]}'
const PAIR = new RegExp(
  `《[^《》]*(?:》|$)|^[^《》]*》|[[(（][0-9.%]+[,，] ?[0-9.%]+[\\])）]|(${anyOf(OPENING)})(${noneOf(`${OPENING}${CLOSING}`)}{1,40})(${anyOf(CLOSING)})`,
  'g',
)

/**
 * Recognition takes one bracket for another, and then nobody finds the party in 乙方〈承租方):. Two that don't match are
 * round ones, and so are 〈 and 〉 outside of a title, which may lack its beginning or end. An interval such as [0,100) stays.
 */
export function mendBrackets(text: string): string {
  return text.replace(PAIR, (written, opening?: string, inside = '', closing = '') => {
    if (!opening || !/[\p{Script=Han}0-9]/u.test(inside)) return written
    const place = OPENING.indexOf(opening)
    const isSound =
      OPENING.charAt(place) !== '〈' &&
      (CLOSING.charAt(place) === closing || (/[（(]/.test(opening) && /[）)]/.test(closing)))
    return isSound ? written : `（${inside.trim()}）`
  })
}

function anyOf(characters: string): string {
  return `[${characters.replace(/[[\]]/g, '\\$&')}]`
}

function noneOf(characters: string): string {
  return `[^${characters.replace(/[[\]]/g, '\\$&')}]`
}
