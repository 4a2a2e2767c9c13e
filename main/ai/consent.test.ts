import { dialog } from 'electron'
import { expect, test, vi } from 'vitest'
import { withdrawAiCloudConsent } from '../base/preferences'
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
  const told = async (address: string) => {
    withdrawAiCloudConsent('custom')
    await ensureCloudSendConsent('custom', address)
    return Object.values(ask.mock.lastCall?.[0] ?? {}).join()
  }
  expect(await told('https://c.cn:8443/v1')).toMatch(/c\.cn:8443.*若在境外，材料将跨境传输(?!.*不加密)/)
  expect(await told('http://c.cn/v1')).toMatch(/若在境外.*材料在路上不加密/)
  expect(await told('http://192.168.1.20:8000/v1')).toMatch(/^(?!.*境外).*材料在路上不加密/)
  ask.mockRestore()
})
