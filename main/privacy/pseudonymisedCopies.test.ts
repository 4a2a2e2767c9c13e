import { expect, test, vi } from 'vitest'
import type { FolderExportData, NotesExportItem } from '../../shared/documents/exportData'
import type { Folder } from '../../shared/folders/folders'
import type { CaseReference, WholeNote } from '../../shared/notes/notes'
import type { ReviewReport } from '../../shared/review/report'
import { approveEgress } from './egressApprover'
import type { MaskRules, MaskTerm } from './maskTerms'
import { anonymizeFolderExport, anonymizeNotesExport, anonymizeReviewReport, approveCopy } from './pseudonymisedCopies'

vi.mock('./egressApprover', () => ({ approveEgress: vi.fn() }))

const CLIENT = '北京鼎川机电有限公司'
const CARD = '11010519491231002X'

const rules: MaskRules = {
  force: [
    { value: CLIENT, kind: 'company', ordinal: 0 },
    { value: '王海涛', kind: 'person' },
  ],
  redact: ['北极星'],
  isStatuteVocabulary: () => false,
}

const note: Partial<WholeNote> = {
  title: '王海涛来电',
  content: `证人：李明，${CARD}，北极星。![图](kestrane-att://3f1d0000-0000-4000-8000-a13812345678)`,
  contentRich: '王海涛',
  anchorText: '王海涛一条',
  tags: [CLIENT, '重要'],
}
const reference: Partial<CaseReference> = {
  title: '王海涛案',
  summary: '鼎川机电败诉',
  relevance: '李明',
  quote: '李明',
  tags: ['王海涛'],
  caseNumber: '（2023）王海涛1号',
  court: '王海涛法院',
}
const item = {
  note,
  linkedArticles: [{ lawTitle: '王海涛法', displayNumber: '第一条', path: [], status: 'effective' }],
  caseReferences: [reference],
} as unknown as NotesExportItem

test('a copy of notes names nobody, cites every source as it is, and leaves the notes themselves alone', () => {
  const before = structuredClone(item)
  expect(anonymizeNotesExport([item], rules).data).toEqual([
    {
      note: {
        ...note,
        title: '王某甲来电',
        content: '证人：李某甲，【身份证1】，【已隐去1】。［图片未收入化名版：图］',
        contentRich: null,
        tags: ['甲公司', '重要'],
      },
      linkedArticles: item.linkedArticles,
      caseReferences: [
        {
          ...reference,
          title: '王某甲案',
          summary: '甲公司败诉',
          relevance: '李某甲',
          quote: '李某甲',
          tags: ['王某甲'],
        },
      ],
    },
  ])
  expect(item).toEqual(before)
})

test('a copy of a folder says that it is one, and its articles are the official text', () => {
  const data = {
    folder: { name: `王海涛诉${CLIENT}`, description: `当事人${CARD}` } as Folder,
    articles: [{ lawTitle: '民法典', displayNumber: '第一条', status: 'effective', text: '王海涛' }],
    notes: [item],
  } satisfies FolderExportData
  const { data: copy } = anonymizeFolderExport(data, rules)
  expect(copy.folder).toEqual({
    name: '王某甲诉甲公司',
    description: '当事人【身份证1】（本件为化名版：已识别的当事人均已化名，证件号等标识符已替换）',
  })
  expect(copy.articles).toBe(data.articles)
  expect(copy.notes[0]?.note.content).toContain('【身份证1】')
  expect(
    anonymizeFolderExport({ ...data, folder: { ...data.folder, description: '' } }, rules).data.folder.description,
  ).toBe('本件为化名版：已识别的当事人均已化名，证件号等标识符已替换')
})

