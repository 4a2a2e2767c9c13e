// What the user sees of a request that waits, and that each answer belongs to the request that was read.

import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { Preferences } from '../../shared/app/app'
import type { HeldPreview } from '../../shared/privacy/egress'
import { stubBridge } from '../app/testBridge'
import { useAppStore } from '../base/store'
import { EgressPreviewDialog } from './EgressPreviewDialog'

const preview: HeldPreview = {
  id: 'one',
  at: '2026-12-23T08:00:00.000Z',
  feature: '合同审查·付款',
  counters: { 当事人: 3, 身份证: 0 },
  risks: [
    { text: '刘总', reason: '疑似姓氏加职务称呼', canAddTerm: true },
    { text: '622202100111624570', reason: '疑似证件或银行卡号', canAddTerm: false },
  ],
  categories: [{ category: '医疗健康', note: '病情', samples: ['病历', '癫痫'] }],
  payload: '你是律师助手。\n刘总向甲公司供货。……王海涛签收，王海涛付款1,280万元。',
  materialStart: 8,
  shownPayload: '刘总向甲公司供货。',
  hasImage: false,
  host: 'api.example.cn',
  heldFor: 'risks',
  isReworked: false,
}

async function showDialog(openId: string | null = null) {
  const respondEgressPreview = vi.fn(async () => {})
  const addMaskTerm = vi.fn(async (_list: string, _term: string) => ({}) as Preferences)
  const push = stubBridge({ respondEgressPreview, addMaskTerm, repeatPrivacyQuestion: async () => openId })
  render(<EgressPreviewDialog />)
  await act(async () => {})
  return { respondEgressPreview, addMaskTerm, push, show: (held: HeldPreview) => act(() => push.onEgressPreview(held)) }
}
const button = (name: string) => screen.getByRole('button', { name })
const dialogText = () => screen.getByRole('dialog').textContent ?? ''

test('a word that was missed is put on a list, and the request is masked anew', async () => {
  const { show, respondEgressPreview, addMaskTerm } = await showDialog()
  show(preview)
  expect(screen.getByRole('dialog', { name: '已暂停 · 合同审查' })).toBeTruthy()
  expect(dialogText()).toContain('付款，即将发往 api.example.cn；本机已替换 当事人 3 处，模型看到的是化名。')
  expect(screen.queryByRole('button', { name: '加入名单：622202100111624570' })).toBeNull()

  addMaskTerm.mockRejectedValueOnce(new Error('这张表已有 100 条'))
  await act(async () => fireEvent.click(button('加入名单：刘总')))
  expect(useAppStore.getState().toasts.at(-1)?.message).toBe('这张表已有 100 条')
  expect(button('确认发送')).toBeTruthy()

  await act(async () => fireEvent.click(button('加入名单：刘总')))
  expect(addMaskTerm).toHaveBeenLastCalledWith('maskForceTerms', '刘总')
  expect(screen.getByText('已加入名单')).toBeTruthy()
  expect(useAppStore.getState().toasts.at(-1)?.message).toBe('已加入强制化名：刘总')
  fireEvent.click(button('重新脱敏并再看一遍'))
  expect(respondEgressPreview).toHaveBeenCalledExactlyOnceWith('one', 'rework')
  expect(screen.queryByRole('dialog')).toBeNull()

  // It comes back with its text open.
  show({ ...preview, id: 'two', risks: [], counters: {}, heldFor: 'always', isReworked: true })
  expect(dialogText()).toContain('本次没有需要替换的内容。')
  expect(dialogText()).toContain('确认后「合同审查」本次不再询问')
  expect(button('确认发送')).toBeTruthy()
  expect(screen.getByText('刘总向甲公司供货。')).toBeTruthy()
})

test('the second click of a double click does not send the next request', async () => {
  const { show, respondEgressPreview } = await showDialog()
  show(preview)
  fireEvent.click(button('确认发送'), { detail: 1 })
  show({ ...preview, id: 'two' })
  fireEvent.click(button('确认发送'), { detail: 2 })
  expect(respondEgressPreview.mock.calls).toEqual([['one', 'send']])
  fireEvent.keyDown(window, { key: 'Escape' })
  expect(respondEgressPreview.mock.calls.at(-1)).toEqual(['two', 'cancel'])
})

