import { isRow } from '../../../common/row'
import * as settings from '../../settings'
import type { Page, Window } from '../../shell/contract'
import { tellPage } from '../../windows/desktop'
import { follow, fromElsewhere, isLabel, mustRun, note, sendPress, surfaceDoor, tellLast } from '../host'
import { isLine } from '../host/described'
import { manifestOf, pick } from '../packages'

// One line in the corner of the working window for each add-on, where the program says that a backup was made. A button on
// it is pressed there, and what it does stands in the page that said the line.

interface Standing { window: Page; from: Page; press: (() => void) | null }
const notices = new Map<string, Standing>()

const MOST_NOTICE = 80
/** Also what a mark's tip is held to. */
export const isNotice = isLine(MOST_NOTICE)
const KINDS = ['done', 'failed'] as const
type Kind = (typeof KINDS)[number]

function judge(spec: unknown): { text: unknown; kind: Kind; label: unknown } {
  const wrong = (why: string) => new TypeError(`notify(): ${why}`)
  if (!isRow(spec)) throw new TypeError('notify() wants a line: { text, kind?, action? }')
  const { text, kind = 'done', action, ...more } = spec
  const [stray] = Object.keys(more)
  if (stray !== undefined) throw wrong(`a field "${stray}" that is not text, kind or action`)
  if (!isNotice(text)) throw wrong(`text has to be 1 to ${MOST_NOTICE} harmless characters on one line, in one language or as { de: …, en: … }`)
  if (!KINDS.includes(kind as Kind)) throw wrong(`kind is "done" or "failed", not ${JSON.stringify(kind)}`)
  if (action === undefined) return { text, kind: kind as Kind, label: null }
  if (!isRow(action)) throw wrong('action has to be { label, run }')
  const { label, ...others } = action
  const [other] = Object.keys(others)
  if (other !== undefined) throw wrong(`action carries a field "${other}" that is not label or run`)
  if (!isLabel(label)) throw wrong('action.label has to be 1 to 40 harmless characters, in one language or as { de: …, en: … }')
  return { text, kind: kind as Kind, label }
}

/** Says an add-on's line in a window, in place of its last one. `press` is called for its button, as long as `from` stands. */
export function notify(owner: string, spec: unknown, from: Page, parent: Window | null, press: () => void): void {
  const { text, kind, label } = judge(spec)
  if (!parent?.live) throw new Error('notify() has no window to stand in')
  const { lang } = settings.all()
  const standing: Standing = { window: parent.page, from, press: label === null ? null : press }
  notices.set(owner, standing)
  tellLast(`line of ${owner}`, () => {
    if (notices.get(owner) !== standing) return
    tellPage(parent.page, 'addon.onNotice', owner, {
      title: manifestOf(owner)?.title ?? owner, text: pick(text, lang), kind, action: label === null ? null : pick(label, lang),
    })
  })
}

function unnotify(owner: string): void {
  const standing = notices.get(owner)
  notices.delete(owner)
  tellPage(standing?.window, 'addon.onNoticeGone', owner)
}

/** A page has gone, and no button presses anything there any more. */
export function gone(page: Page): void {
  for (const [owner, { from, press }] of notices) if (from === page && press) unnotify(owner)
}

/** The author pressed the button of a line in the window that asks. */
export function pressNotice(from: Page, name: unknown): void {
  const standing = notices.get(name as string)
  if (!standing?.press || standing.window !== from) throw new Error(`noticePress did not come from the window the line of "${name}" stands in`)
  mustRun(name as string)
  if (standing.from.live) standing.press()
}

/** The window could not show it. */
export function heldNotice(from: Page, name: unknown): void {
  if (notices.get(name as string)?.window === from) note(name as string, 'warn', 'notify', 'not shown: a strip that waits for the author stands there')
}

surfaceDoor('notify', ['workspace', 'panel'], ({ id, view: { page }, parent }, spec) => {
  mustRun(id)
  notify(id, spec, page, parent, () => sendPress(page, 'noticePressed'))
}, fromElsewhere)

follow({
  gone,
  dropped: unnotify,
  begun() { for (const owner of [...notices.keys()]) unnotify(owner) },
})
