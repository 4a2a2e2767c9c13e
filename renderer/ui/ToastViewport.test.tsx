import { act, fireEvent, render, screen } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { ToastViewport } from './ToastViewport'
import { say, toast, toastExportResult } from './toast'

beforeEach(() => vi.useFakeTimers())

const shown = () => [...screen.getByRole('status').querySelectorAll('p')].map(({ textContent }) => textContent)

test('three notices at most, each for its own time', () => {
  render(<ToastViewport />)
  const action = { label: '撤销', onAction: () => {} }
  act(() => {
    toast('一')
    toast('二', { action })
    toast('三', { duration: 9000 })
    toast('四')
  })
  expect(shown()).toEqual(['二', '三', '四'])
  act(() => vi.advanceTimersByTime(2600))
  expect(shown()).toEqual(['二', '三'])
  act(() => vi.advanceTimersByTime(2600))
  expect(shown()).toEqual(['三'])
  fireEvent.click(screen.getByRole('button', { name: '关闭提示' }))
  expect(shown()).toEqual([])
})

test('a long notice stays until it is read', () => {
  render(<ToastViewport />)
  const advice = '模型没有看到图片，只按文字作答。请在设置中改用支持看图的模型，再试一次云端识别。'
  act(() => {
    toast('已保存')
    toast(advice, { tone: 'danger' })
  })
  act(() => vi.advanceTimersByTime(8000))
  expect(shown()).toEqual([advice])
  act(() => vi.advanceTimersByTime(4000))
  expect(shown()).toEqual([])
})

test('a screen reader hears how far a run is, in a place that was there before', () => {
  render(<ToastViewport />)
  const place = screen.getByRole('status')
  act(() => say('正在检索法条'))
  act(() => say('回答完成'))
  expect(place.textContent).toBe('回答完成')
})

test('an action runs and takes its notice away at once', () => {
  render(<ToastViewport />)
  const onAction = vi.fn()
  act(() => toast('已移到回收站', { action: { label: '撤销', onAction } }))
  fireEvent.click(screen.getByRole('button', { name: '撤销' }))
  expect(onAction).toHaveBeenCalledOnce()
  expect(shown()).toEqual([])
})

test('an export tells where the file is or why there is none; a dismissed dialog is no news', () => {
  render(<ToastViewport />)
  act(() => {
    toastExportResult({ status: 'success', path: '/家/法规.docx' })
    toastExportResult({ status: 'success', path: '/家/合同.docx', message: '只有文字' }, '可以发给同行')
    toastExportResult({ status: 'canceled' })
    toastExportResult({ status: 'failed', message: '磁盘已满' })
  })
  expect(shown()).toEqual(['已导出：/家/法规.docx', '已导出：/家/合同.docx（只有文字）', '磁盘已满'])
})
