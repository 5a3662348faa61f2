// What add-ons hand each other is data as JSON holds it, and nothing that only looks like it.

/** The first place in a value that is no such data, in words: `.when is a Date`. Null where there is none. The value holds no circle. */
export function plainFault(value: unknown, path = ''): string | null {
  const here = path || 'it'
  if (value === null || typeof value === 'boolean' || typeof value === 'string') return null
  if (typeof value === 'number') return Number.isFinite(value) ? null : `${here} is ${value}`
  if (value === undefined) return `${here} is undefined`
  if (typeof value !== 'object') return `${here} is a ${typeof value}`
  if (Array.isArray(value)) return firstFault(value.map((item, at) => [`${path}[${at}]`, item]))
  const form: unknown = Object.getPrototypeOf(value)
  if (form === null || form === Object.prototype) return firstFault(Object.entries(value).map(([key, item]) => [`${path}.${key}`, item]))
  const { name } = value.constructor
  return `${here} is ${/^[AEIOU]/.test(name) ? 'an' : 'a'} ${name}`
}

function firstFault(parts: [path: string, value: unknown][]): string | null {
  for (const [path, value] of parts) {
    const fault = plainFault(value, path)
    if (fault) return fault
  }
  return null
}
