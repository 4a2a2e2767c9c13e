import { dialog } from 'electron'
import { expect, test, vi } from 'vitest'
import { ensureCloudSendConsent } from './consent'

test('each cloud service is asked about until the user has agreed', async () => {
  const ask = vi.spyOn(dialog, 'showMessageBox').mockResolvedValue({ response: 1, checkboxChecked: false })
  expect(await ensureCloudSendConsent('ollama', 'http://127.0.0.1:11434/v1')).toBeNull()
  expect(ask).not.toHaveBeenCalled()
  expect(await ensureCloudSendConsent('qwen', 'https://a.cn')).toContain('已取消：材料未发送')
  ask.mockResolvedValue({ response: 0, checkboxChecked: false })
  expect(await ensureCloudSendConsent('qwen', 'https://a.cn')).toBeNull()
  expect(await ensureCloudSendConsent('qwen', 'https://a.cn')).toBeNull()
  expect(ask).toHaveBeenCalledTimes(2)
  expect(await ensureCloudSendConsent('openrouter', 'https://b.com')).toBeNull()
  expect(ask.mock.lastCall).toMatchObject([{ detail: expect.stringContaining('材料将跨境传输') }])
  await ensureCloudSendConsent('custom', 'https://c.cn:8443/v1')
  expect(ask.mock.lastCall).toMatchObject([{ message: expect.stringContaining('c.cn:8443') }])
  ask.mockRestore()
})
