import type { Page } from '../shell/contract'
import { tellPage } from './desktop'
import { FLUSH_LIMIT } from './flush'
import { workingWindow } from './pair'

let waiting: (() => void)[] = []

/** Has the working window write what is unwritten before a backup; ends when it has, or when it stays silent. */
export function saveFirst(): Promise<void> {
  const page = workingWindow()?.page
  if (!page?.live) return Promise.resolve()
  return new Promise(done => {
    const limit = setTimeout(end, FLUSH_LIMIT)
    function end() {
      clearTimeout(limit)
      done()
    }
    waiting.push(end)
    tellPage(page, 'window.onSave')
  })
}

export function saved(from: Page): void {
  if (from !== workingWindow()?.page) return
  const ended = waiting
  waiting = []
  for (const end of ended) end()
}
