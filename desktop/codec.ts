// Values on their way between the main process and a page, as text. They arrive as after a structured clone: dates,
// maps, sets, bytes, errors and circles stay what they are, instances of classes become plain objects.
//
// A plain value is its own JSON. What JSON can't say is an object with the one key "$", and so is an object that has
// such a key itself. Objects are counted in the order of their start, so that a later mention can name the first. Bytes
// lie apart, behind the text, where each of them names its place.

type Special =
  | { $: 'undefined' }
  | { $: 'number' | 'bigint'; value: string }
  | { $: 'seen'; index: number }
  | { $: 'date'; time: number | null }
  | { $: 'error'; name: string; message: string; stack?: string }
  | { $: 'map' | 'object'; entries: [unknown, unknown][] }
  | { $: 'set'; items: unknown[] }
  | { $: 'bytes'; type: string; start: number; length: number }

/** The text is one line. */
export type Encoded = { text: string; bytes: Uint8Array[] }

/** Throws for functions and all else that can't be copied. */
export function encode(value: unknown): Encoded {
  const packing: Packing = { seen: new Map(), bytes: [], byteLength: 0 }
  const text = JSON.stringify(pack(value, packing))
  return { text, bytes: packing.bytes }
}

export function decode(text: string, bytes = new Uint8Array()): unknown {
  const value = JSON.parse(text)
  // Within a text each quotation mark is escaped: without this key there is nothing special to look for.
  return text.includes('"$":') ? unpack(value, { seen: [], bytes }) : value
}

type Packing = { seen: Map<object, number>; bytes: Uint8Array[]; byteLength: number }

function pack(value: unknown, packing: Packing): unknown {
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
      return value === null ? null : packObject(value, packing)
    default:
      throw new Error('An object could not be cloned.')
  }
}

function packObject(value: object, packing: Packing): unknown {
  const index = packing.seen.get(value)
  if (index !== undefined) return { $: 'seen', index } satisfies Special
  packing.seen.set(value, packing.seen.size)
  const packed = (item: unknown) => pack(item, packing)

  if (Array.isArray(value)) return packList(value, packing)
  if (value instanceof Date) return { $: 'date', time: value.getTime() } satisfies Special
  if (value instanceof Error) {
    return { $: 'error', name: value.name, message: value.message, stack: value.stack } satisfies Special
  }
  if (value instanceof Map) {
    return { $: 'map', entries: Array.from(value, ([key, item]) => [packed(key), packed(item)]) } satisfies Special
  }
  if (value instanceof Set) return { $: 'set', items: Array.from(value, packed) } satisfies Special
  if (value instanceof ArrayBuffer) return packBytes('ArrayBuffer', new Uint8Array(value), packing)
  if (ArrayBuffer.isView(value)) {
    const type = value.constructor.name === 'Buffer' ? 'Uint8Array' : value.constructor.name
    return packBytes(type, new Uint8Array(value.buffer, value.byteOffset, value.byteLength), packing)
  }
  if (value instanceof Promise || value instanceof WeakMap || value instanceof WeakSet || value instanceof Blob) {
    throw new Error('An object could not be cloned.')
  }
  return packMembers(value as Record<string, unknown>, packing)
}

function packBytes(type: string, bytes: Uint8Array, packing: Packing): Special {
  const start = packing.byteLength
  packing.bytes.push(bytes)
  packing.byteLength += bytes.length
  return { $: 'bytes', type, start, length: bytes.length }
}

/** Most lists and objects hold nothing that JSON can't say: those need no copy. */
function packList(list: unknown[], packing: Packing): unknown[] {
  let copy: unknown[] | null = null
  for (let index = 0; index < list.length; index++) {
    const packed = pack(list[index], packing)
    if (packed === list[index]) continue
    copy ??= [...list]
    copy[index] = packed
  }
  return copy ?? list
}

function packMembers(value: Record<string, unknown>, packing: Packing): unknown {
  if ('$' in value) {
    const entries = Object.entries(value).map(([key, item]): [string, unknown] => [key, pack(item, packing)])
    return { $: 'object', entries } satisfies Special
  }
  // An instance of a class may bring a JSON of its own.
  const isPlain = Object.getPrototypeOf(value) === Object.prototype
  let copy: Record<string, unknown> | null = isPlain ? null : { ...value }
  for (const key of Object.keys(value)) {
    const packed = pack(value[key], packing)
    if (packed === value[key]) continue
    copy ??= { ...value }
    copy[key] = packed
  }
  return copy ?? value
}

type Unpacking = { seen: unknown[]; bytes: Uint8Array }

function unpack(value: unknown, unpacking: Unpacking): unknown {
  if (value === null || typeof value !== 'object') return value
  if ('$' in value) return unpackSpecial(value as Special, unpacking)
  // The parsed JSON belongs to nobody else, so it becomes the result itself.
  const own = value as Record<string, unknown>
  unpacking.seen.push(own)
  for (const key of Object.keys(own)) own[key] = unpack(own[key], unpacking)
  return own
}

function unpackSpecial(special: Special, unpacking: Unpacking): unknown {
  const item = (packed: unknown) => unpack(packed, unpacking)
  const keep = <Kept>(kept: Kept): Kept => {
    unpacking.seen.push(kept)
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
      return unpacking.seen[special.index]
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
      return keep(
        viewOf(special.type, new Uint8Array(unpacking.bytes.subarray(special.start, special.start + special.length))),
      )
  }
}

function viewOf(type: string, { buffer }: Uint8Array<ArrayBuffer>): unknown {
  if (type === 'ArrayBuffer') return buffer
  const View = (globalThis as unknown as Record<string, new (buffer: ArrayBuffer) => unknown>)[type]
  if (!View) throw new Error(`No such kind of bytes: ${type}`)
  return new View(buffer)
}
