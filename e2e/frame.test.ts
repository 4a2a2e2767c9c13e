// The frame as a lawyer uses it in a morning: Chinese typed through an input method, pages gone to and back, a lock in
// the middle of a sentence.

import type { CDPSession, Page } from 'playwright-core'
import { expect } from 'vitest'
import type { Bridge } from '../shared/operations'
import { startProgram, test, until } from './program'

declare const kestrane: Bridge

/** Types as a Chinese input method does: Latin letters first, then a key that chooses the word. */
class InputMethod {
  static async of(page: Page): Promise<InputMethod> {
    return new InputMethod(await page.context().newCDPSession(page))
  }

  constructor(private readonly devtools: CDPSession) {}

  async compose(letters: string): Promise<void> {
    await this.devtools.send('Input.imeSetComposition', {
      text: letters,
      selectionStart: letters.length,
      selectionEnd: letters.length,
    })
  }

  /** What a page sees of a key that belongs to the input method. */
  async press(key: string): Promise<void> {
    await this.devtools.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', key, windowsVirtualKeyCode: 229 })
    await this.devtools.send('Input.dispatchKeyEvent', { type: 'keyUp', key, windowsVirtualKeyCode: 229 })
  }

  async commit(text: string): Promise<void> {
    await this.devtools.send('Input.insertText', { text })
  }
}

test('the palette takes Chinese from an input method, whose Enter and Escape stay with the text', async ({
  program,
}) => {
  const page = await program.open()
  const inputMethod = await InputMethod.of(page)
  await page.getByRole('heading', { name: '工作台' }).waitFor()
  await page.keyboard.press('Control+k')
  const field = page.getByRole('combobox', { name: '快速查找' })
  await field.waitFor()
  await inputMethod.compose('zulin')
  await inputMethod.press('Escape')
  await inputMethod.press('Enter')
  expect(await field.isVisible()).toBe(true)
  await inputMethod.commit('租赁')
  expect(await field.inputValue()).toBe('租赁')
  await page
    .getByRole('option', { name: /租赁条例/ })
    .first()
    .waitFor()

  await field.fill('设置')
  await page.keyboard.press('Escape')
  expect(await field.isVisible()).toBe(false)
  await page.keyboard.press('Control+k')
  await page.keyboard.press('ArrowUp') // The last entry of the empty palette leads to the settings.
  await page.keyboard.press('Enter')
  await page.getByRole('heading', { name: '设置', level: 1 }).waitFor()
})

test('back and forward, tabs and the theme work and are kept', async ({ program }) => {
  const page = await program.open()
  const [back, forward] = ['后退', '前进'].map((name) => page.getByRole('button', { name })) as [
    ReturnType<Page['getByRole']>,
    ReturnType<Page['getByRole']>,
  ]
  await page.getByRole('link', { name: '设置' }).click()
  await page.getByRole('tab', { name: '数据' }).click()
  await page.getByRole('tab', { name: '数据', selected: true }).waitFor()
  await page.keyboard.press('ArrowRight')
  await page.getByRole('tab', { name: '账号', selected: true }).waitFor()
  await page.keyboard.press('ArrowRight')
  await page.getByRole('tab', { name: '通用', selected: true }).waitFor()
  await page.getByRole('button', { name: '深色' }).click()
  const ground = () => page.evaluate('getComputedStyle(document.body).backgroundColor')
  await until('the dark ground', async () => (await ground()) === 'rgb(12, 14, 18)')

  await back.click()
  await page.getByRole('heading', { name: '工作台' }).waitFor()
  expect(await back.getAttribute('aria-disabled')).toBe('true')
  await forward.click()
  await page.getByRole('heading', { name: '设置', level: 1 }).waitFor()
  await page.reload()
  expect(await page.evaluate('document.documentElement.dataset.theme')).toBe('dark')
})

test('the keyboard alone scrolls the page that a link has opened, and folds the sidebar and back', async ({
  program,
}) => {
  const page = await program.open()
  await page.setViewportSize({ width: 900, height: 500 })
  await page.getByRole('link', { name: '设置' }).press('Enter')
  const heading = page.getByRole('heading', { name: '设置', level: 1 })
  await heading.waitFor()
  await page.keyboard.press('End')
  await until('the page to scroll', async () => ((await heading.boundingBox())?.y ?? 0) < 0)

  await page.getByRole('button', { name: '收起导航' }).press('Enter')
  await page.getByRole('button', { name: '展开导航' }).waitFor()
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: '收起导航' }).waitFor()
})

