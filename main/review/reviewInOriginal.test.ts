// The lawyer gets the firm's own contract back: nothing but the reviewed words may differ.

import fs from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'
import type { ReviewFinding, ReviewReport } from '../../shared/review/report'
import { makeTestFolder } from '../base/testFolder'
import { extractDocxParagraphs } from '../documents/docxText'
import { makeDocx } from '../documents/testDocuments'
import { parseContractParagraphs } from './parseContract'
import { type OriginalFormat, reviewInOriginal } from './reviewInOriginal'
import { makeFinding, readPart } from './testReviews'

const run = (text: string, format = '') => `<w:r>${format}<w:t>${text}</w:t></w:r>`
const paragraph = (...content: string[]) => `<w:p>${content.join('')}</w:p>`
const row = (...cells: string[]) => `<w:tr>${cells.map((cell) => `<w:tc>${cell}</w:tc>`).join('')}</w:tr>`
const title = paragraph(run('租赁合同'))

function writeContract(body: string, parts?: Record<string, string>): string {
  const filePath = path.join(makeTestFolder(), '租赁合同.docx')
  fs.writeFileSync(filePath, makeDocx(body, { '[Content_Types].xml': '<Types/>', ...parts }))
  return filePath
}

function review(filePath: string, changes: Partial<ReviewFinding>, format: OriginalFormat = 'annotated') {
  const { clauses } = parseContractParagraphs(extractDocxParagraphs(filePath, true), { hasParagraphs: true })
  const findings = [makeFinding({ clauseIndex: 0, ...changes })]
  const report = { filePath, fileName: '租赁合同.docx', reviewedAt: '2026-03-01', clauses, findings }
  return reviewInOriginal(report as ReviewReport, format)
}

const bold = '<w:rPr><w:b/></w:rPr>'
const field = (kind: string) => `<w:r><w:fldChar w:fldCharType="${kind}"/></w:r>`
const numbering = {
  'word/_rels/document.xml.rels':
    '<Relationships><Relationship Id="r1" Type="x/numbering" Target="numbering.xml"/></Relationships>',
  'word/numbering.xml':
    '<w:numbering><w:abstractNum w:abstractNumId="1"><w:lvl w:ilvl="0"><w:numFmt w:val="decimal"/><w:lvlText w:val="%1、"/></w:lvl></w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="1"/></w:num></w:numbering>',
}

const placed = [
  {
    why: 'a change in a table leaves the empty cells beside it',
    body: `<w:tbl>${row(paragraph(run('第三期')), '<w:p/>', paragraph(run('5', bold), run('000元')))}</w:tbl>`,
    finding: { originalText: '第三期\n5000元', suggestedText: '第三期 6000元' },
    paragraphs: ['‹第三期', '[-5-][-000元-][+6000元+]›'],
  },
  {
    why: 'what somebody else has inserted stays his, and so does his comment',
    body: paragraph(
      '<w:commentRangeStart w:id="0"/>',
      '<w:ins w:id="1" w:author="乙">',
      run('逾期九十日'),
      '</w:ins>',
      '<w:commentRangeEnd w:id="0"/>',
    ),
    finding: { originalText: '九十', suggestedText: '三十' },
    paragraphs: ['‹[+逾期+]‹[+[-九十-]+][+三十+]›[+日+]›'],
  },
  {
    why: 'a number that Word sets stays out of the change',
    body: paragraph('<w:pPr><w:numPr><w:numId w:val="1"/></w:numPr></w:pPr>', run('押金不退')),
    finding: { originalText: '1、押金不退', suggestedText: '1、 押金应退' },
    paragraphs: ['‹[-押金不退-][+押金应退+]›'],
  },
  {
    why: 'what the wording leaves as it was keeps its format, and a number changes as a whole',
    body: paragraph(run('乙方应当向', bold), run('甲方'), run('支付押金3000元，逾期不付的解除合同。', bold)),
    finding: {
      originalText: '乙方应当向甲方支付押金3000元，逾期不付的解除合同',
      suggestedText: '乙方应当向甲方支付押金5000元，逾期不付的解除合同并赔偿损失',
    },
    paragraphs: ['‹乙方应当向甲方支付押金[-3000-][+5000+]元，逾期不付的解除合同[+并赔偿损失+]›。'],
  },
  {
    why: 'a decimal isn’t parted',
    body: paragraph(run('根据考核结果发放，系数0–1.2')),
    finding: { originalText: '根据考核结果发放，系数0–1.2', suggestedText: '根据考核结果发放，系数0.8–1.2' },
    paragraphs: ['‹根据考核结果发放，系数[-0–1.2-][+0.8–1.2+]›'],
  },
  {
    why: 'of two columns one changes',
    body: paragraph(run('需方：青屿公司'), '<w:r><w:tab/></w:r>', run('签订地点：青屿市城南区')),
    finding: {
      originalText: '需方：青屿公司 签订地点：青屿市城南区',
      suggestedText: '需方：青屿集团 签订地点：青屿市城南区',
    },
    paragraphs: ['‹[-需方：青屿公司-][+需方：青屿集团+]签订地点：青屿市城南区›'],
  },
  {
    why: 'words that are to go leave with their comma',
    body: paragraph(run('押金不退，另付违约金。')),
    finding: { originalText: '另付违约金', suggestedText: '删除该约定' },
    paragraphs: ['押金不退‹[-，另付违约金-]›。'],
  },
  {
    why: 'a clause that goes leaves its number, and says so',
    body: paragraph('<w:pPr><w:numPr><w:numId w:val="1"/></w:numPr></w:pPr>', run('押金不退')),
    finding: { originalText: '押金不退', suggestedText: '删除' },
    paragraphs: ['‹[-押金不退-][+（删除）+]›'],
  },
  {
    why: 'so do two that are quoted with the numbers that were typed',
    body: paragraph(run('（一）放弃起诉；')) + paragraph(run('（二）放弃上诉。')),
    finding: { originalText: '（一）放弃起诉；\n（二）放弃上诉', suggestedText: '建议删除该条款' },
    paragraphs: ['（一）‹[-放弃起诉；-][+（删除）+]', '[-（二）放弃上诉。-][+（二）（删除）+]›'],
  },
  {
    why: 'a wording may leave out the number that Word sets',
    body: paragraph('<w:pPr><w:numPr><w:numId w:val="1"/></w:numPr></w:pPr>', run('押金不退')),
    finding: { originalText: '1、押金不退', suggestedText: '押金应退' },
    paragraphs: ['‹[-押金不退-][+押金应退+]›'],
  },
  {
    why: 'an underlined blank is filled in, and the signs around it stay as the file has them',
    body: paragraph(
      run('\uf052本房屋的租赁期限共'),
      run('    ', '<w:rPr><w:u w:val="single"/></w:rPr>'),
      run('年，自交付之日起算'),
    ),
    finding: {
      originalText: '本房屋的租赁期限共____年，自交付之日起算',
      suggestedText: '本房屋的租赁期限共两年，自交付之日起算',
    },
    paragraphs: ['\uf052‹本房屋的租赁期限共[-    -][+两+]年，自交付之日起算›'],
  },
  {
    why: 'a field is commented on',
    body: paragraph(run('依'), field('begin'), field('separate'), run('第一条'), field('end'), run('付款')),
    finding: { originalText: '依第一条付款', suggestedText: '依第二条付款' },
    paragraphs: ['‹依第一条付款›'],
  },
]

