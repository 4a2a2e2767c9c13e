import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { applyReadingPrefs, loadReadingPrefs, saveReadingPrefs, useReadingPrefs } from './readingPrefs'

const defaults = {
  size: 'standard',
  width: 'standard',
  leading: 'standard',
  spacing: 'standard',
  font: 'sans',
  justify: false,
} as const

test.each([
  { why: 'nothing stored', record: undefined, expected: {} },
  { why: 'damaged text', record: '{"size":', expected: {} },
  { why: 'no record', record: 'null', expected: {} },
  { why: 'unknown values', record: '{"size":"huge","font":1,"justify":"true"}', expected: {} },
  { why: 'good values', record: '{"font":"serif","justify":true}', expected: { font: 'serif', justify: true } },
  { why: 'the size of an early version', size: 'large', record: '{}', expected: { size: 'large' } },
  { why: 'a size in the record wins', size: 'large', record: '{"size":"compact"}', expected: { size: 'compact' } },
])('$why', ({ record, size, expected }) => {
  if (record) localStorage.setItem('kestrane-reading-prefs', record)
  if (size) localStorage.setItem('kestrane-reading-size', size)
  expect(loadReadingPrefs()).toEqual({ ...defaults, ...expected })
})

test('the root element carries what differs from the defaults', () => {
  const { dataset } = document.documentElement
  applyReadingPrefs({ ...defaults, font: 'serif', width: 'full', justify: true })
  expect({ ...dataset }).toEqual({ readingFont: 'serif', readingWidth: 'full', readingAlign: 'justify' })
  applyReadingPrefs(defaults)
  expect({ ...dataset }).toEqual({})
})

test('what is saved is loaded again', () => {
  saveReadingPrefs({ ...defaults, width: 'wide', spacing: 'loose' })
  expect(loadReadingPrefs()).toEqual({ ...defaults, width: 'wide', spacing: 'loose' })
  expect(localStorage.getItem('kestrane-reading-width')).toBe('wide')
})

test('two windows choose side by side', () => {
  const [one, other] = [renderHook(useReadingPrefs), renderHook(useReadingPrefs)]
  act(() => one.result.current[1]({ size: 'compact' }))
  act(() => other.result.current[1]({ spacing: 'loose' }))
  expect(loadReadingPrefs()).toEqual({ ...defaults, size: 'compact', spacing: 'loose' })
})
