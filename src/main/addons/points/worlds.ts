import type { Plain } from '../../../common/port'
import { messageOf, type Fall } from '../../../common/records'
import type { Page } from '../../shell/contract'
import { desktop, tellPage, windowOf } from '../../windows/desktop'
import { veiled } from '../../windows/dialogs'
import { beginAnew } from '../../windows/mainwindows'
import { workingWindow } from '../../windows/pair'
import { allows, mustHave, note, watchDrawing } from '../host'
import { editors, editorSource, LEVELS } from '../packages'
import { writeEdits } from '../services/editing'
import { addElement } from './elements'
import { askField } from './fields'
import { addFilter, dropFilter } from './filters'
import { addKey } from './keys'
import { addContext, addMenu } from './menus'
import { gone, notify } from './notices'
import { addInsert, addTool } from './tools'

// What the scripts of add-ons beside the text ask of the program. They run in worlds of their own in the windows that draw
// chapters, and their page says whose world a question came from.

/** The add-ons whose script runs in such a window. */
export function editorNames(): string[] {
  const { run, refused } = editors()
  for (const id of refused) note(id, 'warn', 'editor', 'editor.js is not loaded: needs has no "writing:read", and it sees the sheet')
  return run
}

/** The windows whose end is waited for: that of the paper goes after each export, and what was said there with it. */
const followed = new WeakSet<Page>()

/** Whose scripts ran in a page, and when a page last died with one of each add-on's beside it. */
const besides = new WeakMap<Page, Set<string>>()
const died = new Map<string, number>()
/** Two pages that die within this time, in ms, died of the same thing. */
const SOON = 10 * 60_000

const isWorking = (page: Page) => workingWindow()?.page === page

/** The scripts that were seen to close a page. Whether it stays closed shows when the author presses there. */
const closers = new WeakMap<Page, Set<string>>()

const besideOf = (page: Page | undefined) => [...page && besides.get(page) || []].filter(name => allows(name, 'writing:read'))
let draws = () => {}

/** Runs the script in its world, where there still is one. It stands in a function, so that it can run there again, and opens on its own first line. */
async function runScript(id: string, from: Page): Promise<boolean> {
  const source = editorSource(id)
  if (source === null) return false
  const says = "level => (...parts) => host.log(level, parts.map(String).join(' '))"
  besides.set(from, (besides.get(from) ?? new Set()).add(id))
  draws()
  const world = await from.world(id)
  await world.run(`(function (console) {${source}\n})((says => ({ __proto__: console, debug: says('debug'), log: says('info'), info: says('info'), warn: says('warn'), error: says('error') }))(${says}))`,
    `calvenor-addon://${id}/editor.js`)
  return true
}

const ASKS: Record<string, (id: string, from: Page, ...args: unknown[]) => unknown> = {
  run: runScript,
  keys: (id, _from, shortcut) => addKey(id, shortcut, 'editor'),
  context: (id, _from, row) => addContext(id, row, 'editor'),
  menu: (id, _from, row) => addMenu(id, row, 'editor'),
  tools: (id, _from, row) => addTool(id, row, 'editor'),
  inserts: (id, _from, row) => addInsert(id, row, 'editor'),
  element: (id, _from, kind, shape) => addElement(id, kind, shape),
  notify(id, from, line) {
    notify(id, line, from, workingWindow(), () => from.send('world.pressed', id))
    if (!followed.has(from)) from.frame.on('ended', () => gone(from))
    followed.add(from)
  },
  finds(id, from, filter) {
    // Only the working window is asked by the search.
    if (!isWorking(from)) return false
    addFilter(id, filter)
    return true
  },
  edit(id, from, changes) {
    mustHave(id, 'writing:write')
    if (!isWorking(from)) throw new Error('host.edit() writes only out of the window of the open chapter, not out of the export')
    return writeEdits(id, changes)
  },
  field(_id, from, field) {
    if (!isWorking(from)) throw new Error('ask() opens a field only in the window of the open chapter, not in the export')
    if (veiled(workingWindow()!)) throw new Error('ask(): a dialog stands over the window, and nobody can answer under it')
    return askField(field)
  },
}

