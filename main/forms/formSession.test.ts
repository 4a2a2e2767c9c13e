// The program's own forms, as a lawyer fills them: from the case, from an older document, and by hand.

import fs from 'node:fs'
import path from 'node:path'
import type { Database } from 'better-sqlite3'
import { app, dialog } from 'electron'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { FolderFactInput, FolderSubjectInput } from '../../shared/folders/folders'
import { missingSlots } from '../../shared/forms/formFill'
import type { FormSession, FormSlot, FormValues } from '../../shared/forms/formTypes'
import { EMPTY_LAWYER_PROFILE } from '../../shared/forms/lawyerProfile'
import { lawyerProfile, setPreferences } from '../base/preferences'
import { makeTestFolder } from '../base/testFolder'
import { useTestDatabase } from '../database/testDatabase'
import { saveFolderFact } from '../folders/facts'
import { createFolder, deleteFolder } from '../folders/folders'
import { addFolderSubject } from '../folders/subjects'
import * as formCatalogue from './formCatalogue'
import { formHandlers } from './handlers'
import { docxParagraphTexts } from './testDocx'

const LOAN = '民事起诉状（民间借贷纠纷）'
const FIRST_ID = '11010519491231002X'
const SECOND_ID = '110105198705063212'

let db: Database
let folder: string

beforeEach(() => {
  db = useTestDatabase()
  folder = makeTestFolder()
  app.setPath('userData', folder)
})

function openCase(subjects: FolderSubjectInput[], facts: FolderFactInput[] = [], formId = LOAN) {
  const { id } = createFolder(db, { name: '案件' })
  for (const subject of subjects) addFolderSubject(db, id, subject)
  for (const fact of facts) saveFolderFact(db, id, fact)
  return { folderId: id, ...formHandlers.openFormSession(formId, id) }
}

/** What stands in a form, by label. */
function read({ schema, values }: Pick<FormSession, 'schema' | 'values'>): Record<string, unknown> {
  return Object.fromEntries(schema.slots.flatMap(({ key, label }) => (values[key] ? [[label, values[key]]] : [])))
}

function keyOf({ schema }: FormSession, label: string): string {
  return schema.slots.find((slot) => slot.label === label)?.key ?? ''
}

const plaintiff = { value: '张三', role: '原告' }
const defendant = { value: '李四', role: '被告' }

