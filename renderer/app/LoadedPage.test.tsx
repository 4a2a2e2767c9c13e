import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { Link, MemoryRouter } from 'react-router'
import { expect, test, vi } from 'vitest'
import { LoadedPage, type PageRow } from './LoadedPage'
import { PageGuard } from './PageGuard'

function Questions() {
  return (
    <>
      <input />
      <Link to="/folder/乙案">乙案</Link>
      <Link to="/folder/乙案?tab=dates">期限</Link>
    </>
  )
}

async function openFolder(row: PageRow) {
  render(
    <MemoryRouter initialEntries={['/folder/甲案']}>
      <PageGuard pathname="">
        <LoadedPage row={row} props={{ theme: 'light', onThemeChange: () => {} }} />
      </PageGuard>
    </MemoryRouter>,
  )
  await act(async () => {})
}

function typeAndFollow(text: string, link: string) {
  fireEvent.change(screen.getByRole('textbox'), { target: { value: text } })
  fireEvent.click(screen.getByRole('link', { name: link }))
  return (screen.getByRole('textbox') as HTMLInputElement).value
}

test("what is typed in one record's page never stands in another's, unless the page sees to it itself", async () => {
  const load = async () => Questions
  await openFolder({ load })
  expect(typeAndFollow('甲案的庭审笔录', '乙案')).toBe('')
  expect(typeAndFollow('乙案的庭审笔录', '期限')).toBe('乙案的庭审笔录')
  cleanup()
  await openFolder({ load, staysForNextRecord: true })
  expect(typeAndFollow('检索词', '乙案')).toBe('检索词')
})

test('a page that cannot be loaded says so', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await openFolder({ load: () => Promise.reject(new Error('no such file')) })
  expect(screen.getByRole('alert').textContent).toContain('这一页没能显示')
})
