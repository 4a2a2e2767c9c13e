import { fireEvent, render, screen } from '@testing-library/react'
import { useState } from 'react'
import { expect, test } from 'vitest'
import { guardDoubleClicks } from './doubleClicks'
import { Modal } from './Modal'

function Reports() {
  const [reports, setReports] = useState(['甲', '乙', '丙'])
  const [isRunning, setRunning] = useState(false)
  const [page, setPage] = useState(1)
  const [isWriting, setWriting] = useState(false)
  return (
    <>
      {reports.map((report) => (
        <button type="button" key={report} onClick={() => setReports(reports.filter((one) => one !== report))}>
          删除
        </button>
      ))}
      <button type="button" onClick={() => setRunning(!isRunning)}>
        {isRunning ? '停止审查' : '开始审查'}
      </button>
      <button type="button" onClick={() => setPage(page + 1)}>
        下一页
      </button>
      <output>{page}</output>
      <button type="button" onClick={() => setWriting(true)}>
        新建
      </button>
      {isWriting && (
        <Modal title="新建笔记" onClose={() => setWriting(false)}>
          标题
        </Modal>
      )}
      <label>
        <input type="checkbox" />
        全部
      </label>
    </>
  )
}

/** The second click lands on what then has the place of the first. */
function doubleClick(find: () => HTMLElement) {
  fireEvent.click(find(), { detail: 1 })
  fireEvent.click(find(), { detail: 2 })
}

test('a double click presses only what lay under the pointer at its first click', () => {
  guardDoubleClicks()
  render(<Reports />)
  doubleClick(() => screen.getAllByText('删除')[0] as HTMLElement)
  expect(screen.getAllByText('删除')).toHaveLength(2)
  doubleClick(() => screen.getByText(/审查$/))
  screen.getByText('停止审查')
  doubleClick(() => screen.getByText('下一页'))
  expect(screen.getByRole('status').textContent).toBe('3')
  doubleClick(() => screen.getByText('全部'))
  expect(screen.getByRole<HTMLInputElement>('checkbox').checked).toBe(false)
  const findBackdrop = () => screen.queryByRole('dialog')?.parentElement
  doubleClick(() => findBackdrop() ?? screen.getByText('新建'))
  expect(findBackdrop()).toBeTruthy()
  fireEvent.click(findBackdrop() as HTMLElement, { detail: 1 })
  expect(findBackdrop()).toBeUndefined()
})