describe('each thing that a case knows stands once, in its place', () => {
  const name = { 原告: '原告·姓名（名称）', 被告: '被告·姓名（名称）' }
  test.each<[why: string, FolderSubjectInput[], FolderFactInput[], Record<string, string>]>([
    [
      'of one party alone every number is his',
      [plaintiff],
      [
        { field: '身份证号', value: FIRST_ID },
        { field: '身份证号', value: SECOND_ID },
        { field: '联系电话', value: '13800138000' },
      ],
      { [name.原告]: '张三', 原告·身份证号: FIRST_ID, 原告·联系电话: '13800138000' },
    ],
    [
      'the lawyer names facts in his own way, and the judge’s telephone is no party’s',
      [plaintiff],
      [
        { field: '法官电话', value: '010-88886666' },
        { field: '身份证', value: FIRST_ID },
        { field: '手机号', value: '13800138000' },
      ],
      { [name.原告]: '张三', 原告·身份证号: FIRST_ID, 原告·联系电话: '13800138000' },
    ],
    [
      'a number found in a sentence stands beside the party that the sentence names',
      [plaintiff, defendant],
      [{ field: '身份证号', value: SECOND_ID, source: `被告李四，身份证号${SECOND_ID}` }],
      { [name.原告]: '张三', [name.被告]: '李四', 被告·身份证号: SECOND_ID },
    ],
    [
      'a number of somebody else is no party’s',
      [plaintiff, defendant],
      [{ field: '联系电话', value: '13923456781', source: '项目经理刘建军，电话13923456781' }],
      { [name.原告]: '张三', [name.被告]: '李四' },
    ],
    [
      'roles are written in many ways',
      [
        { value: '王五', role: '被告二' },
        { value: '张三', role: '原告（反诉被告）' },
        { value: '李四', role: '被告一' },
        { value: '赵六', role: '第三人' },
        { value: '王律', role: '委托诉讼代理人（原告）' },
        { value: '周敏', role: '法定代理人' },
        { value: '周芳', role: '被告（法定代理人）' },
      ],
      [],
      { [name.原告]: '张三', [name.被告]: '李四', 其他被告·身份和住所情况: '王五', 第三人·身份和住所情况: '赵六' },
    ],
    [
      'a guardian stands beside the only one who may need him',
      [plaintiff, { value: '青屿建材有限公司', role: '被告' }, { value: '周敏', role: '法定代理人' }],
      [],
      { [name.原告]: '张三（法定代理人：周敏）', [name.被告]: '青屿建材有限公司' },
    ],
    [
      'or beside the one whom his role names',
      [plaintiff, defendant, { value: '王五', role: '被告' }, { value: '周敏', role: '王五之法定代理人' }],
      [],
      { [name.原告]: '张三', [name.被告]: '李四', 其他被告·身份和住所情况: '王五（法定代理人：周敏）' },
    ],
    ['a party alone files the form', [{ value: '张三' }], [], { [name.原告]: '张三' }],
    [
      'of two parties the role of one tells that of the other',
      [plaintiff, { value: '李四' }],
      [],
      { [name.原告]: '张三', [name.被告]: '李四' },
    ],
    ['without roles nobody is sure', [{ value: '李四' }, { value: '张三' }], [], {}],
    [
      'further defendants stand together',
      [plaintiff, defendant, { value: '王五', role: '被告' }, { value: '赵六', role: '被告' }],
      [],
      { [name.原告]: '张三', [name.被告]: '李四', 其他被告·身份和住所情况: '王五；赵六' },
    ],
    [
      'whoever has two roles, or was joined later, isn’t left out',
      [
        plaintiff,
        defendant,
        { value: '王五', role: '被告、担保人' },
        { value: '赵六', role: '被告兼担保人' },
        { value: '陈七', role: '追加被告' },
      ],
      [],
      { [name.原告]: '张三', [name.被告]: '李四', 其他被告·身份和住所情况: '王五；赵六；陈七' },
    ],
    ['a role that the form lacks has no place', [{ value: '张三', role: '上诉人' }], [], {}],
    [
      'without a roster the facts tell the party',
      [],
      [
        { field: '当事人', value: '张三' },
        { field: '身份证号', value: FIRST_ID },
      ],
      { [name.原告]: '张三', 原告·身份证号: FIRST_ID },
    ],
  ])('%s', (_why, subjects, facts, expected) => {
    const session = openCase(subjects, facts)
    expect(read(session)).toEqual(expected)
    expect(session.carried).toHaveLength(Object.keys(expected).length)
  })

  test('a corrected name makes no further party of the one that it replaces, another one of the case does', () => {
    const session = openCase([plaintiff, defendant, { value: '王五', role: '被告' }])
    const others = (typed: string) => {
      const values = { [keyOf(session, name.被告)]: typed }
      return read(formHandlers.updateFormValues(LOAN, values, session.folderId)).其他被告·身份和住所情况
    }
    expect([others('李思'), others('王五')]).toEqual(['王五', '李四'])
  })

  test('a case number fills the first place for one', () => {
    const number = '（2024）京0105民初1234号'
    expect(read(openCase([], [{ field: '案号', value: number }], '民事上诉状'))).toEqual({ 原审·原审案号: number })
  })
})

/** What waits for the lawyer's choice, by label. */
function readOffers({ schema, offers }: FormSession): Record<string, string[]> {
  return Object.fromEntries(schema.slots.flatMap(({ key, label }) => (offers[key] ? [[label, offers[key]]] : [])))
}

