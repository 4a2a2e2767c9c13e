// What the preload gives the page. Electron keeps the two in worlds of their own, and this end follows its rules: values
// are copied on their way, functions are wrapped, prototypes are lost, and the page can change nothing.

export const contextBridge = {
  exposeInMainWorld(name: string, api: unknown): void {
    if (name in window) throw new Error('Cannot bind an API on top of an existing property on the window object')
    Object.defineProperty(window, name, { value: freeze(copyAcross(api)), enumerable: true })
  },
}

type AnyFunction = (...args: unknown[]) => unknown

function copyAcross(value: unknown, copies = new Map<unknown, unknown>()): unknown {
  if (typeof value === 'function') return wrap(value as AnyFunction)
  if (value === null || typeof value !== 'object') return value
  if (copies.has(value)) return copies.get(value)
  if (value instanceof Promise) return value.then((result) => copyAcross(result), throwCopy)
  if (value instanceof Blob || value instanceof Element) return value
  const isPlain = Array.isArray(value) || Object.getPrototypeOf(value) === Object.prototype
  if (!isPlain) return structuredClone(value)

  const copy: Record<string, unknown> | unknown[] = Array.isArray(value) ? [] : {}
  copies.set(value, copy)
  for (const [key, item] of Object.entries(value)) (copy as Record<string, unknown>)[key] = copyAcross(item, copies)
  return copy
}

function wrap(call: AnyFunction): AnyFunction {
  return (...args) => copyAcross(call(...args.map((argument) => copyAcross(argument))))
}

/** Of an error only the message crosses. */
function throwCopy(error: unknown): never {
  throw error instanceof Error ? new Error(error.message) : copyAcross(error)
}

function freeze(value: unknown): unknown {
  if (value !== null && typeof value === 'object' && !ArrayBuffer.isView(value)) {
    for (const item of Object.values(value)) freeze(item)
    Object.freeze(value)
  }
  return value
}
