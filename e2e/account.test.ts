// A lawyer's notes on the way to the second computer, by the buttons alone: the code that is shown once, a lock at the wrong
// moment, a restart, a note that stands open.

import fs from 'node:fs'
import path from 'node:path'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { TestService } from '../main/account/testService'
import type { Bridge } from '../shared/operations'
import { makeTemporaryFolder, startProgram, until } from './program'

declare const kestrane: Bridge

const PASSWORD = '只有我知道的口令'

test('notes reach the second computer, and the recovery code outlives a lock', async () => {
  const service = new TestService()
  const env = { KESTRANE_API_BASE: await service.listen() }
  const folder = makeTemporaryFolder()
  const first = startProgram({ userDataDir: folder, env })
  await first.ask(async () => {
    await kestrane.setAppLockPassword('', '1234')
    await kestrane.createNote({ title: '违约金的举证', content: '由违约方举证。', tags: [], articleIds: [] })
  })
  const page = await first.open('/settings?tab=account')
  await signIn(page)
  await page.getByRole('button', { name: '开启同步' }).click()
  await choosePassword(page)
  await page.getByRole('button', { name: '继续' }).click()
  const code = page.getByText(/^KESTRANE-/)
  const recoveryCode = (await code.textContent()) ?? ''

  first.control({ do: 'menu', path: ['窗口', '锁定Kestrane'] })
  await page.getByLabel('应用锁密码').fill('1234')
  expect(await code.isVisible()).toBe(false)
  await page.keyboard.press('Enter')
  await page.getByRole('checkbox').check()
  await page.getByRole('button', { name: '已抄好，开启同步' }).click()
  await page.getByRole('button', { name: '立即同步' }).click()
  await page.getByText('已同步', { exact: true }).waitFor()
  await first.kill()

  const second = startProgram({ env })
  const other = await second.open('/settings?tab=account')
  await signIn(other)
  await other.getByRole('button', { name: '开启同步' }).click()
  await other.getByRole('textbox', { name: '恢复码' }).fill(recoveryCode.toLowerCase())
  await choosePassword(other)
  await other.getByRole('dialog').getByRole('button', { name: '开启同步' }).click()
  await other.getByRole('button', { name: '立即同步' }).click()
  await other.getByText('已同步', { exact: true }).waitFor()
  const [note] = await second.ask(() => kestrane.listNotes())
  expect(note).toMatchObject({ title: '违约金的举证', content: '由违约方举证。' })
  const writing = await second.open('/notes')
  await writing.getByRole('button', { name: '编辑' }).click()
  const editor = writing.getByRole('textbox', { name: '笔记内容' })
  await editor.waitFor()

  const restarted = startProgram({ userDataDir: folder, env })
  const again = await restarted.page()
  await again.getByLabel('应用锁密码').fill('1234')
  await again.keyboard.press('Enter')
  const content = '由违约方举证。\n守约方先证明损失。'
  await restarted.ask(([id, content]) => kestrane.updateNote(id, { title: '', content, tags: [], articleIds: [] }), [
    note?.id ?? '',
    content,
  ] as const)
  const settings = await restarted.open('/settings?tab=account')
  await settings.getByRole('button', { name: '立即同步' }).click()
  await settings.getByLabel('同步口令').fill(PASSWORD)
  await settings.getByRole('button', { name: '解锁并同步' }).click()
  await settings.getByText('已同步', { exact: true }).waitFor()
  const stored = fs.readFileSync(path.join(folder, '.kestrane/account.json'), 'utf8')
  for (const { refresh } of service.devices) expect(stored).not.toContain(refresh)

  // The note that stands open on the other computer follows, and the user writes on where it ends.
  await other.getByRole('button', { name: '立即同步' }).click()
  await editor.getByText('守约方先证明损失。').waitFor()
  await editor.press('ControlOrMeta+End')
  await writing.keyboard.insertText('双方都可申请调整。')
  await until('the text of both', () =>
    second.ask(
      async (text) => (await kestrane.listNotes()).some(({ content }) => content === text),
      `${content}双方都可申请调整。`,
    ),
  )
}, 300_000)

async function signIn(page: Page): Promise<void> {
  await page.getByLabel('手机号').fill('13800138000')
  await page.getByRole('button', { name: '获取验证码' }).click()
  await page.getByLabel('验证码').fill('123456')
  await page.getByRole('button', { name: '登录' }).click()
}

async function choosePassword(page: Page): Promise<void> {
  await page.getByLabel('同步口令（至少 8 位）').fill(PASSWORD)
  await page.getByLabel('再输一次').fill(PASSWORD)
}