test('what has no sure place is offered beside the fields where it may belong', () => {
  const facts = [{ field: '身份证号', value: FIRST_ID }]
  const company = { value: '青屿建材有限公司', role: '原告' }
  expect(readOffers(openCase([plaintiff, defendant], facts))).toEqual({
    原告·身份证号: [FIRST_ID],
    被告·身份证号: [FIRST_ID],
  })
  expect(readOffers(openCase([company, defendant], facts))).toEqual({ 被告·身份证号: [FIRST_ID] })

  const opened = openCase([{ value: '张三' }, { value: '李四' }, { value: '证人甲', role: '证人' }])
  const [first, second] = ['原告·姓名（名称）', '被告·姓名（名称）']
  expect(readOffers(opened)).toEqual({ [first]: ['张三', '李四'], [second]: ['张三', '李四'] })
  const chosen = formHandlers.updateFormValues(LOAN, { [keyOf(opened, first)]: '李四' }, opened.folderId)
  expect(readOffers(chosen)).toEqual({ [second]: ['张三'] })
})

const counterclaim = { field: '争议焦点', value: '反诉的违约金是否过高' }

describe('whoever the lawyer acts for files the form', () => {
  const others = [defendant, { value: '王五', role: '第三人' }]
  const sued = { value: '李四', role: '被告（委托人）' }
  const [name, opponent] = ['答辩人·姓名（名称）', '对方当事人·身份和住所情况']
  test.each<[why: string, formId: string, FolderSubjectInput[], FolderFactInput[], Record<string, string>]>([
    ['the defendant answers', '民事答辩状', [plaintiff, sued], [], { [name]: '李四', [opponent]: '张三' }],
    [
      'and so does a plaintiff who is sued back',
      '民事答辩状',
      [{ value: '张三', role: '原告（委托人）' }, { value: '陈七', role: '原告' }, ...others],
      [],
      { [name]: '张三', [opponent]: '李四' },
    ],
    [
      'quick notes tell it too',
      '民事答辩状',
      [plaintiff, ...others],
      [{ field: '当事人角色', value: '原告（软件开发方）' }],
      { [name]: '张三', [opponent]: '李四' },
    ],
    [
      'else the only one who was sued',
      '民事答辩状',
      [plaintiff, ...others],
      [],
      { [name]: '李四', [opponent]: '张三' },
    ],
    ['unless there is a counterclaim', '民事答辩状', [plaintiff, ...others], [counterclaim], {}],
    [
      'a defendant may sue back',
      '民事起诉状（通用）',
      [plaintiff, sued, { value: '赵六', role: '被告' }],
      [],
      { '原告·姓名（名称）': '李四', '被告·姓名（名称）': '张三' },
    ],
    [
      'and appeal',
      '民事上诉状',
      [plaintiff, sued],
      [],
      { '上诉人·姓名（名称）': '李四', '被上诉人·姓名（名称）': '张三' },
    ],
  ])('%s', (_why, formId, subjects, facts, values) => {
    expect(read(openCase(subjects, facts, formId))).toEqual(values)
  })

  test('once the lawyer has said who answers, the opponent follows', () => {
    const opened = openCase([plaintiff, defendant], [counterclaim], '民事答辩状')
    expect(readOffers(opened)).toEqual({ [name]: ['张三', '李四'] })
    const chosen = formHandlers.updateFormValues('民事答辩状', { [keyOf(opened, name)]: '张三' }, opened.folderId)
    expect(read(chosen)).toEqual({ [name]: '张三', [opponent]: '李四' })
  })

  test('either side may sue against an award', () => {
    const [worker, company] = [
      { value: '张三', role: '申请人' },
      { value: '青屿建材有限公司', role: '被申请人' },
    ]
    const opened = openCase([worker, company], [], '民事起诉状（劳动争议）')
    const [suing, sued] = ['原告·姓名（名称）', '被告·姓名（名称）']
    expect(readOffers(opened)).toEqual({
      [suing]: [worker.value, company.value],
      [sued]: [worker.value, company.value],
    })
    const values = { [keyOf(opened, suing)]: company.value }
    const chosen = formHandlers.updateFormValues('民事起诉状（劳动争议）', values, opened.folderId)
    expect(read(chosen)).toEqual({ [suing]: company.value, [sued]: worker.value })
  })

  test('either side may appeal: the lawyer says who, and the others follow', () => {
    const opened = openCase([plaintiff, ...others, { value: '赵六', role: '被告' }], [], '民事上诉状')
    const appellant = keyOf(opened, '上诉人·姓名（名称）')
    expect(opened.offers[appellant]).toEqual(['张三', '李四', '王五', '赵六'])
    const chosen = formHandlers.updateFormValues('民事上诉状', { [appellant]: '李四' }, opened.folderId)
    expect(read(chosen)).toEqual({
      '上诉人·姓名（名称）': '李四',
      '被上诉人·姓名（名称）': '张三',
      原审其他当事人·身份和住所情况: '王五（原审第三人）；赵六（原审被告）',
    })
  })

  test('and so may either side enforce what it has won', () => {
    const opened = openCase([plaintiff, ...others], [], '强制执行申请书')
    const [creditor, debtor] = ['申请执行人·姓名（名称）', '被执行人·姓名（名称）']
    expect(read(opened)).toEqual({})
    const chosen = formHandlers.updateFormValues(
      '强制执行申请书',
      { [keyOf(opened, creditor)]: '李四' },
      opened.folderId,
    )
    expect(read(chosen)).toEqual({ [creditor]: '李四', [debtor]: '张三' })
  })
})

