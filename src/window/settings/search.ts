import { el, fold, keyText, t } from '../page'
import { button } from './controls'
import { card, groupNode } from './cards'
import { catalog } from './catalogue'
import { catTitle, headOf, hintText, labelOf, type Category, type Row } from './row'
import { effective, valueOf } from './values'

// Searching filters and does not jump: a hit is the row itself with its live control.

/** What an author may know a row by: its words, and its value as it stands on screen. */
function rowWords(row: Row): string {
  const value = () => {
    if (row.type === 'keys') return keyText(row.taken?.key ?? String(effective(row)))
    if (row.options) return row.options().find(option => String(option.value) === String(effective(row)))?.label ?? effective(row)
    return ['text', 'path', 'info'].includes(row.type) ? valueOf(row) : ''
  }
  return [labelOf(row), hintText(row), String(value() ?? '')].filter(Boolean).join(' ')
}
const rowHas = (row: Row, needle: string) => fold(rowWords(row)).includes(needle)

/** The groups of a category with the rows that match, and how many of all that are. */
export function sifted({ groups }: Category, needle: string) {
  const left = groups.map(group => ({ ...group, rows: group.rows.filter(row => !needle || rowHas(row, needle)) })).filter(({ rows }) => rows.length)
  const count = (list: typeof groups) => list.reduce((sum, { rows }) => sum + rows.length, 0)
  return { groups: left, count: count(left), all: count(groups) }
}

/** The answer of the window's search, over every category of every zone. `open` leads to a list page. */
export function foundNodes(needle: string, open: (cat: Category) => void): HTMLElement[] {
  let count = 0
  let all = 0
  const nodes = catalog().flatMap(cat => {
    const where = { zone: t(`set.zone.${cat.zone}`), cat: catTitle(cat) }
    const found = sifted(cat, needle)
    const page = cat.place && fold(where.cat).includes(needle)
    count += found.count + Number(Boolean(page))
    all += found.all + Number(Boolean(cat.place))
    return [
      ...(page ? [card(t('set.find.whereCat', where), [pageRow(where.cat, () => open(cat))])] : []),
      ...found.groups.map(group => {
        const heading = headOf(group)
        return groupNode({ ...group, title: heading ? t('set.find.where', { ...where, group: heading }) : t('set.find.whereCat', where) })
      }),
    ]
  })
  return [el('p', 'countline', count ? t('set.find.count', { count, all }) : t('set.find.none')), ...nodes]
}

function pageRow(title: string, open: () => void): HTMLElement {
  const row = el('div', 'row')
  const text = el('div', 'rowtext')
  text.append(el('span', 'rowlabel', title))
  const go = button('btn', t('set.find.open'))
  go.setAttribute('aria-label', `${t('set.find.open')}: ${title}`)
  go.addEventListener('click', open)
  row.append(text, go)
  return row
}