test('a name is sought in the whole text, also behind what is shown, and can be hidden at once', async () => {
  const { show, addMaskTerm, respondEgressPreview } = await showDialog()
  show({ ...preview, feature: '速记整理', heldFor: 'first' })
  expect(screen.getByRole('dialog', { name: '发送前确认 · 速记整理' })).toBeTruthy()
  const search = (word: string) =>
    fireEvent.change(screen.getByLabelText('在发出的全文中查找'), { target: { value: word } })
  search(' 王海涛 ')
  expect(dialogText()).toContain('仍在文中出现 2 次——这个词没有被替换。加入名单后点「重新脱敏」')
  await act(async () => fireEvent.click(button('加入名单：王海涛')))
  expect(addMaskTerm).toHaveBeenLastCalledWith('maskForceTerms', '王海涛')
  search('王海濤')
  expect(dialogText()).toContain('仍在文中出现 2 次')
  search('1280万')
  expect(dialogText()).toContain('仍在文中出现 1 次')
  search('周宁')
  expect(dialogText()).toContain('未出现：这个词没有随材料发出。')
  search('  ')
  expect(screen.queryByText(/未出现/)).toBeNull()
  expect(dialogText()).not.toContain('你是律师助手')
  // What opens is drawn by the browser's own event.
  const instructions = screen.getByText('程序随材料附上的固定说明').closest('details') as HTMLDetailsElement
  instructions.open = true
  fireEvent(instructions, new Event('toggle'))
  expect(dialogText()).toContain('你是律师助手')
  fireEvent.click(button('重新脱敏并再看一遍'))
  expect(respondEgressPreview).toHaveBeenCalledWith('one', 'rework')
})

test('a name is found in whatever signs it leaves, and nowhere else', async () => {
  const { show } = await showDialog()
  const payload = [
    '欧阳**晓明**与<c red>小</c>不点签字，蓝鲸（计划）、`云栖`<br>酒店、沪A·12345',
    '[北极](https://falcon.cn/a)星，{"a":"贺\\n兰"}，看见白云，计划付5%',
  ].join('\n')
  show({ ...preview, isPlain: true, payload, heldFor: 'first' })
  const isFound = (word: string) => {
    fireEvent.change(screen.getByLabelText('在发出的全文中查找'), { target: { value: word } })
    return dialogText().includes('仍在文中出现 1 次')
  }
  const sent = ['欧阳晓明', '小不点', '蓝鲸计划', '云栖酒店', '沪A12345', '北极星', 'Falcon', '贺兰', '5%', '**晓明**']
  expect(sent.filter((word) => !isFound(word))).toEqual([])
  expect(['白云计划', '15%', '、、'].filter(isFound)).toEqual([])
})

test('while masking is off, a word can only be kept from being sent, and no search speaks for a picture', async () => {
  const { show } = await showDialog()
  show({ ...preview, isPlain: true, hasImage: true, heldFor: 'first' })
  const search = (word: string) =>
    fireEvent.change(screen.getByLabelText('在发出的全文中查找'), { target: { value: word } })
  search('王海涛')
  expect(dialogText()).toContain('设为永不发送后点「重新脱敏」')
  expect(screen.queryByRole('button', { name: '加入名单：王海涛' })).toBeNull()
  search('周宁')
  expect(dialogText()).toContain('图片里的内容没有查')
})

test('a request that ended goes from the screen, also one that ended while the page was locked', async () => {
  const { show, push } = await showDialog('one')
  show(preview)
  act(() => push.onPrivacyQuestionClosed('an earlier one'))
  expect(screen.getByRole('dialog')).toBeTruthy()
  act(() => push.onPrivacyQuestionClosed('one'))
  expect(screen.queryByRole('dialog')).toBeNull()
})