test('parties of an appeal and of an enforcement find their places', () => {
  const parties = [
    { value: '张三', role: '上诉人（原审被告）' },
    { value: '李四', role: '被上诉人' },
    { value: '王五', role: '上诉人' },
    { value: '赵六', role: '原审第三人' },
  ]
  expect(read(openCase(parties, [], '民事上诉状'))).toEqual({
    '上诉人·姓名（名称）': '张三',
    其他上诉人·身份和住所情况: '王五',
    '被上诉人·姓名（名称）': '李四',
    原审其他当事人·身份和住所情况: '赵六（原审第三人）',
  })
  const others = [
    { value: '陈七', role: '被上诉人（原审第三人）' },
    { value: '周八', role: '原审被告' },
  ]
  expect(read(openCase([...parties.slice(0, 2), ...others], [], '民事上诉状'))).toMatchObject({
    其他被上诉人·身份和住所情况: '陈七',
    原审其他当事人·身份和住所情况: '周八（原审被告）',
  })
  const debtors = [
    { value: '张三', role: '申请人' },
    { value: '李四', role: '被申请人' },
    { value: '王五', role: '被申请人' },
  ]
  expect(read(openCase(debtors, [], '强制执行申请书'))).toEqual({
    '申请执行人·姓名（名称）': '张三',
    '被执行人·姓名（名称）': '李四',
    其他被执行人·身份和住所情况: '王五',
  })
})

