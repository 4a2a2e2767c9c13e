// Every kind of document becomes text, and every file that doesn't ends in a sentence that a lawyer understands.

import fs from 'node:fs'
import path from 'node:path'
import { strToU8, zipSync } from 'fflate'
import { expect, test } from 'vitest'
import { makeTestFolder } from '../base/testFolder'
import { documentToNoteDraft, extractDocument } from './extractDocument'
import { makeDocx, makeParagraph, makeTextPdf } from './testDocuments'

function write(name: string, content: string | Uint8Array): string {
  const filePath = path.join(makeTestFolder(), name)
  fs.writeFileSync(filePath, content)
  return filePath
}

const pdf = makeTextPdf([[[80, 700, '甲'.repeat(40)]]])
const emptyPdf = makeTextPdf([[[80, 700, '甲']]])
const utf16 = Buffer.from('\ufeff原告\n被告', 'utf16le')
/** One byte was lost: still UTF-8. */
const damaged = Buffer.concat([Buffer.from('原告'), Buffer.of(0xff), Buffer.from('被告')])
const gb18030 = Buffer.from([0xd4, 0xad, 0xb8, 0xe6, 0x0a, 0xb1, 0xbb, 0xb8, 0xe6])

const big5 = Buffer.from('a5bba4bda571bb50b651a4bda571a4a7b366b4daaaa7c4b3', 'hex')
const oldWord = fs.readFileSync(path.join(import.meta.dirname, 'testFiles/lease.doc'))

const documents = [
  { name: '合同.DOCX', content: makeDocx(makeParagraph('甲')), format: 'docx', paragraphs: ['甲'] },
  { name: '改名.doc', content: makeDocx(makeParagraph('甲')), format: 'doc', paragraphs: ['甲'] },
  { name: '判决书.PDF', content: pdf, format: 'pdf', paragraphs: ['甲'.repeat(40)] },
  {
    name: '起诉状.pages',
    content: zipSync({ 'preview-web.pdf': emptyPdf, 'a/QuickLook/Preview.pdf': pdf }),
    format: 'pages',
    paragraphs: ['甲'.repeat(40)],
  },
  {
    name: '笔记.markdown',
    content: '\ufeff# 起诉状\r\n\r\n 　正**文\t一** ~~二~~',
    format: 'markdown',
    paragraphs: ['# 起诉状', '正文 一'],
  },
  { name: '记事本.txt', content: utf16, format: 'txt', paragraphs: ['原告', '被告'] },
  { name: '旧电脑.txt', content: gb18030, format: 'txt', paragraphs: ['原告', '被告'] },
  { name: '短.txt', content: Buffer.from('b5e7bbb0', 'hex'), format: 'txt', paragraphs: ['电话'] },
  { name: '微信.txt', content: utf16.subarray(2), format: 'txt', paragraphs: ['原告', '被告'] },
  { name: '台北.txt', content: big5, format: 'txt', paragraphs: ['本公司與貴公司之貨款爭議'] },
  { name: '损坏.txt', content: damaged, format: 'txt', paragraphs: ['原告\ufffd被告'] },
]

test.each(documents)('$name is read', async ({ name, content, format, paragraphs }) => {
  expect(await extractDocument(write(name, content))).toEqual({ format, paragraphs })
})

test.each(['旧.doc', '改名.docx'])(
  'an old Word file keeps its quotes, its accepted changes and its numbers: %s',
  async (name) => {
    const { paragraphs } = await extractDocument(write(name, oldWord))
    expect(paragraphs).toEqual([
      '房屋租赁合同',
      '甲方：王秀兰',
      '所谓“押金”——即保证金两万元',
      '单价 58000',
      '电话：010-62881234',
    ])
  },
)

test('an old Word file has the numbers that Word sets itself, those of table rows too', async () => {
  const numbered = fs.readFileSync(path.join(import.meta.dirname, 'testFiles/numbered.doc'))
  expect((await extractDocument(write('合同.doc', numbered))).paragraphs).toEqual([
    '工业品买卖合同',
    '第一章 标的',
    '（一）伺服驱动器',
    '（二）控制器',
    '第二章 价款',
    '（一）定金',
    '附注',
    '1. 甲方义务',
    '1.1 交货',
    '1.2 安装',
    '① 培训',
    '7. 续编',
    '（二） 送货单',
    '（三） 对账单',
    '甲方（盖章）：',
  ])
})

