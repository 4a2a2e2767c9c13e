import { render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { PageGuard } from './PageGuard'

function BrokenPage(): never {
  throw new Error('a damaged row')
}

test('a page that fails leaves the frame standing, and the next page is drawn', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { rerender } = render(
    <PageGuard pathname="/">
      <BrokenPage />
    </PageGuard>,
  )
  expect(screen.getByRole('alert').textContent).toContain('这一页没能显示')
  rerender(<PageGuard pathname="/settings">设置</PageGuard>)
  expect(document.body.textContent).toBe('设置')
})
