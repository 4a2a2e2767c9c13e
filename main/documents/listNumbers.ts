// The numbers of lists, in the formats that Word offers and by the names that its files give them.

import { numberToChineseNumeral } from '../../shared/base/chineseNumerals'

/** What Word can count to. */
const MAX_NUMBER = 32_767

/** Plain digits for an unknown format and for a number that the format can't write. */
export function formatListNumber(value: number, format = 'decimal'): string {
  const write = value >= 1 && value <= MAX_NUMBER ? FORMATS.get(format) : undefined
  return write?.(value) || String(value)
}

const FORMATS = new Map<string, (value: number) => string>([
  ['decimalZero', (value) => String(value).padStart(2, '0')],
  [
    'decimalFullWidth',
    (value) => String(value).replace(/[0-9]/g, (digit) => '０１２３４５６７８９'.charAt(Number(digit))),
  ],
  ['decimalEnclosedCircle', (value) => CIRCLES.charAt(value - 1)],
  ['decimalEnclosedCircleChinese', (value) => CIRCLES.charAt(value - 1)],
  ['upperLetter', writeLetter],
  ['lowerLetter', (value) => writeLetter(value).toLowerCase()],
  ['upperRoman', writeRoman],
  ['lowerRoman', (value) => writeRoman(value).toLowerCase()],
  ['chineseCounting', numberToChineseNumeral],
  ['chineseCountingThousand', numberToChineseNumeral],
  ['ideographDigital', numberToChineseNumeral],
  ['japaneseCounting', numberToChineseNumeral],
  ['taiwaneseCounting', numberToChineseNumeral],
  ['taiwaneseCountingThousand', numberToChineseNumeral],
  ['chineseLegalSimplified', writeCapitalNumeral],
  ['ideographTraditional', (value) => '甲乙丙丁戊己庚辛壬癸'.charAt(value - 1)],
  ['ideographZodiac', (value) => '子丑寅卯辰巳午未申酉戌亥'.charAt(value - 1)],
])

const CIRCLES = '①②③④⑤⑥⑦⑧⑨⑩⑪⑫⑬⑭⑮⑯⑰⑱⑲⑳'

/** Behind Z comes AA, then BB. */
function writeLetter(value: number): string {
  return String.fromCharCode(65 + ((value - 1) % 26)).repeat(Math.ceil(value / 26))
}

const ROMAN: [number, string][] = [
  [1000, 'M'],
  [900, 'CM'],
  [500, 'D'],
  [400, 'CD'],
  [100, 'C'],
  [90, 'XC'],
  [50, 'L'],
  [40, 'XL'],
  [10, 'X'],
  [9, 'IX'],
  [5, 'V'],
  [4, 'IV'],
  [1, 'I'],
]

function writeRoman(value: number): string {
  let rest = value
  let written = ''
  for (const [unit, letters] of ROMAN) {
    written += letters.repeat(Math.floor(rest / unit))
    rest %= unit
  }
  return written
}

function writeCapitalNumeral(value: number): string {
  return numberToChineseNumeral(value).replace(/./g, (char) => CAPITALS.charAt(NUMERALS.indexOf(char)))
}

const NUMERALS = '零一二三四五六七八九十百千万'
const CAPITALS = '零壹贰叁肆伍陆柒捌玖拾佰仟万'
