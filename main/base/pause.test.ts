import { expect, test } from 'vitest'
import { nextTurn } from './pause'

test('two long works let the windows in after each step of either', async () => {
  const told: string[] = []
  const work = async (step: string) => {
    await nextTurn()
    told.push(step)
    setImmediate(() => told.push('window'))
  }
  await Promise.all([work('one'), work('other')])
  await nextTurn()
  expect(told).toEqual(['one', 'window', 'other', 'window'])
})
