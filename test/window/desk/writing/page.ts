import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Block, Place } from '../../../../src/common/editor'
import { BUILD } from '../../../../src/main/place'
import { openSheet, type Sheet } from '../../../kit/sheet'

/** The desk in a real page under an author's hands, and what a test asks of it. */
export interface Desk extends Omit<Sheet, 'lines'> {
  /** Puts a chapter on the desk, its paragraphs given as text or whole. */
  show(...blocks: (string | Partial<Block>)[]): Promise<void>
  /** The paragraphs as text, each with its sort in front; `/` is a soft break, `|` parts two cells. */
  said: string[]
  lines(): Promise<string[]>
  caret(): Promise<Place | null>
  at(block: number, offset: number): Promise<void>
  /** Keystrokes parted by spaces, like `Ctrl+Backspace Enter`; `3*ArrowLeft` is one three times, `«…»` is typed. */
  keys(strokes: string): Promise<void>
}

/** Numbers at random, the same for the same seed, so that a run that fails can be run again. */
export function dice(seed: number): (below: number) => number {
  return below => {
    seed = Math.imul(seed ^ (seed >>> 15), 0x2c1b3c6d) + 0x6d2b79f5 | 0
    return ((seed ^ (seed >>> 13)) >>> 0) % below
  }
}

const MODIFIERS: Record<string, number> = { Alt: 1, Ctrl: 2, Shift: 8 }

export async function openDesk(script = 'writing'): Promise<Desk> {
  const [, body] = /<body[^>]*>([^]*)<script/.exec(readFileSync(join(BUILD.root, 'src/window/working/working.html'), 'utf8'))!
  const sheet = await openSheet(`test/window/desk/${script}/fixture.ts`, { width: 1400, height: 900 }, body)
  await sheet.run(async () => { while (!(window as any).told.some(([kind]: [string]) => kind === 'window.placed')) await new Promise(done => setTimeout(done, 10)) })
  return {
    ...sheet,
    show: (...blocks) => sheet.run(async blocks => { await (window as any).show({ blocks }) }, blocks.map(block => typeof block === 'string' ? { runs: [{ t: block }] } : { runs: [{ t: '' }], ...block })),
    said: sheet.lines,
    lines: () => sheet.run(() => (window as any).lines()),
    caret: () => sheet.run(() => (window as any).caret()),
    at: (block, offset) => sheet.run((block, offset) => { (window as any).writing.setCursor([block, offset]) }, block, offset),
    async keys(strokes) {
      for (const [, typed, times = '1', words, key] of strokes.matchAll(/«([^»]*)»|(?:(\d+)\*)?((?:(?:Ctrl|Alt|Shift)\+)*)(\S+)/g)) {
        const modifiers = words?.split('+').reduce((sum, word) => sum + (MODIFIERS[word] ?? 0), 0)
        if (typed !== undefined) await sheet.type(typed)
        else for (let time = 0; time < Number(times); time++) await sheet.press(key, key === 'Enter' ? '\r' : undefined, modifiers)
      }
    },
  }
}
