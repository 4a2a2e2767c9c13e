// A lawyer's case, as far as the screens take it: written notes that nothing loses, and a service date that becomes a
// deadline, a reminder and an entry in the calendar.

import fs from 'node:fs'
import path from 'node:path'
import { createCanvas } from '@napi-rs/canvas'
import Database from 'better-sqlite3'
import { expect } from 'vitest'
import type { Bridge } from '../shared/operations'
import { dropFiles } from './files'
import { makeTemporaryFolder, startProgram, test } from './program'

/**
 * A type for this process only: the functions given to `ask` use the name where they run, in the
 * page, and nothing else here can call it.
 */
declare const kestrane: Bridge

/** So long ago that no holiday moves its deadline into the future. */
const SERVED = new Date(Date.now() - 40 * 86_400_000).toLocaleDateString('sv')

test('a note with a list, a colour and a picture is whole after its window was closed in mid-sentence', async () => {
  const userDataDir = makeTemporaryFolder()
  const picture = path.join(userDataDir, '送达回证.png')
  fs.writeFileSync(picture, createCanvas(300, 200).toBuffer('image/png'))
  const first = startProgram({ userDataDir })
  const page = await first.page()
  await page.getByRole('link', { name: '笔记' }).click()
  await page.getByRole('button', { name: '新建笔记' }).click()
  await page.getByLabel('笔记标题').fill('上诉要点')
  const editor = page.getByRole('textbox', { name: '笔记内容' })
  await editor.click()
  // The list is begun before the first word, and Enter opens its second item. The colour is chosen
  // only then, so it applies from 举证责任 on.
  await page.getByRole('button', { name: '无序列表' }).click()
  await editor.pressSequentially('违约金')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: '重点文字' }).click()
  await editor.pressSequentially('举证责任')
  await dropFiles(page, '[aria-label="笔记内容"]', [picture])
  await editor.locator('img').waitFor()
  await page.getByRole('button', { name: '保存笔记' }).click()

  await page.getByRole('button', { name: '编辑' }).click()
  await editor.click()
  // A click puts the caret wherever it lands. The new sentence has to come after the list, because
  // the two items are compared exactly below.
  await page.keyboard.press('Control+End')
  await editor.pressSequentially('下周一前递交上诉')
  // No button saves this sentence, so it survives only if the closing page still gets it to the
  // disk. The exit is awaited because the next program takes over the same folder.
  first.control({ do: 'close', window: 1 })
  await first.exited

  const second = startProgram({ userDataDir })
  const again = await second.page()
  await again.getByRole('link', { name: '笔记' }).click()
  const note = again.getByRole('article').filter({ hasText: '上诉要点' })
  await note.getByText('下周一前递交上诉').waitFor()
  // The link may draw the page anew.
  await expect.poll(() => note.getByRole('listitem').allTextContents()).toEqual(['违约金', '举证责任'])
  expect(await note.locator('img').getAttribute('src')).toMatch(/^kestrane-att:/)

  // A synced note comes without its pictures, and shows where one is missing.
  await second.ask(() =>
    kestrane.createNote({ title: '收据', content: '![](kestrane-att://a1)', tags: [], articleIds: [] }),
  )
  // Playwright's `waitFor` wants a visible element with a box of some size, so an image that
  // collapsed to nothing would time out here.
  const synced = (await second.open('/notes')).getByRole('article').filter({ hasText: '收据' })
  await synced.locator('img').waitFor()
})

test('a service date becomes a deadline, a reminder and an entry in the calendar', async () => {
  const userDataDir = makeTemporaryFolder()
  const program = startProgram({ userDataDir })
  const page = await program.page()
  await page.getByRole('link', { name: '案件夹' }).click()
  await page.getByLabel('快速新建案件夹').fill('青屿建材诉临川置业')
  await page.keyboard.press('Enter')
  await page.getByText('手工加关键日期').click()
  await page.getByLabel('发生了什么').selectOption('判决书送达')
  await page.getByRole('button', { name: '民事一审判决' }).click()
  await page.getByLabel('哪一天').fill(SERVED)
  await page.getByRole('button', { name: '算出期限' }).click()
  await page.getByRole('article').getByText('民事一审判决上诉期').waitFor()

  const calendar = path.join(makeTemporaryFolder(), '期限.ics')
  // The answer is queued before the click, because a dialog that finds none waiting is cancelled.
  program.answerSaveDialog(calendar)
  await page.getByRole('button', { name: '导出到系统日历' }).click()
  await page.getByText(`已导出：${calendar}`).waitFor()
  expect(fs.readFileSync(calendar, 'utf8')).toContain(`SUMMARY:民事一审判决上诉期届满（${SERVED} `)
  await program.quit()
  // On a slow machine the reminder has come already, also while the program was ending: it may come again.
  const settings = path.join(userDataDir, 'preferences.json')
  // The settings are changed between two runs, while no program holds them. The spread keeps all
  // of them but the list of sent reminders; without a file there is no list to empty.
  if (fs.existsSync(settings)) {
    const stored = JSON.parse(fs.readFileSync(settings, 'utf8'))
    fs.writeFileSync(settings, JSON.stringify({ ...stored, deadlineRemindersSent: [] }))
  }

  // Reminders are looked for soon after each start.
  const reminder = await startProgram({ userDataDir }).take('notification')
  // The number of days depends on the day of the run, so only its place in the title is checked.
  expect(reminder.title).toMatch(/^民事一审判决上诉期·已过期 \d+ 天$/)
})

test('a change that the disk refuses is never called done, and what was typed for it stays', async ({ program }) => {
  const id = await program.ask(async (date) => {
    const matter = await kestrane.createFolder({ name: '青屿建材诉临川置业', description: '' })
    await kestrane.addFolderAnchor(matter.id, { anchorType: 'judgment_served', date })
    return matter.id
  }, SERVED)
  const page = await program.open(`/folder/${id}?tab=deadlines`)
  const complete = page.getByRole('button', { name: '将民事一审判决上诉期标记为已完成' })
  await complete.waitFor()
  // A second connection to the file that the running program uses. Triggers belong to the schema,
  // so they also stop the writes of the program's own connection. The page is loaded first and
  // needs no write after that to show its button.
  const db = new Database(path.join(program.userDataDir, 'kestrane.db'))
  for (const write of ['INSERT', 'UPDATE']) {
    // An SQLite trigger names one kind of write, hence one for each. It fires before the row is
    // touched and fails the statement with the message 'full'.
    db.exec(`CREATE TRIGGER refuse_${write} BEFORE ${write} ON folder_events BEGIN SELECT RAISE(FAIL, 'full'); END`)
  }
  await complete.click()
  await page.getByText('操作没有完成，请再试一次').waitFor()
  // Counted only after the failure is on the screen; any earlier, a count of 0 would prove
  // nothing.
  expect(await page.getByText('已标记完成').count()).toBe(0)

  // The triggers are still in place, so this write is refused too, and the form must stay open
  // with its text.
  await page.getByRole('button', { name: '加关键日期' }).click()
  await page.getByLabel(/^依据/).fill('传票')
  await page.getByRole('button', { name: '记下日期' }).click()
  await page.getByText('日期没有记下，请再试一次').waitFor()
  expect(await page.getByLabel(/^依据/).inputValue()).toBe('传票')
  for (const write of ['INSERT', 'UPDATE']) db.exec(`DROP TRIGGER refuse_${write}`)
  db.close()
})
