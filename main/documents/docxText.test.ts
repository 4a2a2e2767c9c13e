// What a lawyer reads in a Word file must come out of it, paragraph by paragraph.

import { randomBytes } from 'node:crypto'
import fs from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'
import { measureCpu } from '../base/testCpu'
import { makeTestFolder } from '../base/testFolder'
import { extractDocxParagraphs } from './docxText'
import { makeDocx, makeParagraph } from './testDocuments'

function read(file: Uint8Array, keepBreaks?: boolean): string[] {
  const filePath = path.join(makeTestFolder(), 'a.docx')
  fs.writeFileSync(filePath, file)
  return extractDocxParagraphs(filePath, keepBreaks)
}

const box = (text: string) => `<w:txbxContent>${makeParagraph(text)}</w:txbxContent>`
const run = (content: string) => `<w:r>${content}</w:r>`

const line = (content: string) => run(`<w:rPr><w:u w:val="single"/></w:rPr>${content}`)

const bodies = [
  {
    why: 'a text box neither ends the clause around it nor comes twice',
    body: `<w:p>${run('<w:t>甲方应于</w:t>')}<mc:AlternateContent><mc:Choice>${box('见附件')}</mc:Choice><mc:Fallback>${box('见附件')}</mc:Fallback></mc:AlternateContent>${run('<w:t>三十日内支付一百万元整</w:t>')}</w:p>`,
    paragraphs: ['甲方应于三十日内支付一百万元整', '见附件'],
  },
  {
    why: 'line breaks part numbers and nothing else, tabs also the names of a signature',
    body: `<w:p>${run('<w:t>10000</w:t><w:br/><w:t>20000元</w:t><w:tab/><w:t>张三</w:t><w:tab/><w:tab/><w:t>李</w:t><w:br/><w:t>四</w:t><w:tab/><w:t>010</w:t><w:noBreakHyphen/><w:t>6288</w:t>')}</w:p>`,
    paragraphs: ['10000 20000元 张三 李四 010-6288'],
  },
  {
    why: 'the lines of an address abroad stay apart, those of a Chinese sentence don’t',
    body: `<w:p>${run('<w:t>Hafenstrasse 12,</w:t><w:br/><w:t>20457 Hamburg (Germany),</w:t><w:br/><w:t>下称</w:t><w:br/><w:t>卖方</w:t>')}</w:p>`,
    paragraphs: ['Hafenstrasse 12, 20457 Hamburg (Germany),下称卖方'],
  },
  {
    why: 'tracked changes read as accepted',
    body: `<w:p><w:del>${run('<w:delText>五</w:delText>')}</w:del><w:ins>${run('<w:t>十</w:t>')}</w:ins><w:moveFrom>${run('<w:t>旧</w:t>')}</w:moveFrom>${run('<w:t>日</w:t>')}</w:p>`,
    paragraphs: ['十日'],
  },
  {
    why: 'a deleted tick, hyphen or tab is gone as a deleted word is, and how a name is spoken is no part of it',
    body: `<w:p><w:del>${run('<w:sym w:font="Wingdings" w:char="F0FE"/>')}</w:del><w:ins>${run('<w:sym w:font="Wingdings" w:char="F0A8"/>')}</w:ins>${run('<w:t>仲裁，1000</w:t>')}<w:del>${run('<w:tab/><w:noBreakHyphen/>')}</w:del>${run('<w:t>00元，李</w:t>')}${run(`<w:ruby><w:rt>${run('<w:t>yǎn</w:t>')}</w:rt><w:rubyBase>${run('<w:t>䶮</w:t>')}</w:rubyBase></w:ruby>`)}</w:p>`,
    paragraphs: ['□仲裁，100000元，李䶮'],
  },
  {
    why: 'a sum that is struck out stands apart from the new one, and a blank that is struck out is a blank',
    body: `<w:p>${run('<w:t>定金</w:t>')}${run('<w:rPr><w:strike/></w:rPr><w:t>50</w:t>')}${run('<w:rPr><w:dstrike w:val="1"/></w:rPr><w:t>000</w:t>')}${run('<w:rPr><w:strike w:val="0"/><w:rPrChange><w:rPr><w:strike/></w:rPr></w:rPrChange></w:rPr><w:t>80000</w:t>')}${run('<w:t>元</w:t>')}${run('<w:rPr><w:strike/></w:rPr><w:t xml:space="preserve">  </w:t>')}</w:p>`,
    paragraphs: ['定金（已划去：50000）80000元'],
  },
  {
    why: 'an underlined blank is a place to fill in, unless words stand in it or right before it',
    body: `<w:p><w:pPr><w:tabs><w:tab/><w:tab/></w:tabs></w:pPr>${[
      run('<w:t>自20</w:t>'),
      line('<w:t xml:space="preserve">  </w:t>'),
      line('<w:t xml:space="preserve">  </w:t>'),
      run('<w:t>年起，每月</w:t>'),
      line('<w:t xml:space="preserve">  500  </w:t>'),
      run('<w:t>元，共12</w:t>'),
      line('<w:t xml:space="preserve">    </w:t>'),
      run('<w:t>期，由</w:t>'),
      line('<w:tab/>'),
      run('<w:t>转给张三</w:t>'),
      line('<w:t xml:space="preserve">    </w:t>'),
    ].join('')}</w:p>`,
    paragraphs: ['自20____年起，每月 500 元，共12 期，由_转给张三'],
  },
  {
    why: 'references, blanks and tags are read as XML has them',
    body: `<w:p\n w:rsidR="1"><w:r><w:t/><w:t xml:space="preserve">　&lt;A&#38;B&#x4E00;&#x110000;  \n丙 </w:t></w:r></w:p><w:p/><w:p><w:pPr/></w:p>`,
    paragraphs: ['<A&B一&#x110000; 丙'],
  },
  {
    why: 'each paragraph of a table cell is one',
    body: `<w:tbl><w:tr><w:tc>${makeParagraph('单价')}${makeParagraph('（元）')}</w:tc><w:tc>${makeParagraph('58000')}</w:tc></w:tr></w:tbl>`,
    paragraphs: ['单价', '（元）', '58000'],
  },
  {
    why: 'an empty cell before a number is marked, one with a picture or that goes on from above is not',
    body: `<w:tbl>${[
      ['应还', '<w:p/>', makeParagraph('5000')],
      ['另付', makeParagraph('800'), '<w:p/>'],
      ['收条', `<w:p>${run('<w:drawing/>')}</w:p>`, makeParagraph('2')],
      ['工资条', '<w:tcPr><w:vMerge/></w:tcPr><w:p/>', makeParagraph('12')],
      ['附表', `<w:tbl><w:tr><w:tc>${makeParagraph('甲')}</w:tc></w:tr></w:tbl><w:p/>`, makeParagraph('3')],
    ]
      .map(([name = '', ...cells]) => [makeParagraph(name), ...cells].map((cell) => `<w:tc>${cell}</w:tc>`).join(''))
      .map((cells) => `<w:tr>${cells}</w:tr>`)
      .join('')}</w:tbl>`,
    paragraphs: ['应还', '—', '5000', '另付', '800', '收条', '2', '工资条', '12', '附表', '甲', '3'],
  },
]