test('what the lawyer put into a form waits with its case, and goes with it', () => {
  const { folderId, ...opened } = openCase([plaintiff])
  const [claims, sum] = [keyOf(opened, '诉讼请求'), keyOf(opened, '本金·尚欠本金')]
  const kept = { values: { [claims]: '还款', [sum]: '5元' }, owners: { [sum]: '' } }
  const [typed, given] = [
    { fields: { [claims]: { value: '还款' } } },
    { fields: { [sum]: { value: '5元', owner: '' } } },
  ]
  // From two windows, of which neither knows what the other has changed.
  formHandlers.keepForm(LOAN, typed, folderId)
  formHandlers.keepForm(LOAN, given, folderId)
  expect(formHandlers.openFormSession(LOAN, folderId)).toMatchObject({ kept, values: kept.values })
  expect(read(formHandlers.openFormSession(LOAN, undefined))).toEqual({})
  formHandlers.keepForm(LOAN, { isCleared: true, fields: { [claims]: { value: '付息' } } }, folderId)
  expect(formHandlers.openFormSession(LOAN, folderId).kept).toEqual({ values: { [claims]: '付息' }, owners: {} })

  deleteFolder(db, folderId)
  formHandlers.keepForm(LOAN, typed, folderId)
  expect(db.prepare('SELECT COUNT(*) FROM kept_forms').pluck().get()).toBe(0)
  expect(formHandlers.updateFormValues(LOAN, kept.values, folderId)).toMatchObject({ isCaseGone: true })
})

test('what the user wrote or emptied stays, and an emptied place of the lawyer is filled again', () => {
  setPreferences({ lawyerProfile: { ...EMPTY_LAWYER_PROFILE, name: '王律', payeeName: '海堤律所' } })
  const opened = openCase([plaintiff])
  const agent = keyOf(opened, '委托诉讼代理人·姓名')
  const party = keyOf(opened, '原告·姓名（名称）')
  expect(opened.fixed).toEqual(['委托诉讼代理人·姓名'])
  const update = (values: FormValues) => formHandlers.updateFormValues(LOAN, values, opened.folderId)
  expect(update({ [agent]: '', [party]: '' })).toMatchObject({
    values: { [agent]: '王律', [party]: '' },
    carried: [],
    fixed: ['委托诉讼代理人·姓名'],
  })
  expect(update({ [agent]: '赵六', [party]: '王五' })).toMatchObject({ values: { [agent]: '赵六', [party]: '王五' } })
})

test('a form keeps its lawyer where the settings are lost or a colleague’s, and follows his own', () => {
  const agent = (profile: Partial<typeof EMPTY_LAWYER_PROFILE>, folderId: string) => {
    setPreferences({ lawyerProfile: { ...EMPTY_LAWYER_PROFILE, ...profile } })
    const { 委托诉讼代理人·姓名: name, 委托诉讼代理人·联系电话: phone } = read(
      formHandlers.openFormSession(LOAN, folderId),
    ) as Record<string, string>
    return [name, phone]
  }
  const own = { name: '王律', phone: '13700137000' }
  setPreferences({ lawyerProfile: { ...EMPTY_LAWYER_PROFILE, ...own } })
  const { folderId, ...opened } = openCase([plaintiff])
  formHandlers.keepForm(LOAN, { fields: {} }, folderId)
  expect(agent({}, folderId)).toEqual([undefined, undefined])
  agent(own, folderId)
  formHandlers.keepForm(LOAN, { fields: { [keyOf(opened, '诉讼请求')]: { value: '还款' } } }, folderId)
  expect(agent({}, folderId)).toEqual(['王律', '13700137000'])
  expect(agent({ name: '赵律', phone: '13600136000' }, folderId)).toEqual(['王律', '13700137000'])
  expect(agent({ name: '王律', phone: '13500135000' }, folderId)).toEqual(['王律', '13500135000'])
  expect(agent({ name: '王律' }, folderId)).toEqual(['王律', '13700137000'])
})

const complaint = `民事起诉状
原告：张三，男，1985年3月2日出生，公民身份号码${FIRST_ID}。
原告委托诉讼代理人：王律，联系电话13700137000。
被告：李四，男，1987年5月6日出生，公民身份号码${SECOND_ID}，联系电话13900139000。
诉讼请求：
1.判令被告偿还借款本金100000元及利息12000元；
2.判令被告承担律师费8000元。
事实与理由：
2023年1月10日，双方签订《借款合同》，约定借款金额120000元，应于2024年1月9日前还清。原告通过银行转账向被告交付120000元。2024年2月1日，被告归还本金20000元，此后本金100000元至今未还。`

