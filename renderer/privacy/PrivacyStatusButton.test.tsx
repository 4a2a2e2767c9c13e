// What the top bar says of the way that material takes.

import { act, fireEvent, render, screen, within } from '@testing-library/react'
import { MemoryRouter, useLocation, useNavigate } from 'react-router'
import { expect, test, vi } from 'vitest'
import type { EgressEntry, MaskAudit, PrivacyStatus } from '../../shared/privacy/egress'
import { stubBridge } from '../app/testBridge'
import { PrivacyStatusButton } from './PrivacyStatusButton'

const entry: EgressEntry = {
  at: '2026-12-23T08:00:00.000Z',
  feature: '合同审查',
  host: 'api.example.cn',
  model: 'm-1',
  bytes: 0,
  masked: { 当事人: 3, 身份证: 1 },
  hasImage: false,
  isLocal: false,
}
const lastMask: MaskAudit = {
  at: entry.at,
  feature: '合同审查',
  counters: { 当事人: 3 },
  risks: [],
  categories: [],
  payload: '甲公司与乙公司',
  materialStart: 0,
  hasImage: false,
}
const status: PrivacyStatus = {
  mode: 'masked',
  providerLabel: '通义千问',
  host: 'api.example.cn',
  localOnly: false,
  maskEnabled: true,
  todayEgressCount: 2,
  hasMoreToday: false,
  recent: [],
  lastMask: null,
}

function Route() {
  const { pathname, search } = useLocation()
  const navigate = useNavigate()
  return (
    <button type="button" onClick={() => navigate('/qa')}>
      {pathname + search}
    </button>
  )
}

async function showButton(change: Partial<PrivacyStatus> = {}, route = '/folder/f-1') {
  const getPrivacyStatus = vi.fn(async () => ({ ...status, ...change }))
  stubBridge({ getPrivacyStatus })
  render(
    <MemoryRouter initialEntries={[route]}>
      <Route />
      <PrivacyStatusButton />
    </MemoryRouter>,
  )
  await act(async () => {})
  return getPrivacyStatus
}

const risk = { text: '刘总', reason: '疑似姓氏加职务称呼', canAddTerm: true }
const hints: { lastMask: MaskAudit | null; name: string; title: string }[] = [
  {
    lastMask: null,
    name: '隐私状态：云端 · 已脱敏',
    title: '云端 · 已脱敏：发出前在本机替换标识符（点开查看出网台账）',
  },
  {
    lastMask: { ...lastMask, risks: [risk], hasImage: true },
    name: '隐私状态：云端 · 已脱敏，1 处疑似遗漏',
    title: '云端 · 已脱敏：上次发送有 1 处疑似遗漏，点开处理',
  },
  {
    lastMask: { ...lastMask, hasImage: true },
    name: '隐私状态：云端 · 已脱敏',
    title: '云端 · 已脱敏：上次带了图片，没有涂黑的部分原样发出',
  },
  {
    lastMask: { ...lastMask, hasImage: true, isLocal: true },
    name: '隐私状态：云端 · 已脱敏',
    title: '云端 · 已脱敏：发出前在本机替换标识符（点开查看出网台账）',
  },
]
for (const { lastMask, name, title } of hints) {
  test(`its hint is ${title}`, async () => {
    await showButton({ lastMask })
    expect(screen.getByRole('button', { name }).title).toBe(title)
  })
}

test('it stands only where material is sent, and asks again on each page', async () => {
  const getPrivacyStatus = await showButton({}, '/folders')
  expect(screen.queryByRole('button', { name: /隐私状态/ })).toBeNull()
  expect(getPrivacyStatus).not.toHaveBeenCalled()
  await act(async () => fireEvent.click(screen.getByText('/folders')))
  expect(screen.getByRole('button', { name: /隐私状态/ })).toBeTruthy()
})

test('its panel shows requests to models, the text that was sent, and the way to the settings', async () => {
  const upload = { ...entry, feature: '使用统计', model: '' }
  const local = { ...entry, feature: '速记整理', isLocal: true, masked: {} }
  await showButton({ lastMask, recent: [upload, entry, local] })
  const open = () => act(async () => fireEvent.click(screen.getByRole('button', { name: /隐私状态/ })))
  await open()
  const panel = within(screen.getByRole('dialog', { name: '隐私状态' }))
  expect(panel.getAllByRole('listitem').map((row) => row.textContent?.replace(/\d\d:\d\d:\d\d/, ' '))).toEqual([
    '合同审查api.example.cn · 本机替换 4 项 1 KB',
    '速记整理你的电脑 · 无需替换 1 KB',
  ])
  expect(panel.getByText('本机复核未发现疑似遗漏。')).toBeTruthy()
  fireEvent.click(panel.getByRole('button', { name: '查看发出的全文' }))
  expect(screen.queryByRole('dialog', { name: '隐私状态' })).toBeNull()
  expect(screen.getByRole('dialog', { name: '发出的全文 · 合同审查' }).textContent).toContain('甲公司与乙公司')
  fireEvent.click(screen.getByRole('button', { name: '关闭' }))

  await open()
  await act(async () => fireEvent.click(screen.getByRole('button', { name: '隐私设置' })))
  expect(screen.getByText('/settings?tab=privacy')).toBeTruthy()
})

test('nobody is offered a list that does nothing for a model on this computer', async () => {
  await showButton({ mode: 'local', lastMask: { ...lastMask, isPlain: true, isLocal: true } })
  fireEvent.click(screen.getByRole('button', { name: /^隐私状态/ }))
  fireEvent.click(screen.getByRole('button', { name: '查看发出的全文' }))
  fireEvent.change(screen.getByLabelText('在发出的全文中查找'), { target: { value: '甲公司' } })
  expect(screen.getByRole('status').textContent).toContain('名单对它不起作用')
  expect(screen.queryByRole('button', { name: /^永不发送/ })).toBeNull()
})