test.each(bodies)('$why', ({ body, paragraphs }) => {
  expect(read(makeDocx(body))).toEqual(paragraphs)
})

test('who needs the lines of a paragraph gets them', () => {
  const signatures = `<w:p>${run('<w:t>甲方：沈国梁</w:t><w:tab/><w:tab/><w:t>乙方：林晓雯</w:t><w:br/><w:t>日期：</w:t>')}</w:p>`
  expect(read(makeDocx(signatures), true)).toEqual(['甲方：沈国梁 乙方：林晓雯', '日期：'])
})

const inList = (list: string, level = 0) => `<w:numPr><w:ilvl w:val="${level}"/><w:numId w:val="${list}"/></w:numPr>`
const level = (index: number, format: string, text: string, settings = '') =>
  `<w:lvl w:ilvl="${index}"><w:start w:val="1"/><w:numFmt w:val="${format}"/>${settings}<w:lvlText w:val="${text}"/></w:lvl>`

/** The usual contract: chapters, articles that count on through them, and items. */
const numbering = `<w:numbering>
  <w:abstractNum w:abstractNumId="7">
    ${level(0, 'chineseCountingThousand', '第%1章', '<w:pStyle w:val="Chapter"/>')}
    ${level(1, 'chineseCountingThousand', '第%2条', '<w:lvlRestart w:val="0"/>')}
    ${level(2, 'chineseCounting', '（%3）')}
    ${level(3, 'decimal', '%2.%4', '<w:isLgl/><w:suff w:val="nothing"/>')}
  </w:abstractNum>
  <w:abstractNum w:abstractNumId="8">${level(0, 'bullet', '•')}</w:abstractNum>
  <w:num w:numId="1"><w:abstractNumId w:val="7"/></w:num>
  <w:num w:numId="2"><w:abstractNumId w:val="7"/>
    <w:lvlOverride w:ilvl="2"><w:startOverride w:val="5"/></w:lvlOverride></w:num>
  <w:num w:numId="3"><w:abstractNumId w:val="8"/></w:num>
</w:numbering>`
const styles = `<w:styles>
  <w:style w:styleId="Chapter"><w:pPr><w:numPr><w:numId w:val="1"/></w:numPr></w:pPr></w:style>
  <w:style w:styleId="Part"><w:basedOn w:val="Chapter"/></w:style>
</w:styles>`

