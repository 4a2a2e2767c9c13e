import { afterEach, expect, test, vi } from 'vitest'
import {
  checkAppUpdate,
  downloadUrlFor,
  isNewerVersion,
  noUpdate,
  startUpdateRecheck,
  withSourceTag,
} from './releaseCheck'

const comparisons = [
  { released: 'v0.12.0', isNewer: true },
  { released: '0.11.0', isNewer: false },
  { released: '0.11', isNewer: false },
  { released: '0.11.0.1', isNewer: true },
  { released: '0.10.9', isNewer: false },
  { released: '0.11.0-beta.1', isNewer: true },
]

for (const { released, isNewer } of comparisons) {
  test(`${released} ${isNewer ? 'updates' : 'does not update'} 0.11.0`, () => {
    expect(isNewerVersion(released, '0.11.0')).toBe(isNewer)
  })
}

test('each platform gets a package that it can open', () => {
  const manifest = {
    version: '1.0.0',
    downloadUrl: 'https://x.example/mac.dmg?a=1',
    downloads: { win32: 'https://x.example/setup.exe' },
  }
  expect(downloadUrlFor(manifest, 'darwin')).toBe('https://x.example/mac.dmg?a=1&from=app-update')
  expect(downloadUrlFor(manifest, 'win32')).toBe('https://x.example/setup.exe?from=app-update')
  expect(downloadUrlFor(manifest, 'linux')).toBe('https://www.kestrane.example/?from=app-update')
  expect(downloadUrlFor({ version: '1.0.0' }, 'darwin')).toBe('')
  expect(withSourceTag('https://x.example/a?from=shop')).toBe('https://x.example/a?from=shop')
})

test('a check that learns nothing answers that there is no update', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')))
  await expect(checkAppUpdate('0.11.0', '')).resolves.toEqual({ ...noUpdate('0.11.0'), checkedAt: expect.any(String) })
  vi.unstubAllGlobals()
})

afterEach(() => void vi.useRealTimers())

test('the recheck asks once an interval, only while it is allowed, and survives a failure', async () => {
  vi.useFakeTimers()
  const update = { ...noUpdate('1.0.0'), hasUpdate: true }
  const check = vi
    .fn()
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValueOnce(noUpdate('1.0.0'))
    .mockResolvedValue(update)
  const notify = vi.fn()
  let isEnabled = false
  const stop = startUpdateRecheck({ isEnabled: () => isEnabled, check, notify, intervalMs: 10 })
  await vi.advanceTimersByTimeAsync(50)
  expect(check).not.toHaveBeenCalled()
  isEnabled = true
  await vi.advanceTimersByTimeAsync(30)
  expect(check).toHaveBeenCalledTimes(3)
  expect(notify.mock.calls).toEqual([[update]])
  stop()
  await vi.advanceTimersByTimeAsync(50)
  expect(check).toHaveBeenCalledTimes(3)
})
