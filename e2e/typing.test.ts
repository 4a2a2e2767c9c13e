// What a lawyer types is there again, whatever happens to the page, the window or the program right after the last letter.

import fs from 'node:fs'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { Bridge } from '../shared/operations'
import { makeTemporaryFolder, type Program, startProgram, until } from './program'

/**
 * Each test types something, interrupts the program at once or after a promised delay, and then
 * looks for the text in the field, in the stored data or in both. The current program and page are
 * kept in two variables that `start` replaces, and the helpers read them at each call, so they
 * reach the new program after a restart. This works only while the tests of the file run one after
 * another. A restart on the same folder finds what the earlier run saved; the lock helpers need
 * the password 1234 to be set first.
 */
declare const kestrane: Bridge

let program: Program
let page: Page

/**
 * A function and not a constant, because a locator stays bound to the page it was made from and
 * `page` changes with each start.
 */
const firm = () => page.getByLabel('律所')

async function start(userDataDir: string) {
  program = startProgram({ userDataDir })
  page = await program.page()
}

/**
 * Waits for the lock screen, so a caller can go on at once. Without a password set it would never
 * appear.
 */
async function lock() {
  program.control({ do: 'menu', path: ['窗口', '锁定Kestrane'] })
  await page.getByRole('heading', { name: 'Kestrane已锁定' }).waitFor()
}

async function unlock() {
  await page.getByRole('heading', { name: 'Kestrane已锁定' }).waitFor()
  // Typed without clicking a field, so the lock screen must put the focus on its password field
  // itself.
  await page.keyboard.type('1234')
  await page.keyboard.press('Enter')
}

test('every letter typed into a settings field survives leaving, reload, lock, closing and quit', async () => {
  const userDataDir = makeTemporaryFolder()
  await start(userDataDir)
  await page.evaluate(() => kestrane.setAppLockPassword('', '1234'))
  await page.getByRole('link', { name: '设置' }).click()

  async function startAgain() {
    // The old process must be gone first: a second start on a folder in use ends at once and
    // leaves the window to the running one.
    await program.exited
    await start(userDataDir)
    await unlock()
  }
  const events: [string, () => Promise<unknown>][] = [
    ['青', () => page.getByRole('link', { name: '工作台' }).click()],
    ['屿', () => page.reload()],
    ['律', () => lock().then(unlock)],
    ['师', () => lock().then(() => page.reload().then(unlock))],
    [
      '事',
      () => {
        // Closing the only window ends the program, which startAgain then waits for.
        program.control({ do: 'close', window: 1 })
        return startAgain()
      },
    ],
    ['务', () => program.quit().then(startAgain)],
    ['所', () => lock().then(() => program.quit().then(startAgain))],
  ]
  let typed = ''
  for (const [letter, happen] of events) {
    typed += letter
    // Focuses the field and puts the caret behind the earlier letters, as the page may have been
    // loaded anew since the last one.
    await firm().press('End')
    await page.keyboard.insertText(letter)
    // Follows the letter with no pause, so a save that waits for a quiet moment has not had one
    // yet.
    await happen()
    await page.getByRole('link', { name: '设置' }).click()
    await until(`${typed} in its field`, async () => (await firm().inputValue()) === typed)
    // The field alone could be filled from a kept draft; this asks the stored preferences as well.
    // After the third event, for example, both must hold 青屿律.
    await until(`${typed} in the file`, () =>
      page.evaluate(async (text) => (await kestrane.getPreferences()).lawyerProfile.firm === text, typed),
    )
  }
  expect(typed).toBe('青屿律师事务所')
}, 180_000)

test('last words on a note, typed before a lock and a quit, are stored though nobody opens the note again', async () => {
  const userDataDir = makeTemporaryFolder()
  await start(userDataDir)
  await page.evaluate(async () => {
    await kestrane.setAppLockPassword('', '1234')
    // Promise.all keeps the order of the titles, and the gap skips 上诉要点, so the star goes to 收费标准
    // and not to the note edited below.
    const [, first] = await Promise.all(
      ['上诉要点', '收费标准'].map((title) => kestrane.createNote({ title, content: title, tags: [], articleIds: [] })),
    )
    await kestrane.toggleNoteStar(first?.id ?? '')
  })
  await page.getByRole('link', { name: '笔记' }).click()
  await page.getByRole('button', { name: '上诉要点', exact: true }).click()
  const card = page.getByRole('article').filter({ hasText: '上诉要点' })
  await card.hover()
  await card.getByRole('button', { name: '编辑' }).click()
  await page.getByRole('textbox', { name: '笔记内容' }).pressSequentially('：举证期限')
  // The lock comes right after the last letter, with the editor still open, and the program then
  // quits while locked.
  await lock()
  await program.quit()
  await start(userDataDir)
  await unlock()
  // Asks for the stored notes and opens no editor, since opening one could itself bring back and
  // save the text.
  await until('the last words', () =>
    page.evaluate(async () => (await kestrane.listNotes()).some(({ content }) => content === '上诉要点：举证期限')),
  )
}, 120_000)

