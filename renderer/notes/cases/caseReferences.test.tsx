import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { CaseReference } from '../../../shared/notes/notes'
import { stubBridge } from '../../app/testBridge'
import { parseCaseCitationText } from '../caseCitation'
import { NoteCaseReferences } from './NoteCaseReferences'

const reference: CaseReference = {
  ...parseCaseCitationText('押金返还案'),
  id: 'old',
  noteId: 'note',
  createdAt: '',
  updatedAt: '',
}

test('a half-written case reference waits for its note, and an unchanged one is closed without a word', async () => {
  localStorage.clear()
  const updateCaseReference = vi.fn(async () => reference)
  stubBridge({ caseReferencesForNote: async () => [reference], updateCaseReference })
  const { rerender } = render(<NoteCaseReferences key="note" noteId="note" />)
  const press = async (name: string) => fireEvent.click(await screen.findByRole('button', { name }))
  const field = () => screen.findByRole<HTMLTextAreaElement>('textbox')

  await press('添加关联案例')
  fireEvent.change(await field(), { target: { value: '买卖合同纠纷案' } })
  rerender(<NoteCaseReferences key="other" noteId="other" />)
  await act(async () => {})
  expect(screen.queryByRole('textbox')).toBeNull()
  rerender(<NoteCaseReferences key="note" noteId="note" />)
  // The form stands there a moment before its text.
  await screen.findByDisplayValue('买卖合同纠纷案')
  fireEvent.change(await field(), { target: { value: '' } })
  expect((await field()).value).toBe('')
  await press('取消')

  await press('编辑案例')
  expect((await field()).value).toBe('押金返还案')
  await press('保存')
  await waitFor(() => expect(screen.queryByRole('textbox')).toBeNull())
  expect(updateCaseReference).not.toHaveBeenCalled()
  expect(localStorage).toHaveLength(0)
})
