// Learns what each trait of a character speaks for: after every text, the weights move to where its labels would have been
// likelier, those that have moved much already by smaller steps (AdaGrad).

import { LABELS, weighLabels } from '../../main/privacy/nameModel'
import { STRIDE, TRAIT_RANGE, TRAITS } from '../../main/privacy/textWords'
import type { Lesson } from './lessons'

const ROUNDS = 8
/** So many rounds of them don't count yet. */
const UNSETTLED = 3
const STEP = 0.15
/** What stands so seldom teaches nothing but the names of these texts. */
const MIN_COUNT = 20
/** Nothing is learnt from what is certain. */
const CERTAIN = 0.0005

/** `STRIDE` numbers for each trait. */
export function learnNames(lessons: readonly Lesson[], random: () => number): Float32Array {
  const weights = new Float32Array(TRAIT_RANGE * STRIDE)
  const counts = new Uint32Array(TRAIT_RANGE)
  for (const { traits } of lessons) for (const trait of traits) counts[trait] = (counts[trait] ?? 0) + 1
  const moved = new Float32Array(weights.length).fill(0.001)
  const average = new Float32Array(weights.length)
  for (let round = 1; round <= ROUNDS; round++) {
    for (const { traits, labels } of shuffle(lessons, random)) {
      const errors = weighLabels(addUp(weights, traits), 1)
      for (let place = 0; place < labels.length; place++) {
        const start = place * LABELS
        const label = start + (labels[place] ?? 0)
        errors[label] = (errors[label] ?? 0) - 1
        if ((errors[label] ?? 0) > -CERTAIN) continue
        for (let trait = place * TRAITS; trait < (place + 1) * TRAITS; trait++) {
          if ((counts[traits[trait] ?? 0] ?? 0) >= MIN_COUNT)
            move(weights, moved, (traits[trait] ?? 0) * STRIDE, errors, start)
        }
      }
    }
    // The last texts of a round count too much: the average of several rounds is steadier.
    for (let weight = 0; round > UNSETTLED && weight < average.length; weight++) {
      average[weight] = (average[weight] ?? 0) + (weights[weight] ?? 0) / (ROUNDS - UNSETTLED)
    }
  }
  return average
}

/** What all traits of each character speak for, as the program adds up the stored weights. */
export function addUp(weights: Float32Array, traits: Int32Array): Float32Array {
  const sums = new Float32Array((traits.length / TRAITS) * STRIDE)
  for (const [index, trait] of traits.entries()) {
    const start = Math.floor(index / TRAITS) * STRIDE
    for (let label = 0; label < LABELS; label++) {
      sums[start + label] = (sums[start + label] ?? 0) + (weights[trait * STRIDE + label] ?? 0)
    }
  }
  return sums
}

function move(weights: Float32Array, moved: Float32Array, row: number, errors: Float32Array, start: number): void {
  for (let label = 0; label < LABELS; label++) {
    const error = errors[start + label] ?? 0
    const past = (moved[row + label] ?? 0) + error * error
    moved[row + label] = past
    weights[row + label] = (weights[row + label] ?? 0) - (STEP * error) / Math.sqrt(past)
  }
}

function shuffle<Item>(items: readonly Item[], random: () => number): Item[] {
  const keys = new Map(items.map((item) => [item, random()]))
  return items.toSorted((one, other) => (keys.get(one) ?? 0) - (keys.get(other) ?? 0))
}
