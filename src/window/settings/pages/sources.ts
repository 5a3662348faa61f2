import { CITE_STYLE_BASE, citeEntry, citeSorted, sourceHides, sourceKey, sourceLacking, type Source } from '../../../common/cite'
import type { Plain } from '../../../common/port'
import type { SourceRecord } from '../../../common/records'
import { api, askDialog, el, paintAtRest, showStrip, sourceSaid, t } from '../../page'
import { button, signButton } from '../controls'
import { run, state } from '../state'
import { counted, emptyBox, listPage, lone, type ListPage, type Standing } from './listpage'
import './sources.css'

// The works the project's volumes cite. Each is entered once, read here as a bibliography will read it, and removed only when no
// text cites it any more.

/** As last read; null before the first answer. */
let held: readonly Source[] | null = null
/** The page as last drawn. */
let page: Standing | null = null

const dir = () => state.ctx.project!.dir
const listed = async () => await api.sources.list(dir()) as unknown as Source[]

export function sourceNodes(): ListPage {
  const add = button('btn primary', t('set.sources.add'))
  add.addEventListener('click', () => void run(enter()))
  held = null
  page = listPage('set.sources', [add], needle => {
    if (!held) return { count: '', nodes: [] }
    const shown = citeSorted(held).filter(source => !sourceHides(source, needle))
    return {
      count: counted('set.sources', shown.length, held.length, needle),
      nodes: !held.length ? [emptyBox('set.sources')] : shown.length ? [cardOf(shown)] : [lone('set.sources.none')],
    }
  })
  void run(readAgain())
  return page
}

/** Shows the sources as they are now, and gives the keyboard to one of them where one is named. */
async function readAgain(id?: string): Promise<void> {
  held = await listed()
  paintAtRest(() => {
    page?.paint()
    if (id) page?.list.querySelector<HTMLElement>(`[data-source="${CSS.escape(id)}"]`)?.focus()
  })
}

/** Whether the file says something else than the page. After a change made here it does not, and the focus stays where it was put. */
export async function sourcesMoved(onScreen: () => boolean): Promise<void> {
  if (!state.ctx.project) return
  const now = await listed()
  if (JSON.stringify(now) === JSON.stringify(held)) return
  held = now
  if (onScreen()) paintAtRest(() => page?.paint())
}

function cardOf(sources: readonly Source[]): HTMLElement {
  const card = el('div', 'card')
  card.append(...sources.map(rowOf))
  return card
}

function rowOf(source: Source): HTMLElement {
  const key = sourceKey(source)
  const row = el('div', 'row')
  const words = row.appendChild(el('div', 'rowtext'))
  const head = words.appendChild(el('div', 'sourcehead'))
  head.append(el('span', 'rowlabel', key), el('span', 'hint', t(`set.sources.kind.${source.kind}`)))
  words.append(el('p', 'reference', citeEntry(source, CITE_STYLE_BASE)))
  const lacks = sourceLacking(source)
  if (lacks.length) words.append(el('p', 'hint', t('set.sources.lacking', { fields: lacks.map(name => sourceSaid(name, source.kind)).join(', ') })))
  const edit = signButton('edit', `${t('set.sources.edit')}: ${key}`)
  edit.dataset.source = source.id
  edit.addEventListener('click', () => void run(enter(source)))
  const drop = signButton('delete', `${t('set.sources.drop')}: ${key}`, 'iconbtn bin')
  drop.addEventListener('click', () => void run(dropSource(source)))
  row.append(edit, drop)
  return row
}

/** Has the author enter a source or change one. What could not be written comes back into the form, so that nothing typed is lost. */
async function enter(source?: Source, fresh = !source): Promise<void> {
  const made = await askDialog('source', { fresh, ...source && { source } })
  if (!made) return
  const saved = await api.sources.save(dir(), made as unknown as SourceRecord)
  if (saved === false) {
    showStrip('set.sources.writeBroke')
    return enter(made, fresh)
  }
  await readAgain(saved ? made.id : undefined)
  if (saved) showStrip('set.sources.saved', { key: sourceKey(made) })
}

async function dropSource(source: Source): Promise<void> {
  const used = await api.sources.usage(dir(), source.id)
  if (used.length) return told(used.length)
  const dropped = await api.sources.drop(dir(), source.id, used)
  if (dropped === false) return showStrip('set.sources.writeBroke')
  // Cited in the meantime.
  if (dropped && typeof dropped === 'object') return told((dropped.used as Plain[]).length)
  await readAgain()
  showStrip('set.sources.dropped', { key: sourceKey(source) })
}

const told = (count: number) => count === 1 ? showStrip('strip.sourceUsedOne') : showStrip('strip.sourceUsed', { count })
