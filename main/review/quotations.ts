// Where a quotation stands. It is only of use in the contract's own words: there it is marked or replaced. Models write them
// a little otherwise, and names leave for a cloud model as pseudonyms that come back in full, also where the contract has a
// short form.

import type { ContractClause } from '../../shared/review/contract'
import { anyWord, escapeForPattern } from '../privacy/anyWord'
import type { MaskTerm } from '../privacy/maskTerms'
import { findNames } from '../privacy/nameForms'
import { discoverMaskTerms } from '../privacy/partyDiscovery'
import { findLineNumber } from './contractText'

/** Of each party the forms that the contract may have. */
export function listPartyForms(terms: MaskTerm[], text: string): string[][] {
  const isNoStatuteWord = () => false
  const found = discoverMaskTerms(text, isNoStatuteWord, terms)
  return findNames([...terms, ...found], text, new Map(), isNoStatuteWord).map(({ forms }) => forms)
}

export type PlacedQuotation = { clause?: ContractClause; quotation: string }

/** Tells where the words stand that a model quotes as those of a clause. Models miscount clauses: words that only another one
 *  holds belong there. A quotation that no single place holds stays as it came. */
export function makeQuotationPlacer(clauses: ContractClause[], partyForms: string[][]) {
  const read = makeLooseReader(partyForms)
  return (quotation: string, named?: ContractClause): PlacedQuotation => {
    if (!quotation) return { clause: named, quotation }
    const own = named && (readExactly(quotation, named) ?? read(quotation, named))
    if (own) return { clause: named, quotation: own }
    for (const readClause of [readExactly, read]) {
      const [place, another] = clauses.flatMap((clause) => {
        const found = readClause(quotation, clause)
        return found ? { clause, quotation: found } : []
      })
      if (place && !another) return place
    }
    return { clause: named, quotation }
  }
}

/** Whether the contract says what a model quotes, be it in two clauses, with other signs, without the numbers of its
 *  items, or with something left out, as the words that never leave the machine are. */
export function makeQuotationCheck(clauses: ContractClause[], partyForms: string[][]) {
  const whole = { text: clauses.map(({ text }) => text).join('\n') }
  const unsigned = { text: dropSigns(whole.text) }
  const unnumbered = { text: dropSigns(whole.text.replace(/.+/g, (line) => line.slice(findLineNumber(line).length))) }
  const read = makeLooseReader(partyForms)
  return (quotation: string): boolean =>
    quotation
      .split(/…+|\.{3,}|【已隐去\d*】/)
      .filter(dropSigns)
      .every(
        (part) =>
          read(part, whole) !== null || [unsigned, unnumbered].some((text) => read(dropSigns(part), text) !== null),
      )
}

function dropSigns(text: string): string {
  return text.replace(/[^\p{L}\p{N}%％]/gu, '')
}

/** Answers the words as the text has them; null when they aren't there. */
type ReadQuotation = (quotation: string, clause: Pick<ContractClause, 'text'>) => string | null

const readExactly: ReadQuotation = (quotation, { text }) => (text.includes(quotation) ? quotation : null)

/** In any form of the names, with other blanks, and with half-width signs for full-width ones. */
function makeLooseReader(partyForms: string[][]): ReadQuotation {
  const formsOf = new Map(partyForms.flatMap((forms) => forms.map((form) => [fold(form).text, forms] as const)))
  const names = anyWord([...formsOf.keys()])
  const folded = new Map<Pick<ContractClause, 'text'>, FoldedText>()
  return (quotation, clause) => {
    const wanted = fold(quotation).text
    if (!wanted) return null
    let pattern = ''
    let position = 0
    for (const { index, 0: form } of wanted.matchAll(names)) {
      const forms = (formsOf.get(form) ?? []).map((one) => fold(one).text)
      pattern += `${escapeForPattern(wanted.slice(position, index))}(?:${anyWord(forms).source})`
      position = index + form.length
    }
    pattern += escapeForPattern(wanted.slice(position))
    const { text, places } = folded.get(clause) ?? fold(clause.text)
    folded.set(clause, { text, places })
    const found = new RegExp(pattern).exec(text)
    if (!found) return null
    return clause.text.slice(places[found.index], (places[found.index + found[0].length - 1] ?? 0) + 1)
  }
}

/** `places` tells of each character where it stood. */
type FoldedText = { text: string; places: number[] }

const QUOTATION_MARKS = /[“”„‘’「」『』'＂＇]/g

function fold(text: string): FoldedText {
  const places: number[] = []
  let folded = ''
  for (let place = 0; place < text.length; place += 1) {
    const written = text.charAt(place).normalize('NFKC').replace(/\s/g, '').replace(QUOTATION_MARKS, '"')
    folded += written
    for (const _ of written) places.push(place)
  }
  return { text: folded, places }
}
