// How an answer cites its materials: 【材料2】, or several as in 【材料2、3】.

/** For `matchAll` and `replace`; `readMaterialNumbers` reads the first group. */
export const MATERIAL_MARKER_RE = /【材料([\d、，,\s]+)】/g

export function readMaterialNumbers(list: string): number[] {
  return list
    .split(/[、，,\s]+/)
    .map(Number)
    .filter((number) => number > 0)
}

/** Every number that the text cites, whether there is such a material or not. */
export function extractCitedRefs(answer: string): Set<number> {
  return new Set([...answer.matchAll(MATERIAL_MARKER_RE)].flatMap(([, list = '']) => readMaterialNumbers(list)))
}
