// Whoever is likely named is asked about, and no everyday sentence stops a request.

import { expect, test } from 'vitest'
import { findLikelyPersons } from './likelyPersons'

const cases = [
  { why: 'behind a word for a person', text: '同事应佳可以证明，工会主席文静签字确认', persons: ['应佳', '文静'] },
  { why: 'chosen or sent', text: '选举文静为公司监事，指派方正律师办理', persons: ['文静', '方正'] },
  { why: 'a nickname behind such a word', text: '他跟朋友大头合伙开店', persons: ['大头'] },
  { why: 'before what only persons do', text: '大鹏说他也没开。让和平转账给我', persons: ['大鹏', '和平'] },
  { why: 'a surname alone', text: '里面坐的女的姓祁，腿受了伤。马生，先停机', persons: ['姓祁', '马生'] },
  { why: 'alone in a cell', text: '00133\t季然\t2023', persons: ['季然'] },
  { why: 'English first names', text: '@Lily 早。设计师Coco没来，Jane要求改期', persons: ['Lily', 'Coco', 'Jane'] },
  {
    why: 'initials of a time sheet',
    text: '11/04\tZW\t1.0\n11/06\tZW\t0.8\n11/07\tOK\t1\n11/08\tOK\t2',
    persons: ['ZW'],
  },
  { why: 'what everybody says', text: '大家说可以，学生签字，双方自己解决，请说明并讲解', persons: [] },
  { why: 'words as words', text: '维护世界和平与平安，解放思想。召开选举大会。应发\t实发', persons: [] },
  { why: 'programs and products', text: '请用Excel做表，Word里打开', persons: [] },
]

for (const { why, text, persons } of cases) {
  test(`${text}: ${why}`, () => {
    expect(findLikelyPersons(text).toSorted()).toEqual(persons.toSorted())
  })
}
