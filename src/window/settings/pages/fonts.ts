/*
 * Builds the page of typefaces, grouped by where they come from, and carries out picking,
 * importing and removing them. Each paint gathers the groups anew, sifts them by the search needle
 * and turns the faces that are left into rows. What depends on the current choice sits in a follow
 * callback per row, so a pick only writes the setting. Importing and removing go through the font
 * API and do not repaint the list themselves.
 */
import { FONT_CUTS } from '../../../common/faces'
import { failed, type FontCut, type FontFamily } from '../../../common/records'
import { askDialog, addedFonts, api, chooseFonts, cssFamily, el, faceEntries, faceOf, fold, fontFault, iconSpan, number, showStrip, t, userFonts } from '../../page'
import { button, signButton } from '../controls'
import { follow, run, state } from '../state'
import { put } from '../values'
import { counted, emptyBox, listPage, lone, type ListPage } from './listpage'

// Every face a sheet can be set in: the author's own, the shipped ones, and those of add-ons. A pick makes a face the
// one all text stands in that names none of its own.

const BOOK_FONT = 'bookFont'
/** What a sheet is set in where the chosen face is not there. */
const FALLBACK = 'merriweather'

/**
 * One row, whatever the font's origin: `family` is what a pick stores, `label` what is shown and
 * searched. Empty `cuts` mark the face as gone. Shipped faces carry neither `files` nor `bytes`,
 * so their facts leave out size and missing characters.
 */
interface Face {
  family: string
  label: string
  cuts: readonly FontCut[]
  files?: FontFamily['files']
  bytes?: number
  own?: true
}

/**
 * Where faceOf finds nothing for the stored family, the fallback counts as the face in use, while
 * the setting itself keeps its value.
 */
const drawn = () => faceOf(state.stored.bookFont) ? state.stored.bookFont : FALLBACK
const isGone = ({ cuts }: Face) => !cuts.length

/** The groups in their order; the first are the author's own. */
function groups(): { title: string; faces: Face[] }[] {
  const added = addedFonts().filter(({ draw }) => !draw)
  // The author's group stays first even when it is empty, because fontNodes recognises it by index
  // 0.
  return [
    { title: t('set.fonts.own'), faces: userFonts.map(font => ({ ...font, label: font.family, own: true })) },
    { title: t('set.fonts.shipped'), faces: faceEntries.filter(({ owner }) => !owner).map(({ id }) => ({ family: id, label: t(`tool.font.${id}`), cuts: FONT_CUTS })) },
    ...[...new Set(added.map(({ owner }) => owner))].map(owner => {
      // The owners are taken from this same list, so a group here has at least one face and
      // `faces[0]` exists.
      const faces = added.filter(face => face.owner === owner)
      return { title: t('set.fonts.addon', { name: faces[0].addon }), faces: faces.map(({ id, name, cuts, files, bytes }) => ({ family: id, label: name, cuts, files, bytes })) }
    }),
  ]
}

export function fontNodes(): ListPage {
  const add = button('btn primary', t('set.fonts.import'))
  add.addEventListener('click', () => void run(pickFonts()))
  return listPage('set.fonts', [add], needle => {
    const all = groups()
    // Groups without a hit are kept, only emptied, so that index 0 still means the author's own.
    const sifted = all.map(({ title, faces }) => ({ title, faces: faces.filter(({ label }) => fold(label).includes(needle)) }))
    const count = (list: typeof all) => list.reduce((sum, { faces }) => sum + faces.length, 0)
    return {
      count: counted('set.fonts', count(sifted), count(all), needle, number),
      nodes: count(sifted) ? sifted.map(({ title, faces }, at) => groupOf(title, faces, at === 0 && !needle)) : [lone('set.fonts.none')],
    }
  })
}

/**
 * Without faces the heading stands alone, or over the empty box where `asks` is set. That holds
 * for the author's group outside a search, since a search without hits there does not mean that no
 * font was brought along.
 */
function groupOf(title: string, faces: readonly Face[], asks: boolean): HTMLElement {
  const section = el('section', 'group')
  const heading = section.appendChild(el('h2', 'cardtitle', title))
  if (faces.length) {
    heading.append(' ', el('span', 'many', number(faces.length)))
    section.appendChild(el('div', 'card')).append(...faces.map(fontNode))
  } else if (asks) section.append(emptyBox('set.fonts'))
  return section
}

