// A wrong party in a pleading is worse than a gap: what isn't sure stays one.

import { expect, test } from 'vitest'
import { DRAFT_TEMPLATES, type DraftDocType } from '../../shared/drafts/builtinTemplates'
import type { AnchorInput, FolderFactInput, FolderSubjectInput } from '../../shared/folders/folders'
import { useTestDatabase } from '../database/testDatabase'
import { addFolderAnchor } from '../folders/events'
import { saveFolderFact } from '../folders/facts'
import { createFolder } from '../folders/folders'
import { addFolderSubject } from '../folders/subjects'
import { fillDraftBlanks } from './knownBlanks'

const ID = '11010519491231002X'
const man = { value: '张三', role: '原告' }
const company = { value: '青屿建材有限公司', role: '被告' }
const manOnly = '张三，【待补充：住所】'
const companyOnly = '青屿建材有限公司，【待补充：住所、法定代表人】'

type Known = { subjects: FolderSubjectInput[]; facts?: FolderFactInput[]; dates?: AnchorInput[] }

const cases: [why: string, DraftDocType, Known, Record<string, string>][] = [
  [
    'the parties stand in their roles, and the first one signs',
    'complaint',
    { subjects: [company, man, { value: '李四', role: '第三人' }] },
    { plaintiff: manOnly, defendant: companyOnly, signer: '张三' },
  ],
  [
    'what stood beside a number goes along',
    'complaint',
    {
      subjects: [man, company],
      facts: [{ field: '身份证号', value: ID, source: `张三，汉族，现住青州市青屿路5号，身份证号${ID}` }],
    },
    {
      plaintiff: `张三，女，1949年12月31日出生，汉族，经常居住地青州市青屿路5号，公民身份号码${ID}`,
      defendant: companyOnly,
      signer: '张三',
    },
  ],
  [
    'the court and the number of the case stand in its facts and key dates',
    'defense',
    {
      subjects: [man, { ...company, role: '被告（委托人）' }],
      facts: [
        { field: '案由', value: '买卖合同纠纷' },
        { field: '案号', value: '（2026）京0105民初123号' },
      ],
      dates: [{ anchorType: 'hearing', date: '2026-12-30', basis: '11月3日收到青州市海堤区人民法院传票' }],
    },
    {
      respondent: companyOnly,
      claimant: manOnly,
      cause: '买卖合同纠纷一案（2026）京0105民初123号',
      court: '青州市海堤区人民法院',
      signer: '青屿建材有限公司',
    },
  ],
  [
    'who answers is the client, and nobody where the roster leaves it open',
    'defense',
    { subjects: [man, company], facts: [{ field: '争议焦点', value: '反诉的违约金' }] },
    {},
  ],
  [
    'a plaintiff answers who sues him back',
    'defense',
    { subjects: [{ ...man, role: '原告（委托人）' }, company] },
    { respondent: manOnly, claimant: companyOnly, signer: '张三' },
  ],
  [
    'a guardian stands beside his child, and is no party',
    'complaint',
    { subjects: [man, company, { value: '张建国', role: '原告法定代理人' }] },
    { plaintiff: '张三（法定代理人：张建国），【待补充：住所】', defendant: companyOnly, signer: '张三' },
  ],
  ['either side may appeal', 'appeal', { subjects: [man, company] }, {}],
  [
    'the client does, where the roster tells who it is',
    'appeal',
    { subjects: [man, { ...company, role: '被告（委托人）' }] },
    { appellant: companyOnly, appellee: manOnly, signer: '青屿建材有限公司' },
  ],
  ['without roles nobody is sure', 'complaint', { subjects: [{ value: '张三' }, { value: '李四' }] }, {}],
  ['a letter has no parties', 'letter', { subjects: [man, company] }, {}],
]

test.each(cases)('%s', (_why, type, { subjects, facts = [], dates = [] }, expected) => {
  const db = useTestDatabase()
  const { id } = createFolder(db, { name: '案件' })
  for (const subject of subjects) addFolderSubject(db, id, subject)
  for (const fact of facts) saveFolderFact(db, id, fact)
  for (const date of dates) addFolderAnchor(db, id, date)
  expect(fillDraftBlanks(db, id, DRAFT_TEMPLATES[type])).toEqual(expected)
})
