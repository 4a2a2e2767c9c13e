// What lawyers type for a party: several at once, and the role beside the name. On the roster stands the name alone, since it is
// looked for in every text that leaves, and written into court forms.

import { readMaskTerms } from '../../shared/privacy/maskTermLists'
import { cleanName } from '../privacy/cleanName'
import { isCompanyName } from '../privacy/companyNames'
import { surnameOf } from '../privacy/givenNames'
import { PERSON_ROLE_WORDS, ROLE_FOLLOWING_TERM, SURNAMES } from '../privacy/partyWords'

type TypedParty = { value: string; role: string }

/** Throws a sentence for the user where a text is no name. */
export function readTypedParties(typed: string): TypedParty[] {
  const parties = readMaskTerms(typed)
    .map(splitRole)
    .flatMap(({ value, role }) => splitPersons(value).map((name) => ({ value: cleanName(name), role })))
  for (const { value } of parties) checkName(value)
  return parties
}

function checkName(value: string): void {
  if (value.length < 2) throw new Error('主体名称至少两个字')
  if (value.length > 40) throw new Error('主体名称过长，请只填名称本身')
  if (LONG_NUMBER.test(value)) throw new Error('请只填名称本身，证件号和电话加到「记录」里')
}
const LONG_NUMBER = /\d(?:[\s-]?\d){6}/

const ROLE = `(?:第[一二三四五六七八九十\\d]{1,2})?(?:${PERSON_ROLE_WORDS.join('|')})(?:[一二三四五六七八九十\\d]{1,2})?`
const ROLE_BEFORE = new RegExp(`^(${ROLE}(?:[（(][^（()）]+[）)])?)([：:\\s]*)(.+)$`)
const ROLE_BEHIND = new RegExp(`^(.+?)(?:\\s+(${ROLE})|\\s*[（(](${ROLE})[）)])$`)

/** 原告：赵六, 原告赵六 and 赵六（原告） tell both. 当事人传媒公司 is a name. */
function splitRole(typed: string): TypedParty {
  const [, role = '', mark, name = ''] = ROLE_BEFORE.exec(typed) ?? []
  if (mark || (isFullName(name) && !ROLE_FOLLOWING_TERM.includes(name))) return { value: name, role }
  const [, value = typed, apart = '', inBrackets = ''] = ROLE_BEHIND.exec(typed) ?? []
  return { value, role: apart || inBrackets }
}

/** 张三 李四, 张三,李四 and 李四和王五 are two. 张 三, 欧阳 娜娜, 王和平, 沈阳和平护理院 and Hansel, Inc. are one. */
function splitPersons(value: string): string[] {
  const names = value.split(/[\s,/和与及]+/)
  return names.every((name) => isFullName(name) && !isCompanyName(name)) ? names : [value]
}

function isFullName(name: string): boolean {
  const surname = surnameOf(name)
  return SURNAMES.has(surname.charAt(0)) && name.length > surname.length && /^[一-龥]{2,4}$/.test(name)
}