function fontNode(face: Face): HTMLElement {
  const { family, label, cuts, own } = face
  const row = el('div', isGone(face) ? 'row font gone' : 'row font')
  const left = row.appendChild(el('div', 'fontleft'))
  const tick = left.appendChild(iconSpan(''))
  const words = left.appendChild(el('div', 'rowtext'))
  const name = words.appendChild(el('span', 'fontname', label))
  // The name is a sample of its own face; a gone face has nothing to draw it with and keeps the
  // page's font.
  if (!isGone(face)) name.style.fontFamily = faceOf(family) ?? `${cssFamily(family)}, serif`
  const about = words.appendChild(el('span', 'hint'))
  // aria-describedby splits its value at spaces, so "Old Style" has to become "facts-Old-Style",
  // or it would be read as two ids.
  about.id = `facts-${family.replaceAll(' ', '-')}`
  // Over the words and not around them, for its own name says what it does.
  const pick = left.appendChild(button('pick'))
  pick.setAttribute('aria-label', t('set.fonts.pick', { name: label }))
  pick.setAttribute('aria-describedby', about.id)
  pick.disabled = isGone(face)
  pick.addEventListener('click', () => void run(put(BOOK_FONT, family, 'write')))
  // Kept apart from the building, so tick, pressed state and facts can change while the button
  // stays in place. The comparison uses `drawn`, so the fallback's row is ticked when the stored
  // face cannot be had.
  follow(() => {
    const is = drawn() === family
    pick.setAttribute('aria-pressed', String(is))
    tick.dataset.icon = is ? 'check' : ''
    about.textContent = facts(face, is)
  })

  const marks = row.appendChild(el('span', 'cuts'))
  for (const cut of FONT_CUTS) marks.append(el('span', cuts.includes(cut) ? 'cut' : 'cut lacks', t(`set.fonts.mark.${cut}`)))
  if (own) {
    const bin = signButton('delete', t('set.fonts.drop', { name: family }), 'iconbtn bin')
    bin.addEventListener('click', () => void run(dropFont(family)))
    row.append(bin)
  } else row.append(el('span', 'nobin'))
  return row
}

/**
 * Parts that do not apply come out false and are filtered away. A face in use with 3 cuts, 153600
 * bytes and nothing missing gives the base note, the cut count and a size of 150.
 */
function facts(face: Face, is: boolean): string {
  if (isGone(face)) return t('set.fonts.gone')
  const { cuts, bytes, files = {} } = face
  // A character missing from several cuts is named once; a cut without a file entry adds nothing.
  const lacks = [...new Set(FONT_CUTS.flatMap(cut => files[cut]?.missing ?? []))]
  return [
    is && t('set.fonts.base'),
    cuts.length === 1 ? t('set.fonts.cutOne') : t('set.fonts.cuts', { count: number(cuts.length) }),
    bytes !== undefined && t('set.fonts.size', { size: number(Math.round(bytes / 1024)) }),
    lacks.length > 0 && t('set.fonts.lacks', { chars: lacks.join(' ') }),
  ].filter(Boolean).join(' · ')
}

// ---- Bringing along and removing ----

async function pickFonts(): Promise<void> {
  const paths = await api.pickFont(t('font.pick'))
  if (paths.length) await bringFonts(paths)
}

/** Lets the author see what the files hold, and brings the families of the answer in. Every window hears of each. */
export async function bringFonts(paths: string[]): Promise<void> {
  // Families go in one after another and the first failure ends the run: if the second of three
  // fails, the first stays in and the third is not tried.
  for (const { family, plan } of await chooseFonts(paths)) {
    const answer = await api.fonts.add(family, plan)
    if (failed(answer)) return showStrip('font.failed', { name: family, message: fontFault(answer.error) })
  }
}

async function dropFont(family: string): Promise<void> {
  const values = { name: family }
  // No text loses its look unasked.
  const books = state.stored.bookFont === family ? [] : await api.fonts.usage(family)
  // The stored choice outranks use by books, which is then not asked for. Otherwise no book means
  // removal without a question, one book is named, and several are counted.
  const body = state.stored.bookFont === family ? 'chosen.body' : books.length === 1 ? 'used.one' : books.length ? 'used.many' : null
  if (body) {
    const sure = await askDialog('confirm', {
      title: 'set.fonts.chosen.title', body: `set.fonts.${body}`, confirm: 'set.fonts.chosen.confirm', severe: true,
      values: { ...values, book: books[0] ?? '', count: books.length },
    })
    if (!sure) return
  }
  const answer = await api.fonts.remove(family)
  if (failed(answer)) return showStrip('set.fonts.dropFailed', { ...values, message: answer.error.message ?? '' })
  // Comes after the removal, so that a failed one leaves the choice alone. The setting is compared
  // again because it may have changed while the dialog was open.
  if (state.stored.bookFont === family) await api.settings.set(BOOK_FONT, FALLBACK)
  showStrip('set.fonts.dropped', values)
}
