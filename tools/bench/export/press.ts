import { join } from 'node:path'
import { openPaper, toPdf } from '../../../src/main/export'
import { openPress } from '../../../test/kit/press'
import { fine } from './written'

/** What a PDF took, from the choice of a place for it to the file, and how much of that Chromium printed; in milliseconds. */
export interface Made { sheets: number; whole: number; printing: number }

/** Makes PDFs of volumes and takes the time. */
export async function timedPress(root: string): Promise<{ make(dir: string): Promise<Made>; end(): Promise<void> }> {
  const { shell, end } = await openPress(root)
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
    end,
  }
}