const task = { signal: new AbortController().signal, push() {}, windowId: 1 }

test('an older complaint fills what is sure and leaves the agent alone', async () => {
  const file = path.join(folder, '起诉状.txt')
  fs.writeFileSync(file, complaint)
  const session = await formHandlers.extractFormFromDocument(task, LOAN, {}, undefined, file, 'local')
  const [, claims, reasons] = complaint.split(/诉讼请求：\n|\n事实与理由：\n/)
  expect(session && 'schema' in session && read(session)).toEqual({
    '原告·姓名（名称）': '张三',
    原告·性别: '男',
    '被告·姓名（名称）': '李四',
    被告·性别: '男',
    诉讼请求: claims,
    事实与理由: reasons,
    原告·出生日期: '1985-03-02',
    原告·身份证号: FIRST_ID,
    被告·出生日期: '1987-05-06',
    被告·身份证号: SECOND_ID,
    被告·联系电话: '13900139000',
    本金·尚欠本金: '100000元',
    利息·尚欠利息: '12000元',
    借款的交付·约定借款金额: '120000元',
    借款的交付·实际交付金额: '120000元',
    借款期限·约定还款日期: '2024-01-09',
  })
  expect(session).toMatchObject({ sourceText: complaint, sourceFilePath: file })

  const markdown = path.join(folder, '起诉状.md')
  const marked = complaint.replace(/^(?:民事起诉状|诉讼请求|事实与理由)/gm, '## $&').replace(/^[原被]告：/gm, '**$&**')
  fs.writeFileSync(markdown, marked)
  const asMarkdown = await formHandlers.extractFormFromDocument(task, LOAN, {}, undefined, markdown, 'local')
  expect(asMarkdown).toMatchObject({ sourceText: complaint })

  vi.spyOn(dialog, 'showOpenDialog').mockResolvedValue({ canceled: true, filePaths: [] })
  expect(await formHandlers.extractFormFromDocument(task, LOAN, {}, undefined, undefined, 'local')).toBeNull()
})

test('the broken lines of a paper in a text file are joined, and the messages of a chat stay apart', async () => {
  const file = path.join(folder, '材料.txt')
  const readText = async (text: string) => {
    fs.writeFileSync(file, text)
    const session = await formHandlers.extractFormFromDocument(task, LOAN, {}, undefined, file, 'local')
    return session && 'sourceText' in session ? session.sourceText : ''
  }
  const address = '被告：李四，男，住江苏省无锡市新吴区旺庄街道春潮'
  expect(await readText(`民事起诉状\n${address}\n园二区118号402室。`)).toContain(`${address}园二区`)
  const chat = '张三 10:21\n上次借你的8万块什么时候还给我呢\n李四 10:25\n下个月发了奖金先还你2万'
  expect(await readText(chat)).toBe(chat)
})

test('an older complaint tells which party of the case is the defendant, where it knows the plaintiff', async () => {
  const file = path.join(folder, '起诉状.txt')
  fs.writeFileSync(file, complaint)
  const others = [{ value: '王五' }, { value: '李四' }]
  const readDefendant = async (subjects: FolderSubjectInput[]) => {
    const { folderId } = openCase(subjects)
    const session = await formHandlers.extractFormFromDocument(task, LOAN, {}, folderId, file, 'local')
    const values = session && 'schema' in session ? read(session) : {}
    return [values['被告·姓名（名称）'], values.被告·联系电话]
  }
  expect(await readDefendant([plaintiff, ...others])).toEqual(['李四', '13900139000'])
  expect(await readDefendant([plaintiff, { value: '王五' }, { value: '赵六' }])).toEqual([undefined, undefined])
  expect(await readDefendant([{ value: '张三' }, ...others])).toEqual([undefined, undefined])
})

