import { beforeEach, expect, test } from 'vitest'
import { useTestDatabase } from '../database/testDatabase'
import { resolveLawRefs } from '../library/citedArticles'
import { makeTestLaw, storeTestLaw } from '../library/testLaw'
import { checkCitations } from './citations'
import { normalizeFindings } from './reviewReply'
import { citationList } from './reviewText'

const OLD = '最高人民法院关于适用《中华人民共和国合同法》若干问题的解释（二）'
const NEW = '最高人民法院关于适用《中华人民共和国民法典》合同编通则若干问题的解释'
let db: ReturnType<typeof useTestDatabase>

beforeEach(() => {
  db = useTestDatabase()
  storeTestLaw(db, { ...makeTestLaw('old', OLD, [29]), status: 'repealed' })
  storeTestLaw(db, makeTestLaw('new', NEW, [20]))
  storeTestLaw(db, makeTestLaw('company', '中华人民共和国公司法', [20]))
})

const cases: [why: string, refs: [string, unknown][], analysis: string, cited: string][] = [
  ['a repealed interpretation, whose title names a law', [[OLD, 29]], '', `《${OLD}》第二十九条（已废止）`],
  [
    'what such a text doesn’t say',
    [[NEW, 20]],
    '其中规定“违约金一律不得调整”。',
    `《${NEW}》第二十条（引文与原文不符）`,
  ],
  [
    'a text of which only a later one is here',
    [['公司法（2018年修正）', 20]],
    '',
    '《中华人民共和国公司法》第二十条（已被修改）',
  ],
  [
    'an article that is named twice',
    [
      ['公司法', 20],
      ['中华人民共和国公司法', 20],
    ],
    '见《公司法》第二十条。',
    '《中华人民共和国公司法》第二十条',
  ],
  [
    'five, and an unknown one with its number as given',
    ['1', 0, 100_000, 19.5, 19, 20, 21].map((number) => ['《某法》', number]),
    '',
    ['第0条', '第100000条', '第19.5条', '第十九条', '第二十条']
      .map((number) => `《某法》${number}（未核实）`)
      .join('；'),
  ],
]

test.each(cases)('a citation says what it is worth: %s', (_why, refs, analysis, cited) => {
  const raws = [{ analysis, lawRefs: refs.map(([lawTitle, articleNumber]) => ({ lawTitle, articleNumber })) }]
  const findings = checkCitations(normalizeFindings(raws, []), raws, '', (wanted) => resolveLawRefs(db, wanted))
  expect(findings.map(citationList)).toEqual([cited])
})
