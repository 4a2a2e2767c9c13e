// A lawyer looks something up: by a search, beside another law, in a case.

import { LLMock } from '@copilotkit/aimock'
import { expect, onTestFinished } from 'vitest'
import type { Bridge } from '../shared/operations'
import { test } from './program'

/**
 * Just the type; the value is there where the callbacks of program.ask run.
 */
declare const kestrane: Bridge

test('a search leads to an article and back, and a keyword of the facts into the search', async ({ program }) => {
  const page = await program.open('/search')
  await page.getByRole('searchbox', { name: '检索词' }).fill('扣除费用')
  // The law and the number in one name: 第七条之一 is an article of its own, not a part of 第七条.
  await page.getByRole('button', { name: /住房租赁条例.*第七条之一/ }).click()
  await page.waitForURL(/article/)
  await page.getByRole('button', { name: '后退' }).click()
  // The results must be there again without the word being typed a second time.
  await page.getByRole('button', { name: /住房租赁条例.*第七条之一/ }).waitFor()

  await page.getByRole('button', { name: '案情检索' }).click()
  await page.getByLabel('案情描述').fill('租期届满，出租人不退押金，押金，六千元。')
  await page.getByRole('button', { name: '分析并检索' }).click()
  // No model is set up in this test, so the words for the search are taken from the description
  // itself.
  await page.getByText('已按下方关键词直接检索本地法库').waitFor()
  await page
    .getByRole('button', { name: /第9001号/ })
    .first()
    .click()
  await page.getByRole('heading', { name: '裁判要点' }).waitFor()
  await page.getByRole('button', { name: '返回', exact: true }).click()
  // The way back from the case must lead to the finished search, not to an empty form.
  await page.getByText('已按下方关键词直接检索本地法库').waitFor()
})

test('a note that was found opens itself, not the newest one', async ({ program }) => {
  await program.ask(async () => {
    const note = { tags: [], articleIds: [] }
    await kestrane.createNote({ ...note, title: '口径', content: '提前解约时押金抵作违约金。' })
    // Written after the one that is searched for, so a notes page that simply opens its newest
    // note would show the wrong one.
    await kestrane.createNote({ ...note, title: '后来写的', content: '别的事。' })
  })
  const page = await program.open('/search?q=押金抵作违约金')
  await page.getByRole('button', { name: /口径/ }).click()
  await page.waitForURL(/notes/)
  // In the list and beside it.
  await expect.poll(() => page.getByText('提前解约时押金抵作违约金。').count(), { timeout: 60_000 }).toBe(2)
})

test('whoever comes back to a long list finds the place', async ({ program }) => {
  const page = await program.open('/search?q=应当')
  // The element that scrolls is the list and not the window, so the place is read from here.
  const list = page.locator('main [tabindex="-1"]').first()
  // The 21st hit. The press scrolls it into view first, which moves the list well away from its
  // top.
  await page
    .getByRole('button', { name: /演示文本/ })
    .nth(20)
    .click()
  await page.waitForURL(/article/)
  await page.getByRole('button', { name: '后退' }).click()
  // A list that was built anew and forgot its place would stand at 0. It is polled, as the place
  // may be set after the entries are drawn.
  await expect.poll(() => list.evaluate((element) => element.scrollTop), { timeout: 5000 }).toBeGreaterThan(500)
})

test('a pressed article brings its counterpart to the top of the other column', async ({ program }) => {
  const page = await program.open('/compare?left=demo-housing-rental&right=demo-contract-mediation')
  // The left column is the first section, the right one the second. Taken from an array, they may
  // be undefined by type, hence the question marks below.
  const [left, right] = [0, 1].map((side) => page.locator('main section').nth(side))
  await left?.getByRole('button', { name: '第九条', exact: true }).click()
  const current = right?.locator('[aria-current]')
  await current?.getByText('第九条', { exact: true }).waitFor()
  // How far the current article lies below the head of its column. With the head ending at 120 and
  // the article starting at 121 this gives 1, which is near enough.
  const distance = () =>
    right?.evaluate((column) => {
      const head = column.querySelector('header')?.getBoundingClientRect().bottom ?? 0
      return Math.round((column.querySelector('[aria-current]')?.getBoundingClientRect().top ?? 0) - head)
    })
  await expect.poll(distance, { timeout: 5000 }).toBeLessThan(2)
})

test('a model names the issues of a case, and what two articles differ in', async ({ program }) => {
  const service = new LLMock({ port: 0, host: '127.0.0.1' })
  const issues = [{ issue: '押金的退还', keywords: ['退还押金'] }]
  // The two prompts are told apart by a word each: 案情： asks for the issues, 【甲】 for the
  // comparison.
  service.onMessage(/案情：/, { content: JSON.stringify({ issues }) })
  // Names the article the way a lawyer writes it. The page has to make a link of it, which is
  // pressed for nowhere but waited for below.
  service.onMessage(/【甲】/, { content: '《青梧省住房租赁条例（演示文本）》第七条更严格。' })
  await service.start()
  onTestFinished(() => service.stop())
  // The address is known only once the service runs, and goes in as an argument because the
  // callback can't see this function's variables.
  await program.ask(
    (customBaseUrl) => kestrane.setAiSettings({ provider: 'custom', customBaseUrl, apiKey: 'k', model: 'test-model' }),
    `${service.url}/v1`,
  )
  const search = await program.open('/search')
  await search.getByRole('button', { name: '案情检索' }).click()
  await search.getByLabel('案情描述').fill('租期届满，出租人不退押金。')
  await search.getByRole('button', { name: '分析并检索' }).click()
  await search.getByRole('heading', { name: '押金的退还' }).waitFor()
  await search.getByRole('button', { name: /住房租赁条例.*第七条之一/ }).waitFor()

  const comparison = await program.open('/compare?left=demo-house-leasing-2009&right=demo-housing-rental')
  // Both columns may have a seventh article; the last in the page belongs to the right one.
  await comparison.getByRole('button', { name: '第七条', exact: true }).last().click()
  await comparison.getByRole('button', { name: 'AI 解读差异' }).click()
  await comparison
    .getByRole('region', { name: '差异解读' })
    .getByRole('link', { name: /第七条/ })
    .waitFor()
  await comparison.getByRole('button', { name: '存为笔记' }).click()
  await comparison.getByText('已存为笔记').waitFor()
})
