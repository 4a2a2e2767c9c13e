// Eleven households have eleven telephones: a list of numbers without names is of no use.

import { expect, test } from 'vitest'
import { buildShorthandDraft } from '../../shared/questions/shorthandPipeline'
import { useTestDatabase } from '../database/testDatabase'
import { listFolderFacts, saveFolderFact } from '../folders/facts'
import { createFolder } from '../folders/folders'
import { addFolderSubject } from '../folders/subjects'
import { listFactOwners } from './factOwners'

const [FIRST, SECOND] = ['13905718826', '13857902214']
const ID = '11010519491231002X'

test.each<[why: string, notes: string, owners: (string | undefined)[]]>([
  ['what he is stands before the name', `店铺后面是青屿建材有限公司，老板李四，电话 ${SECOND}`, ['李四']],
  [
    'in a chat 我 is whoever wrote it',
    `张三 2026-11-02 09:12\n早\n王律师 2026-11-02 09:13\n你好\n张三 2026-11-02 09:40\n好。我身份证${ID}，公司账号 6222081202003344551，电话 ${FIRST}`,
    ['张三', '张三'],
  ],
  [
    'also where he stands in the same line',
    `2026-11-02 09:12 张三：我电话${FIRST}\n2026-11-02 09:13 王律师：好`,
    ['张三'],
  ],
  ['a list of people', `张三，身份证号${ID}，电话${FIRST}\n李四，电话${SECOND}`, ['张三', '张三', '李四']],
  ['the names stand behind their numbers', `${FIRST}张三，${SECOND}李四`, [undefined, undefined]],
  ['of somebody else', `项目经理刘建军，电话${FIRST}`, [undefined]],
  ['of nobody', `回电${FIRST}`, [undefined]],
])('%s', (_why, text, owners) => {
  const db = useTestDatabase()
  const { id } = createFolder(db, { name: '案件' })
  for (const value of ['张三', '李四', '青屿建材有限公司']) addFolderSubject(db, id, { value })
  const { ruleFacts } = buildShorthandDraft({ template: 'intake', text, extraction: null })
  for (const fact of ruleFacts) saveFolderFact(db, id, fact)
  const known = listFactOwners(db, id)
  expect(listFolderFacts(db, id).map((fact) => known[fact.id])).toEqual(owners)
})
