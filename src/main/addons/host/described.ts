import { isIcon, isItemName } from '../../../common/addons'
import { isRow, type Row } from '../../../common/row'
import { harmless, meaningfulTitle, pick, said } from '../packages'

// What an add-on shows and the program draws: the frame around its workspace and that of its dialog. Both are held in the
// languages they were given in, and said in one each time they leave for a window.

/** One text, or several by two-letter language. */
type Words = string | Record<string, string>
interface HeldEntry { id: string; label: Words; icon?: string }
export interface HeldFrame { title: Words; sidebar: HeldEntry[]; buttons: HeldEntry[] }
interface HeldButton { id: string; label: Words; primary: boolean }
export interface HeldDialog { title: Words; note?: Words; buttons: HeldButton[]; size: { width: number; height: number } }

const MOST = { sidebar: 50, buttons: 8 }
const MOST_LABEL = 40
const MOST_NOTE = 80
const LEAST_SIZE = { width: 360, height: 240 }
const MOST_SIZE = { width: 960, height: 720 }

/** Whether a value is a line of at most so many characters that can do no harm on the screen, in one language or several. */
export const isLine = (most: number) => said(text => harmless(text, most))
export const isLabel = isLine(MOST_LABEL)
const isTitle = said(meaningfulTitle)

const TITLE = 'title has to be 1 to 40 harmless characters with a letter or a number among them, in one language or as { de: …, en: … }'
const NO_ID = 'has no id — a-z, 0-9 and "-", 2 to 64 characters'
const NO_LABEL = `has no label of 1 to ${MOST_LABEL} harmless characters, in one language or as { de: …, en: … }`

const strangeField = (of: Row, known: string[]): string | undefined => Object.keys(of).find(field => !known.includes(field))
const isName = (id: unknown): id is string => typeof id === 'string' && isItemName(id)

/** Judges what an add-on says of the frame around its workspace, and answers it as it is held. */
export function frame(description: unknown): HeldFrame {
  const wrong = (why: string) => new TypeError(`workspace(): ${why}`)
  if (!isRow(description)) throw new TypeError('workspace() wants a description: { title, sidebar, buttons }')
  const stray = strangeField(description, ['title', 'sidebar', 'buttons'])
  if (stray !== undefined) throw wrong(`a field "${stray}" that is not title, sidebar or buttons`)
  if (!isTitle(description.title)) throw wrong(TITLE)

  const entries = (what: 'sidebar' | 'buttons'): HeldEntry[] => {
    const list = description[what]
    if (!Array.isArray(list)) throw wrong(`${what} has to be an array`)
    if (list.length > MOST[what]) throw new RangeError(`workspace(): ${what} carries ${list.length} entries, and ${MOST[what]} is the most`)
    return list.map((entry: unknown, at) => {
      const here = `${what}[${at}]`
      if (!isRow(entry)) throw wrong(`${here} is not an entry`)
      const stray = strangeField(entry, ['id', 'label', 'icon'])
      if (stray !== undefined) throw wrong(`${here} carries a field "${stray}" that is not id, label or icon`)
      const { id, label, icon } = entry
      if (!isName(id)) throw wrong(`${here} ${NO_ID}`)
      if (!isLabel(label)) throw wrong(`${here} ${NO_LABEL}`)
      if (icon === undefined) return { id, label: label as Words }
      if (typeof icon !== 'string' || !isIcon(icon)) throw wrong(`${here} has an icon that is not a Material Symbols name`)
      return { id, label: label as Words, icon }
    })
  }
  return { title: description.title as Words, sidebar: entries('sidebar'), buttons: entries('buttons') }
}

/** A held frame as a window draws it. */
export function spoken(frame: HeldFrame | null, lang: string) {
  const say = (entries: HeldEntry[]) => entries.map(entry => ({ ...entry, label: pick(entry.label, lang) }))
  return frame && { title: pick(frame.title, lang), sidebar: say(frame.sidebar), buttons: say(frame.buttons) }
}

/** Judges what an add-on says of its dialog, and answers it as it is held. */
export function asked(description: unknown): HeldDialog {
  const wrong = (why: string) => new TypeError(`dialog(): ${why}`)
  if (!isRow(description)) throw new TypeError('dialog() wants a description: { title, note?, buttons, size }')
  const stray = strangeField(description, ['title', 'note', 'buttons', 'size'])
  if (stray !== undefined) throw wrong(`a field "${stray}" that is not title, note, buttons or size`)
  const { title, note, buttons: list, size } = description
  if (!isTitle(title)) throw wrong(TITLE)
  if (note !== undefined && !isLine(MOST_NOTE)(note)) throw wrong(`note has to be 1 to ${MOST_NOTE} harmless characters, in one language or as { de: …, en: … }`)
  if (!Array.isArray(list) || list.length < 1 || list.length > 2) throw wrong('buttons has to be an array of 1 to 2 entries')
  const buttons = list.map((button: unknown, at): HeldButton => {
    const here = `buttons[${at}]`
    if (!isRow(button)) throw wrong(`${here} is not an entry`)
    const stray = strangeField(button, ['id', 'label', 'primary'])
    if (stray !== undefined) throw wrong(`${here} carries a field "${stray}" that is not id, label or primary`)
    const { id, label, primary = false } = button
    if (!isName(id)) throw wrong(`${here} ${NO_ID}`)
    if (!isLabel(label)) throw wrong(`${here} ${NO_LABEL}`)
    if (typeof primary !== 'boolean') throw wrong(`${here} has a primary that is not true or false`)
    return { id, label: label as Words, primary }
  })
  if (new Set(buttons.map(({ id }) => id)).size < buttons.length) throw wrong('two buttons carry the same id')
  if (buttons.filter(({ primary }) => primary).length > 1) throw wrong('more than one button is primary')
  if (!isRow(size) || strangeField(size, ['width', 'height']) !== undefined) throw wrong('size has to be { width, height }, in points')
  const side = (name: 'width' | 'height'): number => {
    const value = size[name]
    const [least, most] = [LEAST_SIZE[name], MOST_SIZE[name]]
    if (!Number.isInteger(value) || value as number < least || value as number > most) throw new RangeError(`dialog(): size.${name} has to be a whole number of points from ${least} to ${most}`)
    return value as number
  }
  const held = { title: title as Words, buttons: buttons.sort((a, b) => Number(b.primary) - Number(a.primary)), size: { width: side('width'), height: side('height') } }
  return note === undefined ? held : { ...held, note: note as Words }
}

/** A held dialog as the program's dialog window is opened with it. */
export const saidDialog = (addon: string, { title, note, buttons, size }: HeldDialog, lang: string) => ({
  kind: 'addonDialog', addon, title: pick(title, lang), note: note === undefined ? null : pick(note, lang),
  buttons: buttons.map(button => ({ ...button, label: pick(button.label, lang) })), size,
})