const hexOf = (text: string) => Buffer.from(text, 'utf16le').toString('hex')
const replaceHex = (from: string, to: string, file = oldWord) =>
  Buffer.from(file.toString('hex').replace(from, to), 'hex')
const head = ['房屋租赁合同', '甲方：王秀兰', '所谓“押金”——即保证金两万元']

test.each([
  {
    why: 'words set wider by 5.25 points are not taken for deleted ones',
    // In the format of 两万元, in place of who has inserted it.
    content: replaceHex('0108010448010005680008c127', '0108014088690005680008c127'),
    paragraphs: [...head, '单价 58000', '电话：010-62881234'],
  },
  {
    why: 'a hyphen that shows only at the end of a line is none',
    content: replaceHex(hexOf('价'), '1f00'),
    paragraphs: [...head, '单 58000', '电话：010-62881234'],
  },
  {
    why: 'a tick of a symbol font is no bracket',
    content: replaceHex('05680008c127', '096a0000fef0', replaceHex(hexOf('两万元'), hexOf('(万元'))),
    paragraphs: ['房屋租赁合同', '甲方：王秀兰', '所谓“押金”——即保证金☑万元', '单价 58000', '电话：010-62881234'],
  },
  {
    why: 'a raised figure is no part of a sum',
    content: replaceHex('05680008c127', '482a01350801', replaceHex(hexOf('两万元'), hexOf('1万元'))),
    paragraphs: ['房屋租赁合同', '甲方：王秀兰', '所谓“押金”——即保证金¹万元', '单价 58000', '电话：010-62881234'],
  },
  {
    why: 'a tick that a field draws into its box is one',
    content: replaceHex(hexOf('房屋租赁合同\r甲方：王秀兰\r'), hexOf('\u0013eq\\o\\ac(□,√)\u0015')),
    paragraphs: ['☑所谓“押金”——即保证金两万元', '单价 58000', '电话：010-62881234'],
  },
  {
    why: 'what is struck out is marked',
    content: replaceHex('05680008c127', '370801350801'),
    paragraphs: [
      '房屋租赁合同',
      '甲方：王秀兰',
      '所谓“押金”——即保证金（已划去：两万元）',
      '单价 58000',
      '电话：010-62881234',
    ],
  },
  {
    why: 'footnotes follow the text',
    // The lengths of the body and of its footnotes: the last 16 characters are one.
    content: replaceHex('00000000000000003b00000000000000', '00000000000000002b00000010000000'),
    paragraphs: [...head, '单价 58000', '电话：010-62881234'],
  },
  {
    why: 'comments are named, and not read',
    content: replaceHex('3b00000000000000000000000000000000000000', '2b00000000000000000000000000000010000000'),
    paragraphs: [...head, '单价 58000', '（文档里有批注，批注的内容不在这里。）'],
  },
])('in an old Word file $why', async ({ content, paragraphs }) => {
  expect(content).not.toEqual(oldWord)
  expect((await extractDocument(write('旧.doc', content), { allowOcr: true })).paragraphs).toEqual(paragraphs)
})

test('a spreadsheet that was saved as text marks its empty cells, tabs between words are none', async () => {
  const rows = ['期次\t应付\t已付\t欠付', '一\t5000\t5000\t', '二\t5000\t\t"5,000.00"', '合计\t\t5000']
  const file = write('台账.txt', Buffer.from(rows.join('\r\n')))
  const [, first, second, third] = (await extractDocument(file, { allowOcr: true })).paragraphs
  expect([first, second, third]).toEqual(['一 5000 5000', '二 5000 — "5,000.00"', '合计 5000'])
})

test('an old Word file whose sectors follow each other in a circle ends no program', async () => {
  const damaged = Buffer.from(oldWord)
  const [table, first] = [512 * (damaged.readInt32LE(76) + 1), damaged.readInt32LE(48)]
  const second = damaged.readInt32LE(table + 4 * first)
  damaged.writeInt32LE(first, table + 4 * second)
  expect((await extractDocument(write('坏.doc', damaged))).paragraphs[0]).toBe('房屋租赁合同')
})

