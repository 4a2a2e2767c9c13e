// The frame as a lawyer uses it in a morning: Chinese typed through an input method, pages gone to and back, a lock in
// the middle of a sentence.

import path from 'node:path'
import type { CDPSession, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { Bridge } from '../shared/operations'
import { makeTemporaryFolder, type Program, startProgram, until } from './program'

declare const kestrane: Bridge

async function startOnDesk(): Promise<{ program: Program; page: Page; inputMethod: InputMethod }> {
  const program = startProgram({ databasePath: path.join(makeTemporaryFolder(), 'kestrane.db') })
  const page = await program.page()
  await page.getByRole('heading', { name: '工作台' }).waitFor()
  return { program, page, inputMethod: new InputMethod(await page.context().newCDPSession(page)) }
}

/** Types as a Chinese input method does: Latin letters first, then a key that chooses the word. */
class InputMethod {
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

test('the palette takes Chinese from an input method, whose Enter and Escape stay with the text', async () => {
  const { page, inputMethod } = await startOnDesk()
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
  await page.keyboard.press('Enter') // The first entry of the empty palette leads to the settings.
  await page.getByRole('heading', { name: '设置', level: 1 }).waitFor()
})

test('back and forward, tabs and the theme work and are kept', async () => {
  const { page } = await startOnDesk()
  const [back, forward] = ['后退', '前进'].map((name) => page.getByRole('button', { name })) as [
    ReturnType<Page['getByRole']>,
    ReturnType<Page['getByRole']>,
  ]
  await page.getByRole('link', { name: '设置' }).click()
  await page.getByRole('tab', { name: '数据' }).click()
  await page.getByRole('tab', { name: '数据', selected: true }).waitFor()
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

test('the keyboard alone scrolls the page that a link has opened, and folds the sidebar and back', async () => {
  const { page } = await startOnDesk()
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

test('a lock covers every window and costs no unsaved word', async () => {
  const { program, page } = await startOnDesk()
  await page.evaluate(() => kestrane.setAppLockPassword('', '1234'))
  await page.getByRole('link', { name: '设置' }).click()
  await page.getByLabel('律所').fill('青屿律师事务所（写到一半')
  program.control({ do: 'menu', path: ['窗口', '新建窗口'] })
  const other = await program.page(2)
  await other.getByRole('heading', { name: '工作台' }).waitFor()

  program.control({ do: 'menu', path: ['窗口', '锁定Kestrane'] })
  for (const locked of [page, other]) {
    await locked.getByRole('heading', { name: 'Kestrane已锁定' }).waitFor()
    expect(await locked.getByRole('link').count()).toBe(0)
  }
  await page.keyboard.type('错的密码')
  await page.keyboard.press('Enter')
  await page.getByText('密码不正确').waitFor()
  await page.keyboard.type('1234')
  await page.keyboard.press('Enter')
  await other.getByRole('heading', { name: '工作台' }).waitFor()
  await until(
    'the unsaved text',
    async () => (await page.getByLabel('律所').inputValue()) === '青屿律师事务所（写到一半',
  )
})
