import { fireEvent, render, screen } from '@testing-library/react'
import { MemoryRouter, useLocation } from 'react-router'
import { expect, test } from 'vitest'
import { useAppStore } from '../../base/store'
import { loadReadingPrefs } from '../readingPrefs'
import { AppTopBar } from './AppTopBar'
import { filterArticles } from './filterArticles'

const articles = [5, 57, 157, 570, 5700].map((num) => ({ id: `code-${num}`, label: `第${num}条`, num }))

test('digits find numbers that begin with them, the very number first', () => {
  expect(filterArticles(articles, ' 57 ').map(({ num }) => num)).toEqual([57, 570, 5700])
  expect(filterArticles(articles, '0')).toEqual([])
  expect(filterArticles(articles, '57 条').map(({ num }) => num)).toEqual([57])
  expect(filterArticles(articles, '第5条').map(({ num }) => num)).toEqual([5])
})

function Route() {
  return <output>{useLocation().pathname}</output>
}

test('the article menu goes to a typed number, from an article whose number its law repeats too', () => {
  useAppStore.setState({
    pageNav: { chapters: [], articles, activeChapterKey: '', activeChapter: '', articleLabel: '第5条', fullPath: '' },
  })
  const chrome = { isSidebarCollapsed: false, onToggleSidebar() {}, canGoBack: false, canGoForward: false }
  render(
    <MemoryRouter initialEntries={['/article/code-0005-r2']}>
      <Route />
      <AppTopBar
        {...chrome}
        theme="light"
        onThemeChange={() => {}}
        readingPrefs={loadReadingPrefs()}
        onReadingPrefsChange={() => {}}
        onSearchClick={() => {}}
      />
    </MemoryRouter>,
  )
  fireEvent.click(screen.getByRole('button', { name: '第5条' }))
  const filter = screen.getByLabelText('条号过滤')
  fireEvent.change(filter, { target: { value: '570' } })
  fireEvent.keyDown(filter, { key: 'Enter' })
  expect(screen.getByRole('status').textContent).toBe('/article/code-570')
})
