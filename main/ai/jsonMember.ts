/** What stands at a path of foreign JSON; undefined where the path breaks off. */
export function jsonMember(value: unknown, ...path: (string | number)[]): unknown {
  // Any object may be asked for any member.
  return path.reduce<unknown>(
    (at, name) => (isObject(at) ? (at as Record<string | number, unknown>)[name] : undefined),
    value,
  )
}

/** Empty for anything but a text. */
export function jsonText(value: unknown, ...path: (string | number)[]): string {
  const text = jsonMember(value, ...path)
  return typeof text === 'string' ? text : ''
}

function isObject(value: unknown): value is object {
  return typeof value === 'object' && value !== null
}
