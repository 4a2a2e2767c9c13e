// A lawyer's whole practice lies in one file. Whatever happens to it and to its copies, one copy always restores, no work goes
// that the copies held, and what the settings tell of them is true.

import { expect, test } from 'vitest'
import { makeTestFolder } from '../base/testFolder'
import { liveThroughFortnight } from './testFortnight'

/** `FORTNIGHTS=300 npx vitest run main/app/fortnight` lives through many, and FORTNIGHT_SEED=N through an earlier one again. */
const count = Number(process.env.FORTNIGHTS ?? 1)
const firstSeed = Number(process.env.FORTNIGHT_SEED ?? Date.now())

for (let seed = firstSeed; seed < firstSeed + count; seed++) {
  test(`the fortnight FORTNIGHT_SEED=${seed}`, async () => {
    const { story, faults } = await liveThroughFortnight(String(seed), makeTestFolder(), makeTestFolder())
    expect(faults, story.join('\n')).toEqual([])
  }, 120_000)
}
