// A lawyer reads: finds a law, marks a passage, writes on it, follows a citation and comes back.

import type { Locator } from 'playwright-core'
import { expect } from 'vitest'
import type { Bridge } from '../shared/operations'
import { test } from './program'

/**
 * Has a type but no value in this module; it may be used just inside callbacks that program.ask
 * runs elsewhere.
 */
declare const kestrane: Bridge

/**
 * In pixels of the visible page, as both getClientRects and the mouse count them. A point is stale
 * as soon as something scrolls.
 */
type Point = { x: number; y: number }

/** Runs in the page: where a text begins and ends. */
const findText = new Function(
  'element',
  'text',
  `
  const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
  while (walker.nextNode()) {
    const start = walker.currentNode.data.indexOf(text)
    if (start < 0) continue
    const range = document.createRange()
    range.setStart(walker.currentNode, start)
    range.setEnd(walker.currentNode, start + text.length)
    const rects = [...range.getClientRects()]
    const first = rects[0], last = rects.at(-1)
    return [
      { x: first.left + 1, y: first.top + first.height / 2 },
      { x: last.right - 1, y: last.top + last.height / 2 },
    ]
  }`,
) as (element: unknown, text: string) => [Point, Point]

/** With the mouse, from the first character to the last. */
async function select(article: Locator, text: string): Promise<void> {
  // The search below looks once and returns nothing if the text isn't there yet, which would break
  // the destructuring. The passage must also lie within a single text node, as each node is
  // searched by itself.
  await article.getByText(text).waitFor()
  // Both points lie one pixel inside the text: a passage from 100 to 180 is pressed at 101 and
  // released at 179. If it wraps, the end is taken from its last line.
  const [from, to] = await article.evaluate(findText, text)
  const { mouse } = article.page()
  await mouse.move(from.x, from.y)
  await mouse.down()
  // In five moves rather than one jump, so that the page sees the pointer travel with the button
  // down.
  await mouse.move(to.x, to.y, { steps: 5 })
  await mouse.up()
}

test('a law is found, marked, annotated, and left and found again by its citations', async ({ program }) => {
  const page = await program.open('/laws')
  await page.getByRole('searchbox', { name: '筛选法规' }).fill('住房租赁')
  await page.getByRole('link', { name: '青梧省住房租赁条例（演示文本）' }).click()
  await page.getByRole('link', { name: '第十九条', exact: true }).click()

  const article = page.locator('[id=demo-housing-rental-0019]')
  await select(article, '发布虚假房源信息')
  await page.getByRole('button', { name: '高亮', exact: true }).click()
  // The first mark is finished before the next selection starts; otherwise the second drag could
  // take away the selection that the first still needs.
  await page.getByText('已添加高亮').waitFor()
  await select(article, '责令改正')
  await page.getByRole('dialog', { name: '所选文字' }).getByTitle('笔记').click()
  const quickNote = page.getByRole('textbox', { name: '笔记内容' })
  await quickNote.pressSequentially('先看是否已限期。')
  // Another article that is looked at meanwhile takes no words away.
  await page.locator('[id=demo-housing-rental-0018]').click()
  await quickNote.press('Control+Enter')
  await page.getByText('笔记已保存').waitFor()
  // Takes the first note and the first highlight of the lists. Asking by article 19 shows that the
  // note didn't move to article 18, which was pressed while it was being written.
  const stored = await program.ask(async () => {
    const [[note], [highlight]] = await Promise.all([
      kestrane.notesForArticle('demo-housing-rental-0019'),
      kestrane.listHighlights('demo-housing-rental'),
    ])
    return { passage: note?.anchorText, text: note?.content, marked: highlight?.text }
  })
  expect(stored).toEqual({ passage: '责令改正', text: '先看是否已限期。', marked: '发布虚假房源信息' })

  // A press on a citation opens the cited article in the panel and leaves the page where it is. It
  // takes the button below to go there.
  await article.getByText('本条例第十五条').click()
  const panel = page.getByRole('complementary', { name: '法条工作面板' })
  await panel.getByText('第十五条').first().waitFor()
  await panel.getByRole('button', { name: '在本窗口打开' }).click()
  // The end of the address is fixed, so that the step back to 0019 can be told from the step to
  // 0015.
  await page.waitForURL(/demo-housing-rental-0015$/)
  await page.getByRole('button', { name: '后退' }).click()
  await page.waitForURL(/demo-housing-rental-0019$/)
  // The highlight is drawn again after the return, so it comes from what was stored.
  await article.locator('mark').first().waitFor()
})

