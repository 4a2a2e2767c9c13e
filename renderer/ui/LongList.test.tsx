import { act, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { LongList } from './LongList'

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
