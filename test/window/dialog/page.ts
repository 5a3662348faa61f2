import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { BUILD } from '../../../src/main/place'
import { openSheet, type Sheet } from '../../kit/sheet'

/** The dialog's own page without the program around it; `fixture` stands in for that. */
export function openDialog(size = { width: 452, height: 600 }, fixture = 'fixture'): Promise<Sheet> {
  const html = readFileSync(join(BUILD.root, 'src/window/dialog/dialog.html'), 'utf8')
  return openSheet(`test/window/dialog/${fixture}.ts`, size, /<body[^>]*>([\s\S]*)<script/.exec(html)![1])
}
