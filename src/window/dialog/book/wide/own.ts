/*
 * Builds three cards, each by sieving its keys against the search and making a row for every key
 * left; with none left there is no card. The rows differ in when they take effect. A typing switch
 * changes `values` and redraws, while a picture goes through `api` at once and `values` is then
 * read back from what the volume holds.
 */
import { failed, type Or } from '../../../../common/records'
import { checkRows, exception, TYPING_KEYS } from '../../../../common/volume'
import { api, el, run, t } from '../../../page'
import { button } from '../../form'
import { dialog, faultLine, fitHeight } from '../../frame'
import { checkChooser } from '../choices'
import { changed } from '../draw'
import { advSwitch } from '../rows'
import { question, typingHabit, typingNow, values } from '../state'
import { cardShell } from './cards'
import { ownRow } from './rows'
import { ownWords, sieve, type Find } from './search'

// The cards of what is no typesetting: the volume's pictures, what typing replaces, and what is checked.

const cardOf = (id: string, rows: HTMLElement[], find: Find | null) => rows.length ? cardShell(id, rows, find) : null

// ---- The outside ----

type Picture = 'cover' | 'texture'

/** A volume's pictures are copied into it the moment they are picked, and the desk can take that back. */
const PICTURES: Record<Picture, { lay(dir: string, path: string): Promise<Or<unknown>>; clear(dir: string): Promise<Or<unknown>> }> = {
  cover: { lay: (dir, path) => api.books.cover(dir, path), clear: dir => api.books.clearCover(dir) },
  texture: {
    // Two steps in a fixed order: the image is copied first, and only the name that the copy got
    // is set. A failed copy is returned as it is, so the setting never names a file that did not
    // arrive.
    async lay(dir, path) {
      const copied = await api.books.image(dir, path)
      return failed(copied) ? copied : api.books.set(dir, { texture: copied.name })
    },
    clear: dir => api.books.set(dir, { texture: null }),
  },
}

/** Carries a picture act out and shows what the volume then holds, or says why it did not go. */
async function pictureAct(key: Picture, act: (dir: string) => Promise<Or<unknown>>): Promise<void> {
  // The book is there because `partsNow` offers this card only while `editing`.
  const { dir } = question.book!
  faultLine.hidden = true
  // A call that throws is given the shape of one that answers with an error, so both end in the
  // branch below.
  const done = await act(dir).catch((fault: Error) => ({ error: { code: 'write', message: fault.message } }))
  if (failed(done)) {
    const { code, message = '' } = done.error
    faultLine.textContent = code === 'noImage' ? t('strip.noImage') : t('notice.cover.body', { message })
    faultLine.hidden = false
    return fitHeight()
  }
  // Read from the desk again, not taken from the picked path. A volume missing from the list
  // counts as having no picture.
  values[key] = (await api.books.list(question.dir)).find(book => book.dir === dir)?.[key] ?? null
  changed()
}

async function choosePicture(key: Picture): Promise<void> {
  // Without a path nothing happens, and an earlier fault stays in sight.
  const path = await api.pickImage(t(`set.${key}.filter`))
  if (path) await pictureAct(key, dir => PICTURES[key].lay(dir, path))
}

function pictureRow(key: Picture): HTMLElement {
  const choose = button(t(`set.${key}.choose`))
  choose.id = `ts-${key}`
  choose.addEventListener('click', () => void run('Choosing a picture', choosePicture(key)))
  const remove = button(t(`set.${key}.remove`))
  remove.id = `ts-${key}-remove`
  remove.setAttribute('aria-label', `${t(`set.${key}.remove`)}: ${t(`set.${key}`)}`)
  remove.hidden = !values[key]
  remove.addEventListener('click', () => {
    // Focus moves first, because the redraw after a removal leaves this button hidden and the
    // keyboard would lose its place.
    choose.focus({ preventScroll: true })
    void run('Removing a picture', pictureAct(key, PICTURES[key].clear))
  })
  const box = el('span', 'picturebuttons')
  box.append(choose, remove)
  return ownRow(key, box, { said: t(`set.${key}.hint`), input: choose })
}

export const outsideCard = (find: Find | null): HTMLElement | null =>
  cardOf('outside', sieve('outside', find, ['cover', 'texture'] as const, ownWords).map(pictureRow), find)

// ---- While typing ----

function typingRow(key: (typeof TYPING_KEYS)[number]): HTMLElement {
  const put = (on: boolean) => {
    values.typing = exception(values.typing, key, on, typingHabit(key))
    changed()
  }
  const { box, input } = advSwitch(key, typingNow(key), put)
  // The way back is offered by whether the key stands in `values.typing`, not by whether the
  // switch is on. It goes through the same `put`, with the habit as the value.
  return ownRow(key, box, { said: t(`set.${key}.hint`), input, reset: key in values.typing ? () => put(typingHabit(key)) : null })
}

export const typingCard = (find: Find | null): HTMLElement | null =>
  cardOf('typing', sieve('typing', find, TYPING_KEYS, ownWords).map(typingRow), find)

/** What a check is called and what it says of itself; an add-on brings its own words. */
function checkWords(key: string): { name: string; said: string } {
  // Only an entry with an owner brings its own words; one without is named from the translations
  // like any built-in check. An add-on's check without a label shows its key.
  const added = dialog.checksHere?.find(({ id, owner }) => id === key && owner)
  if (!added) return { name: t(`set.${key}`), said: t(`set.${key}.hint`) }
  return { name: added.label ?? key, said: t('set.addonCheck.hint', { name: String(added.title ?? '') }) }
}

export function checkCard(find: Find | null): HTMLElement | null {
  const offered = checkRows(dialog.settings, dialog.grammarHere, dialog.checksHere?.map(({ id }) => id))
  // Name and explanation are joined, so a search can hit either.
  const rows = sieve('check', find, offered, key => Object.values(checkWords(key)).join(' '))
  return cardOf('check', rows.map(key => ownRow(`check-${key}`, checkChooser(key), checkWords(key))), find)
}
