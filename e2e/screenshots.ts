// `npm run screenshots -- PATTERN` photographs the screens of screens.ts whose names hold the pattern, or a route such as
// "/laws". DATABASE=FILE shows them with a copy of that database.

import type { Page } from 'playwright-core'
import type { Bridge } from '../shared/operations'
import { photograph } from './photograph'
import { startProgram, test } from './program'
import { fillDesk, type Screen, screens } from './screens'

declare const kestrane: Bridge

const database = process.env.DATABASE
const pattern = process.env.SCREENS ?? ''
const chosen: Screen[] = pattern.startsWith('/')
  ? [{ name: pattern.replace(/\W+/g, '-').slice(1) || 'home', route: pattern }]
  : screens.filter(({ name }) => name.includes(pattern))
const routes = new Map<string, string>()

test.override('options', { scope: 'file' }, { database })

test.beforeAll(async ({ running }) => {
  await running.ask(fillDesk)
  // Before the first picture, so that all show the same desk.
  for (const { name, route } of chosen) routes.set(name, typeof route === 'string' ? route : await running.ask(route))
})

for (const { name, act } of chosen) {
  test.concurrent(name, async ({ running }) => {
    const page = await running.open(routes.get(name))
    // The windows share what they store, and no picture may change another.
    await page.addInitScript('Storage.prototype.setItem = () => {}')
    await photograph(page, name, async () => {
      await reload(page)
      await act?.(page)
      await settle(page)
    })
    await page.close()
  })
}

test.runIf('lock'.includes(pattern))('lock', async () => {
  const program = startProgram()
  const page = await program.page()
  await program.ask(() => kestrane.setAppLockPassword('', '1234'))
  program.control({ do: 'menu', path: ['窗口', '锁定Kestrane'] })
  await page.getByText('Kestrane已锁定').waitFor()
  await photograph(page, 'lock', () => reload(page))
})

async function reload(page: Page): Promise<void> {
  await page.reload()
  await page.getByRole('heading', { level: 1 }).first().waitFor()
  await settle(page)
}

/** Late panels and fonts. */
async function settle(page: Page): Promise<void> {
  await page.waitForTimeout(400)
}
