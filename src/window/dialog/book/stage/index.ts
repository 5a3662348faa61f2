import { citeEntry, citeSorted } from '../../../../common/cite'
import type { Place } from '../../../../common/editor'
import { ownRows, sourcesTitleKey, TYPESET, TYPESET_GROUPS, typesetGroups, typesetInto, type SheetView, type TypesetKey, type TypesetValues } from '../../../../common/typeset'
import { el, faceOf, readable, t } from '../../../page'
import { bibliographyNode, drawLine, fillFrom, foliosOver, headInto, newSheetIn, overflows, rows, runheadInto, textureInto } from '../../../pour'
import { rowNode } from '../../../export/leaves'
import { of, paperMm, typesetHeld, values, view, type Subject } from '../state'
import { typingBoard } from './board'
import { gaugeLayer, showGauge } from './gauge'
import { CHAPTER, chapterTitle, loneDoc, sampleDoc, sampleHeads } from './sample'
import { shutVolume } from './shut'
import { sampleSources } from './texts'
import './stage.css'

// The stage beside the rows: pages of the volume's paper as the desk would pour them now, only smaller. It is drawn whole
// at every change and holds nothing.

const PX_PER_MM = 96 / 25.4
/** The least height a page is drawn for, in pixels. */
const STAGE_MIN = 260
/** The pixels between two facing pages, before they are made smaller. */
const FOLD = 3
const VIEWS: readonly SheetView[] = ['opening', 'following', 'spread', 'sources']
/** How many sheets have been counted before the first one shown, so that a right-hand page has an odd number. */
const COUNTED: Record<SheetView, number> = { opening: 0, following: 12, spread: 10, sources: 0 }

export const stage = el('div', 'stage')
const tabs = stage.appendChild(el('div', 'seg viewtabs'))
tabs.setAttribute('role', 'group')
const room = stage.appendChild(el('div', 'stageroom'))
room.setAttribute('aria-hidden', 'true')

/** What a view is called by where there is no room for its name. */
const SIGNS: Record<SheetView, string> = { opening: 'article', following: 'subject', spread: 'menu_book', sources: 'format_list_numbered' }
const tabOf = Object.fromEntries(VIEWS.map(id => {
  const tab = tabs.appendChild(el('button'))
  tab.type = 'button'
  tab.dataset.view = id
  tab.dataset.icon = SIGNS[id]
  tab.addEventListener('click', () => { view.sheetView = id; drawStage(true) })
  return [id, tab]
})) as Record<SheetView, HTMLButtonElement>

/** Whether the volume has such a page at all. */
const stands = (id: SheetView, now: TypesetValues): boolean =>
  id === 'spread' ? now.spread : id !== 'sources' || typesetGroups(of).some(group => group.id === 'sources')

/** Draws what the open category shows; a page the author has `chosen` is kept, whatever stands on it. */
export function drawStage(chosen = false): void {
  if (!stage.isConnected) return
  const shut = view.openPart === 'outside' && !view.findNeedle.trim()
  const typing = view.openPart === 'typing' && !view.findNeedle.trim()
  tabs.hidden = shut || typing
  if (tabs.hidden) return room.replaceChildren(shut ? shutVolume() : typingBoard())

  const now = typesetHeld()
  if (!stands(view.sheetView, now)) view.sheetView = 'opening'
  tabs.setAttribute('aria-label', t('set.views'))
  for (const id of VIEWS) {
    tabOf[id].hidden = !stands(id, now)
    tabOf[id].textContent = t(`set.view.${id}`)
    readable(tabOf[id])
    tabOf[id].setAttribute('aria-pressed', String(id === view.sheetView))
  }
  drawSheets(now)
  // A heading that takes half of a small page may have pushed what was asked for off it.
  if (!chosen && view.sheetView === 'opening' && view.subject && !room.querySelector(SEEN[view.subject])) {
    view.sheetView = 'following'
    drawStage()
  }
}