test('the numbers that Word sets itself belong to the text', () => {
  const body = [
    makeParagraph('总则', '<w:pStyle w:val="Chapter"/>'),
    makeParagraph('标的', inList('1', 1)),
    makeParagraph('房屋', inList('1', 2)),
    makeParagraph('车位', inList('1', 2)),
    makeParagraph('价款', '<w:pStyle w:val="Part"/>'),
    makeParagraph('总价', inList('1', 1)),
    makeParagraph('定金', inList('1', 2)),
    makeParagraph('三日内', inList('1', 3)),
    makeParagraph('尾款', inList('2', 2)),
    makeParagraph('附注', inList('3')),
    makeParagraph('签字', '<w:pStyle w:val="Part"/><w:numPr><w:numId w:val="0"/></w:numPr>'),
    `<w:tbl><w:tr><w:tc>${makeParagraph('', inList('1', 2))}</w:tc><w:tc>${makeParagraph('送货单')}</w:tc></w:tr></w:tbl>`,
    makeParagraph('', inList('1', 2)),
  ]
  const relations = ['styles', 'numbering'].map((type) => `<Relationship Type="x/${type}" Target="${type}.xml"/>`)
  const file = makeDocx(body.join(''), {
    'word/_rels/document.xml.rels': relations.join(''),
    'word/styles.xml': styles,
    'word/numbering.xml': numbering,
  })
  expect(read(file)).toEqual([
    '第一章 总则',
    '第一条 标的',
    '（一）房屋',
    '（二）车位',
    '第二章 价款',
    '第二条 总价',
    '（一）定金',
    '2.1三日内',
    '（五）尾款',
    '附注',
    '签字',
    '（六）',
    '送货单',
  ])
})

