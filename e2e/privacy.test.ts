// What a client's secrets pass before they leave, as the lawyer meets it.

import { LLMock } from '@copilotkit/aimock'
import { expect, onTestFinished, test } from 'vitest'
import type { Bridge } from '../shared/operations'
import { startProgram, until } from './program'

declare const kestrane: Bridge

test('three requests at once are shown one by one, a name added for one counts for all, and a lock loses none', async () => {
  // Another address than the loopback one counts as the cloud.
  const service = new LLMock({ port: 0, host: '127.0.0.2' })
  service.onMessage(/./, { content: '好的。' })
  await service.start()
  onTestFinished(() => service.stop())
  const program = startProgram()
  const page = await program.page()
  await page.evaluate(
    async (customBaseUrl) => {
      await kestrane.setAiSettings({ provider: 'custom', customBaseUrl, apiKey: 'sk-1', model: 'test-model' })
      await kestrane.setPreferences({ aiCloudConsent: { custom: true }, aiFirstEgressPreviewed: true })
      await kestrane.setAppLockPassword('', '1234')
      const { id } = await kestrane.createFolder({ name: '货款案' })
      // Both may be called by a word.
      for (const value of ['上海远景科技有限公司', '李和平']) await kestrane.addFolderSubject(id, { value })
    },
    `${service.url.replace('localhost', '127.0.0.2')}/v1`,
  )
  const answers = page.evaluate(async () => {
    const questions = [
      '远景一般，请尽快确认降价。',
      '远景如何，请尽快确认交期。',
      '远景一般，请尽快确认质量，争取和平解决。',
    ]
    const chats = questions.map((content, index) =>
      kestrane.startAiChat(`chat-${index}`, [{ role: 'user', content }], '文书起草·续写'),
    )
    await Promise.all(chats)
  })

  const dialog = page.getByRole('dialog')
  await page.getByRole('button', { name: '加入名单：远景' }).click()
  await page.getByRole('button', { name: '重新脱敏并再看一遍' }).click()
  await page.getByRole('dialog', { name: '发送前确认 · 文书起草' }).waitFor()
  expect(await dialog.textContent()).not.toContain('远景')
  await page.getByRole('button', { name: '确认发送' }).click()

  // The second has nothing left to ask about. The third has, and is asked about again after the lock.
  await page.getByRole('button', { name: '永不发送：和平' }).waitFor()
  program.control({ do: 'menu', path: ['窗口', '锁定Kestrane'] })
  await until('the lock', () => page.evaluate(async () => (await kestrane.getAppLockStatus()).locked))
  await dialog.waitFor({ state: 'hidden' })
  await page.evaluate(() => kestrane.unlockAppLock('1234'))
  await page.getByRole('button', { name: '永不发送：和平' }).click()
  await page.getByRole('button', { name: '重新脱敏并再看一遍' }).click()
  await page.getByRole('button', { name: '确认发送' }).click()
  await answers

  const sent = JSON.stringify(service.getRequests().map(({ body }) => body))
  expect(sent).not.toMatch(/远景|和平/)
  expect(sent.match(/请.{1,12}确认/g)).toHaveLength(3)
})
