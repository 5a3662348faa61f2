/** A model in the bytes a package carries: by feature, what it weighs for which outcome. */
export function gis(outcomes: string[], weights: Record<string, Record<string, number>>, patterns?: string[]): Uint8Array {
  // Outcomes are written as their index in the list. One that is missing there would become -1, so
  // each outcome in the weights has to be named in `outcomes`.
  const rows = Object.entries(weights).map(([name, by]) => ({ name, by: Object.entries(by).map(([outcome, weight]) => [outcomes.indexOf(outcome), weight]) }))
  const sized = (write: (bytes: Buffer) => void, length: number) => { const bytes = Buffer.alloc(length); write(bytes); return bytes }
  const whole = (value: number) => sized(bytes => bytes.writeInt32BE(value), 4)
  const real = (value: number) => sized(bytes => bytes.writeDoubleBE(value), 8)
  // The length counts bytes, not characters: "ä" is written with a 2 in front.
  const text = (value: string) => Buffer.concat([sized(bytes => bytes.writeUInt16BE(Buffer.byteLength(value)), 2), Buffer.from(value)])
  const texts = (values: string[]) => [whole(values.length), ...values.map(text)]
  // The order is the file format, and all numbers are big-endian. By default a feature gets a
  // pattern of its own, "1 0 2" for one predicate with outcomes 0 and 2. Its weights follow at the
  // end in the same order. Patterns handed in replace the default ones unchecked, which lets a
  // test build a file that contradicts itself.
  return Buffer.concat([
    text('GIS'), whole(1), real(0), ...texts(outcomes),
    ...texts(patterns ?? rows.map(({ by }) => ['1', ...by.map(([outcome]) => outcome)].join(' '))),
    ...texts(rows.map(({ name }) => name)),
    ...rows.flatMap(({ by }) => by.map(([, weight]) => real(weight))),
  ])
}
