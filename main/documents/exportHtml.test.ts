import { expect, test } from 'vitest'
import { caseReferencesToHtml, folderToHtml, lawToHtml, markdownToHtmlString, notesToHtml } from './exportHtml'
import { caseReference, exportedFolder, exportedLaw, makeNoteItem, png } from './testExports'

function readBody(page: string): string {
  return /<body>(.*)<\/body>/s.exec(page)?.[1] ?? ''
}

test('a law is a page of headings and articles, whose own signs are text', () => {
  const page = lawToHtml(exportedLaw)
  expect(page).toContain('<html lang="zh-CN"><head><meta charset="utf-8"><title>租赁条例</title>')
  expect(readBody(page)).toBe(
    `<h1>租赁条例</h1><p class="meta">地方性法规 · 自 2024-03-01 起施行</p><h2>第一章　总则</h2>
<p class="article"><strong>第一条</strong>　第一款。</p><p class="cont">（一）&lt;甲&gt; &amp; &quot;乙&quot;；</p>
<h2>附件</h2>
<p class="article"><strong>第二条</strong>　</p>`,
  )
})

test('notes follow one another with a rule between, and their cases stand behind the text', () => {
  const note = makeNoteItem({ title: '<租金>', anchorText: '甲', content: '乙' }, { caseReferences: [caseReference] })
  expect(readBody(notesToHtml([note, makeNoteItem({})]))).toBe(
    [
      '<h1 class="note-title">&lt;租金&gt;</h1><p class="note-meta">更新于 2024-03-05</p><blockquote>甲</blockquote>',
      `<p>乙</p>${caseReferencesToHtml([caseReference])}<hr>`,
      '<h1 class="note-title">未命名笔记</h1><p class="note-meta">更新于 2024-03-05</p><p></p>',
    ].join(''),
  )
  expect(caseReferencesToHtml([{ ...caseReference, url: '', summary: '', relevance: '' }])).toBe(
    '<h3 class="note-title">关联案例（1）</h3><p class="article heading"><strong>租金案｜（2023）京02民终1号</strong></p>' +
      '<p class="note-meta">北京二中院 · 2023-08-15</p>',
  )
})

test('a folder has a part for its articles and one for its notes, if there are any', () => {
  expect(readBody(folderToHtml(exportedFolder))).toBe(
    '<h1>租赁案</h1><p class="meta">二审</p><h2>一、相关法条</h2>' +
      '<p class="article heading"><strong>《民法典》第七百二十二条</strong></p>' +
      '<p class="cont">第一款。</p><p class="cont">第二款。</p><h2>二、研究笔记</h2><h3 class="note-title">租金</h3>' +
      '<p class="note-meta">关联法条：民法典 第七百二十二条</p><p>一</p>',
  )
  expect(readBody(folderToHtml({ ...exportedFolder, articles: [], notes: [] }))).toBe(
    '<h1>租赁案</h1><p class="meta">二审</p>',
  )
})

const blocks = [
  {
    why: 'a list goes on at its own number',
    markdown: '3. 甲\n4. 乙',
    html: '<ol start="3"><li>甲</li><li>乙</li></ol>',
  },
  {
    why: 'the margin cuts off no long number, and no year of a date',
    markdown: '2024. 3. 1 签订\n99. 甲\n100. 乙',
    html: '<p>2024. 3. 1 签订</p><ol start="99" style="margin-left: 0.6em"><li>甲</li><li>乙</li></ol>',
  },
  {
    why: 'formats lie in one another, the colour outermost',
    markdown: '<c blue>***甲***</c><u>~~乙~~</u>',
    html: '<p><span style="color:#2B5BC7"><em><strong>甲</strong></em></span><u><s>乙</s></u></p>',
  },
  {
    why: 'an image is part of the page',
    markdown: '![收据 "一"](kestrane-att://a)',
    html: `<figure><img src="data:image/png;base64,${png.toString('base64')}"><div class="image-caption">收据 &quot;一&quot;</div></figure>`,
  },
  { why: 'an image that is gone', markdown: '![<图>](kestrane-att://b)', html: '<p><em>［图片：&lt;图&gt;］</em></p>' },
]
for (const { why, markdown, html } of blocks) {
  test(`the body of a note as a page: ${why}`, () => {
    const resolveImage = (id: string) => (id === 'a' ? { data: png, mime: 'image/png', width: 1, height: 1 } : null)
    expect(markdownToHtmlString(markdown, resolveImage)).toBe(html)
  })
}

test('the type of an image comes from a file, and writes nothing into the page', () => {
  const mime = 'image/png"><script>document.title = 1</script>'
  const html = markdownToHtmlString('![](kestrane-att://a)', () => ({ data: png, mime, width: 1, height: 1 }))
  expect(html).not.toContain('<script')
})
