// A lock must not cost the lawyer's work, and leaving a page must not leave old text behind.

import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { useFrameMark, useOnLeave, usePageState } from './pageStores'

const cancelTask = vi.fn()
let finishTask = (_answer: string) => {}

function QuestionPage() {
  const [{ question, answer }, change] = usePageState('question', { question: '', answer: '' })
  useOnLeave(cancelTask)
  finishTask = (text) => change({ answer: text })
  return (
    <>
      <input value={question} onChange={(event) => change({ question: event.target.value })} />
      <output>{answer}</output>
    </>
  )
}

function Frame({ page }: { page: string }) {
  useFrameMark()
  return page === 'question' && <QuestionPage />
}

const Window = ({ isLocked = false, page = 'question' }) => (isLocked ? null : <Frame page={page} />)

test('a lock keeps the input and the running task, leaving the page ends both', () => {
  const { rerender } = render(<Window />)
  fireEvent.change(screen.getByRole('textbox'), { target: { value: '违约金过高怎么办' } })

  rerender(<Window isLocked />)
  expect(cancelTask).not.toHaveBeenCalled()
  finishTask('可以请求适当减少。')
  rerender(<Window />)
  expect(screen.getByRole('textbox')).toHaveProperty('value', '违约金过高怎么办')
  expect(screen.getByRole('status').textContent).toBe('可以请求适当减少。')

  const lateTask = finishTask
  rerender(<Window page="other" />)
  expect(cancelTask).toHaveBeenCalledOnce()
  rerender(<Window />)
  act(() => lateTask('迟到的回答'))
  expect(screen.getByRole('textbox')).toHaveProperty('value', '')
  expect(screen.getByRole('status').textContent).toBe('')
})
