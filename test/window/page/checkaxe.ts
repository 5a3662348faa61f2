import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { BUILD } from '../../../src/main/place'
import type { Sheet } from '../../kit/sheet'

const AXE = join(BUILD.root, 'node_modules/axe-core/axe.min.js')

/** What an accessibility check finds on the page as it stands: one line a fault, none for a sound page. */
export async function inaccessible(page: Pick<Sheet, 'run' | 'order'>): Promise<string[]> {
  await page.order('Runtime.evaluate', { expression: readFileSync(AXE, 'utf8') })
  return page.run(async () => {
    // Colours under way between two themes are nobody's. A caret blinks for ever.
    const ending = document.getAnimations().filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity)
    await Promise.all(ending.map(motion => motion.finished.catch(() => {})))
    const { violations } = await (window as any).axe.run(document, { resultTypes: ['violations'] })
    return violations.flatMap(({ id, nodes }: any) => nodes.map(({ html, any, all, none }: any) =>
      `${id}: ${html.slice(0, 160)} (${[...any, ...all, ...none].map(({ message }: any) => message).join('; ')})`))
  })
}
