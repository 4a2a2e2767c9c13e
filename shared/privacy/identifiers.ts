// The checks of Chinese identifiers, by check character where there is one, else by shape. They are the only ones of
// the program: masking and fact extraction must agree on what is an identity number.

const DIGITS = '0123456789'
const IDENTITY_WEIGHTS = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]
const IDENTITY_CHECK_CHARS = '10X98765432'
const USCC_CHARSET = '0123456789ABCDEFGHJKLMNPQRTUWXY'
const USCC_WEIGHTS = [1, 3, 9, 27, 19, 26, 16, 17, 20, 29, 25, 13, 8, 24, 10, 30, 28]
const ORG_CODE_CHARSET = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ'
const ORG_CODE_WEIGHTS = [3, 7, 9, 10, 5, 8, 4, 2]

/** A resident identity number, by GB 11643. Of the date of birth only month and day are looked at. */
export function isValidIdCard(value: string): boolean {
  const [, month, day] = /^\d{10}(\d{2})(\d{2})\d{3}[\dXx]$/.exec(value) ?? []
  if (!isBetween(1, Number(month), 12) || !isBetween(1, Number(day), 31)) return false
  const sum = sumWeighted(value, IDENTITY_WEIGHTS, DIGITS)
  return IDENTITY_CHECK_CHARS[sum % 11] === value.at(-1)?.toUpperCase()
}

/** Whether a number of 18 characters can only be a person's, though it may be mistyped: a birthday stands in its middle. */
export function holdsBirthday(value: string): boolean {
  return /^[1-8]\d{5}(?:19[2-9]\d|20[0-3]\d)(?:0[1-9]|1[0-2])(?:0[1-9]|[12]\d|3[01])\d{3}[\dXx]$/.test(value)
}

/** Whether figures in a text are an identity number. In its own groups, as 110105 19491231 002X, or in one piece it may hold a
 *  slip; figures in other groups may as well be several numbers. */
export function readsAsIdCard(written: string): boolean {
  const number = normalizeIdCard(written)
  const isInOwnGroups = /^\d{6}[ \u00a0-]?\d{8}[ \u00a0-]?\d{3}[\dXx]$/.test(written)
  return isInOwnGroups ? isValidIdCard(number) || holdsBirthday(number) : isValidIdCard(number) && holdsBirthday(number)
}

/** An identity number as it is on the card, however it was typed: in groups, in wide characters, with a small x. */
export function normalizeIdCard(value: string): string {
  return value.normalize('NFKC').replace(/[\s-]/g, '').toUpperCase()
}

/** The same for 138 0013 8000, +86-13800138000 and １３８００１３８０００, and for 苏E·B6219 and 苏EB6219. */
export function normalizeIdentifier(value: string): string {
  return normalizeIdCard(value)
    .replace(/[·•.()]/g, '')
    .replace(/^(?:\+|00)?86(?=1\d{10}$)/, '')
}

/** A unified social credit code, by GB 32100. It is written in capital letters only. */
export function isValidUscc(value: string): boolean {
  if (value.length !== 18) return false
  const sum = sumWeighted(value, USCC_WEIGHTS, USCC_CHARSET)
  return USCC_CHARSET[(31 - (sum % 31)) % 31] === value.at(-1)
}

/** A bank card's digits, by the Luhn algorithm. The length isn't looked at. */
export function isValidLuhn(value: string): boolean {
  const sum = [...value].reverse().reduce((total, char, index) => {
    const digit = Number(char) * (index % 2 === 0 ? 1 : 2)
    return total + (digit > 9 ? digit - 9 : digit)
  }, 0)
  return sum % 10 === 0
}

/** An organisation code, by GB 11714, with or without its hyphen. */
export function isValidOrgCode(value: string): boolean {
  const code = value.replace('-', '').toUpperCase()
  if (code.length !== 9) return false
  const check = 11 - (sumWeighted(code, ORG_CODE_WEIGHTS, ORG_CODE_CHARSET) % 11)
  return code[8] === (check === 11 ? '0' : check === 10 ? 'X' : String(check))
}

/** For 17 characters that may stand in a vehicle number: letters and digits are mixed. */
export function isPlausibleVin(value: string): boolean {
  return /[A-HJ-NPR-Z]/.test(value) && /\d/.test(value)
}

export function isPlausibleMobile(value: string): boolean {
  return /^1[3-9]\d{9}$/.test(value)
}

/** With or without its area, and with an extension. */
export function isPlausibleLandline(value: string): boolean {
  return /^(?:[（(]?0\d{2,3}[）)]?[ \-－—–]?)?[2-8]\d{6,7}(?:(?:[ \-－—–转]|分机)+\d{1,6})?$/.test(value)
}

function isBetween(min: number, value: number, max: number): boolean {
  return value >= min && value <= max
}

/** A character's value is its place in the charset. Not a number when one is missing there. */
function sumWeighted(value: string, weights: number[], charset: string): number {
  return weights.reduce((sum, weight, index) => {
    const position = charset.indexOf(value[index] ?? '')
    return sum + (position < 0 ? Number.NaN : position) * weight
  }, 0)
}
