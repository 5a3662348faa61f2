import { after, type TestContext } from 'node:test'
import { openShell, type Answer, type Page, type Shell, type ShellOptions } from '../../src/main/shell'
import { drivingOf } from '../../src/main/shell/driving'
import { clearAway, newFolder } from './folders'
import { handsOn, type Hands } from './hands'

/** The desktop layer alone, in the test's own process, with pages made of the texts a test gives. */
export interface Bench {
  shell: Shell
  hands(page: Page): Hands
}
type Pages = Record<string, string | Answer>

export const PAGE = (body: string) => `<!doctype html><html lang="en"><meta charset="utf-8"><title>Test</title><body>${body}</body></html>`

let pages: Pages = {}
let common: Promise<{ shell: Shell; close(): Promise<void> }> | null = null

async function open(more: Partial<ShellOptions> = {}) {
  const data = newFolder('shell')
  let left = () => {}
  const gone = new Promise<void>(done => { left = done })
  const shell = await openShell({
    data, quiet: true, title: 'Calvenor Writing', icon: new Uint8Array(), ground: '#ffffff',
    serve: async (_from, path) => {
      const page = pages[path]
      return typeof page === 'string' ? { type: path.endsWith('.js') ? 'text/javascript' : 'text/html; charset=utf-8', body: page } : page ?? null
    },
    ...more,
  }, left)
  return {
    shell,
    async close() {
      void drivingOf(shell).end()
      await gone
      await clearAway(data)
    },
  }
}

/**
 * Opens the layer for a test. The tests of one file share it and end their windows; one that names options of its
 * own, or none with `{}`, has it alone.
 */
export async function openBench(t: TestContext, its: Pages, alone?: Partial<ShellOptions>): Promise<Bench> {
  pages = its
  const { shell, close } = await (alone ? open(alone) : common ??= open())
  t.after(async () => {
    for (const window of shell.windows()) window.end()
    if (alone) await close()
  })
  return { shell, hands: page => handsOn(drivingOf(shell), `page ${page.id}`, seen => seen.find(one => one.id === page.id)) }
}

after(async () => (await common)?.close())

// The layer asks the program when the system wants an end. Here there is none to be asked, and Chromium goes with its pipe.
process.once('SIGTERM', () => process.exit(143))
