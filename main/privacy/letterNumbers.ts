// The numbers of letters and of experts' opinions: （2024）崇简函字第041号 and 川正衡鉴〔2023〕微鉴字第215号 tell who has written them.

import { brandOf } from './companyForms'
import { PROVINCE_CHARACTERS } from './places'

/** Those with one of the firms in it. Where its whole name stands before the number, that has its own pseudonym. */
export function findLetterNumbers(text: string, firms: () => readonly string[]): string[] {
  const found = [...text.matchAll(NUMBER)]
  if (found.length === 0) return []
  const names = firms()
  const brands = [...new Set(names.flatMap((name) => [name, brandOf(name)]))].filter((one) => /^..{1,2}$/.test(one))
  return found.flatMap(({ index, 0: number }) => {
    const [before = ''] = /\p{Script=Han}{0,9}$/u.exec(text.slice(Math.max(0, index - 9), index)) ?? []
    const start = brands
      .map((brand) => before.lastIndexOf(brand))
      .filter((at, index) => at >= 0 && OFFICE.test(before.slice(at + (brands[index]?.length ?? 0))))
    const at = Math.min(...start)
    if (start.length === 0) return brands.some((brand) => number.includes(brand)) ? number : []
    return before.slice(at > 0 && `${PROVINCE_CHARACTERS}内`.includes(before.charAt(at - 1)) ? at - 1 : at) + number
  })
}

const NUMBER = /[（(〔[](?:19|20)\d\d[）)〕\]]\p{Script=Han}{2,10}第? ?\d{1,5}号/gu
const OFFICE = /^(?:司?鉴(?:中心|所)?|[审评咨估律函])?$/