/** What of a subject is last on its page. */
const SEEN: Record<Subject, string> = {
  foot: '.footbox', cite: '.footmark, .citemark', table: '.form-table', outline: '.form-h2 + p', form: '.point:last-child, .point + :not(.point)', quote: '.form-quote', rule: '.rule', lone: '.sheet', contents: '.crow',
}

function drawSheets(now: TypesetValues): void {
  const [wide, high] = paperMm()
  const pair = view.sheetView === 'spread'
  const across = (pair ? 2 * wide : wide) * PX_PER_MM + (pair ? FOLD : 0)
  const { clientWidth, clientHeight } = room
  const scale = Math.min(Math.max(STAGE_MIN, clientHeight) / (high * PX_PER_MM), clientWidth / across)

  const stack = el('div', 'stagestack')
  stack.style.setProperty('--page-width', `${wide}mm`)
  stack.style.setProperty('--page-height', `${high}mm`)
  stack.style.setProperty('--folio-word', JSON.stringify(t('typeset.folioWord')))
  textureInto(stack, values.texture)
  typesetInto(stack, values.typeset, of, wide, { own: ownRows(values), face: faceOf })

  const box = el('div', 'stagebox')
  box.inert = true
  box.style.width = `${across * scale}px`
  box.style.height = `${high * PX_PER_MM * scale}px`
  box.append(stack)
  room.replaceChildren(box)
  PAGES[view.sheetView](stack, now)
  foliosOver(stack, { before: COUNTED[view.sheetView] })
  // Poured in the size in which the desk measures it, and only then made smaller.
  stack.style.transform = `scale(${scale})`
  box.append(gaugeLayer(now, scale, pair))
}

const PAGES: Record<SheetView, (stack: HTMLElement, now: TypesetValues) => void> = {
  opening(stack, now) {
    if (view.subject === 'contents') return void stack.append(contentsLeaf(now))
    const { doc, drawing } = sampleDoc(view.subject, view.headLevel, now)
    fillFrom(opens(newSheetIn(stack)), doc, [0, 0], drawing)
  },
  following(stack, now) {
    const body = runs(newSheetIn(stack), now)
    if (view.subject === 'lone') return fillLone(body, now)
    const { doc, drawing } = sampleDoc(view.subject, view.headLevel, now, true)
    fillFrom(body, doc, [1, 0], drawing)
  },
  spread(stack, now) {
    // A left-hand page is an even child of its stack. The one before it is only counted.
    newSheetIn(stack).parentElement!.className = 'sheet tally vakat'
    const [left, right] = [newSheetIn(stack), newSheetIn(stack)]
    // Both running heads can only be read where the chapter has begun before.
    const { doc, drawing } = sampleDoc(view.subject, view.headLevel, now, view.within)
    let from: Place = [Number(view.within), 0]
    if (view.within) from = fillFrom(runs(left, now, true), doc, from, drawing)
    else if (now.chapterOpens === 'recto') {
      const blank = left.parentElement!
      blank.classList.add('vakat')
      blank.append(el('div', 'blankmark', t('set.blankPage')))
      opens(right)
    } else from = fillFrom(opens(left), doc, from, drawing)
    fillFrom(right.parentElement!.classList.contains('opens') ? right : runs(right, now), doc, from, drawing)
  },
  sources(stack, now) {
    const entries = citeSorted(sampleSources(), now.sourcesOrder).map(source => citeEntry(source, now.citeStyle))
    const list = bibliographyNode(t(sourcesTitleKey(now)), entries, now.sourcesOwnPage !== false)
    if (now.sourcesOwnPage !== false) return void stack.append(list)
    const body = newSheetIn(stack)
    const { doc: { blocks }, drawing } = sampleDoc(null, 'h1', now)
    body.append(...blocks.map((block, at) => drawLine(block, at, 0, Infinity, drawing, blocks)), list)
    // The chapter ends here, so what does not fit stands on the sheets before.
    while (overflows(body) && body.firstChild !== list) body.firstChild!.remove()
    if (body.firstElementChild !== list) body.firstElementChild?.classList.add('flush')
  },
}