test('after an unlock the user goes on where the lock came, in the midst of a note or in its title', async () => {
  await start(makeTemporaryFolder())
  await page.evaluate(() => kestrane.setAppLockPassword('', '1234'))
  await page.getByRole('link', { name: '笔记' }).click()
  await page.getByRole('button', { name: '新建笔记' }).click()
  const title = page.getByLabel('笔记标题')
  const text = page.getByRole('textbox', { name: '笔记内容' })
  async function goOnAfterLock(field: Locator, typed: string) {
    await lock()
    await unlock()
    // Nothing is clicked after the unlock. The text goes to the focused element, so the focus must
    // have come back by itself, and the caret with it.
    await until('the focus', () => field.evaluate((element) => element.matches(':focus')))
    await page.keyboard.insertText(typed)
  }
  await text.fill('调减违约金')
  // Three steps left from the end of 调减违约金 put the caret after 调减. There 过 goes in before the lock
  // and 高 after it, which gives 调减过高违约金; a caret lost to either end would give another order.
  for (const _ of '违约金') await text.press('ArrowLeft')
  await page.keyboard.insertText('过')
  await goOnAfterLock(text, '高')
  await title.fill('上诉')
  await goOnAfterLock(title, '要点')
  expect([await title.inputValue(), await text.textContent()]).toEqual(['上诉要点', '调减过高违约金'])
})

test('the program ends only when the disk has taken what was typed, and a backup that was begun', async () => {
  const userDataDir = makeTemporaryFolder()
  await start(userDataDir)
  await page.getByRole('link', { name: '笔记' }).click()
  await page.getByRole('button', { name: '新建笔记' }).click()
  // As on a full disk, nothing can be written there.
  const folder = path.join(userDataDir, 'typed')
  // A plain file under the folder's name makes every write inside it fail.
  fs.writeFileSync(folder, '')
  await page.getByLabel('笔记标题').pressSequentially('庭审要点')
  await page.getByText('刚才写的内容没有保存成功').first().waitFor()
  const backup = path.join(userDataDir, 'evening.ksbak')
  program.answerSaveDialog(backup)
  // Not awaited, because the program is told to quit while the backup runs; the answer may never
  // reach the page, so its failure is ignored.
  void page.evaluate(() => kestrane.backupDatabase('12345678')).catch(() => {})
  await program.take('showSaveDialog')
  // Any name containing `evening` will do, so the quit can come as soon as the backup has begun to
  // write, even under a temporary name.
  await until('the backup', () => fs.readdirSync(userDataDir).some((name) => name.includes('evening')))
  program.control({ do: 'quit' })
  expect(await program.take('showMessageBox')).toMatchObject({ message: '你写的内容还没有全部保存' })
  // When the question about unsaved text appears, the backup is already there under its final
  // name.
  expect(fs.existsSync(backup)).toBe(true)
  // With the obstacle gone the title can be written, and only then is the end of the program
  // awaited.
  fs.rmSync(folder)
  await program.exited
  await start(userDataDir)
  await page.getByRole('link', { name: '笔记' }).click()
  await page.getByRole('button', { name: '新建笔记' }).click()
  await until('the title', async () => (await page.getByLabel('笔记标题').inputValue()) === '庭审要点')
})

/** What a crash may take, at most. */
const PROMISED_MS = 2000

test('what two windows write in one court form, and each on a note of its own, outlives a crash', async () => {
  const userDataDir = makeTemporaryFolder()
  await start(userDataDir)
  const form = `/forms/${encodeURIComponent('民事起诉状（民间借贷纠纷）')}`
  const claims = (window: Page) => window.getByLabel('诉讼请求', { exact: true })
  const note = (window: Page) => window.getByRole('textbox', { name: '笔记内容' })
  async function compose(window: Page) {
    await window.evaluate("location.assign('#/notes')")
    await window.getByRole('button', { name: '新建笔记' }).click()
    return note(window)
  }
  const windows = [await program.open(form), await program.open(form)]
  const words = ['判令被告还款。', '判令被告付息。']
  // Both windows type into the same field at the same time, so their letters may mix in any order.
  await Promise.all(windows.map((window, index) => claims(window).pressSequentially(words[index] ?? '')))
  for (const [index, window] of windows.entries()) {
    // Each window must show all 7 + 7 = 14 characters before it leaves the form; the length is
    // compared because the order is open.
    await until('both texts', async () => (await claims(window).inputValue()).length === words.join('').length)
    await (await compose(window)).pressSequentially(words[index] ?? '')
  }
  // Text older than this must survive, so the kill comes only after the full span.
  await wait(PROMISED_MS)
  await program.kill()

  await start(userDataDir)
  const again = [await program.open('/'), await program.open('/')]
  const found = []
  for (const window of again) {
    const text = await compose(window)
    await until('the words', async () => (await text.textContent()) !== '')
    found.push(await text.textContent())
  }
  // Either window may get either note, so both lists are sorted before they are compared.
  expect(found.sort()).toEqual([...words].sort())
  const later = claims(await program.open(form))
  // An empty field counts as not loaded yet, and the wait goes on until there is text to return.
  const kept = await until('the form', async () => (await later.inputValue()) || undefined)
  // Compares the characters regardless of order: none may be missing or doubled, however the two
  // texts were mixed.
  expect([...kept].sort()).toEqual([...words.join('')].sort())
}, 180_000)

test('a window whose page process was killed comes back by itself, with the last words on a note', async () => {
  await start(makeTemporaryFolder())
  await page.evaluate(() => kestrane.createNote({ title: '', content: '举证期限', tags: [], articleIds: [] }))
  const writing = await program.open('/notes')
  await writing.getByRole('button', { name: '编辑' }).click()
  await writing.getByRole('textbox', { name: '笔记内容' }).press('ControlOrMeta+End')
  await writing.keyboard.insertText('届满')
  await wait(PROMISED_MS)
  const session = await writing.context().newCDPSession(writing)
  // The crash takes the process that should answer, so the command itself may fail, which is
  // expected here. The first window stays alive and asks for the notes below.
  await session.send('Page.crash').catch(() => {})
  // Nobody else would store them.
  await until('the last words', () =>
    page.evaluate(async () => (await kestrane.listNotes()).some(({ content }) => content === '举证期限届满')),
  )
})