test('ticks are read, whether they come from a symbol font, a form field or a field that draws them', () => {
  const symbol = (font: string, code: string) => `<w:r><w:sym w:font="${font}" w:char="${code}"/></w:r>`
  const box = (inside: string) =>
    `<w:r><w:fldChar><w:ffData><w:checkBox>${inside}</w:checkBox></w:ffData></w:fldChar></w:r>`
  const text = (written: string) => `<w:r><w:t>${written}</w:t></w:r>`
  const field = (type: string) => `<w:r><w:fldChar w:fldCharType="${type}"/></w:r>`
  const instruct = (part: string) => `<w:r><w:instrText>${part}</w:instrText></w:r>`
  const drawn = (...parts: string[]) =>
    `${field('begin')}${instruct(' eq ')}${parts.map(instruct).join('')}${field('separate')}${field('end')}`
  const lines = [
    `${symbol('Wingdings', 'F0FE')}${text('是')}${symbol('Wingdings', 'F0A8')}${text('否')}`,
    `${symbol('Wingdings 2', '0052')}${text('男')}${symbol('宋体', '2611')}${text('女')}${symbol('Wingdings', 'F0E0')}`,
    `${box('<w:default w:val="0"/><w:checked/>')}${text('已婚')}${box('<w:default w:val="1"/><w:checked w:val="0"/>')}${text('未婚')}`,
    `${box('<w:default w:val="1"/>')}${text('同意')}${box('')}${text('反对')}`,
    text('\uf0fe调解\uf0a8判决，\uf052邮寄\uf0a3自取'),
    `${drawn('\\o\\ac(□', ',√)')}${text('仲裁，第')}${drawn('\\o\\ac(○,2)')}${text('种，付')}${drawn('\\f(1,3)')}${field('begin')}${instruct(' PAGE ')}${field('separate')}${text('页')}${field('end')}`,
  ]
  expect(read(makeDocx(lines.map((line) => `<w:p>${line}</w:p>`).join('')))).toEqual([
    '☑是□否',
    '☑男☑女',
    '☑已婚□未婚',
    '☑同意□反对',
    '☑调解□判决，☑邮寄□自取',
    '☑仲裁，第②种，付1/3页',
  ])
})

test('formulas and the signs of the font Symbol are read, so that 3×25 is not 325 and a price has its terms', () => {
  const sign = (code: string) => run(`<w:sym w:font="Symbol" w:char="F0${code}"/>`)
  const term = (text: string) => `<m:r><m:t>${text}</m:t></m:r>`
  const part = (name: string, content: string) => `<m:${name}>${content}</m:${name}>`
  const power = part('sSup', part('e', part('d', part('e', term('1+r')))) + part('sup', term('n')))
  const share = part('f', part('num', term('A+B')) + part('den', term('365')))
  const sum = part('nary', `<m:naryPr><m:chr m:val="∑"/></m:naryPr>${part('sub', '')}<m:sup/>${part('e', term('D'))}`)
  const lines = [
    `${run('<w:t>3</w:t>')}${sign('B4')}${run('<w:t>25，强度</w:t>')}${sign('B3')}${run('<w:t>30</w:t>')}`,
    `${run('<w:t>价款＝</w:t>')}<m:oMath>${term('P×')}${power}${term('×')}${share}${term('−')}${sum}</m:oMath>${run('<w:t>，按年计</w:t>')}`,
  ]
  expect(read(makeDocx(lines.map((line) => `<w:p>${line}</w:p>`).join('')))).toEqual([
    '3×25，强度≥30',
    '价款＝P×(1+r)^(n)×(A+B)/(365)−∑D，按年计',
  ])
})

test('the text may lie in a part of another name, or in a web page beside an empty document', () => {
  const relation = '<Relationship Type="x/officeDocument" Target="/word/document2.xml"/>'
  const moved = { '_rels/.rels': relation, 'word/document2.xml': makeParagraph('正文') }
  expect(read(makeDocx('', moved))).toEqual(['正文'])

  const page = `Content-Type: text/html
<html><head><title>无</title></head><style>p {}</style>
<p class=3D"a">=E5=8E=9F=E5=91=
=8A甲&amp;lt;乙&nbsp;丙</p><div>a=b<BR />二</div></html> 尾`
  expect(read(makeDocx('<w:p></w:p>', { 'word/afchunk.MHT': page }))).toEqual(['原告甲&lt;乙 丙', 'a=b', '二'])
})

