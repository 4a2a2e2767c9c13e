import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { HighlightMenu } from './HighlightMenu'

test('a highlight in the last line of the window can be deleted', () => {
  render(<HighlightMenu pressed={{ id: 'h', x: 1010, y: 760 }} onClose={() => {}} onDelete={() => {}} />)
  const { left, width, bottom } = screen.getByRole('dialog', { name: '高亮' }).style
  // The window of these tests is 1024 by 768.
  expect(Number.parseFloat(left) + Number.parseFloat(width)).toBeLessThan(1024)
  expect(bottom).toBe('26px')
})
