import { comboOf, zoomKey } from '../../common/keys'
import type { Settings } from '../../common/settings'
import {
  api, applyTexts, backupBroke, carriesFile, fontPaths, holdsText, keepTabInside, keyOf, lang, loadTexts, loadUserFonts, needleOf, onSystemMode, paintAtRest, readPalettes, setCommands,
  setKeys, showStrip, startFrame, startPage, veiled, watchPresses,
} from '../page'
import { closeFloating } from '../page/floating'
import { zoomInterface } from '../page/uiscale'
import { catalog } from './catalogue'
import { loading, type LoadStep } from './controls'
import { dictionaryStands, readWords, stepDictionary } from './pages/dictionary'
import { bringFonts } from './pages/fonts'
import { loadEnded, readPacks } from './pages/languages'
import { focusEntry } from './pages/listpage'
import { sourcesMoved } from './pages/sources'
import { readWaved, wavedMoved } from './pages/waved'
import { chooseCat, chooseZone, flush, focusFind, layFind, paintAll, paintPane, standsOn } from './pane'
import type { Zone } from './row'
import { applyPalette, refresh, revalue, run, state } from './state'
import { stepAway } from './undo'
import './settings.css'

// The settings window: its start, its keys, and how it follows what changes elsewhere. Every row has been written the
// moment it changed, so closing only keeps the place.

startPage()
// A question over this window is answered there: its veil takes no click. Laid first, so that nobody hears one.
window.addEventListener('click', event => { if (veiled()) event.stopImmediatePropagation() }, true)
startFrame()

async function start(): Promise<void> {
  // All at once: the window stands already, and shows nothing until everything is here.
  const [stored, born, commands, checks, palettes, languages, grammar, ctx] = await Promise.all([
    api.settings.all(), api.settings.defaults(), api.keys.commands(), api.checks.entries(), readPalettes(), api.textsList(), api.grammar.state(), api.settings.context(),
  ])
  Object.assign(state, { stored, born, checks, palettes, languages, grammar, ctx } satisfies Partial<typeof state>)
  setKeys(stored.keys)
  setCommands(commands)
  await Promise.all([loadTexts(stored.lang, api.texts), loadUserFonts(), readPacks(), revalue(), ...ctx.project ? [readWords(), readWaved()] : []])
  applyTexts()

  const { zone, cat, scroll } = stored.settingsPlace
  if (zone && cat) {
    state.zone = zone as Zone
    state.chosen[state.zone] = cat
  }
  if (ctx.zone) state.zone = ctx.zone as Zone
  const asked = catalog().find(({ id }) => id === ctx.cat)
  if (asked) {
    state.zone = asked.zone
    state.chosen[asked.zone] = asked.id
  }
  applyPalette()
  layFind()
  paintAll()
  document.body.classList.remove('starting')
  if (standsOn(zone as Zone, cat)) document.querySelector('.scroller')!.scrollTop = scroll
  focusEntry()
}

function shut(): void {
  // A field is taken when it is left, and a click beside the window does not leave it.
  (document.activeElement as HTMLElement | null)?.blur()
  flush()
  api.dialog.done(null)
}

// ---- What changes elsewhere ----

const stops = () => [...document.querySelectorAll<HTMLElement>('.pane :is(button, input):enabled')].filter(stop => stop.offsetParent)

/** Paints anew once the author holds no row pressed, which would not hear its click. */
const paintAgain = (paint: () => void): void => paintAtRest(() => paintInPlace(paint))

/** Paints where the author has rolled to, and gives the keyboard back what it was on, else what stands at that place now. */
function paintInPlace(paint: () => void): void {
  const focused = document.activeElement as HTMLElement
  const label = focused.ariaLabel
  const place = stops().indexOf(focused)
  const onEntry = focused.closest('.cats')
  const inPane = focused.closest('.pane')
  const scroller = () => document.querySelector('.scroller')!
  const { scrollTop } = scroller()
  paint()
  scroller().scrollTop = scrollTop
  if (onEntry) return focusEntry()
  if (!inPane) return
  const now = stops()
  const same = label ? now.find(({ ariaLabel }) => ariaLabel === label) : undefined
  ;(same ?? now[Math.min(place, now.length - 1)])?.focus()
}

/** Whether rows of these categories may be on screen, on their page or in the answer of a search. */
const showsRows = (...cats: string[]) => Boolean(needleOf(state.findAll)) || standsOn('general', ...cats)

async function followSettings(all: Settings): Promise<void> {
  state.stored = all
  setKeys(all.keys)
  applyPalette()
  if (all.lang === lang) return refresh()
  await loadTexts(all.lang, api.texts)
  setCommands(await api.keys.commands())
  state.checks = await api.checks.entries()
  state.ctx = await api.settings.context()
  await revalue()
  applyTexts()
  paintAgain(() => { layFind(); paintAll() })
}

async function followFonts(): Promise<void> {
  await loadUserFonts()
  if (standsOn('general', 'fonts')) paintAgain(paintPane)
}

async function followCommands(): Promise<void> {
  setCommands(await api.keys.commands())
  if (showsRows('keys')) paintAgain(paintPane)
}