test('a file made to freeze the program is read at once or refused', () => {
  const hostile = [
    makeDocx('<w:p/>'.repeat(80_000) + makeParagraph('末')),
    makeDocx(`${'<w:p '.repeat(80_000)}>${makeParagraph('末')}`),
    makeDocx('', { 'a.mht': `${'<style '.repeat(80_000)}>${'<'.repeat(80_000)}br>末` }),
  ]
  const time = measureCpu(() => {
    for (const file of hostile) expect(read(file).at(-1)).toBe('末')
  })
  // Time that grew with the square would be half a minute.
  expect(time).toBeLessThan(3000)
})

test.each([
  { why: 'at once', sizesMb: [201] },
  { why: 'in parts of one name', sizesMb: [101, 100] },
])('a text that unpacks to more than 200 MB $why is refused before it is unpacked', ({ sizesMb }) => {
  const text = randomBytes(200_000).toString('hex')
  const file = Buffer.from(makeDocx(text, { 'word/document.xm_': text }))
  for (let at = file.indexOf('xm_'); at > 0; at = file.indexOf('xm_', at)) file.write('xml', at)
  let entry = 0
  for (const sizeMb of sizesMb) {
    entry = file.indexOf('PK\u0001\u0002', entry + 1)
    // The size stands in the archive's list, 24 bytes behind the beginning of the entry.
    file.writeUInt32LE(sizeMb * 1024 * 1024, entry + 24)
  }
  expect(() => read(file)).toThrow('这份文档解压后超过 200 MB，没有读入。请拆成几份再试。')
})

test('footnotes follow the text with their marks, and a raised figure is no part of a sum', () => {
  const mark = (id: number) => `<w:r><w:footnoteReference w:id="${id}"/></w:r>`
  const raised = '<w:r><w:rPr><w:vertAlign w:val="superscript"/></w:rPr><w:t>2</w:t></w:r>'
  const body = `<w:p><w:r><w:t>赔偿350000</w:t></w:r>${raised}<w:r><w:t>元</w:t></w:r>${mark(3)}<w:del>${mark(2)}</w:del></w:p>`
  const note = (id: number, text: string) => `<w:footnote w:id="${id}">${makeParagraph(text)}</w:footnote>`
  const file = makeDocx(body, {
    'word/_rels/document.xml.rels': '<Relationship Type="x/footnotes" Target="footnotes.xml"/>',
    'word/footnotes.xml': `<w:footnotes>${note(0, '')}${note(2, '已删')}${note(3, ' 但不超过实际损失的30%。')}</w:footnotes>`,
  })
  expect(read(file)).toEqual(['赔偿350000²元', '1 但不超过实际损失的30%。'])
})

test('a line break that ends a sentence or begins a point or label ends a line, one within a title doesn’t', () => {
  const body = makeParagraph(
    '关于举报事项的</w:t><w:br/><w:t>答复函</w:t><w:br/><w:t>（1）补足；</w:t><w:br/><w:t>邮编：213099',
  )
  expect(read(makeDocx(body))).toEqual(['关于举报事项的答复函', '（1）补足；', '邮编：213099'])
})

test('who signs is parted from the next page, the day below and the next party, also where only a break parts them', () => {
  const body = makeParagraph(
    '甲方（出租人）周海棠</w:t><w:br/><w:t>乙方（承租人）林可欣</w:t><w:br/><w:t>2024年3月1日</w:t><w:br w:type="page"/><w:t>证据清单',
  )
  expect(read(makeDocx(body))).toEqual(['甲方（出租人）周海棠', '乙方（承租人）林可欣', '2024年3月1日', '证据清单'])
})
