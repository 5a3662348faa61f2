import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { TestContext } from 'node:test'
import { openShell, type Answer, type Page, type Shell, type ShellOptions } from '../../src/main/shell'
import { drivingOf } from '../../src/main/shell/driving'
import { handsOn, type Hands } from './hands'

/** The desktop layer alone, in the test's own process, with pages made of the texts a test gives. */
export interface Bench {
  shell: Shell
  hands(page: Page): Hands
}

export const PAGE = (body: string) => `<!doctype html><html lang="en"><meta charset="utf-8"><title>Test</title><body>${body}</body></html>`

export async function openBench(t: TestContext, pages: Record<string, string | Answer>, more: Partial<ShellOptions> = {}): Promise<Bench> {
  const data = mkdtempSync(join(tmpdir(), 'calvenor-shell-'))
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
  t.after(async () => {
    shell.quit()
    await gone
    rmSync(data, { recursive: true, force: true, maxRetries: 10, retryDelay: 50 })
  })
  return { shell, hands: page => handsOn(drivingOf(shell), `page ${page.id}`, seen => seen.find(one => one.id === page.id)) }
}
