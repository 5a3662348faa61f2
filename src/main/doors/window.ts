import { statSync } from 'node:fs'
import type { DialogSpec } from '../../common/records'
import { dirname, extname, join } from 'node:path'
import { bookCategoriesNow, bookSettingsOf } from '../addons/packages'
import { PICTURE_MOST, readRegular } from '../files'
import { known, knownBook, pictureType, same } from '../library'
import * as settings from '../settings'
import type { Window } from '../shell/contract'
import { desktop, tellPage, windowOf } from '../windows/desktop'
import { canChange, done, openDialog, ready, sizing, specOf, veilClick } from '../windows/dialogs'
import { flushed } from '../windows/flush'
import { backdrop } from '../windows/backdrop'
import { beginAnew, leaveWork, openProject, reportPlace, scaleMainWindows, toWork } from '../windows/mainwindows'
import { behindChooser } from '../windows/opening'
import { chooserWindow } from '../windows/pair'
import { pickAddon, pickFolder, pickFont, pickImage, pickWord } from '../windows/pickers'
import { saved } from '../windows/save'
import { rescale } from '../windows/settingswindow'
import { stripDoors } from '../windows/striplayer'
import { clampZoom } from '../../common/zoom'
import { behind } from './behind'
import { owe, type Handlers } from './doors'

const CONTROLS = new Map<unknown, (window: Window) => void>([
  ['minimize', window => window.set('minimised')],
  ['toggle', window => window.set(window.state() === 'maximised' ? 'normal' : 'maximised')],
  ['close', window => window.close()],
  ['anew', beginAnew],
])

/** Fills in what a dialog's page cannot know: where new projects go, and what a volume may hold. */
function filled(spec: DialogSpec): DialogSpec {
  if (spec.kind === 'project') {
    return { ...spec, defaultParent: settings.all().newProjectDir ?? desktop().system.folder('documents') }
  }
  if (spec.kind !== 'book') return { ...spec }
  const categories = bookCategoriesNow()
  const bookDir = (spec.book as { dir?: unknown } | null | undefined)?.dir
  const addonValues: Record<string, ReturnType<typeof bookSettingsOf>> = {}
  if (knownBook(bookDir)) {
    for (const owner of new Set(categories.map(row => row.owner).filter(owner => typeof owner === 'string'))) {
      // One that does not read is left out: the dialog then shows that add-on's defaults.
      try { addonValues[owner] = bookSettingsOf(owner, bookDir) } catch {}
    }
  }
  return { ...spec, booksDir: known(spec.dir) ? join(spec.dir, 'books') : null, categories, addonValues }
}

/** A picture of a volume as the clipboard takes it; a WebP is none, and so is any file that lies elsewhere. */
function volumePicture(file: unknown): Uint8Array | undefined {
  if (typeof file !== 'string' || !knownBook(dirname(dirname(file)))) return undefined
  try {
    const bytes = readRegular(file, PICTURE_MOST)
    const type = pictureType(bytes)
    return type === '.jpg' || type === '.png' ? bytes : undefined
  } catch {
    return undefined
  }
}

/** What a letter may hold that an address begins: a stranger's manuscript could attach the author's files to it. */
const IN_LETTER = /^(?:to|cc|subject|body)=/i

/** An address that may leave the program, in the form in which it was judged; null for any other. */
function webAddress(given: unknown): string | null {
  if (typeof given !== 'string' || !URL.canParse(given)) return null
  const url = new URL(given)
  if (url.protocol === 'mailto:') url.search = url.search.slice(1).split('&').filter(part => IN_LETTER.test(part)).join('&')
  return ['http:', 'https:', 'mailto:'].includes(url.protocol) ? url.href : null
}

/** Files that an export of this run has written: the only ones shown in their folder. */
export const exported = new Set<string>()

/** A title bar shows no more of a title than this. */
const TITLE_MOST = 300

/** The doors through which a page acts on windows and on the desktop around them. */
export const windowDoors: Handlers = {
  window: {
    control(from, command) {
      const window = windowOf(from)
      if (window && (command === 'close' || canChange(window))) CONTROLS.get(command)?.(window)
    },
    ground(from, colour: unknown) {
      if (typeof colour === 'string' && /^#[0-9a-f]{6}$/i.test(colour)) windowOf(from)?.ground(colour)
    },
    title(from, text: unknown) {
      if (typeof text === 'string') windowOf(from)?.title(text.slice(0, TITLE_MOST))
    },
    placed: reportPlace,
    flushed,
    saved,
    owe,
    veilClick,
  },
  strip: stripDoors,
  dialog: {
    async open(from, spec: unknown) {
      const over = windowOf(from)
      if (typeof spec !== 'object' || spec === null || Array.isArray(spec) || !over) return null
      return openDialog(over, filled(spec as DialogSpec), settings.all().uiScale, backdrop())
    },
    spec: from => specOf(from),
    ready,
    sizing,
    done,
  },
  library: {
    switch() {
      behind.addons.unlay()
      leaveWork()
      // While it was hidden the author wrote on, and folders may have come and gone.
      tellPage(chooserWindow()?.page, 'library.onChanged')
    },
    back: () => { if (behindChooser()) toWork() },
    pick: (_from, dir, byPointer) => { if (known(dir)) openProject(dir, byPointer === true) },
  },
  pickFolder, pickImage, pickWord, pickFont, pickAddon,
  zoom(_from, scale) {
    const clamped = clampZoom(scale)
    scaleMainWindows(clamped)
    rescale(clamped)
    behind.addons.rescale(clamped)
    return clamped
  },
  paste: from => from.paste(),
  writeClipboard: (_from, text, html, file) => desktop().system.write({ text: String(text ?? ''), html: String(html ?? ''), picture: volumePicture(file) }),
  async openWeb(_from, url) {
    const address = webAddress(url)
    if (address) await desktop().system.open(address)
    return address !== null
  },
  async showInFolder(_from, target) {
    if (typeof target !== 'string') return false
    const { system } = desktop()
    if (exported.has(target)) {
      if (!statSync(target, { throwIfNoEntry: false })) return false
      await system.reveal(target)
      return true
    }
    if (!known(target) && !same(target, settings.folder())) return false
    // The desktop starts a program whose folder has an ending, and a stranger's project may have one.
    await (extname(target) ? system.reveal(target) : system.open(target))
    return true
  },
}
