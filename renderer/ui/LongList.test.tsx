import { act, render, screen } from '@testing-library/react'
import { useLayoutEffect, useRef } from 'react'
import { expect, test } from 'vitest'
import { LongList } from './LongList'
import { useIsNear } from './useIsNear'

test('the rows of a long list are drawn as they come near the view, and stay', async () => {
  const items = Array.from({ length: 150 }, (_, number) => ({ id: `${number}` }))
  render(<LongList items={items}>{({ id }) => <li>{id}</li>}</LongList>)
  const countRows = () => screen.getAllByRole('listitem').length
  expect(countRows()).toBe(60)

  const lastPart = screen.getAllByRole('list').at(-1)
  const tell = (skipped: boolean) =>
    act(async () => lastPart?.dispatchEvent(Object.assign(new Event('contentvisibilityautostatechange'), { skipped })))
  await tell(true)
  expect(countRows()).toBe(60)
  await tell(false)
  await tell(true)
  expect(countRows()).toBe(90)
})

function Part() {
  const part = useRef<HTMLUListElement>(null)
  const isNear = useIsNear(() => part.current)
  useLayoutEffect(() => {
    part.current?.dispatchEvent(Object.assign(new Event('contentvisibilityautostatechange'), { skipped: false }))
  }, [])
  return <ul ref={part}>{isNear && <li>第60号</li>}</ul>
}

test('what is in view from the beginning is drawn: the browser tells it once, before it paints', async () => {
  render(<Part />)
  expect(screen.getByRole('listitem').textContent).toBe('第60号')
})
