import { strFromU8, unzipSync } from 'fflate'
import { expect, test } from 'vitest'
import { fitToPage, folderToDocxBuffer, lawToDocxBuffer, notesToDocxBuffer } from './exportWord'
import { caseReference, exportedFolder, exportedLaw, makeLaw, makeNoteItem, png } from './testExports'

/** Each paragraph as its style and what it shows: text, page breaks, and images by their size in pixels. */
async function readParagraphs(file: Promise<Buffer>): Promise<string[]> {
  const xml = strFromU8(unzipSync(await file)['word/document.xml'] ?? new Uint8Array())
  return [...xml.matchAll(/<w:p>(.*?)<\/w:p>/gs)].map(([, paragraph = '']) => {
    const [, style] = /<w:pStyle w:val="(\w+)"/.exec(paragraph) ?? []
    const text = paragraph
      .replace(/<w:cr\/>/g, '⏎')
      .replace(/<w:br w:type="page"\/>/g, '[page]')
      .replace(/<wp:extent cx="(\d+)" cy="(\d+)"\/>/g, (_, width, height) => `[${width / 9525}x${height / 9525}]`)
      .replace(/<[^>]+>/g, '')
    return style ? `${style}: ${text}` : text
  })
}

test('a law has its title, its data and its articles paragraph by paragraph', async () => {
  expect(await readParagraphs(lawToDocxBuffer(exportedLaw))).toEqual([
    'Title: 租赁条例',
    '地方性法规 · 自 2024-03-01 起施行',
    'Heading1: 第一章　总则',
    '第一条　第一款。',
    '（一）&lt;甲&gt; &amp; &quot;乙&quot;；',
    'Heading4: 附件',
    '第二条　',
  ])
  // Word opens no file that holds such a character.
  const law = makeLaw({ title: '办\ufffe法' })
  expect(await readParagraphs(lawToDocxBuffer({ law, items: [] }))).toEqual(['Title: 办法'])
})

test('a note shows what it refers to before its text, and the next one begins on a new page', async () => {
  const note = makeNoteItem(
    { title: '租金', tags: ['租赁', '解除'], anchorText: '甲\n乙', content: '**一**\n\n- 二' },
    {
      linkedArticles: [{ lawTitle: '民法典', displayNumber: '第七百二十二条', path: [], status: 'effective' }],
      caseReferences: [caseReference],
    },
  )
  expect(await readParagraphs(notesToDocxBuffer([note, makeNoteItem({ content: '三' })]))).toEqual([
    'Heading1: 租金',
    '#租赁 #解除 · 更新于 2024-03-05',
    '关联法条：民法典 第七百二十二条',
    '关联案例（1）',
    '租金案｜（2023）京02民终1号',
    '北京二中院 · 2023-08-15',
    '关联点：催告期限',
    '要旨：先催告。',
    'https://example.com/1',
    '',
    '甲⏎乙',
    '一',
    '',
    '• 二',
    '[page]',
    'Heading1: 未命名笔记',
    '更新于 2024-03-05',
    '三',
  ])
})

test('repealed law is marked wherever it is named', async () => {
  const repealed = { lawTitle: '合同法', displayNumber: '第一百零七条', path: [], text: '', status: 'repealed' }
  const note = makeNoteItem({}, { linkedArticles: [repealed] })
  const folder = { ...exportedFolder, articles: [repealed], notes: [] }
  expect(await readParagraphs(lawToDocxBuffer({ law: makeLaw({ status: 'repealed' }), items: [] }))).toContain('已废止')
  expect(await readParagraphs(notesToDocxBuffer([note]))).toContain('关联法条：合同法 第一百零七条（已废止）')
  expect(await readParagraphs(folderToDocxBuffer(folder))).toContain('《合同法》第一百零七条（已废止）')
})

test('points below points stand deeper, a bold line stays with its text, and each page has its number', async () => {
  const files = unzipSync(await notesToDocxBuffer([makeNoteItem({ content: '**一、步骤**\n- 甲\n  - 乙\n    - 丙' })]))
  const document = strFromU8(files['word/document.xml'] ?? new Uint8Array())
  expect(Array.from(document.matchAll(/w:ind w:left="(\d+)"/g), ([, left]) => Number(left))).toEqual([240, 660, 1080])
  expect(document).toMatch(/<w:keepNext\/>(?:(?!<w:p>).)*一、步骤/)
  expect(strFromU8(files['word/footer1.xml'] ?? new Uint8Array())).toContain('PAGE')
})

test('clauses parted by empty lines keep their numbers', async () => {
  const content = '1. 甲\n\n2. 乙\n3. 丙'
  const paragraphs = await readParagraphs(notesToDocxBuffer([makeNoteItem({ content })]))
  expect(paragraphs.slice(2)).toEqual(['1. 甲', '', '2. 乙', '3. 丙'])
})

test('an image fits the page, and one that is gone leaves its description', async () => {
  const content = '![收据](kestrane-att://a)\n![](kestrane-att://a)\n![旧图](kestrane-att://b)\n![](kestrane-att://b)'
  const resolveImage = (id: string) => (id === 'a' ? { data: png, mime: 'image/png', width: 1200, height: 800 } : null)
  const paragraphs = await readParagraphs(notesToDocxBuffer([makeNoteItem({ content })], resolveImage))
  expect(paragraphs.slice(2)).toEqual(['[600x400]', '收据', '[600x400]', '［图片：旧图］', '［图片］'])
  expect(fitToPage(500, 300)).toEqual({ width: 500, height: 300 })
  expect(fitToPage(720, 1600)).toEqual({ width: 387, height: 860 })
})

test('a folder has a part for its articles and one for its notes, if there are any', async () => {
  expect(await readParagraphs(folderToDocxBuffer(exportedFolder))).toEqual([
    'Title: 租赁案',
    '二审',
    'Heading1: 一、相关法条',
    '《民法典》第七百二十二条',
    '第一款。',
    '第二款。',
    'Heading1: 二、研究笔记',
    'Heading2: 租金',
    '关联法条：民法典 第七百二十二条',
    '一',
  ])
  expect(await readParagraphs(folderToDocxBuffer({ ...exportedFolder, articles: [], notes: [] }))).toHaveLength(2)
})
