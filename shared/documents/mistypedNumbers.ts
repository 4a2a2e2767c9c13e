// Identity numbers and credit codes of a text that can't be right. No rule takes them over, so the lawyer has to hear of them.

import { holdsBirthday, isValidIdCard, isValidUscc, normalizeIdCard } from '../privacy/identifiers'
import { FACTS } from './facts'

export type MistypedNumber = { label: string; written: string /** From 1. */; paragraph: number }

export function findMistypedNumbers(text: string): MistypedNumber[] {
  return text.split('\n').flatMap((line, index) =>
    [...line.matchAll(NUMBERS)].flatMap(([, ofPerson, ofFirm, written = '']) => {
      const number = normalizeIdCard(written)
      const isRight = isValidIdCard(number) || isValidUscc(number)
      // Cards had 15 digits once.
      const isOldCard = ofPerson !== undefined && number.length === 15
      const isOne = ofPerson !== undefined || ofFirm !== undefined || holdsBirthday(number)
      if (isRight || isOldCard || !isOne) return []
      return [{ label: ofFirm ? '统一社会信用代码' : '身份证号', written, paragraph: index + 1 }]
    }),
  )
}

const NUMBERS = new RegExp(
  `(?:(${FACTS.idCard.label})|(${FACTS.uscc.label}))?\\s*[：:为是]?\\s*(?<![\\dA-Za-z])(\\d[\\dA-Za-z](?:[ -]?[\\dA-Za-z]){12,19})(?![\\dA-Za-z])`,
  'g',
)
