import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { CaseReference, Note } from '../../../shared/notes/notes'
import { stubBridge } from '../../app/testBridge'
import { AllCaseReferencesPanel } from '../AllCaseReferencesPanel'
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

test('the latest judgment comes first, also after one of May, and a case without a date last', async () => {
  const days = ['2023-5-6', '', '2023-11-2', '2021-12-30']
  const cases = days.map((judgmentDate) => ({
    ...reference,
    id: judgmentDate,
    title: `${judgmentDate}案`,
    judgmentDate,
  }))
  stubBridge({ caseReferencesForNote: async () => cases })
  render(<AllCaseReferencesPanel note={{ id: 'note', title: '押金' } as Note} onBack={() => {}} />)
  fireEvent.change(await screen.findByLabelText('案例排序'), { target: { value: 'judgmentDate' } })
  await screen.findByText('2023-11-2案')
  const titles = screen.getAllByText(/案$/, { selector: 'b' }).map(({ textContent }) => textContent)
  expect(titles).toEqual(['2023-11-2案', '2023-5-6案', '2021-12-30案', '案'])
})