test('an article of another law stands at the top, wherever one was reading', async ({ program }) => {
  const page = await program.open('/article/demo-housing-rental-0019')
  await page.setViewportSize({ width: 1000, height: 500 })
  // Gives back a function, as poll calls it anew for each try. While the article isn't drawn the
  // distance is undefined, which fails the comparison and leads to another try.
  const distance = (id: string) => async () => (await page.locator(`[id=${id}]`).boundingBox())?.y
  // The reader must first stand deep in one law, or the jump to the other would prove nothing
  // about the place left behind.
  await expect.poll(distance('demo-housing-rental-0019'), { timeout: 5000 }).toBeLessThan(150)
  await page.keyboard.press('Control+k')
  // Widens the search to the whole library, as the article wanted belongs to another law than the
  // one on the page.
  await page.getByRole('button', { name: '全库' }).click()
  await page.getByRole('combobox', { name: '快速查找' }).fill('合同纠纷调解条例 第九条')
  await page.keyboard.press('Enter')
  await page.waitForURL(/demo-contract-mediation-0009$/)
  await expect.poll(distance('demo-contract-mediation-0009'), { timeout: 5000 }).toBeLessThan(150)
})

test('from the text Tab leads to the tools of its article, not back to an earlier link', async ({ program }) => {
  const page = await program.open('/article/demo-housing-rental-0019')
  const article = page.locator('[id=demo-housing-rental-0019]')
  // The tools must be drawn before Tab is pressed, or it would pass them by.
  await article.getByRole('button', { name: 'AI 解读' }).waitFor()
  // Press puts the focus on the main area before it sends the key, so Tab starts from the text and
  // not from a control.
  await page.locator('main').press('ArrowDown')
  await page.keyboard.press('Tab')
  // Looks for the focus within this article, so a link in an earlier one would not be found.
  expect(await article.locator(':focus').textContent()).toMatch(/^笔记/)
})

test('a quick note that is left waits below its article', async ({ program }) => {
  const page = await program.open('/article/demo-housing-rental-0017')
  const article = page.locator('[id=demo-housing-rental-0017]')
  // A locator looks anew at each use, so this one also serves the second selection further down.
  const quickNote = page.getByRole('dialog', { name: '所选文字' })
  await select(article, '协商解决')
  await quickNote.getByTitle('笔记').click()
  await page.getByRole('textbox', { name: '笔记内容' }).pressSequentially('先问对方。')
  // The first ends the editor, the second the selection.
  await page.keyboard.press('Escape')
  await page.keyboard.press('Escape')
  await page.getByText('没写完的笔记留在第十七条下面').waitFor()
  // The unfinished note must come back with its words and with the passage it was written on.
  await article.getByRole('button', { name: '接着写' }).click()
  await page.getByRole('textbox', { name: '笔记内容' }).getByText('先问对方。').waitFor()
  await page.getByText('“协商解决”').waitFor()

  // Whoever goes to another page leaves it too.
  await select(article, '申请仲裁')
  await quickNote.getByTitle('笔记').click()
  await quickNote.getByRole('textbox', { name: '笔记内容' }).pressSequentially('查仲裁条款。')
  // Just the part after # changes: the program goes to another page without loading again, and the
  // open editor gets no key that would close it.
  await page.evaluate(`location.hash = '/laws'`)
  // Waits until the other page stands, or the two changes of address could run into one and the
  // article would never be left.
  await page.getByRole('searchbox', { name: '筛选法规' }).waitFor()
  await page.evaluate(`location.hash = '/article/demo-housing-rental-0017'`)
  await article.getByRole('button', { name: '接着写' }).click()
  await page.getByRole('textbox', { name: '笔记内容' }).getByText('查仲裁条款。').waitFor()
  await page.getByRole('button', { name: '保存笔记' }).click()
  await page.getByText('笔记已保存').waitFor()
  const [saved] = await program.ask(() => kestrane.notesForArticle('demo-housing-rental-0017'))
  // The two drafts of the article have become one note: the words of both, a line each in the
  // order of writing, on the passage chosen last.
  expect(saved).toMatchObject({ anchorText: '申请仲裁', content: '先问对方。\n查仲裁条款。' })

  // Words of a note can be marked where it stands: a press would lead to its passage.
  const panel = page.getByRole('complementary', { name: '法条工作面板' })
  await select(panel, '查仲裁条款')
  // The whole passage must still be selected after the mouse is released.
  expect(await page.evaluate('String(getSelection())')).toBe('查仲裁条款')
  await panel.getByText('查仲裁条款').waitFor()
})