test('a double click on the list of sites opens no site, and a size drawn by mistake can be drawn again', async ({
  program,
}) => {
  const page = await program.open()
  await page.getByRole('button', { name: '常用网站' }).dblclick()
  await page.getByRole('link', { name: '中国裁判文书网' }).click()
  expect(await program.take('openExternal')).toMatchObject({ url: 'https://wenshu.court.gov.cn/' })

  const panel = page.getByRole('dialog', { name: '快速查找' })
  async function openPanel() {
    await page.keyboard.press('Control+k')
    return (await panel.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
  }
  const { x, y, width, height } = await openPanel()
  await page.mouse.move(x + width - 3, y + height - 3)
  await page.mouse.down()
  await page.mouse.move(x + 10, y + 10, { steps: 5 })
  await page.mouse.up()
  await page.keyboard.press('Escape')
  const drawn = await openPanel()
  expect(drawn.width).toBeLessThan(width)
  expect(Math.min(drawn.width, drawn.height)).toBeGreaterThan(200)

  await page.setViewportSize({ width: 300, height: 300 })
  await until('the squeezed panel', async () => ((await panel.boundingBox())?.width ?? 0) < drawn.width)
  await page.keyboard.press('Escape')
  await page.setViewportSize({ width: 1440, height: 900 })
  expect(await openPanel()).toMatchObject({ width: drawn.width, height: drawn.height })
})

test('a lock leaves nothing in any window to read or to reach, and gives all of it back', async () => {
  const program = startProgram()
  const page = await program.page()
  await page.evaluate(() => kestrane.setAppLockPassword('', '1234'))
  program.control({ do: 'menu', path: ['窗口', '新建窗口'] })
  const other = await program.page(2)
  await other.getByRole('heading', { name: '工作台' }).waitFor()
  // What floats lies beside the frame, not in it.
  await page.keyboard.press('Control+k')
  const palette = page.getByRole('combobox', { name: '快速查找' })
  await palette.fill('租赁')
  await page.getByRole('option').first().waitFor()
  await other.evaluate('getSelection().selectAllChildren(document.body)')

  program.control({ do: 'menu', path: ['窗口', '锁定Kestrane'] })
  for (const locked of [page, other]) {
    await locked.getByRole('heading', { name: 'Kestrane已锁定' }).waitFor()
    expect(await readAll(locked)).toEqual({
      text: 'Kestrane已锁定输入应用锁密码以继续解锁',
      selected: '',
      title: 'Kestrane',
      isFound: false,
      names: ['Kestrane', 'Kestrane已锁定', '应用锁密码', '解锁', '输入应用锁密码以继续'],
    })
    await locked.keyboard.press('Control+k')
    for (let stop = 0; stop < 4; stop++) {
      await locked.keyboard.press('Tab')
      expect(await locked.evaluate('document.activeElement.checkVisibility()')).toBe(true)
    }
  }
  await page.getByLabel('应用锁密码').fill('错的密码')
  await page.keyboard.press('Enter')
  await page.getByText('密码不正确').waitFor()
  await page.keyboard.type('1234')
  await page.keyboard.press('Enter')
  await other.getByRole('heading', { name: '工作台' }).waitFor()
  await page.keyboard.type('合同')
  await until('the palette with its text', async () => (await palette.inputValue()) === '租赁合同')
  await page.keyboard.press('Escape')
  expect(await palette.isVisible()).toBe(false)
})

/** All that a passer-by could learn of the page: by looking, copying, searching, or a screen reader. */
async function readAll(page: Page) {
  const devtools = await page.context().newCDPSession(page)
  const { nodes } = await devtools.send('Accessibility.getFullAXTree')
  const names = nodes.filter(({ ignored }) => !ignored).map(({ name }) => String(name?.value ?? ''))
  return {
    text: (await page.evaluate<string>('document.body.innerText')).replaceAll(/\s/g, ''),
    selected: await page.evaluate('getSelection().toString()'),
    title: await page.title(),
    isFound: await page.evaluate("window.find('工作台') || window.find('租赁')"),
    names: [...new Set(names.filter(Boolean))].sort(),
  }
}
