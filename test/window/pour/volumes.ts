/*
 * Rolls a random but permitted volume for tests of the pour: its kind first, since the typeset
 * rows, page formats and page numbers depend on it, then a value for some of the rows. All choices
 * come from the dice handed in.
 */
import { rowKnown, TYPESET, TYPESET_KEYS, type TypesetValue } from '../../../src/common/typeset'
import { CHAPTER_HEADS, COUNT_STYLES, PAGE_FORMATS, PAGE_NUMBERS, PARAGRAPHS, SIZE_MM } from '../../../src/common/volume'
import { shippedFaces } from '../../../src/common/faces'
import type { Dice } from './chapters'
import type { Volume } from './fixture'

/** A volume of any format with any values that its rows allow, those at the ends of their bounds most often. */
export function anyVolume(roll: Dice): Volume & Record<string, unknown> {
  const one = <Item>(items: readonly Item[]) => items[roll(items.length)]
  const kind = one(['book', 'binder'] as const)
  const faces = shippedFaces().map(({ id }) => id)
  const typeset: Record<string, TypesetValue> = {}
  // At 1 every permitted row is set, at 8 about one in eight.
  const rare = 1 + roll(8)
  for (const key of TYPESET_KEYS) {
    const { own, kind: sort, min = 0, max = 0, step = 1, items, faces: named } = TYPESET[key]
    if (own || !rowKnown(TYPESET[key], kind) || roll(rare)) continue
    const steps = Math.round((max - min) / step)
    // From 0 to 1 in steps of 0.05 there are 20 steps: the pick is 0, 20, any, or one of the
    // lowest 0 to 5. Rounding drops the remainders of floating point.
    typeset[key] = sort === 'num' ? Number((min + step * one([0, steps, roll(steps + 1), roll(Math.ceil(steps / 4) + 1)])).toFixed(3)) : sort === 'switch' ? roll(2) === 1 : named ? one(faces) : one(items!)
  }
  // The second roll is 0 or 1, so about half the sides are the minimum.
  const side = () => SIZE_MM.min + roll(SIZE_MM.max - SIZE_MM.min + 1) * roll(2)
  return {
    kind, typeset, pageFormat: one(PAGE_FORMATS[kind]), pageSize: [side(), side()], paragraphs: one(PARAGRAPHS), chapterHead: one(CHAPTER_HEADS), countStyle: one(COUNT_STYLES),
    pageNumbers: one(PAGE_NUMBERS[kind]),
  }
}
