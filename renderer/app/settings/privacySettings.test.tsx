// The privacy tab changes what the main process enforces, and never says that a word is protected when it isn't.

import { act, fireEvent, render, screen, within } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { beforeEach, expect, test } from 'vitest'
import type { Preferences } from '../../../shared/app/app'
import type { EgressEntry, PrivacyStatus } from '../../../shared/privacy/egress'
import type { MaskTermList } from '../../../shared/privacy/maskTermLists'
import { useAppStore } from '../../base/store'
import { ConfirmDialogHost } from '../../ui/ConfirmDialog'
import { stubBridge } from '../testBridge'
import { SettingsPage } from './SettingsPage'

let file: Partial<Preferences>
let entries: EgressEntry[]

beforeEach(async () => {
  file = {
    aiLocalOnly: false,
    aiMaskIdentifiers: true,
    aiCloudConsent: { qwen: true },
    maskForceTerms: ['星海项目', '甲'.repeat(41)],
    maskRedactTerms: [],
  }
  entries = Array.from(
    { length: 7 },
    (_, index): EgressEntry => ({
      at: '2026-12-23T08:00:00.000Z',
      feature: `功能 ${index}`,
      host: 'api.example.cn',
      model: 'm-1',
      bytes: 2048,
      masked: index === 0 ? { 当事人: 3, 身份证: 1 } : {},
      hasImage: index === 1,
      isLocal: index === 2,
    }),
  )
  stubBridge({
    getPreferences: async () => structuredClone(file) as Preferences,
    setPreferences: async (input) => structuredClone(Object.assign(file, input)) as Preferences,
    addMaskTerm: async (list: MaskTermList, term: string) => {
      // Another window has added one meanwhile.
      file[list] = [...(file[list] ?? []), '青屿建材', term.trim()]
      return structuredClone(file) as Preferences
    },
    getPrivacyStatus: async () => ({ recent: entries, todayEgressCount: entries.length }) as PrivacyStatus,
    clearEgressLog: async () => entries.splice(0).length,
    exportEgressLog: async () => ({ status: 'failed', message: '台账里还没有记录' }),
  })
  render(
    <MemoryRouter initialEntries={['/settings?tab=privacy']}>
      <SettingsPage theme="light" onThemeChange={() => {}} />
      <ConfirmDialogHost />
    </MemoryRouter>,
  )
  await act(async () => {})
})

const press = (name: string) => act(async () => fireEvent.click(screen.getByRole('button', { name })))
const lastToast = () => useAppStore.getState().toasts.at(-1)?.message

test('a switch is stored at once, and a remembered consent can be taken back', async () => {
  await act(async () => fireEvent.click(screen.getByLabelText(/^发送前脱敏/)))
  expect(file.aiMaskIdentifiers).toBe(false)
  expect(lastToast()).toBe('已关闭发送前脱敏：标识符将随材料原样发出')
  await press('收回确认')
  expect(file.aiCloudConsent).toEqual({})
  expect(screen.queryByText(/已记住发送确认/)).toBeNull()
})

test('only words that take part are listed, and a new one joins what the file holds', async () => {
  const list = () => within(screen.getByRole('group', { name: '强制化名' })).getAllByRole('button')
  const words = () => list().map((button) => button.title)
  const field = screen.getByLabelText('加入强制化名', { selector: 'input' })
  const add = async (word: string) => {
    fireEvent.change(field, { target: { value: word } })
    await press('加入强制化名')
  }
  expect(words()).toEqual(['删除 星海项目'])
  await add(' 甲 ')
  expect(lastToast()).toBe('词条至少两个字：单字整词替换会误伤正文')
  await add('甲'.repeat(41))
  expect(lastToast()).toContain('词条最多 40 个字')
  expect(field).toHaveProperty('value', '甲'.repeat(41))
  await add('江北三期')
  expect(words()).toEqual(['删除 星海项目', '删除 青屿建材', '删除 江北三期'])
  expect(field).toHaveProperty('value', '')
})

test('the ledger unfolds, and is cleared after a question', async () => {
  const rows = () => screen.queryAllByText(/^功能/).length
  expect(rows()).toBe(6)
  expect(screen.getByText('本机替换 当事人 3 处、身份证 1 处')).toBeTruthy()
  expect(screen.getByText('你的电脑')).toBeTruthy()
  await press('展开最近 7 条')
  expect(rows()).toBe(7)
  await press('清除台账')
  await press('确认')
  expect(lastToast()).toBe('已清除 7 条台账记录')
  expect(screen.getByText('台账里没有记录。')).toBeTruthy()
  await press('导出 CSV')
  expect(lastToast()).toBe('台账里还没有记录')
})

test('a word that was typed and not added waits in its field while the user looks at another tab', async () => {
  const field = () => screen.getByLabelText<HTMLInputElement>('加入永不发送', { selector: 'input' })
  fireEvent.change(field(), { target: { value: '底价' } })
  await act(async () => fireEvent.click(screen.getByRole('tab', { name: '数据' })))
  await act(async () => fireEvent.click(screen.getByRole('tab', { name: '隐私与安全' })))
  expect(field().value).toBe('底价')
  fireEvent.change(field(), { target: { value: '' } })
})
