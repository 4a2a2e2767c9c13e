import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { useAppStore } from '../base/store'
import { useAction } from './useAction'

test('a double click starts once, and a failure is told in the words of the main process', async () => {
  let finish = () => {}
  const createNote = vi.fn((_title: string) => new Promise<void>((resolve) => (finish = resolve)))
  const { result } = renderHook(() => useAction(createNote, '没有保存'))
  const click = () => void result.current[0]('庭审笔录')
  act(click)
  act(click)
  expect(createNote).toHaveBeenCalledExactlyOnceWith('庭审笔录')
  expect(result.current[1]).toBe(true)
  await act(async () => finish())

  createNote.mockRejectedValueOnce(new Error("Error invoking remote method 'notes:create': Error: 磁盘已满"))
  await act(async () => click())
  expect(useAppStore.getState().toasts.at(-1)?.message).toBe('磁盘已满')
  act(click)
  expect(createNote).toHaveBeenCalledTimes(3)
})
