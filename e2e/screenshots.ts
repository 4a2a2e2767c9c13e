// Photographs every screen of the program, light and dark, wide and narrow, into out/screenshots/. Run it by
// `npm run screenshots`, and look at the pictures: no test sees that a page looks unfinished.

import fs from 'node:fs'
import path from 'node:path'
import type { Page } from 'playwright-core'
import { test } from 'vitest'
import type { Bridge } from '../shared/operations'
import { makeTemporaryFolder, startProgram } from './program'

declare const kestrane: Bridge

const folder = path.resolve(import.meta.dirname, '../out/screenshots')
const SIZES = [
  { name: 'wide', width: 1440, height: 960 },
  { name: 'narrow', width: 720, height: 960 },
]

/** Begins on its route; `act` brings the screen to the state to show. */
type Screen = { name: string; route: string; act?: (page: Page) => Promise<void> }

const SCREENS: Screen[] = [
  { name: 'dashboard', route: '/' },
  { name: 'palette', route: '/', act: (page) => searchFor(page, '违约金') },
  { name: 'settings-general', route: '/settings' },
  { name: 'settings-privacy', route: '/settings?tab=privacy' },
  { name: 'settings-data', route: '/settings?tab=data' },
  {
    name: 'reference-sites',
    route: '/',
    act: (page) => page.getByRole('button', { name: '常用网站' }).click(),
  },
]

test('every screen', async () => {
  fs.rmSync(folder, { recursive: true, force: true })
  const program = startProgram({ databasePath: path.join(makeTemporaryFolder(), 'kestrane.db') })
  const page = await program.page()
  await page.evaluate(fillDesk)
  await photographAll(page, SCREENS)

  await page.evaluate(() => kestrane.setAppLockPassword('', '1234'))
  program.control({ do: 'menu', path: ['窗口', '锁定Kestrane'] })
  await page.getByText('Kestrane已锁定').waitFor()
  await photographAll(page, [{ name: 'lock', route: '/' }])
})

async function photographAll(page: Page, screens: Screen[]) {
  for (const theme of ['light', 'dark']) {
    await page.evaluate((mode) => localStorage.setItem('kestrane-theme-mode', mode), theme)
    for (const { name: size, ...viewport } of SIZES) {
      await page.setViewportSize(viewport)
      for (const screen of screens) await photograph(page, screen, path.join(folder, theme, size))
    }
  }
}

async function photograph(page: Page, { name, route, act }: Screen, target: string) {
  // Each picture begins with the list of sites folded, whatever the last one left.
  await page.evaluate(() => localStorage.removeItem('kestrane-sidebar-links'))
  await page.evaluate(`location.hash = ${JSON.stringify(route)}; location.reload()`)
  await page.getByRole('heading', { level: 1 }).first().waitFor()
  await act?.(page)
  // Late panels, fonts and fades.
  await page.waitForTimeout(400)
  await page.screenshot({ path: path.join(target, `${name}.png`) })
}

async function searchFor(page: Page, query: string) {
  await page.keyboard.press('Control+k')
  await page.keyboard.insertText(query)
  await page.getByRole('option').first().waitFor()
}

/** Runs in the page: a lawyer's ordinary week. */
async function fillDesk() {
  const dayFromNow = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString().slice(0, 10)
  const sale = await kestrane.createFolder({ name: '青屿建材诉临川置业买卖合同纠纷', description: '一审，代理原告' })
  const labour = await kestrane.createFolder({ name: '周某劳动争议仲裁' })
  await kestrane.addFolderAnchor(sale.id, { anchorType: 'judgment_served', date: dayFromNow(-12), basis: '送达回证' })
  await kestrane.addFolderAnchor(sale.id, { anchorType: 'evidence_period_start', date: dayFromNow(-16) })
  await kestrane.addFolderAnchor(labour.id, { anchorType: 'labor_right_known', date: dayFromNow(-345) })
  const [law] = await kestrane.listLaws()
  const articles = law ? await kestrane.listArticles(law.id) : []
  for (const article of articles.slice(0, 4)) await kestrane.getArticle(article.id)
  const notes = [
    {
      title: '违约金调整的举证',
      content: '主张违约金**过分高于**损失的，由违约方举证。\n\n- 实际损失\n- 合同履行情况',
    },
    { title: '', content: '可得利益以订立合同时能够预见的为限。' },
  ]
  for (const note of notes) {
    await kestrane.createNote({ ...note, tags: ['合同'], articleIds: articles.slice(0, 1).map(({ id }) => id) })
  }
  for (const article of articles.slice(0, 2)) await kestrane.addFolderItem(sale.id, 'article', article.id)
}
