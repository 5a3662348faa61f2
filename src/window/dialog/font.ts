import type { Asked } from '../../common/dialogs'
import { FONT_CUTS } from '../../common/faces'
import type { FontCut, FontPlan, PickedFont } from '../../common/records'
import { cssFamily, el, iconSpan, t } from '../page'
import { closeFloating, floatingOn, openFloating, type FloatingItem } from '../page/floating'
import { answer, content, fitHeight, focusLater, holdLow, title } from './frame'
import { button, buttons } from './form'
import './font.css'

// What a set of font files would bring in, before a byte of it is copied: each family with a sample in every cut, and
// which file takes which place.

/** A family with the places as they stand now; a place holds the index of a file. */
interface Hung { family: string; files: PickedFont[]; places: Partial<Record<FontCut, number>> }

/** Room for the families, in pixels, and for all that stands around them. */
const ROOM = { least: 120, most: 396, around: 154 }
const SAID = ['kind', 'compressed', 'uncompressed', 'collection']
/** The name a file's own face goes by in this page. */
const faceName = (family: number, file: number) => `calvenor-sample-${family}-${file}`

export function renderFont({ families, refused, known }: Asked<'font'>): void {
  const hung: Hung[] = families.map(({ family, files, places }) => ({ family, files, places: { ...places } }))
  title.textContent = t('font.title')
  const list = content.appendChild(el('div', 'fontlist'))
  holdLow(list, ROOM)
  const go = button(t('font.go'), 'primary')
  go.addEventListener('click', () => answer(planOf(hung)))
  buttons(go)

  hung.forEach(({ files }, family) => files.forEach((file, at) => {
    const face = new FontFace(faceName(family, at), `url("${file.url}")`)
    document.fonts.add(face)
    // A face that does not load leaves its sample in another.
    face.load().then(fitHeight, () => {})
  }))

  function draw(): void {
    list.replaceChildren(...hung.map((one, at) => blockOf(one, at, known, draw)), ...refused.map(({ name, code }) =>
      warning(t(`font.no.${SAID.includes(code) ? code : 'broken'}`, { name }))))
    go.disabled = !planOf(hung).length
    fitHeight()
  }
  draw()
  focusLater(go)
}

/** The families that can come in, each with the path of the file hung on every place. */
const planOf = (hung: readonly Hung[]): { family: string; plan: FontPlan }[] => hung.filter(({ places }) => places.regular !== undefined)
  .map(({ family, files, places }) => ({ family, plan: Object.fromEntries(FONT_CUTS.flatMap(cut => places[cut] === undefined ? [] : [[cut, files[places[cut]].path]])) }))

function warning(text: string, severe = false): HTMLElement {
  const line = el('p', severe ? 'fontword fault' : 'fontword hint')
  line.append(iconSpan(severe ? 'error' : 'info'), el('span', '', text))
  return line
}

function blockOf(one: Hung, at: number, known: readonly string[], draw: () => void): HTMLElement {
  const { family, files, places } = one
  const block = el('section')
  const head = block.appendChild(el('div', 'fonthead'))
  head.append(el('h2', '', family))
  if (files.some(({ variable }) => variable)) head.append(el('span', 'atag', t('font.variable')))

  const card = block.appendChild(el('div', 'card'))
  const rows = FONT_CUTS.map(cut => placeOf(one, at, cut, () => {
    draw()
    document.querySelector<HTMLElement>(`[data-place="${at}-${cut}"]`)?.focus()
  }))
  card.append(...rows)

  const lacks = [...new Set(FONT_CUTS.flatMap(cut => files[places[cut] ?? -1]?.missing ?? []))]
  if (lacks.length) block.append(warning(t(lacks.length === 1 ? 'font.lacksOne' : 'font.lacks', { chars: lacks.join(' ') })))
  if (places.regular === undefined) block.append(warning(t('font.noRegular'), true))
  else if (known.includes(family)) block.append(warning(t('font.replaces')))
  return block
}

/** One cut of a family: a sample of the file that hangs there, and the button that hangs another. */
function placeOf({ files, places }: Hung, at: number, cut: FontCut, changed: () => void): HTMLElement {
  const hangs = places[cut]
  const row = el('div', 'row')
  const sample = hangs === undefined ? el('span', 'sample missing', t('font.empty')) : el('span', 'sample', t('font.sample'))
  if (hangs !== undefined) sample.style.fontFamily = cssFamily(faceName(at, hangs))

  const select = el('button', 'select')
  select.type = 'button'
  select.dataset.place = `${at}-${cut}`
  const name = select.appendChild(el('span', hangs === undefined ? '' : 'filename'))
  name.append(hangs === undefined ? t('font.hang') : el('bdi', '', files[hangs].name))
  select.append(iconSpan('expand_more'))
  select.setAttribute('aria-label', `${t(`font.cut.${cut}`)}: ${name.textContent}`)
  select.setAttribute('aria-haspopup', 'menu')
  select.addEventListener('click', () => {
    if (floatingOn(select)) return void closeFloating()
    const { left, bottom, width } = select.getBoundingClientRect()
    const items: FloatingItem[] = files.map((file, index) => ({ id: String(index), label: file.name, face: cssFamily(faceName(at, index)), icon: index === hangs ? 'check' : '' }))
    openFloating({
      x: left, y: bottom + 2, width: Math.max(width, 200), anchor: select,
      items: [...items, { separator: true }, { id: 'clear', label: t('font.clear'), icon: hangs === undefined ? 'check' : '' }],
      onPick(picked) {
        delete places[cut]
        if (picked !== 'clear') {
          // One file, one place: it leaves every other it hangs on.
          for (const other of FONT_CUTS) if (places[other] === Number(picked)) delete places[other]
          places[cut] = Number(picked)
        }
        changed()
      },
    })
  })
  row.append(el('span', 'cutname', t(`font.cut.${cut}`)), sample, select)
  return row
}
