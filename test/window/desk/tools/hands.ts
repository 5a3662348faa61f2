import type { Block, Place, Run } from '../../../../src/common/editor'
import { openDesk, type Desk } from '../writing/page'

/** The desk under the hands of an author who formats. */
export interface Tools extends Desk {
  blocks(): Promise<Block[]>
  /** The runs of the first paragraph. */
  runs(): Promise<Run[]>
  select(from: Place, to: Place): Promise<void>
  range(): Promise<[Place, Place] | null>
  /** Until the page has heard of a change of the selection. */
  settled(): Promise<void>
  clickOn(selector: string): Promise<void>
  /** Presses these tools of the toolbar one after another. */
  tool(...ids: string[]): Promise<void>
  /** The pressed tools. */
  lit(): Promise<string>
  paint(mode: 'light' | 'dark'): Promise<void>
}

export async function openTools(): Promise<Tools> {
  const desk = await openDesk()
  const tools: Tools = {
    ...desk,
    blocks: () => desk.run(() => (window as any).desk.view.openDoc.blocks),
    runs: async () => (await tools.blocks())[0].runs,
    async select(from, to) {
      await desk.run((from, to) => { (window as any).writing.setRange(from, to) }, from, to)
      await tools.settled()
    },
    range: () => desk.run(() => (window as any).range()),
    settled: () => desk.run(() => new Promise<void>(done => requestAnimationFrame(() => setTimeout(done)))),
    async clickOn(selector) {
      // Only what stands still, with nothing over it, is pressed.
      const [x, y] = await desk.run(async selector => {
        const spot = () => {
          const { left, top, width, height } = document.querySelector(selector)!.getBoundingClientRect()
          return [left + width / 2, top + height / 2] as const
        }
        for (let before = spot(); ; before = spot()) {
          // A typeface that is still on its way moves the tools when it comes.
          await document.fonts.ready
          await new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done)))
          const [x, y] = spot()
          if (x === before[0] && y === before[1] && document.querySelector(selector)!.contains(document.elementFromPoint(x, y))) return [x, y]
        }
      }, selector)
      await desk.click(x, y)
      await tools.settled()
    },
    async tool(...ids) { for (const id of ids) await tools.clickOn(`.toolrow [data-tool=${id}]`) },
    async lit() {
      await tools.settled()
      return desk.run(() => [...document.querySelectorAll<HTMLElement>('.toolrow [aria-pressed=true]')].map(node => node.dataset.tool).join(' '))
    },
    paint: mode => desk.run(mode => { Object.assign((window as any).working.settings, { mode }); (window as any).working.paint() }, mode),
  }
  return tools
}