/** The contents of a printed volume, which are the only place that shows how deep they go. */
function contentsLeaf(now: TypesetValues): HTMLElement {
  const sheet = el('div', 'sheet contents')
  const head = sheet.appendChild(el('div', 'chead'))
  head.append(el('div', 'ctitle', t('export.contentsHead')))
  const heads = sampleHeads().slice(0, Number(now.outlineDepth)).map(({ mark, ...row }) => now.outlineHeads ? { mark, ...row } : row)
  sheet.appendChild(el('div', 'sheet-body')).append(...[{ title: chapterTitle() }, ...heads].map((row, at) => rowNode({ id: '', sheet, ...row }, String(9 + 2 * at))))
  return sheet
}

/** The first sheet of a chapter, with its head. */
function opens(body: HTMLElement): HTMLElement {
  const sheet = body.parentElement!
  sheet.classList.add('opens')
  headInto(sheet, { title: chapterTitle(), number: CHAPTER, titled: true }, values)
  return body
}

/** A sheet inside a chapter, with its running head. */
function runs(body: HTMLElement, now: TypesetValues, verso = false): HTMLElement {
  runheadInto(body.parentElement!, now.runhead, chapterTitle(), values.title.trim() || t('tree.untitled'), verso)
  return body
}

/** Begins a page where its last line is the first one of a paragraph, unless the volume leaves none alone. */
function fillLone(body: HTMLElement, now: TypesetValues): void {
  const { doc, drawing } = loneDoc(now)
  const [{ runs: [{ t: long }] }] = doc.blocks
  const starts = [...long.matchAll(/ /g)].map(({ index }) => index + 1).filter((at, count) => count % 5 === 0 && at < long.length * 0.8)
  const alone = (from: Place) => {
    const [block, offset] = fillFrom(body, doc, from, { ...drawing, noLoneLines: false })
    const last = body.lastElementChild as HTMLElement
    return block > 0 && offset > 0 && last.dataset.at === '0' && rows(last) === 1
  }
  const start = starts.find(at => alone([0, at])) ?? 0
  fillFrom(body, doc, [0, start], drawing)
}

// ---- Following the row at hand ----

const SUBJECTS = new Set<string>(['foot', 'cite', 'table', 'outline', 'form', 'rule'])

function subjectOf(key: TypesetKey): Subject | null {
  const { group } = TYPESET[key]
  if (key === 'orphans') return 'lone'
  if (key === 'outlineDepth') return 'contents'
  if (key.startsWith('quote')) return 'quote'
  return SUBJECTS.has(group) ? group as Subject : null
}

/** The page on which a row can be seen at work; null where any will do. */
function viewOf(key: TypesetKey, now: TypesetValues): SheetView | null {
  const row = TYPESET[key]
  if (row.viewIf && !row.viewIf(now)) return null
  if (key === 'outlineDepth') return 'opening'
  const wanted = row.view ?? TYPESET_GROUPS.find(({ id }) => id === row.group)!.view
  if (wanted) return wanted
  const elsewhere = view.sheetView === 'sources' || (row.group === 'folio' && !now.folioOpening && view.sheetView === 'opening')
  return elsewhere ? 'following' : null
}

/** A row is pointed at or has the focus: the stage turns to what it sets. */
export function wake(key: TypesetKey): void {
  const { gauge = null } = TYPESET[key]
  if (gauge && gauge !== view.showing) showGauge(stage, gauge)
  const now = typesetHeld()
  const wanted = viewOf(key, now)
  // Both titles of a running head can only be read on facing pages.
  const within = key === 'runhead' && now.runhead === 'both' && now.spread
  const next = within ? 'spread' : wanted && stands(wanted, now) ? wanted : view.sheetView
  const subject = subjectOf(key) ?? (view.subject === 'lone' || view.subject === 'contents' ? null : view.subject)
  if (next === view.sheetView && subject === view.subject && within === view.within) return
  Object.assign(view, { sheetView: next, subject, within })
  drawStage()
}

export function unwake(key: TypesetKey): void {
  const { gauge } = TYPESET[key]
  if (gauge && gauge === view.showing) showGauge(stage, null)
}
