import type { Block, Doc, Note } from '../../../../src/common/editor'
import { openTools, type Tools } from '../tools/hands'

/** The desk under the hands of an author who keeps notes beside the text. */
export interface Cards extends Tools {
  /** Puts a chapter with notes on the desk. */
  lay(blocks: (string | Block)[], notes?: Partial<Note>[]): Promise<void>
  notes(): Promise<Note[]>
  /** The texts of the drawn cards, the topmost last; `*` stands before a chosen one and `>` before the one with the focus. */
  cards(): Promise<string>
  /** The words that are tied, and the ids of their notes. */
  ties(): Promise<string>
  /** The middle of a part of a card, from 0 to 1 across and down. */
  spot(selector: string, x?: number, y?: number): Promise<[x: number, y: number]>
  /** Presses at the first point, moves over the others and lets go at the last. */
  pull(points: [x: number, y: number][], keys?: { shift?: boolean }): Promise<void>
  box(id: string): Promise<{ left: number; top: number; width: number; height: number }>
}

export const note = (id: string) => `.note[data-note="${id}"]`

export async function openCards(): Promise<Cards> {
  const desk = await openTools()
  const cards: Cards = {
    ...desk,
    async lay(blocks, notes = []) {
      await desk.run(async doc => { await (window as any).show(doc) }, {
        blocks: blocks.map(block => typeof block === 'string' ? { runs: [{ t: block }] } : block),
        notes: notes.map((one, at) => ({ id: `n${at}`, text: `note ${at}`, page: 0, x: 0.6, y: 0.05 + at * 0.12, ...one })),
      } as Partial<Doc>)
      // The desk rolls to the caret when the browser has told of it.
      for (let times = 0; times < 2; times++) await desk.settled()
    },
    notes: () => desk.run(() => (window as any).desk.view.openDoc.notes),
    cards: () => desk.run(() => [...document.querySelectorAll<HTMLElement>('.note')].map(card => {
      const said = card.querySelector<HTMLTextAreaElement>('.notefield')?.value ?? card.querySelector('.notetext')?.textContent ?? '-'
      return `${card.contains(document.activeElement) ? '>' : ''}${card.classList.contains('chosen') ? '*' : ''}${said}`
    }).join(' | ')),
    ties: () => desk.run(() => (window as any).desk.view.openDoc.blocks.flatMap((block: Block) => block.runs).filter((run: any) => run.n).map((run: any) => `${run.t}:${run.n}`).join(' ')),
    spot: (selector, x = 0.5, y = 0.5) => desk.run((selector, x, y) => {
      const { left, top, width, height } = document.querySelector(selector)!.getBoundingClientRect()
      return [left + width * x, top + height * y] as [number, number]
    }, selector, x, y),
    async pull(points, { shift = false } = {}) {
      const mouse = (type: string, [x, y]: [number, number], buttons: number) =>
        desk.order('Input.dispatchMouseEvent', { type, x, y, button: type === 'mouseMoved' && !buttons ? 'none' : 'left', buttons, clickCount: 1, modifiers: shift ? 8 : 0 })
      await mouse('mouseMoved', points[0], 0)
      await mouse('mousePressed', points[0], 1)
      for (const point of points.slice(1)) await mouse('mouseMoved', point, 1)
      await mouse('mouseReleased', points.at(-1)!, 0)
      await desk.settled()
    },
    box: id => desk.run(async id => {
      const card = document.querySelector(`.note[data-note="${id}"]`)!
      // A card that was carried turns back upright.
      await Promise.allSettled(card.getAnimations().map(turn => turn.finished))
      const { left, top, width, height } = card.getBoundingClientRect()
      return { left, top, width, height }
    }, id),
  }
  return cards
}
