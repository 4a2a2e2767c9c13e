import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { AppUpdateInfo } from '../../../shared/app/app'
import { stubBridge } from '../testBridge'
import { UpdateNotice } from './UpdateNotice'

const release = (latestVersion: string): AppUpdateInfo => ({
  currentVersion: '1.0.0',
  latestVersion,
  hasUpdate: true,
  notes: '',
  downloadUrl: '',
  checkedAt: '',
})

test('a skipped release stays away, and a later one shows its row but opens nothing', async () => {
  const push = stubBridge({ checkAppUpdate: async () => release('1.1.0') })
  render(<UpdateNotice />)
  fireEvent.click(await screen.findByRole('button', { name: '有新版本 v1.1.0' }))
  fireEvent.click(screen.getByRole('button', { name: '跳过这个版本' }))
  act(() => push.onAppUpdateAvailable(release('1.1.0')))
  expect(screen.queryByRole('button')).toBeNull()

  act(() => push.onAppUpdateAvailable(release('1.2.0')))
  expect(screen.getByRole('button', { name: '有新版本 v1.2.0' })).toBeTruthy()
  expect(screen.queryByRole('dialog')).toBeNull()
})
