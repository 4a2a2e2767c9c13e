// Pictures of a page in both themes and two widths, for eyes: no test sees that a page looks unfinished. They lie in
// out/screenshots/.

import path from 'node:path'
import type { Page } from 'playwright-core'

const folder = path.resolve(import.meta.dirname, '../out/screenshots')
const THEMES = ['dark', 'light']
const SIZES = [
  { name: 'narrow', width: 720, height: 960 },
  { name: 'wide', width: 1440, height: 960 },
]

/** `arrange` runs anew for each width, for what a change of the width would close. */
export async function photograph(page: Page, name: string, arrange?: () => Promise<void>): Promise<void> {
  for (const { name: size, ...viewport } of SIZES) {
    await page.setViewportSize(viewport)
    await arrange?.()
    for (const theme of THEMES) {
      await page.evaluate(`document.documentElement.dataset.theme = '${theme}'`)
      // Fades are taken as ended.
      await page.screenshot({ path: path.join(folder, theme, size, `${name}.png`), animations: 'disabled' })
    }
  }
}