async function followChecks(): Promise<void> {
  const now = await api.checks.entries()
  if (JSON.stringify(now) === JSON.stringify(state.checks)) return
  state.checks = now
  if (showsRows('writing')) paintAgain(paintPane)
}

async function followPalettes(): Promise<void> {
  state.palettes = await readPalettes()
  applyPalette()
  refresh()
}

async function followLoaded(ok: boolean): Promise<void> {
  if (!ok) showStrip('strip.grammarBroke')
  state.grammar = await api.grammar.state()
  await readPacks()
  // A package thrown away ends no download.
  if (!state.grammar.busy) loadEnded()
  if (showsRows('writing', 'langs')) paintAgain(paintPane)
}

async function followWaved(): Promise<void> {
  if (await wavedMoved() && standsOn('project', 'waved')) paintAgain(paintPane)
}

/** What changed while the window came up, and nobody here heard of. */
async function catchUp(): Promise<void> {
  const all = await api.settings.all()
  if (JSON.stringify(all) !== JSON.stringify(state.stored)) await followSettings(all)
  if (state.grammar.busy && !(await api.grammar.state()).busy) await followLoaded(true)
}

function watchChanges(): void {
  api.settings.onChanged(all => void run(followSettings(all)))
  api.fonts.onChanged(() => void run(followFonts()))
  api.keys.onChanged(() => void run(followCommands()))
  api.checks.onChanged(() => void run(followChecks()))
  api.onPalettes(() => void run(followPalettes()))
  api.grammar.onLoading(step => {
    // Whoever comes to a page that shows it finds it under way.
    state.grammar.busy = true
    loading(step as unknown as LoadStep)
  })
  api.grammar.onLoaded(ok => void run(followLoaded(ok)))
  api.grammar.onChanged(() => void run(followWaved()))
  api.sources.onChanged(() => void run(sourcesMoved(() => standsOn('project', 'sources'))))
  // The main windows say it too, but under their veil.
  api.backup.onDone(() => showStrip('strip.backupDone'))
  api.backup.onBroke(about => showStrip(backupBroke(about), { folder: about.folder ?? '' }))
  onSystemMode(() => { if (state.stored.mode === 'auto') applyPalette() })
  void run(catchUp())
}

// ---- Keys, presses and drags ----

function undoKeys(event: KeyboardEvent): void {
  const key = event.key.toLowerCase()
  if (!event.ctrlKey || event.altKey || holdsText(event.target) || (key !== 'z' && key !== 'y')) return
  event.preventDefault()
  const back = key === 'z' && !event.shiftKey
  const inPane = (event.target as Element).closest('.pane')
  void run(dictionaryStands() && inPane ? stepDictionary(back) : stepAway(back))
}

/** Steps from the selected one of a row of tabs to its neighbour, around both ends. */
function neighbour(list: Element, by: number): HTMLElement {
  const tabs = [...list.querySelectorAll<HTMLElement>('[role=tab]')]
  return tabs[(tabs.findIndex(({ tabIndex }) => tabIndex === 0) + by + tabs.length) % tabs.length]
}

function watchKeys(): void {
  const cats = document.querySelector<HTMLElement>('.cats')!
  cats.addEventListener('keydown', event => {
    const by = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    if (!by) return
    event.preventDefault()
    chooseCat(neighbour(cats, by).dataset.cat!)
  })
  const zones = document.querySelector<HTMLElement>('.zones > .seg')!
  zones.addEventListener('keydown', event => {
    const by = { ArrowRight: 1, ArrowLeft: -1 }[event.key]
    if (!by) return
    event.preventDefault()
    chooseZone(neighbour(zones, by).dataset.zone as Zone)
    zones.querySelector<HTMLElement>('[tabindex="0"]')!.focus()
  })
  window.addEventListener('keydown', event => {
    if (event.defaultPrevented || event.isComposing) return
    if (event.key === 'Escape') return shut()
    if (comboOf(event) === keyOf('findText')) {
      event.preventDefault()
      return focusFind()
    }
    const zoom = zoomKey(event)
    if (zoom) {
      event.preventDefault()
      return void run(zoomInterface(zoom, state.stored.uiScale))
    }
    undoKeys(event)
  })
}

/** A drop must never replace the page. The fonts page takes typefaces, as its empty list says. */
function watchDrags(): void {
  const takes = (event: DragEvent) => !veiled() && carriesFile(event) && standsOn('general', 'fonts')
  window.addEventListener('dragover', event => {
    event.preventDefault()
    event.dataTransfer!.dropEffect = takes(event) ? 'copy' : 'none'
  })
  window.addEventListener('drop', event => {
    event.preventDefault()
    const paths = takes(event) ? fontPaths(event.dataTransfer!.files) : []
    if (paths.length) void run(bringFonts(paths))
  })
}

document.querySelector('.wc-close')!.addEventListener('click', shut)
// One click beside the window has one effect: it closes an open list, and only without one the window.
api.window.onVeilClick(() => { if (!closeFloating()) shut() })
// The window it stands over makes way for the other one.
api.window.onFlush(shut)
window.addEventListener('pagehide', flush)
watchKeys()
watchPresses()
keepTabInside()
watchDrags()

start().then(watchChanges, fault => {
  console.error('The settings window failed:', (fault as Error | null)?.stack ?? fault)
  shut()
})