test('the rows of a wide table in an old Word file end, and an empty cell before a number is marked', async () => {
  const old = write('台账.doc', fs.readFileSync(path.join(import.meta.dirname, 'testFiles/wideTable.doc')))
  const read = async (allowOcr: boolean, keepBreaks = false) =>
    (await extractDocument(old, { allowOcr, keepBreaks })).paragraphs
  const head = '期次 经办 数量 应付 已付 欠付 备注'
  expect(await read(true)).toEqual([head, '一 王姐 2 5000 5000 结清', '二 3 5000 — 5000', '交付地点：常熟'])
  expect(await read(false)).toEqual([head, '一 王姐 2 5000 5000 结清', '二 3 5000 5000', '交付地点：常熟'])
  // A contract's words may go into its revised version.
  expect(await read(true, true)).not.toContain('二 3 5000 — 5000')
})

test('what is struck out goes into no form and no law', async () => {
  const struck = '<w:r><w:rPr><w:strike/></w:rPr><w:t>50000</w:t></w:r>'
  const file = write('诉状.docx', makeDocx(`<w:p>${struck}<w:r><w:t>80000元</w:t></w:r></w:p>`))
  const old = write('旧.doc', replaceHex('05680008c127', '370801350801'))
  for (const options of [{}, { allowOcr: true, withoutRemarks: true }]) {
    expect((await extractDocument(file, options)).paragraphs).toEqual(['80000元'])
    expect((await extractDocument(old, options)).paragraphs[2]).toBe('所谓“押金”——即保证金')
  }
})

test('scanned pages among typed ones are named, unless a law is read or a form filled', async () => {
  const file = write('卷宗.pdf', makeTextPdf([[[80, 700, '甲'.repeat(40)]], [], [[80, 700, '乙。']], []]))
  const typed = ['甲'.repeat(40), '乙。']
  expect((await extractDocument(file)).paragraphs).toEqual(typed)
  expect((await extractDocument(file, { allowOcr: true, withoutRemarks: true })).paragraphs).toEqual(typed)
  expect((await extractDocument(file, { allowOcr: true })).paragraphs).toEqual([
    ...typed,
    '（第 2、4 页没有读出文字。页上如有内容，不在这里。）',
  ])
})

test('scans that were pasted into a Word file are named, a seal and a deleted one are not', async () => {
  const drawing = (edge: number) =>
    `<w:drawing><wp:extent cx="5400000" cy="${edge}"/><a:graphic><a:blip r:embed="a"/></a:graphic></w:drawing>`
  const table = '<v:shape style="width:415.2pt;height:210pt"><v:imagedata r:id="b"/></v:shape>'
  const flatTable = '<v:shape style="width:415.2pt;height:62pt"><v:imagedata r:id="c"/></v:shape>'
  const fallback = `<mc:Fallback>${table}</mc:Fallback>`
  const chart = drawing(7_000_000).replace('a:blip', 'dgm:relIds')
  const seal = drawing(1_500_000).replace('5400000', '1500000')
  const body = `${drawing(7_000_000)}${seal}<w:del>${drawing(7_000_000)}</w:del>${fallback}<w:object>${table}</w:object>${flatTable}${chart}`
  const file = write('证据.docx', makeDocx(`${makeParagraph('证据一')}<w:p><w:r>${body}</w:r></w:p>`))
  expect((await extractDocument(file, { allowOcr: true })).paragraphs).toEqual([
    '证据一',
    '（文档里有 4 张图片，图上的内容不在这里。）',
  ])
  expect((await extractDocument(file)).paragraphs).toEqual(['证据一'])
  // One in its text, one beside it, and a seal of either kind.
  const old = write('证据.doc', fs.readFileSync(path.join(import.meta.dirname, 'testFiles/pictures.doc')))
  expect((await extractDocument(old, { allowOcr: true })).paragraphs).toEqual([
    '证据一',
    '证据二',
    '（文档里有 2 张图片，图上的内容不在这里。）',
  ])
})

test('the comments in a Word file are named, since nothing of them is read', async () => {
  const content = makeDocx(makeParagraph('付款期限九十日'), {
    'word/_rels/document.xml.rels':
      '<Relationships><Relationship Type="x/comments" Target="comments.xml"/></Relationships>',
    'word/comments.xml': `<w:comments><w:comment w:id="0">${makeParagraph('最多六十日')}</w:comment></w:comments>`,
  })
  const file = write('批注.docx', content)
  const remark = '（文档里有批注，批注的内容不在这里。）'
  expect((await extractDocument(file, { allowOcr: true })).paragraphs).toEqual(['付款期限九十日', remark])
  expect((await extractDocument(file)).paragraphs).toEqual(['付款期限九十日'])
})

