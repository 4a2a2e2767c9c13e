import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { FolderDetail } from '../../shared/folders/folders'
import type { ShorthandDraft } from '../../shared/questions/shorthandPipeline'
import { stubBridge } from '../app/testBridge'
import { useAppStore } from '../base/store'
import { ShorthandDialog } from './ShorthandDialog'

test('of two hearings the one that was refused is still told when the other is stored', async () => {
  const hearing = { anchorType: 'hearing', date: '2027-01-08', basis: '', title: '开庭' } as const
  const draft: ShorthandDraft = {
    template: 'intake',
    ruleFacts: [],
    narrativeFacts: [],
    anchors: [hearing],
    rejected: [{ what: '开庭 2027-01-20', reason: '没有写明', anchorType: 'hearing', date: '2027-01-20' }],
  }
  const detail = (events: object[]) => ({ facts: [], notes: [], events }) as unknown as FolderDetail
  stubBridge({
    extractShorthand: async () => draft,
    getFolderDetail: async () => detail([]),
    applyShorthandDraft: async () => detail([{ ...hearing, id: 'h', kind: 'anchor' }]),
  })
  const ignore = () => {}
  render(<ShorthandDialog folderId="f" onClose={ignore} onApplied={ignore} onAddKeyDates={ignore} />)
  fireEvent.change(await screen.findByLabelText('速记内容'), { target: { value: '1月8日开庭，下下周三再开一次' } })
  fireEvent.click(screen.getByRole('button', { name: '整理' }))
  fireEvent.click(await screen.findByRole('button', { name: '存入案件夹（1）' }))
  await waitFor(() =>
    expect(useAppStore.getState().toasts.at(-1)?.message).toBe('已存入 1 条。开庭的日期没有收进来，请手工填'),
  )
})

test('of a hearing that was moved the old day is told, which stays in the case', async () => {
  const [old, moved] = ['2099-01-08', '2099-01-20'].map((date) => {
    return { anchorType: 'hearing', date, basis: '', title: '开庭', id: date, kind: 'anchor' } as const
  })
  const draft = { template: 'intake', ruleFacts: [], narrativeFacts: [], anchors: [moved], rejected: [] }
  const detail = (events: object[]) => ({ facts: [], notes: [], events }) as unknown as FolderDetail
  stubBridge({
    extractShorthand: async () => draft as unknown as ShorthandDraft,
    getFolderDetail: async () => detail([old ?? {}]),
    applyShorthandDraft: async () => detail([old ?? {}, moved ?? {}]),
  })
  const ignore = () => {}
  render(<ShorthandDialog folderId="g" onClose={ignore} onApplied={ignore} onAddKeyDates={ignore} />)
  fireEvent.change(await screen.findByLabelText('速记内容'), { target: { value: '开庭改到2099年1月20日' } })
  fireEvent.click(screen.getByRole('button', { name: '整理' }))
  fireEvent.click(await screen.findByRole('button', { name: '存入案件夹（1）' }))
  await waitFor(() =>
    expect(useAppStore.getState().toasts.at(-1)?.message).toContain(
      '已存入 1 条。本案另有「开庭」2099-01-08，没有改动',
    ),
  )
})
