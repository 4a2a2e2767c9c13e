// A lawyer looks something up: by a search, beside another law, in a case.

import { expect } from 'vitest'
import { test } from './program'

test('a search leads to an article and back, and a keyword of the facts into the search', async ({ program }) => {
  const page = await program.open('/search')
  await page.getByRole('searchbox', { name: '检索词' }).fill('扣除费用')
  await page.getByRole('button', { name: /住房租赁条例.*第七条之一/ }).click()
  await page.waitForURL(/article/)
  await page.getByRole('button', { name: '后退' }).click()
  await page.getByRole('button', { name: /住房租赁条例.*第七条之一/ }).waitFor()

  await page.getByRole('button', { name: '案情检索' }).click()
  await page.getByLabel('案情描述').fill('租期届满，出租人不退押金，押金，六千元。')
  await page.getByRole('button', { name: '分析并检索' }).click()
  await page.getByText('已按下方关键词直接检索本地法库').waitFor()
  await page
    .getByRole('button', { name: /第9001号/ })
    .first()
    .click()
  await page.getByRole('heading', { name: '裁判要点' }).waitFor()
  await page.getByRole('button', { name: '返回', exact: true }).click()
  await page.getByText('已按下方关键词直接检索本地法库').waitFor()
})

test('a pressed article brings its counterpart to the top of the other column', async ({ program }) => {
  const page = await program.open('/compare?left=demo-housing-rental&right=demo-contract-mediation')
  const [left, right] = [0, 1].map((side) => page.locator('main section').nth(side))
  await left?.getByRole('button', { name: '第九条', exact: true }).click()
  const current = right?.locator('[aria-current]')
  await current?.getByText('第九条', { exact: true }).waitFor()
  const distance = () =>
    right?.evaluate((column) => {
      const head = column.querySelector('header')?.getBoundingClientRect().bottom ?? 0
      return Math.round((column.querySelector('[aria-current]')?.getBoundingClientRect().top ?? 0) - head)
    })
  await expect.poll(distance, { timeout: 5000 }).toBeLessThan(2)
})