test('an article stays in its place when notes come, a panel opens beside it and the letters grow', async ({
  program,
}) => {
  const lawId = await program.ask(async () => {
    const sentence = '当事人应当按照约定全面履行自己的义务，并遵循诚信原则。'
    const articles = Array.from({ length: 1000 }, (_, index) => {
      // One to four sentences by turns, so that no single height fits all articles. Article 600
      // has index 599, 599 % 4 is 3, and so it gets four.
      const text = sentence.repeat(1 + (index % 4))
      // Number and name count from 1, the order from 0: index 599 is 第600条, whose id ends in
      // -0600.
      return { articleNumber: index + 1, displayNumber: `第${index + 1}条`, path: [], text, order: index }
    })
    const meta = { title: '长篇条例', officialId: '', category: '', issuingAuthority: '' }
    const dates = { promulgationDate: '', effectiveDate: '', status: 'effective' }
    // With null for the law a new one is made, and the answer tells its id, from which the ids of
    // the articles are built.
    return (await kestrane.commitLawImport({ lawId: null, meta: { ...meta, ...dates }, sections: [], articles })).lawId
  })
  const page = await program.open(`/article/${lawId}-0600`)
  await page.setViewportSize({ width: 720, height: 800 })
  // In quotes, since a generated id may begin with a digit, which a selector doesn't take without
  // them.
  const article = page.locator(`[id="${lawId}-0600"]`)
  // NaN while the article isn't drawn: it is neither below 100 nor above 0, so both checks below
  // go on trying.
  const findTop = async () => Math.round((await article.boundingBox())?.y ?? Number.NaN)
  await program.ask(async (law) => {
    const note = { title: '履行的要点', content: '先看约定，再看法律。\n'.repeat(5), tags: [] }
    // The notes go to the two articles just before the open one. Whatever height they add there
    // would push article 600 down if its place weren't kept.
    for (const number of ['0598', '0599']) await kestrane.createNote({ ...note, articleIds: [`${law}-${number}`] })
  }, lawId)
  // The notes must be on the page first, or the checks would measure the place before anything had
  // changed.
  await page.getByText('履行的要点').first().waitFor()
  await expect.poll(findTop).toBeLessThan(100)
  // With the line before: the top lies between 0 and 100, so the article has neither sunk nor
  // slipped out above.
  await expect.poll(findTop).toBeGreaterThan(0)

  await article.getByRole('button', { name: '关联', exact: true }).click()
  await page.getByRole('button', { name: '添加关联' }).waitFor()
  await expect.poll(findTop).toBeLessThan(100)
  await expect.poll(findTop).toBeGreaterThan(0)

  await page.getByRole('button', { name: '阅读版式' }).click()
  const findHeight = async () => (await article.boundingBox())?.height ?? 0
  // Measured before the letters change. The wait for a greater height shows that the new size is
  // in force, and only then does the place say something.
  const before = await findHeight()
  await page.getByLabel('字号').getByText('大', { exact: true }).click()
  await expect.poll(findHeight).toBeGreaterThan(before)
  await expect.poll(findTop).toBeLessThan(100)
  await expect.poll(findTop).toBeGreaterThan(0)
})

test('whoever marks a law as repealed sees it at once at each of its articles', async ({ program }) => {
  const lawId = await program.ask(async () => {
    const dates = { promulgationDate: '', effectiveDate: '' }
    // A law of its own with a single article, so the sentence below names just one entry of the
    // list.
    const law = { title: '临川市养犬办法', category: '', issuingAuthority: '', ...dates, status: 'effective' }
    const { id } = await kestrane.createLaw(law)
    await kestrane.createArticle({ lawId: id, articleNumber: 1, text: '养犬应当登记。' })
    return id
  })
  const page = await program.open(`/law/${lawId}`)
  await page.getByText('养犬应当登记。').waitFor()
  await page.getByRole('button', { name: '法规操作' }).click()
  await page.getByText('编辑信息').click()
  await page.getByLabel('效力状态').selectOption('repealed')
  await page.getByRole('button', { name: '保存' }).click()
  // Looked for in the entry of the article, not at the head of the law, and without loading the
  // page again.
  await page.getByRole('listitem').filter({ hasText: '养犬应当登记。' }).getByText('已废止').waitFor()
})
