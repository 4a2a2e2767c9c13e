import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { stubBridge } from '../app/testBridge'
import { AddForm } from './AddForm'

test('after an addition the next one is typed at once, from the first field on', async () => {
  const onAdd = vi.fn(async () => {})
  const fields = [
    { label: '当事人', placeholder: '' },
    { label: '角色', placeholder: '', isOptional: true },
  ]
  stubBridge({})
  render(<AddForm place="roster" fields={fields} buttonLabel="加入名册" onAdd={onAdd} />)
  const [name, role] = [screen.getByLabelText<HTMLInputElement>('当事人'), screen.getByLabelText('角色')]
  fireEvent.change(name, { target: { value: ' 张三 ' } })
  role.focus()
  fireEvent.click(screen.getByRole('button', { name: '加入名册' }))
  await waitFor(() => expect(document.activeElement).toBe(name))
  expect([name.value, onAdd.mock.calls]).toEqual(['', [['张三', '']]])
})
