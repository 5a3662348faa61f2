// The program without its own window, as far as it takes to make a PDF of a volume.
import { join } from 'node:path'
import { exportDoors } from '../../../src/main/doors/export'
import { fontDoors } from '../../../src/main/doors/fonts'
import { openDoors } from '../../../src/main/doors/doors'
import { libraryDoors } from '../../../src/main/doors/library'
import { manuscriptDoors } from '../../../src/main/doors/manuscript'
import { registerDoors } from '../../../src/main/doors/register'
import { settingsDoors } from '../../../src/main/doors/settings'
import { textDoors } from '../../../src/main/doors/texts'
import { windowDoors } from '../../../src/main/doors/window'
import { openPaper, toPdf } from '../../../src/main/export'
import { openShell } from '../../../src/main/shell'
import { drivingOf } from '../../../src/main/shell/driving'
import { useDesktop } from '../../../src/main/windows/desktop'
import { servePage } from '../../../src/main/windows/pages'
import { fine } from './written'

/** What a PDF took, from the choice of a place for it to the file, and how much of that Chromium printed; in milliseconds. */
export interface Made { sheets: number; whole: number; printing: number }

export async function openPress(root: string): Promise<{ make(dir: string): Promise<Made>; end(): Promise<void> }> {
  let left = () => {}
  const gone = new Promise<void>(done => { left = done })
  const shell = await openShell({ data: join(root, 'data'), quiet: true, title: 'Bench', icon: new Uint8Array(), ground: '#ffffff', serve: servePage }, left)
  useDesktop(shell)
  for (const doors of [windowDoors, registerDoors, textDoors, libraryDoors, manuscriptDoors, fontDoors, exportDoors, { settings: settingsDoors }]) openDoors(doors)

  let printing = 0
  const { window } = shell
  shell.window = options => {
    const made = window(options)
    const { print } = made.page
    made.page.print = async paper => {
      const start = performance.now()
      const bytes = await print(paper)
      printing += performance.now() - start
      return bytes
    }
    return made
  }
  return {
    async make(dir) {
      // Its window comes up while the author chooses.
      const paper = openPaper()
      await paper.loaded
      printing = 0
      const start = performance.now()
      const { sheets } = fine(await toPdf(dir, { format: 'pdf', chapters: null, titlePage: true, contents: true }, join(root, 'novel.pdf'), { signal: new AbortController().signal, tell() {} }, paper)) as { sheets: number }
      const whole = performance.now() - start
      if (process.env.BENCH_ALL) console.log(`${whole.toFixed(0)} ms, ${printing.toFixed(0)} ms of them printing ${sheets} sheets`)
      return { sheets, whole, printing }
    },
    async end() {
      void drivingOf(shell).end()
      await gone
    },
  }
}