/** Without the numbers of the comments, and without the title, which holds what concerns the whole contract. */
function readBody(file: Uint8Array | null): string[] {
  const paragraphs = readPart(file ?? new Uint8Array()).map((text) => text.replace(/(?<=‹)\d+ | \d+(?=›)/g, ''))
  return paragraphs.filter(Boolean).slice(1)
}

test.each(placed)('$why', ({ body, finding, paragraphs }) => {
  expect(readBody(review(writeContract(title + body, numbering), finding))).toEqual(paragraphs)
})

test('a comment on the same words keeps no suggestion out', () => {
  const filePath = writeContract(title + paragraph(run('逾期九十日内付款')))
  const { clauses } = parseContractParagraphs(extractDocxParagraphs(filePath, true), { hasParagraphs: true })
  const findings = [
    makeFinding({ clauseIndex: 0, originalText: '逾期九十日' }),
    makeFinding({ clauseIndex: 0, originalText: '九十日', suggestedText: '三十日' }),
    // It would begin among the words that go.
    makeFinding({ clauseIndex: 0, originalText: '十日内' }),
    makeFinding({ clauseIndex: null, originalText: '付款' }),
  ]
  const report = { filePath, fileName: '租赁合同.docx', reviewedAt: '2026-03-01', clauses, findings }
  expect(readBody(reviewInOriginal(report as ReviewReport, 'annotated'))).toEqual([
    '‹逾期‹‹[-九十日-][+三十日+]››内‹›付款›',
  ])
})

test('the revised contract reads as its own text, and tells in one comment what was left out', () => {
  const filePath = writeContract(title + paragraph(run('押金'), run('不退', bold)))
  const file = review(filePath, { originalText: '押金不退', suggestedText: '押金应退' }, 'revised')
  expect(readBody(file)).toEqual(['押金应退'])
  const other = review(filePath, { originalText: '定金', suggestedText: '订金' }, 'revised') ?? new Uint8Array()
  expect(readPart(other, 'comments')).toContain('1. 账期过长：订金')
})

test('a report from before underlined blanks were read finds its file', () => {
  const filePath = writeContract(paragraph(run('租期'), run('   ', '<w:rPr><w:u w:val="single"/></w:rPr>'), run('年')))
  const clauses = [{ index: 0, heading: '', text: '租期 年' }]
  const report = { filePath, fileName: '租赁合同.docx', reviewedAt: '2026-03-01', clauses, findings: [] }
  expect(reviewInOriginal(report as unknown as ReviewReport, 'revised')).not.toBeNull()
})

test('a file that says something else by now is left alone', () => {
  const filePath = writeContract(title)
  const report = { filePath, clauses: [{ index: 0, heading: '', text: '买卖合同' }], findings: [] }
  expect(reviewInOriginal(report as unknown as ReviewReport, 'annotated')).toBeNull()
})
