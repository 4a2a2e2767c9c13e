// Ticks in Word files. Older forms take them from symbol fonts, where the code of a ticked box is that of a letter, or from
// form fields, which hold no text at all.

const MARKS = new Map([
  ['Wingdings', { '6f': '□', a8: '□', fb: '✗', fc: '✓', fd: '☒', fe: '☑' }],
  ['Wingdings 2', { '4f': '✗', '50': '✓', '51': '☒', '52': '☑', '53': '☒', '54': '☒', a3: '□' }],
  ['Webdings', { '61': '✓', '63': '□', '72': '✗' }],
])

/** `code` is hexadecimal. Empty for what is no tick and no common character, such as a bullet or an arrow of these fonts. */
export function readWordSymbol(font = '', code = ''): string {
  const mark = new Map(Object.entries(MARKS.get(font) ?? {})).get(code.slice(-2).toLowerCase())
  const value = Number.parseInt(code, 16)
  // Symbol fonts use the private area, or the codes of letters.
  const isCommon = value >= 0x2000 && value < 0xe000
  return mark ?? (isCommon ? String.fromCharCode(value) : '')
}