const FALLS: Record<Fall['why'], string> = {
  threw: 'threw', looped: 'did not come to rest', crashed: 'ran in two pages that died one after the other',
  slow: 'took more than half of the time of the window', keys: 'kept the keys from the text', cover: 'lay over the whole window',
  shut: 'ran while the window let no press through',
}
/** The most that is kept of what a script said as it failed, in characters. */
const MOST_MESSAGE = 200

/** Opens the doors of the worlds. `switchOff` is what becomes of an add-on whose script failed. */
export function openWorlds(switchOff: (id: string, fell: Fall) => Promise<void>): void {
  const shell = desktop()
  const failed = async (name: string, why: Fall['why'], message = '') => {
    if (!allows(name, 'writing:read')) return
    note(name, 'warn', 'editor', `switched off: its editor.js ${FALLS[why]}`)
    await switchOff(name, { why, message: message.slice(0, MOST_MESSAGE) })
  }
  const stop = (name: string, why: Fall['why']) => failed(name, why).catch(fault => console.error(`"${name}" could not be switched off:`, fault))
  /** Where nobody can say which script has spoiled a page, those that ran beside two of them, one soon after the other, are switched off. */
  const blame = (page: Page, why: 'crashed' | 'shut') => {
    const now = performance.now()
    const beside = besideOf(page)
    // The program's own doing may end a page. It never shuts one.
    let found = why === 'shut' ? beside.filter(name => beside.length === 1 || closers.get(page)?.has(name)) : []
    if (!found.length) {
      found = beside.filter(name => now - (died.get(name) ?? -SOON) < SOON)
      for (const name of beside) died.set(name, now)
    }
    return Promise.all(found.map(name => stop(name, why).then(() => name)))
  }
  const beside = () => besideOf(workingWindow()?.page)
  draws = watchDrawing({ stands: () => beside().length > 0, end: () => Promise.all(beside().map(name => stop(name, 'slow'))) })
  shell.onFrame(({ page }) => {
    page.on('looping', name => {
      page.send('world.ended', name)
      void stop(name, 'looped')
    })
    page.on('bothering', (name, how) => {
      if (how === 'shut') closers.set(page, (closers.get(page) ?? new Set()).add(name))
      else void stop(name, how)
    })
    page.on('gone', reason => { if (reason === 'crashed') void blame(page, 'crashed') })
  })
  const fromWindow = (page: Page) => { if (!windowOf(page)) throw new Error('this came from no window of the program') }
  shell.answer('world.ask', async (from, id, what, ...args) => {
    fromWindow(from)
    const name = String(id)
    if (what === 'brings') return editorSource(name) !== null
    if (!allows(name, 'writing:read')) throw new Error(`addon "${name}" runs no editor.js`)
    if (!Object.hasOwn(ASKS, String(what))) throw new Error(`a script beside the text has no "${what}"`)
    try {
      return await ASKS[String(what)](name, from, ...args) as Plain
    } catch (fault) {
      // What a function laid is often awaited by nobody. A script that fails as it runs is said with its add-on's end.
      if (what !== 'run') note(name, 'error', 'editor', messageOf(fault))
      throw fault
    }
  })
  shell.hear('world.log', (from, id, level, text) => {
    if (windowOf(from)) note(String(id), LEVELS.find(one => one === level) ?? 'info', 'editor', text)
  })
  shell.hear('world.shut', async from => {
    const window = workingWindow()
    if (!window || !isWorking(from)) return
    const off = await blame(from, 'shut')
    beginAnew(window)
    // The page that was told of it is gone.
    const { page } = workingWindow()!
    page.on('loaded', () => { for (const name of off) tellPage(page, 'addon.onSwitched', name, false) })
  })
  shell.hear('world.filterFailed', (from, id, name) => { if (isWorking(from)) dropFilter(String(id), name) })
  shell.answer('world.fault', async (from, id, text) => {
    fromWindow(from)
    const name = String(id)
    if (allows(name, 'writing:read')) note(name, 'error', 'editor', text)
    await failed(name, 'threw', String(text).split('\n')[0])
    return null
  })
}
