import { expect, test } from 'vitest'
import { validateEvent } from '../../shared/statistics/metrics'
import { PAGE_PATHS } from './pagePaths'
import { isFocusRoute, normalizeRoutePattern } from './routePatterns'

test('a route pattern holds no id', () => {
  const cases = {
    '/article/civil-code-0577/notes': '/article/:id',
    '/law/civil-code': '/law/:id',
    '/compare': '/compare',
    '/laws': '/laws',
    '': '/',
    '/': '/',
  }
  for (const [path, pattern] of Object.entries(cases)) expect(normalizeRoutePattern(path)).toBe(pattern)
})

test('reading, asking and filling forms take the whole window', () => {
  expect(['/article/civil-code-0577', '/qa', '/forms/x'].every(isFocusRoute)).toBe(true)
  expect(['/laws', '/law/civil-code', '/folders'].some(isFocusRoute)).toBe(false)
})

test('the usage statistics know the pattern of every page', () => {
  const judge = (path: string) => validateEvent('page_view', { route: normalizeRoutePattern(path) })
  expect(PAGE_PATHS.map(judge).filter(Boolean)).toEqual([])
  expect(judge('/张三诉李四')).not.toBeNull()
})
