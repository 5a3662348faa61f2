/** The most bytes of a file's name that every system takes, less what the name wears while its file is written. */
const NAME_MOST = 240

/** A file's name with this ending: as much of the beginning as has room. */
export function nameWith(name: string, ending: string): string {
  const signs = [...name]
  let room = NAME_MOST - Buffer.byteLength(ending)
  const end = signs.findIndex(sign => (room -= Buffer.byteLength(sign)) < 0)
  return (end < 0 ? name : signs.slice(0, end).join('').trimEnd()) + ending
}