/** The same file with the flag of one that asks for a password. */
const lockedDoc = Buffer.from(oldWord)
lockedDoc.writeUInt8(1, lockedDoc.indexOf(Buffer.from([0xec, 0xa5])) + 11)
const lockedDocx = Buffer.concat([oldWord.subarray(0, 512), Buffer.from('EncryptedPackage', 'utf16le')])
const lockedWord = '这份 Word 文件要输密码才能打开，没有读入。请先用密码打开，另存为不带密码的文件再试。'

const unreadable = (format: string) =>
  `没能读开这份 ${format} 文件，它可能已损坏或并不是真的 ${format}。其他文件不受影响，换一份原件再试。`
const noTextLayer = '该 PDF 没有可提取的文字层（可能是扫描版），请提供文字版 PDF 或 Word 文档'
const noText = '这份文档里没读到文字，可能是扫描件；没有内容被导入。换文字版文档，或先做文字识别再试。'

const failures = [
  { name: '扫描.png', content: 'x', message: '不支持的文件格式，请使用 docx、doc、pdf、pages、md 或 txt 文件' },
  { name: '网页.doc', content: '<html>判决书</html>', message: unreadable('doc') },
  { name: '网页.docx', content: '<html>判决书</html>', message: unreadable('docx') },
  { name: '加密.doc', content: lockedDoc, message: lockedWord },
  { name: '加密.docx', content: lockedDocx, message: lockedWord },
  { name: '断.pdf', content: pdf.subarray(0, 200), message: unreadable('pdf') },
  { name: '空.pdf', content: emptyPdf, message: noTextLayer },
  { name: '空.pages', content: zipSync({ 'preview.pdf': emptyPdf }), message: noTextLayer },
  {
    name: '新.pages',
    content: zipSync({ 'preview.jpg': strToU8('x') }),
    message: '该 Pages 文档不包含可解析的预览内容，请在 Pages 中导出为 PDF 或 Word 后再导入',
  },
  { name: '空.docx', content: makeDocx('<w:p/>'), message: noText },
  { name: '残.docx', content: zipSync({ 'a.xml': strToU8('x') }), message: '无法读取 Word 文档内容，文件可能已损坏' },
  { name: '空.txt', content: ' \n　', message: '这份文件是空的，没有内容被导入。' },
  { name: '日志.txt', content: 'a'.repeat(2_000_001), message: '这份文档超过 200 万字，没有读入。请拆成几份再试。' },
]

test.each(failures)('$name ends in a sentence', async ({ name, content, message }) => {
  await expect(extractDocument(write(name, content))).rejects.toThrow(message)
})

test('a missing file is not called damaged', async () => {
  await expect(extractDocument('/没有/合同.docx')).rejects.toThrow('这个文件不在原来的位置了')
})

test('a short first paragraph makes the title of a note, else the file name does', async () => {
  const title = '一'.repeat(50)
  expect(await documentToNoteDraft(write('a.txt', `${title}\n二\n三`))).toEqual({ title, content: '二\n\n三' })
  const long = `${title}一`
  expect(await documentToNoteDraft(write('卷宗.一.txt', `${long}\n二`))).toEqual({
    title: '卷宗.一',
    content: `${long}\n\n二`,
  })
  expect(await documentToNoteDraft(write('a.txt', '一'))).toEqual({ title: 'a', content: '一' })
  expect(await documentToNoteDraft(write('a.md', '# 会议纪要\n\n- **甲**\n- 乙'))).toEqual({
    title: '会议纪要',
    content: '- **甲**\n- 乙',
  })
  expect(await documentToNoteDraft(write('案情.md', '---\ntags: 侵权\n---'))).toMatchObject({ title: '案情' })
})

test('the points of a Markdown file keep their numbers in a note', async () => {
  const file = '请求\n1. 事实\n   积水未清理。\n2. 赔偿\n\t1. 医疗费\n\n\t2. 误工费\n3. 诉讼费\n\n   - 说明\n   - 收据'
  const { content } = await documentToNoteDraft(write('a.md', file))
  expect(content).toBe('1. 事实\n积水未清理。\n2. 赔偿\n    1. 医疗费\n    2. 误工费\n3. 诉讼费\n   - 说明\n   - 收据')
})
