import { cleanup, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { Popover } from './Popover'

// The window of these tests is 1024 by 768.
const places = [
  { why: 'below its button', top: 10, bottom: 40, place: { top: '46px', bottom: '', maxHeight: '714px' } },
  { why: 'above it at the lower edge', top: 700, bottom: 730, place: { top: '', bottom: '74px', maxHeight: '686px' } },
  { why: 'below it in a low window', top: 10, bottom: 600, place: { top: '606px', bottom: '', maxHeight: '154px' } },
]

for (const { why, top, bottom, place } of places) {
  test(`a popover opens where it can be read: ${why}`, () => {
    const anchor = new DOMRect(500, top, 30, bottom - top)
    render(
      <Popover anchor={anchor} onClose={() => {}} label="说明" width={300}>
        快答档
      </Popover>,
    )
    expect(screen.getByRole('dialog').style).toMatchObject({ ...place, left: '230px', width: '300px' })
    cleanup()
  })
}
