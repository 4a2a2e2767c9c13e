/*
 * Runs followHead on the defense template with an earlier and a corrected head, and checks who
 * signs: names drawn from the head move along with it, while a signer the lawyer typed stays.
 */
import { expect, test } from 'vitest'
import { DRAFT_TEMPLATES } from './builtinTemplates'
import { followHead } from './signature'

const cases: [why: string, head: string, signer: string, corrected: string, signed: string | undefined][] = [
  ['the corrected party', '甲公司，【待补充：住所】', '甲公司', '乙公司，住所地杭州市；法定代表人张三，经理', '乙公司'],
  ['whoever fills the gap', '', '', '张三，男，汉族', '张三'],
  ['both', '张三，男；李四，女', '张三、李四', '张三，男；王五，女', '张三、王五'],
  ['nobody where the head is open again', '张三，男', '张三', '', undefined],
  ['whom the lawyer has put there', '甲公司，住所地杭州市', '王律（代）', '乙公司', '王律（代）'],
  [
    'as before where only the address was corrected',
    '甲公司，住所地杭州市',
    '甲公司',
    '甲公司，住所地宁波市',
    '甲公司',
  ],
]

test.each(cases)('below a draft signs %s', (_why, head, signer, corrected, signed) => {
  // Both drafts carry the same signer, as a corrected head doesn't touch it; followHead compares
  // it with the names in the earlier head.
  const edit = (respondent: string) => ({ sections: {}, blanks: { respondent, signer } })
  expect(followHead(DRAFT_TEMPLATES.defense, edit(head), edit(corrected)).blanks?.signer).toBe(signed)
})
