import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { DateField } from './fields'

test.each([
  ['', 'date'],
  ['2024-01-05', 'date'],
  ['2024-1-5', 'text'],
  ['2024年1月', 'text'],
])('the date %j is edited as %s, so that it stays visible', (value, type) => {
  const onChange = vi.fn()
  render(<DateField label="裁判日期" value={value} onChange={onChange} />)
  const field = screen.getByLabelText('裁判日期')
  expect(field).toMatchObject({ type, value })
  fireEvent.change(field, { target: { value: '2025-02-03' } })
  expect(onChange).toHaveBeenCalledWith('2025-02-03')
})

test('a date is pasted as it is written, and the day before stays where the text names none', () => {
  const onChange = vi.fn()
  render(<DateField label="送达日期" value="2026-12-24" onChange={onChange} />)
  const paste = (text: string) =>
    fireEvent.paste(screen.getByLabelText('送达日期'), { clipboardData: { getData: () => text } })
  paste('送达时间：2026年12月18日 16:42')
  paste('下周三')
  expect(onChange).toHaveBeenCalledExactlyOnceWith('2026-12-18')
})