test('a judgment tells the same of the appellant whether he is chosen before it is read or after', async () => {
  const file = path.join(folder, '判决书.txt')
  const judgment = complaint.replace('民事起诉状', '民事判决书').replace(/诉讼请求：.*/s, '被告应偿还借款100000元。')
  fs.writeFileSync(file, judgment)
  const opened = openCase([plaintiff, defendant], [], '民事上诉状')
  const chosen = { [keyOf(opened, '上诉人·姓名（名称）')]: '李四' }
  const readFor = (values: FormValues) =>
    formHandlers.extractFormFromDocument(task, '民事上诉状', values, opened.folderId, file, 'local')
  const [before, after] = [await readFor({}), await readFor(chosen)]
  if (!before || !after || !('schema' in before && 'schema' in after)) throw new Error('The judgment was not read')
  expect(read(before)).not.toHaveProperty('上诉人·身份证号')
  expect(read(after)).toMatchObject({ 上诉人·身份证号: SECOND_ID, 上诉人·出生日期: '1987-05-06' })
  const filled = formHandlers.fillFormFromText('民事上诉状', chosen, before.sourceText, opened.folderId)
  expect(read(filled)).toEqual(read(after))
})

test('a paper names no opponent of whoever answers until the lawyer has said who does', async () => {
  const file = path.join(folder, '起诉状.txt')
  fs.writeFileSync(file, complaint)
  const readAnswer = async (role: string) => {
    const { folderId } = openCase([{ value: '张三', role }, defendant], [counterclaim], '民事答辩状')
    const session = await formHandlers.extractFormFromDocument(task, '民事答辩状', {}, folderId, file, 'local')
    const values = session && 'schema' in session ? read(session) : {}
    return [values['答辩人·姓名（名称）'], values.对方当事人·身份和住所情况]
  }
  expect(await readAnswer('原告')).toEqual([undefined, undefined])
  expect(await readAnswer('原告（委托人）')).toEqual(['张三', expect.stringContaining('李四，男')])
})

describe('an export', () => {
  const file = () => path.join(folder, '起诉状.docx')
  const fillRequired = (session: FormSession) =>
    Object.fromEntries(session.schema.slots.filter((slot) => slot.required).map(({ key }) => [key, '张三']))
  beforeEach(() => {
    vi.spyOn(dialog, 'showSaveDialog').mockImplementation(async () => ({ canceled: false, filePath: file() }))
  })

  test('waits for every required field before it asks for a place', async () => {
    const { schema } = openCase([])
    const [first, second, third] = missingSlots(schema, {})
    const message = `还有 4 项没过：${first?.label}、${second?.label}、${third?.label}等。这份文书没有导出。在表单里把黄标的那几项补齐再试。`
    expect(await formHandlers.exportFormDocx(LOAN, {}, undefined)).toEqual({ status: 'failed', message })
    expect(dialog.showSaveDialog).not.toHaveBeenCalled()
  })

  test('remembers the lawyer, and says only what was stored', async () => {
    const session = openCase([])
    const values = {
      ...fillRequired(session),
      [keyOf(session, '委托诉讼代理人·姓名')]: '王律',
      [keyOf(session, '委托诉讼代理人·单位')]: '海堤律所',
    }
    fs.mkdirSync(path.join(folder, 'preferences.json.tmp', 'in the way'), { recursive: true })
    vi.spyOn(console, 'error').mockImplementation(() => {})
    expect(await formHandlers.exportFormDocx(LOAN, values, undefined)).toEqual({ status: 'success', path: file() })

    fs.rmSync(path.join(folder, 'preferences.json.tmp'), { recursive: true, force: true })
    expect(await formHandlers.exportFormDocx(LOAN, values, undefined)).toMatchObject({ remembered: ['姓名', '律所'] })
    expect(lawyerProfile()).toMatchObject({ name: '王律', firm: '海堤律所', phone: '' })
    expect(await formHandlers.exportFormDocx(LOAN, values, undefined)).toEqual({ status: 'success', path: file() })
    expect(docxParagraphTexts(fs.readFileSync(file()))).toContain('单位：海堤律所')
  })

  test('that fails leaves the earlier file', async () => {
    fs.writeFileSync(file(), 'earlier')
    const values = fillRequired(openCase([]))
    vi.spyOn(formCatalogue, 'templatePathFor').mockReturnValueOnce(null)
    vi.spyOn(console, 'error').mockImplementation(() => {})
    const message = `文书模板「${LOAN}」的文件不在本机。重新安装Kestrane把它装上。`
    expect(await formHandlers.exportFormDocx(LOAN, values, undefined)).toEqual({ status: 'failed', message })
    expect(fs.readFileSync(file(), 'utf8')).toBe('earlier')
  })
})

