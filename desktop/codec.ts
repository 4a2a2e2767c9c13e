// Values on their way between the main process and a page, as text. They arrive as after a structured clone: dates,
// maps, sets, bytes, errors and circles stay what they are, instances of classes become plain objects.
//
// A plain value is its own JSON. What JSON can't say is an object with the one key "$", and so is an object that has
// such a key itself. Objects are counted in the order of their start, so that a later mention can name the first.

type Special =
  | { $: 'undefined' }
  | { $: 'number' | 'bigint'; value: string }
  | { $: 'seen'; index: number }
  | { $: 'date'; time: number | null }
  | { $: 'error'; name: string; message: string; stack?: string }
  | { $: 'map' | 'object'; entries: [unknown, unknown][] }
  | { $: 'set'; items: unknown[] }
  | { $: 'bytes'; type: string; base64: string }

/** Node and the pages write Base64 in different ways. */
export type Base64 = { encode(bytes: Uint8Array): string; decode(text: string): Uint8Array<ArrayBuffer> }

export function makeCodec(base64: Base64) {
  return {
    /** Throws for functions and all else that can't be copied. */
    encode: (value: unknown): string => JSON.stringify(pack(value, new Map(), base64)),
    decode: (text: string): unknown => unpack(JSON.parse(text), [], base64),
  }
}

function pack(value: unknown, seen: Map<object, number>, base64: Base64): unknown {
  switch (typeof value) {
    case 'string':
    case 'boolean':
      return value
    case 'undefined':
      return { $: 'undefined' } satisfies Special
    case 'bigint':
      return { $: 'bigint', value: String(value) } satisfies Special
    case 'number':
      if (Number.isFinite(value) && !Object.is(value, -0)) return value
      return { $: 'number', value: Object.is(value, -0) ? '-0' : String(value) } satisfies Special
    case 'object':
      return value === null ? null : packObject(value, seen, base64)
    default:
      throw new Error('An object could not be cloned.')
  }
}

function packObject(value: object, seen: Map<object, number>, base64: Base64): unknown {
  const index = seen.get(value)
  if (index !== undefined) return { $: 'seen', index } satisfies Special
  seen.set(value, seen.size)
  const packed = (item: unknown) => pack(item, seen, base64)

  if (Array.isArray(value)) return Array.from(value, packed)
  if (value instanceof Date) return { $: 'date', time: value.getTime() } satisfies Special
  if (value instanceof Error) {
    return { $: 'error', name: value.name, message: value.message, stack: value.stack } satisfies Special
  }
  if (value instanceof Map) {
    return { $: 'map', entries: Array.from(value, ([key, item]) => [packed(key), packed(item)]) } satisfies Special
  }
  if (value instanceof Set) return { $: 'set', items: Array.from(value, packed) } satisfies Special
  if (value instanceof ArrayBuffer) {
    return { $: 'bytes', type: 'ArrayBuffer', base64: base64.encode(new Uint8Array(value)) } satisfies Special
  }
  if (ArrayBuffer.isView(value)) {
    const type = value.constructor.name === 'Buffer' ? 'Uint8Array' : value.constructor.name
    const bytes = new Uint8Array(value.buffer, value.byteOffset, value.byteLength)
    return { $: 'bytes', type, base64: base64.encode(bytes) } satisfies Special
  }
  if (value instanceof Promise || value instanceof WeakMap || value instanceof WeakSet || value instanceof Blob) {
    throw new Error('An object could not be cloned.')
  }
  const entries = Object.entries(value).map(([key, item]): [string, unknown] => [key, packed(item)])
  return '$' in value ? ({ $: 'object', entries } satisfies Special) : Object.fromEntries(entries)
}

function unpack(value: unknown, seen: unknown[], base64: Base64): unknown {
  if (value === null || typeof value !== 'object') return value
  if ('$' in value) return unpackSpecial(value as Special, seen, base64)
  // The parsed JSON belongs to nobody else, so it becomes the result itself.
  const own = value as Record<string, unknown>
  seen.push(own)
  for (const key of Object.keys(own)) own[key] = unpack(own[key], seen, base64)
  return own
}

function unpackSpecial(special: Special, seen: unknown[], base64: Base64): unknown {
  const item = (packed: unknown) => unpack(packed, seen, base64)
  const keep = <Kept>(kept: Kept): Kept => {
    seen.push(kept)
    return kept
  }
  switch (special.$) {
    case 'undefined':
      return undefined
    case 'number':
      return Number(special.value)
    case 'bigint':
      return BigInt(special.value)
    case 'seen':
      return seen[special.index]
    case 'date':
      return keep(new Date(special.time ?? Number.NaN))
    case 'error':
      return keep(Object.assign(new Error(special.message), { name: special.name, stack: special.stack }))
    case 'map': {
      const map = keep(new Map())
      for (const [key, value] of special.entries) map.set(item(key), item(value))
      return map
    }
    case 'set': {
      const set = keep(new Set())
      for (const value of special.items) set.add(item(value))
      return set
    }
    case 'object': {
      const object = keep({} as Record<string, unknown>)
      for (const [key, value] of special.entries) object[String(key)] = item(value)
      return object
    }
    case 'bytes':
      return keep(viewOf(special.type, base64.decode(special.base64).buffer))
  }
}

function viewOf(type: string, buffer: ArrayBuffer): unknown {
  if (type === 'ArrayBuffer') return buffer
  const View = (globalThis as unknown as Record<string, new (buffer: ArrayBuffer) => unknown>)[type]
  if (!View) throw new Error(`No such kind of bytes: ${type}`)
  return new View(buffer)
}
