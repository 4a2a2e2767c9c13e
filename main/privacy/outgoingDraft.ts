// The text as it will go out, while pseudonyms are given out. A pseudonym must not be read where none stands: 乙方 behind a
// name turns 李某 into 李某乙, and a character before it 某甲公司 into 张某.

import { createMarks, markPart } from './marks'
import { COMPANY_ORDINALS } from './partyWords'
import { findFirst, replaceWords } from './wordSearch'

/** No pseudonym is longer. */
const REACH = 8

/** With any other characters around it a pseudonym stays what it is. */
const MAY_JOIN = new RegExp(`[某小${COMPANY_ORDINALS.join('')}]|[\\ue000-\\uf8ff].*[\\ue000-\\uf8ff]`)

export type OutgoingDraft = {
  holds: (token: string) => boolean
  /** From now on the name stands in the draft as its pseudonym. */
  fillIn: (name: string, token: string) => void
}

/** `done` are the words that have their replacement, `forms` those that wait for one, each with the name it stands for. */
export function createDraft(
  corpus: string,
  done: ReadonlyMap<string, string>,
  forms: ReadonlyMap<string, string>,
): OutgoingDraft {
  const marks = createMarks(corpus)
  const markOf = new Map([...new Set(forms.values())].map((name) => [name, markPart(marks, name, name)]))
  const text = replaceWords(corpus, [...done.keys(), ...forms.keys()], (word) => {
    return done.get(word) ?? markOf.get(forms.get(word) ?? '') ?? word
  })
  const ownMarks = new Set(markOf.values())
  // Only what stands around a name changes with its pseudonym.
  const around = [...text.matchAll(/[\ue000-\uf8ff]/g)]
    .filter(({ 0: mark }) => ownMarks.has(mark))
    .map(({ index }) => text.slice(Math.max(0, index - REACH), index + 1 + REACH))
  let edges = [...new Set(around)].filter((edge) => MAY_JOIN.test(edge))
  return {
    holds: (token) => findFirst(text, token) >= 0 || edges.some((edge) => edge.includes(token)),
    fillIn: (name, token) => {
      const mark = markOf.get(name) ?? name
      edges = edges.map((edge) => (edge.includes(mark) ? edge.replaceAll(mark, () => token) : edge))
    },
  }
}