test('all forms open, fill and export, and read in again each value stands where it was', async () => {
  const file = path.join(folder, 'a.docx')
  vi.spyOn(dialog, 'showSaveDialog').mockResolvedValue({ canceled: false, filePath: file })
  const forms = formHandlers.listFormTypes(undefined)
  expect(forms).not.toHaveLength(0)
  for (const { id } of forms) {
    const { schema } = formHandlers.openFormSession(id, undefined)
    let count = 10
    // They tell who is a man.
    const [identityNumbers, genders] = [
      [FIRST_ID, SECOND_ID],
      ['女', '男'],
    ]
    const makers: Partial<Record<FormSlot['type'], () => string>> = {
      date: () => `2024-03-${count++}`,
      amount: () => `${count++}000`,
      idCard: () => identityNumbers.shift() ?? '',
      phone: () => `138001380${count++}`,
      caseNumber: () => '（2024）京0105民初1234号',
    }
    const makeText = ({ key, label }: FormSlot) => (label.endsWith('性别') ? genders.shift() : undefined) ?? `值${key}`
    const makeValue = (slot: FormSlot) => slot.options?.[0] ?? makers[slot.type]?.() ?? makeText(slot)
    const values = Object.fromEntries(schema.slots.map((slot) => [slot.key, makeValue(slot)]))
    expect(formHandlers.updateFormValues(id, values, undefined).issues).toEqual([])
    expect(await formHandlers.exportFormDocx(id, values, undefined)).toMatchObject({ status: 'success' })
    const text = docxParagraphTexts(fs.readFileSync(file)).join('\n')
    const missing = schema.slots.filter(
      ({ key, type }) => /text|address/i.test(type) && !text.includes(String(values[key])),
    )
    expect(missing).toEqual([])

    const session = await formHandlers.extractFormFromDocument(task, id, {}, undefined, file, 'local')
    if (!session || !('found' in session)) throw new Error(`${id} could not be read`)
    const found = Object.keys(session.found)
    const read = found.map((key) => [key, String(session.values[key]).replace(/,|\.00元$/g, '')])
    expect(read).toEqual(found.map((key) => [key, values[key]]))
    const others = schema.slots.filter(({ key, type, asks }) => (makers[type] || !asks) && !found.includes(key))
    // The lawyer's own, where money goes, and the day of signing.
    const left = others.filter(({ label }) => !label.startsWith('收款账户')).map(({ label }) => label)
    expect(left).toEqual(['委托诉讼代理人·联系电话', expect.stringMatching(/^..日期$/)])

    // What was left empty stays so.
    const few = Object.fromEntries(
      schema.slots.flatMap(({ key, required, type }) =>
        required || type === 'longText' ? [[key, values[key] ?? '']] : [],
      ),
    )
    expect(await formHandlers.exportFormDocx(id, few, undefined)).toMatchObject({ status: 'success' })
    const sparse = await formHandlers.extractFormFromDocument(task, id, {}, undefined, file, 'local')
    const foundAgain = sparse && 'found' in sparse ? Object.keys(sparse.found) : []
    expect(foundAgain.filter((key) => few[key] === undefined)).toEqual([])
  }
})
