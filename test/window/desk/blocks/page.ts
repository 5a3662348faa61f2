import type { Block } from '../../../../src/common/editor'
import { openDesk, type Desk } from '../writing/page'

/** The desk with what an author does to the things on its sheets. */
export interface Things extends Desk {
  /** Opens the menu over the first element that a selector finds and answers the ids of the rows that show. */
  menu(selector: string): Promise<string[]>
  /** Presses what a selector finds in the standing menu. */
  pick(selector: string): Promise<void>
  /** Presses at a part of an element, from 0 to 1 across and down. */
  clickOn(selector: string, x?: number, y?: number, clicks?: number): Promise<void>
  /** Presses an element in its middle, moves by so many pixels and lets go; `held` happens before that. */
  drag(selector: string, dx: number, dy: number, held?: () => Promise<unknown>): Promise<void>
  blocks(): Promise<Block[]>
}

export async function openThings(): Promise<Things> {
  const desk = await openDesk()
  const rows = () => [...document.querySelectorAll<HTMLElement>('.floating [data-row]')].filter(row => row.offsetParent).map(row => row.dataset.row!)
  const spot = (selector: string, x: number, y: number) => desk.run(async (selector, x, y) => {
    const element = document.querySelector(selector)!
    element.scrollIntoView({ block: 'nearest' })
    await new Promise(done => requestAnimationFrame(done))
    const box = element.getBoundingClientRect()
    return [box.left + box.width * x, box.top + box.height * y] as [number, number]
  }, selector, x, y)
  return {
    ...desk,
    async menu(selector) {
      await desk.run(async selector => {
        const element = document.querySelector(selector)!
        element.scrollIntoView({ block: 'center' })
        // A roll that is told later would close the menu.
        await new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done)))
        const { left, top, width, height } = element.getBoundingClientRect()
        element.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true, button: 2, clientX: left + width / 2, clientY: top + height / 2 }))
      }, selector)
      return desk.run(rows)
    },
    pick: selector => desk.run(selector => { document.querySelector<HTMLElement>(`.floating ${selector}`)!.click() }, selector),
    clickOn: async (selector, x = 0.5, y = 0.5, clicks = 1) => desk.click(...await spot(selector, x, y), clicks),
    async drag(selector, dx, dy, held) {
      const [x, y] = await spot(selector, 0.5, 0.5)
      const mouse = (type: string, far: number, buttons = 1) => desk.order('Input.dispatchMouseEvent', { type, x: x + dx * far, y: y + dy * far, button: 'left', buttons, clickCount: 1 })
      await mouse('mouseMoved', 0, 0)
      await mouse('mousePressed', 0)
      for (const far of [0.5, 1]) await mouse('mouseMoved', far)
      await held?.()
      await mouse('mouseReleased', 1, 0)
    },
    blocks: () => desk.run(() => (window as any).desk.view.openDoc.blocks),
  }
}
