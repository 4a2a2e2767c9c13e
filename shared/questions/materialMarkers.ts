// How an answer cites its materials: 【材料2】, or several as in 【材料2、3】, 【材料2、材料3】 and 【材料2至4】. Small models write other
// brackets than they were told.

/** For `matchAll`, `replace` and `split`; `readMaterialNumbers` reads the first group, which is the whole marker. */
export const MATERIAL_MARKER_RE = /([【[（(〔]材料(?:材料|[\d、，,；;和及与至~～–—-]|\s)+[】\]）)〕])/g

/** More are never given. */
const HIGHEST_NUMBER = 99

export function readMaterialNumbers(marker: string): number[] {
  return Array.from(marker.matchAll(/(\d+)(?:\s*[至~～–—-]+\s*(?:材料\s*)?(\d+))?/g)).flatMap(([, from, to = from]) => {
    const first = Number(from)
    const count = Math.min(Number(to), HIGHEST_NUMBER) - first + 1
    return Array.from({ length: Math.max(0, count) }, (_, index) => first + index).filter((number) => number > 0)
  })
}

/** Every number that the text cites, whether there is such a material or not. */
export function extractCitedRefs(answer: string): Set<number> {
  return new Set([...answer.matchAll(MATERIAL_MARKER_RE)].flatMap(([marker]) => readMaterialNumbers(marker)))
}
