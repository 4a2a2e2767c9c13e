import { expect, test } from 'vitest'
import { extractCitedRefs } from './materialMarkers'

const cases = [
  { answer: '不超过六个月【材料2】【材料 3】。', cited: [2, 3] },
  { answer: '见【材料2、3，5】。', cited: [2, 3, 5] },
  { answer: '见【材料2、材料3】和【材料5；材料6】。', cited: [2, 3, 5, 6] },
  { answer: '见【材料2和4】。', cited: [2, 4] },
  { answer: '见【材料2至4】与【材料7-材料8】。', cited: [2, 3, 4, 7, 8] },
  { answer: '见[材料2]、（材料3、4）和(材料 5)，另交（材料3份）。', cited: [2, 3, 4, 5] },
  { answer: '【材料】【材料0】【材料不足】【材料1-】', cited: [1] },
]
for (const { answer, cited } of cases) {
  test(`${answer} cites ${cited.join(', ') || 'nothing'}`, () => expect([...extractCitedRefs(answer)]).toEqual(cited))
}
