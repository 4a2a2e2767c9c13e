// Tells for each character of a text how likely it belongs to a name, and of what. What the traits of a character speak for has
// been learnt from annotated texts (`npm run names`).

import { STRIDE, TRAITS } from './textWords'

/** The first character of a person or a company has a label of its own: two names may touch. */
export const LABEL = { nothing: 0, person: 1, restOfPerson: 2, company: 3, restOfCompany: 4, address: 5, identifier: 6 }
export const LABELS = 7
/** What one unit of a stored weight is worth. */
export const WEIGHT_UNIT = 0.1

/**
 * For each character `LABELS` shares of 1. `sums` has what all its traits speak for, and `unit` is what 1 there is worth. The rest of a name stands only behind its beginning, so the characters before and
 * behind have their say.
 */
export function weighLabels(sums: Int16Array | Float32Array, unit = WEIGHT_UNIT): Float32Array {
  const alone = weighAlone(sums, unit)
  const shares = alone.slice()
  const { person, restOfPerson, company, restOfCompany } = LABEL
  let [inPerson, inCompany] = [0, 0]
  for (let start = 0; start < shares.length; start += LABELS) {
    // No name begins there or goes on.
    if (shares[start] === 1) {
      inPerson = inCompany = 0
      continue
    }
    multiply(shares, start + restOfPerson, inPerson)
    multiply(shares, start + restOfCompany, inCompany)
    share(shares, start)
    inPerson = (shares[start + person] ?? 0) + (shares[start + restOfPerson] ?? 0)
    inCompany = (shares[start + company] ?? 0) + (shares[start + restOfCompany] ?? 0)
  }
  // How much likelier a name is by what stands behind, if it goes on there.
  let [personOn, companyOn] = [1, 1]
  const goOn = (numbers: Float32Array, start: number) => {
    multiply(numbers, start + person, personOn)
    multiply(numbers, start + restOfPerson, personOn)
    multiply(numbers, start + company, companyOn)
    multiply(numbers, start + restOfCompany, companyOn)
  }
  for (let start = shares.length - LABELS; start >= 0; start -= LABELS) {
    if (alone[start] === 1) {
      personOn = companyOn = 1
      continue
    }
    goOn(shares, start)
    share(shares, start)
    goOn(alone, start)
    let others = 0
    for (let label = 0; label < LABELS; label++) others += alone[start + label] ?? 0
    others = Math.max(others - (alone[start + restOfPerson] ?? 0) - (alone[start + restOfCompany] ?? 0), TINY)
    personOn = 1 + (alone[start + restOfPerson] ?? 0) / others
    companyOn = 1 + (alone[start + restOfCompany] ?? 0) / others
  }
  return shares
}

function multiply(numbers: Float32Array, index: number, factor: number): void {
  numbers[index] = (numbers[index] ?? 0) * factor
}

/** By the traits of each character alone. Numbers of their own are several times as fast here as an array of seven. */
function weighAlone(sums: Int16Array | Float32Array, unit: number): Float32Array {
  const shares = new Float32Array((sums.length / STRIDE) * LABELS)
  for (let sum = 0, start = 0; sum < sums.length; sum += STRIDE, start += LABELS) {
    const [a = 0, b = 0, c = 0, d = 0] = [sums[sum], sums[sum + 1], sums[sum + 2], sums[sum + 3]]
    const [e = 0, f = 0, g = 0] = [sums[sum + 4], sums[sum + 5], sums[sum + 6]]
    const name = Math.max(b, c, d, e, f, g)
    // Nearly all characters are nothing by far.
    if ((a - name) * unit > SURE) {
      shares[start] = 1
      continue
    }
    const highest = Math.max(a, name)
    shares[start] = powerOf(highest - a, unit)
    shares[start + 1] = powerOf(highest - b, unit)
    shares[start + 2] = powerOf(highest - c, unit)
    shares[start + 3] = powerOf(highest - d, unit)
    shares[start + 4] = powerOf(highest - e, unit)
    shares[start + 5] = powerOf(highest - f, unit)
    shares[start + 6] = powerOf(highest - g, unit)
    share(shares, start)
  }
  return shares
}

/** How much less likely a label is. */
function powerOf(difference: number, unit: number): number {
  return unit === WEIGHT_UNIT ? (POWERS[difference] ?? 0) : Math.exp(-difference * unit)
}

/** Stored weights are whole numbers, and so is what they add up to: to look its power up is faster than to compute it. */
const POWERS = Float64Array.from({ length: TRAITS * 256 }, (_, units) => Math.exp(-units * WEIGHT_UNIT))

/** The power of e from which on the others don't count. */
const SURE = 16

/** Numbers below it are lost in those of 32 bits. */
const TINY = 1e-30

/** Makes the numbers of one character add up to 1. */
function share(shares: Float32Array, start: number): void {
  let total = 0
  for (let label = start; label < start + LABELS; label++) total += shares[label] ?? 0
  if (total < TINY) shares[start + LABEL.nothing] = total = 1
  for (let label = start; label < start + LABELS; label++) shares[label] = (shares[label] ?? 0) / total
}
