import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { BUILD } from '../../../src/main/place'
import { openSheet, type Sheet } from '../../kit/sheet'

/** The working window's page with the desk in it and volumes of its own behind it; see window.ts for what a test reaches. */
export async function openWindow(script = 'window'): Promise<Sheet> {
  const [, body] = /<body[^>]*>([^]*)<script/.exec(readFileSync(join(BUILD.root, 'src/window/working/working.html'), 'utf8'))!
  const sheet = await openSheet(`test/window/desk/${script}.ts`, { width: 1400, height: 900 }, body)
  await sheet.run(async () => { while (!(window as any).told.some(([kind]: [string]) => kind === 'window.placed')) await new Promise(done => setTimeout(done, 10)) })
  return sheet
}
