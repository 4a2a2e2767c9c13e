// What a page and the main process tell each other must arrive whole, whatever a handler returns.

import { expect, test } from 'vitest'
import { decode, encode } from './codec'

/**
 * Each packed byte view records its start as an offset over all pieces together, so the pieces
 * must be joined in their order before decoding.
 */
function sendAndReceive(value: unknown): unknown {
  const { text, bytes } = encode(value)
  return decode(text, Buffer.concat(bytes))
}

const shared = { title: '民法典' }
const cases: { why: string; value: unknown }[] = [
  { why: 'plain data', value: { a: 1, b: ['中文', null, true], c: { d: 1.5 } } },
  { why: 'a missing value in an object and in a list', value: { a: undefined, b: [undefined, 1] } },
  { why: 'numbers that JSON lacks', value: [Number.NaN, Number.POSITIVE_INFINITY, -0, 12345678901234567890n] },
  { why: 'dates, also a broken one', value: [new Date(5), new Date(Number.NaN)] },
  { why: 'collections', value: [new Map<unknown, unknown>([[{ k: 1 }, new Set([1, 'x'])]]), new Set()] },
  { why: 'bytes of any kind', value: [new Uint8Array([0, 255]), new Float64Array([1.5]), new ArrayBuffer(3)] },
  { why: 'an object that uses the reserved key', value: { $: 'date', time: 1, deeper: { $: { $: 'x' } } } },
  { why: 'one object in two places', value: [shared, shared, new Map([[shared, shared]])] },
]

for (const { why, value } of cases) {
  test(`survives the way: ${why}`, () => {
    // Unlike `toEqual`, this tells a key holding undefined from a missing one.
    expect(sendAndReceive(value)).toStrictEqual(value)
  })
}

test('a circle stays a circle, and what was one object stays one', () => {
  const circle: Record<string, unknown> = { list: [shared, shared] }
  // Counted by their start, `circle` is 0, `list` 1 and `shared` 2, so `self` travels as index 0.
  // Decoding must register an object before filling it, or that index would find nothing yet.
  circle.self = circle
  const result = sendAndReceive(circle) as { self: unknown; list: unknown[] }
  expect(result.self).toBe(result)
  expect(result.list[0]).toBe(result.list[1])
})

test('an instance becomes a plain object, and what was sent stays as it was', () => {
  class Deadline {
    basis = undefined
    due = new Date(5)
  }
  // JSON.stringify would call this inherited method; copying own properties alone leaves it
  // behind.
  Object.assign(Deadline.prototype, { toJSON: () => 'not the data' })
  const sent = { list: [new Deadline()], missing: undefined }
  // Taken before sending, so that a change made by encoding would show.
  const before = structuredClone(sent)
  const result = sendAndReceive(sent)
  expect(result).toStrictEqual(before)
  expect(sent.list[0]).toBeInstanceOf(Deadline)
  expect(sent.list[0]?.due).toEqual(new Date(5))
})

test('a key named __proto__ changes no prototype', () => {
  // JSON.parse makes `__proto__` an own key, where an object literal would set the prototype.
  const result = sendAndReceive(JSON.parse('{"__proto__":{"isAdmin":true}}')) as { isAdmin?: boolean }
  expect(result.isAdmin).toBeUndefined()
})

test('functions and promises are refused, as Electron does', () => {
  // A promise has the type 'object', so it needs a check of its own, or it would arrive as an
  // empty object.
  for (const value of [() => 1, { call: () => 1 }, Promise.resolve(), Symbol('x')]) {
    expect(() => encode(value)).toThrow('An object could not be cloned.')
  }
})
