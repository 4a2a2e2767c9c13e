// Names leave for a cloud model as pseudonyms and come back in full, also where the contract has a short form. A quotation is
// only of use in the contract's own words: it is found there to be marked or replaced.

import { anyWord, escapeForPattern } from '../privacy/anyWord'
import type { MaskTerm } from '../privacy/maskTerms'
import { findNames } from '../privacy/nameForms'
import { discoverMaskTerms } from '../privacy/partyDiscovery'

/** Of each party the forms that the contract may have. */
export function listPartyForms(terms: MaskTerm[], text: string): string[][] {
  const isNoStatuteWord = () => false
  const found = discoverMaskTerms(text, isNoStatuteWord, terms)
  return findNames([...terms, ...found], text, new Map(), isNoStatuteWord).map(({ forms }) => forms)
}

/** The quotation as the clause has it, or as it came when the clause doesn't hold it in any form. */
export function quoteAsWritten(quotation: string, clauseText: string, partyForms: string[][]): string {
  if (clauseText.includes(quotation)) return quotation
  const formsOf = new Map(partyForms.flatMap((forms) => forms.map((form) => [form, forms] as const)))
  let pattern = ''
  let position = 0
  for (const { index, 0: form } of quotation.matchAll(anyWord([...formsOf.keys()]))) {
    pattern += `${escapeForPattern(quotation.slice(position, index))}(?:${anyWord(formsOf.get(form) ?? []).source})`
    position = index + form.length
  }
  pattern += escapeForPattern(quotation.slice(position))
  return new RegExp(pattern).exec(clauseText)?.[0] ?? quotation
}
