// The roles of parties as rosters, documents and forms write them: 被告一, 被告（二）, 第二被告, 原告（反诉被告）, 原告方.

export type PartyRole = {
  /** Without ordinal, note in brackets and 方. */
  role: string
  /** 0 when none is told. */
  ordinal: number
}

const ORDINALS = '一二三四五六七八九十'
const ORDINAL = `[${ORDINALS}]|\\d+`
/** The 三 of 第三人 is no ordinal. */
const ROLE = new RegExp(`^(?:第(${ORDINAL})(?!人))?(.+?)方?(${ORDINAL})?$`)
const ORDINAL_IN_BRACKETS = new RegExp(`[（(](${ORDINAL})[）)]`)

export function readPartyRole(text: string): PartyRole {
  const plain = text.replace(ORDINAL_IN_BRACKETS, '$1').replace(/[（(][^（）()]*[）)]|\s/g, '')
  const [, before = '', role = plain, behind = ''] = ROLE.exec(plain) ?? []
  return { role, ordinal: readOrdinal(before || behind) }
}

/** Before the role that a party had at first: 上诉人（原审被告）. */
export const FORMER = /^(?:原审|一审)/

/** With the one in brackets. */
export function readPartyRoles(text: string): PartyRole[] {
  const [, note = ''] = /[（(]([^（()）]{2,})[）)]/.exec(text) ?? []
  return [text, ...(note ? [note.replace(FORMER, '')] : [])].map(readPartyRole)
}

function readOrdinal(text: string): number {
  return text === '' ? 0 : ORDINALS.indexOf(text) + 1 || Number(text)
}
