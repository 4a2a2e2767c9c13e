// How names are written: what is left out of a company's name, how a person's name is printed, and which of the two a
// plain name is.

import { CITY_PREFIXES, COMPANY_NAME_HINT, COMPANY_SUFFIX, COMPOUND_SURNAMES } from './partyWords'

/** How else a text may write a company's name: without its legal form, then without its city, and with other brackets. */
export function companyForms(name: string, isStatuteVocabulary?: (term: string) => boolean): string[] {
  const forms: string[] = []
  const suffix = COMPANY_SUFFIX.find((ending) => name.endsWith(ending))
  // What has no legal form has no short form either: 广州市人民政府 would turn each 市人民政府 into itself.
  if (suffix) {
    const base = name.slice(0, -suffix.length)
    if (base.length >= 4) forms.push(base)
    const city = CITY_PREFIXES.find((prefix) => base.startsWith(prefix))
    const local = city && base.slice(city.length).replace(/^市/, '')
    if (local && local.length >= 3) {
      if (`${city}${local}` !== base) forms.push(`${city}${local}`)
      if (!isStatuteVocabulary?.(local)) forms.push(local)
    }
  }
  return [...forms, ...[name, ...forms].map(swapBrackets).filter((form) => form !== name && !forms.includes(form))]
}

function swapBrackets(name: string): string {
  return name.includes('（')
    ? name.replaceAll('（', '(').replaceAll('）', ')')
    : name.replaceAll('(', '（').replaceAll(')', '）')
}

/** Two characters that stand apart, as in print: 张　三. The key is the name without its blanks. */
export function findSpacedNames(corpus: string): Map<string, string[]> {
  const names = new Map<string, string[]>()
  for (const [, first = '', blanks = '', second = ''] of corpus.matchAll(
    /([\u4e00-\u9fa5])(?=([ \u3000]{1,4})([\u4e00-\u9fa5]))/g,
  )) {
    const forms = names.get(first + second) ?? []
    const form = first + blanks + second
    if (!forms.includes(form)) names.set(first + second, [...forms, form])
  }
  return names
}

export function surnameOf(name: string): string {
  return COMPOUND_SURNAMES.includes(name.slice(0, 2)) ? name.slice(0, 2) : name.slice(0, 1)
}

/** True for a name that sounds like an organisation's, or is long. */
export function isCompanyName(name: string): boolean {
  return name.length >= 5 || COMPANY_NAME_HINT.some((hint) => name.includes(hint))
}
