import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { Plain } from '../../../common/port'
import { isRow } from '../../../common/row'
import type { Off, Window } from '../../shell/contract'
import { tellPage } from '../../windows/desktop'
import { folderOf, pick } from '../packages'
import { mustRun } from './acts'
import { isLabel } from './described'
import { surfaceDoor } from './doors'
import { ASKING, surfaces, type Surface } from './identity'
import { SHELLS } from './pages'
import { pressedAt } from './pressing'
import { hang, speaking, unhang } from './surfaces'

// A surface over a whole window, for an occasion. It takes nothing from the author: a press ends it and reaches nothing, it
// never keeps the keyboard, and it goes by itself. There is one at a time.

const OVERLAY_MS = 6000
/** The most its data may weigh as JSON, in bytes. */
const MOST_OVERLAY = 4096

/** An add-on whose overlay the author pressed away lays none by itself for so long, in ms: a new one would take the next press, too. */
const REST_MS = 30_000
const pressedAway = new Map<string, number>()

const whole = (window: Window) => ({ ...window.bounds(), x: 0, y: 0 })

/** Takes down whatever overlay stands. */
export function unlay(): void {
  for (const overlay of [...surfaces.overlay.values()]) unhang(overlay)
}

function guard(overlay: Surface): Off {
  const { view, parent } = overlay
  const giveKeys = () => { if (parent.live) parent.page.giveKeys() }
  const late = setTimeout(() => unhang(overlay), OVERLAY_MS)
  const off = parent.on('placed', () => view.place(whole(parent)))
  view.page.on('keys', taken => { if (taken) setImmediate(giveKeys) })
  view.cover(() => setImmediate(() => {
    pressedAway.set(overlay.id, performance.now())
    if (unhang(overlay)) giveKeys()
  }))
  return () => {
    clearTimeout(late)
    off()
  }
}

/** The sentence a window says while an overlay stands, in the languages it was given in. */
function voiced(options: unknown): unknown {
  if (options === undefined || options === null) return undefined
  if (!isRow(options)) throw new TypeError('overlay(): the second argument is { say }')
  const stray = Object.keys(options).find(field => field !== 'say')
  if (stray !== undefined) throw new TypeError(`overlay(): a field "${stray}" that is not say`)
  if (options.say !== undefined && !isLabel(options.say)) {
    throw new TypeError('overlay(): say has to be 1 to 40 harmless characters, in one language or as { de: …, en: … }')
  }
  return options.say
}

surfaceDoor('overlay', ASKING, async ({ id, kind, parent }, data: Plain = null, options) => {
  mustRun(id)
  const { entry } = SHELLS.overlay
  if (!existsSync(join(folderOf(id), entry))) throw new Error(`addon "${id}" has no ${entry} at the root of its folder`)
  const bytes = Buffer.byteLength(JSON.stringify(data))
  if (bytes > MOST_OVERLAY) throw new RangeError(`overlay(): the data is ${bytes} bytes of JSON, and ${MOST_OVERLAY} is the most`)
  const say = voiced(options)
  if (kind === 'dialog' || !parent.live) throw new Error('addon:overlay has no window to lay over')
  const away = pressedAway.get(id) ?? -Infinity
  if (performance.now() - away < REST_MS && away > pressedAt(id)) throw new Error('overlay(): the author has just pressed one away')
  unlay()
  await hang('overlay', parent, id, whole(parent), { given: data, rules: guard })
  if (say !== undefined) tellPage(parent.page, 'addon.onSaid', pick(say, speaking()))
})

surfaceDoor('done', ['overlay'], overlay => { unhang(overlay) }, name => `${name} did not come from an overlay`)
