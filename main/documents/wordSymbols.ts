// Ticks and signs in Word files. Many come from symbol fonts, where the code of a ticked box is that of a letter, and older
// forms have ticks in form fields, which hold no text at all. Others are drawn: a field lays a tick over a box.

import { formatListNumber } from './listNumbers'

const MARKS = new Map<string, Record<string, string>>([
  ['Wingdings', { '6f': '□', a8: '□', fb: '✗', fc: '✓', fd: '☒', fe: '☑' }],
  ['Wingdings 2', { '4f': '✗', '50': '✓', '51': '☒', '52': '☑', '53': '☒', '54': '☒', a3: '□' }],
  ['Webdings', { '61': '✓', '63': '□', '72': '✗' }],
  ['Symbol', listSigns('2d- a3≤ a5∞ b0° b1± b3≥ b4× b8÷ b9≠ bb≈ d6√ d7· e5∑ 44Δ 46Φ 57Ω 61α 62β 66φ 6dμ 70π')],
])

function listSigns(signs: string): Record<string, string> {
  return Object.fromEntries(signs.split(' ').map((sign) => [sign.slice(0, 2), sign.slice(2)]))
}

/** `code` is hexadecimal. Empty for what is no tick, sign or common character, such as a bullet or an arrow of these fonts. */
export function readWordSymbol(font = '', code = ''): string {
  const mark = new Map(Object.entries(MARKS.get(font) ?? {})).get(code.slice(-2).toLowerCase())
  const value = Number.parseInt(code, 16)
  // Symbol fonts use the private area, or the codes of letters.
  const isCommon = value >= 0x2000 && value < 0xe000
  return mark ?? (isCommon ? String.fromCharCode(value) : '')
}

const TICKS = new Map([
  ['√', '☑'],
  ['✓', '☑'],
  ['×', '☒'],
])

/** What a field shows that is written like "eq \o\ac(□,√)": that is how Word sets a sign into a box or ring. Of a fraction both
 *  parts, and empty for other fields. */
export function readEquation(instruction: string): string {
  const code = instruction.replace(/\s/g, '')
  const [, frame, sign = ''] = /^eq.*\\o\\ac\((.)[,;]([^()]*)\)/i.exec(code) ?? []
  if (frame) return (frame === '□' && TICKS.get(readPrivateSigns(sign))) || ringNumber(sign)
  const [, top, bottom] = /^eq.*\\f\(([^(),;]+)[,;]([^(),;]+)\)/i.exec(code) ?? []
  return top && bottom ? `${top}/${bottom}` : ''
}

/** 第①种 is not 第1种 to the eye, but any other sign is the same in a ring as without. */
function ringNumber(sign: string): string {
  return /^[0-9]+$/.test(sign) ? formatListNumber(Number(sign), 'decimalEnclosedCircle') : sign
}

/** In text that was typed in a symbol font, signs stand as characters of the private area. */
export function readPrivateSigns(text: string): string {
  return text.replace(/[\uf020-\uf0ff]/g, (sign) => PRIVATE_SIGNS.get(sign.charCodeAt(0).toString(16).slice(2)) ?? sign)
}

/** By their codes. Where two fonts share one, a box to tick is meant: for ≤ nobody needs such a font. */
const PRIVATE_SIGNS = new Map(
  ['Webdings', 'Symbol', 'Wingdings 2', 'Wingdings'].flatMap((font) => Object.entries(MARKS.get(font) ?? {})),
)
