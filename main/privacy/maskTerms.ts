// The words that the privacy step replaces.

import type { SubjectKind } from '../../shared/folders/folders'
import type { Address } from './addresses'
import type { NumberPersons } from './pseudonyms'

/** One name to replace by a pseudonym, as it stands in the text. */
export type MaskTerm = {
  value: string
  kind: SubjectKind
  /** Only the text has given it away. */
  isFound?: boolean
  /** The user has listed the word itself, so that it is replaced wherever it stands. */
  isAlwaysName?: boolean
  /** On whose rosters it stands. Without them it belongs to what is asked. */
  cases?: readonly string[]
  /** Nothing tells which case the text is about: 志强 is likely this client, and may be anybody. */
  isLikely?: boolean
  /** From 0, the place of a company on its folder's roster. It decides the letter. */
  ordinal?: number
  /** How somebody is called there, where the word alone doesn't tell: 綦 in 綦第一次笔录. */
  address?: Address
}

/** For a list of names of one kind. */
export const toTerm =
  (kind: MaskTerm['kind']) =>
  (value: string): MaskTerm => ({ value, kind })

/** What holds for every request and every pseudonymised export. */
export type MaskRules = {
  /** The parties of all case folders, then the names that the user has listed. */
  force: MaskTerm[]
  /** Words that are never sent. */
  redact: string[]
  /** True for a word that occurs in an official statute: it is no party. */
  isStatuteVocabulary: (term: string) => boolean
  /** Without it a pass counts by itself. */
  numberPersons?: NumberPersons
}