test('a copy of a review names nobody in any text', () => {
  const finding = {
    id: 'finding',
    clauseHeading: '鼎川机电的义务',
    title: CLIENT,
    analysis: '证人：李明',
    originalText: CARD,
    suggestedText: '王海涛',
    userState: 'edited',
  }
  const report = {
    fileName: '鼎川机电采购合同.docx',
    stanceLabel: CLIENT,
    summary: '王海涛',
    findings: [{ ...finding, aiOriginal: { title: CLIENT, analysis: '王海涛', suggestedText: '' } }, finding],
    clauses: [{ index: 0, heading: CLIENT, text: '王海涛' }],
    parties: [{ role: '甲方', name: CLIENT }],
    maskSummary: CLIENT,
    model: 'model',
    filePath: '/王海涛/采购合同.docx',
  } as unknown as ReviewReport
  const masked = {
    ...finding,
    clauseHeading: '甲公司的义务',
    title: '甲公司',
    analysis: '证人：李某甲',
    originalText: '【身份证1】',
    suggestedText: '王某甲',
  }
  expect(anonymizeReviewReport(report, [CLIENT, '王海涛', ''], rules).data).toEqual({
    fileName: '甲公司采购合同.docx',
    stanceLabel: '甲公司',
    summary: '王某甲（本件为匿名版：已识别的当事人均已按裁判文书风格化名，证件号等标识符已替换）',
    findings: [{ ...masked, aiOriginal: { title: '甲公司', analysis: '王某甲', suggestedText: '' } }, masked],
    clauses: [{ index: 0, heading: '甲公司', text: '王某甲' }],
    model: 'model',
  })
})

test('one company has one pseudonym in title and text, and a number is hidden before its word comes', () => {
  const report = {
    fileName: '采购合同.docx',
    summary: '',
    findings: [],
    clauses: [
      { heading: '青禾科技的义务', text: '青禾公司应当付款；北京青禾逾期的，凭E12345678领取' },
      { heading: '附件', text: '护照号：E12345678' },
    ],
  } as unknown as ReviewReport
  const { data: copy } = anonymizeReviewReport(report, ['北京青禾科技有限公司'], rules)
  expect(copy.clauses).toEqual([
    { heading: '甲公司的义务', text: '甲公司应当付款；甲公司逾期的，凭【证件号1】领取' },
    { heading: '附件', text: '护照号：【证件号1】' },
  ])
})

test('a name or a number of which only a part is bold, coloured or underlined is hidden too', () => {
  const content = [
    '- **原告北京鼎川**机电有限公司，王<c red>海</c>涛的手机138<u>0013</u>8000',
    '1. 证人：张**丽华**，身份证11010519<u></u>**491231**<u></u>002X，**重要**',
    '3*4元，\\*注\\*',
  ]
  const formatted = { ...item, note: { ...note, content: content.join('\n') } } as unknown as NotesExportItem
  expect(anonymizeNotesExport([formatted], rules).data[0]?.note.content.split('\n')).toEqual([
    '- **原告甲公司**，王某甲的手机【手机号1】',
    '1. 证人：张某甲，身份证【身份证1】，**重要**',
    content[2],
  ])
})

test('each text keeps its place, also beside one from a file with paragraph signs of its own', () => {
  const titles = ['王海涛', '', '\n\u2029\n李明', '鼎川机电']
  const items = titles.map((title) => ({ ...item, note: { ...note, title } })) as unknown as NotesExportItem[]
  const copy = anonymizeNotesExport(items, rules).data
  expect(copy.map(({ note }) => note.title)).toEqual(['王某甲', '', '\n\u2029\n李某甲', '甲公司'])
  expect(copy.map(({ note }) => note.tags[1])).toEqual(titles.map(() => '重要'))
})

test('a copy that may still name somebody is shown, and made anew once the user has named it', async () => {
  const unsure = { ...item, note: { ...note, title: '国庆放假见面' } } as unknown as NotesExportItem
  const shown: string[][] = []
  vi.mocked(approveEgress).mockImplementation(async ({ risks }) => {
    shown.push(risks.map(({ text }) => text))
    return risks.length > 0 ? 'rework' : 'send'
  })
  const force: MaskTerm[] = [...rules.force, { value: '冯国庆', kind: 'person' }]
  const copy = await approveCopy(() => {
    const made = anonymizeNotesExport([unsure], { ...rules, force: [...force] })
    force.push({ value: '国庆', kind: 'person', isAlwaysName: true })
    return made
  })
  expect(shown).toEqual([['国庆'], []])
  expect(copy?.[0]?.note.title).toBe('冯某甲放假见面')
})
