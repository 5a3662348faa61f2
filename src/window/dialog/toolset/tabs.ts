import { SETS_MOST } from '../../../common/toolbar'
import { askDialog, el, iconSpan, number, run, t } from '../../page'
import { setName } from '../../desk/tools/names'
import { rollByWheel } from '../../desk/tools/rolling'
import { tell } from './cards'
import { changed, dropSet, fit, makeSet, onChange, setShown, shown } from './state'

// A tab for each set. The author's own can be named and deleted here; which set the volume uses is chosen at the toolbar.

const NAME_MOST = 60

const line = el('div', 'settabs')
/** The list owns its tabs by name only: the cross and the field that stand among them are none. */
const list = el('div')
const add = el('button', 'iconbtn')
const panel = el('div', 'setpanel')

function show(at: number): void {
  if (at === fit.look || !fit.sets[at]) return
  fit.look = at
  changed()
}
const focusTab = () => line.querySelector<HTMLElement>('[aria-selected=true]')?.focus()

function tabOf(at: number): HTMLElement {
  const set = fit.sets[at]
  const tab = el('button', 'settab')
  tab.type = 'button'
  tab.id = `set-${at}`
  tab.dataset.at = String(at)
  tab.setAttribute('role', 'tab')
  tab.setAttribute('aria-selected', String(at === fit.look))
  tab.tabIndex = at === fit.look ? 0 : -1
  if (set.id === fit.using) tab.append(iconSpan('check'))
  tab.append(el('span', '', setName(set)))
  return tab
}

function crossOf(): HTMLElement {
  const cross = el('button', 'setdrop')
  cross.type = 'button'
  cross.setAttribute('aria-label', t('dialog.tools.setDrop'))
  cross.append(iconSpan('close'))
  cross.addEventListener('click', () => void run('Deleting a tool set', drop()))
  return cross
}

/** What the tabs say; they are drawn again only where that changed, so that a name being typed outlives the rest. */
let painted = ''

function paint(): void {
  const now = JSON.stringify([fit.look, fit.sets.map(({ id, name }) => [id, name])])
  if (now === painted) return
  painted = now
  const { scrollLeft } = line
  const tabs = fit.sets.map((_, at) => tabOf(at))
  list.setAttribute('aria-owns', tabs.map(({ id }) => id).join(' '))
  line.replaceChildren(list, ...tabs, add)
  if (shown().named) {
    tabs[fit.look].classList.add('own')
    tabs[fit.look].after(crossOf())
  }
  line.scrollLeft = scrollLeft
  tabs[fit.look].scrollIntoView({ block: 'nearest', inline: 'nearest' })
  panel.setAttribute('aria-label', setName(shown()))
  add.disabled = fit.sets.length >= SETS_MOST
}

/** Ends the naming that is under way, if one is. */
let settle: ((take: boolean) => void) | null = null
/** The author is pressing somewhere, and the focus goes there or nowhere. */
let pressing = false
window.addEventListener('mousedown', () => {
  pressing = true
  setTimeout(() => { pressing = false })
}, true)

/** The shown tab becomes a field for its name, where the set is the author's own. */
export function nameSet(): void {
  const set = shown()
  if (!set.named || settle) return
  const tab = line.querySelector<HTMLElement>('[aria-selected=true]')!
  const field = el('input', 'setname')
  field.maxLength = NAME_MOST
  field.value = setName(set)
  field.setAttribute('aria-label', t('dialog.tools.setName'))
  settle = take => {
    settle = null
    const name = field.value.trim()
    painted = ''
    if (take && name && name !== set.name) setShown({ name })
    else paint()
  }
  field.addEventListener('keydown', event => {
    // Neither the dialog nor the tabs hear what is typed here.
    event.stopPropagation()
    if (event.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return
    event.preventDefault()
    settle?.(event.key === 'Enter')
    focusTab()
  })
  // Where the whole window loses the keyboard, the field gets it back with it.
  field.addEventListener('focusout', ({ relatedTarget }) => { if (relatedTarget || pressing) settle?.(true) })
  line.querySelector('.setdrop')?.remove()
  tab.replaceWith(field)
  field.focus()
  field.select()
}

/** A question about a set stands. The dialog goes on under it, so the set is told by its id when the answer comes. */
let asking = false

async function drop(): Promise<void> {
  const { id, named } = shown()
  if (!named || asking) return
  const name = setName(shown())
  const count = fit.uses[id] ?? 0
  const many = count === 0 ? '' : count === 1 ? 'One' : 'Many'
  const values = { name, count: number(count) }
  asking = true
  try {
    const sure = await askDialog('confirm', { title: 'dialog.tools.dropTitle', body: `dialog.tools.dropBody${many}`, confirm: 'dialog.tools.dropConfirm', values, severe: true })
    if (sure !== true || !fit.sets.some(set => set.id === id)) return
  } finally {
    asking = false
  }
  settle?.(true)
  dropSet(id)
  focusTab()
  tell('tools', t(`dialog.tools.dropped${many}`, values))
}

line.addEventListener('click', event => {
  const at = (event.target as Element).closest<HTMLElement>('[data-at]')?.dataset.at
  if (at === undefined) return
  settle?.(true)
  show(Number(at))
  focusTab()
})
line.addEventListener('dblclick', event => { if ((event.target as Element).closest('[aria-selected=true]')) nameSet() })
line.addEventListener('mousedown', event => {
  // The field would end at the press and draw the control anew that is being pressed.
  if (settle && (event.target as Element).closest('button')) event.preventDefault()
})
line.addEventListener('keydown', event => {
  if (!(event.target as Element).closest('[role=tab]') || event.ctrlKey || event.altKey || event.shiftKey) return
  const by = { ArrowLeft: -1, ArrowRight: 1 }[event.key]
  if (!by && event.key !== 'Delete' && event.key !== 'F2') return
  event.preventDefault()
  if (by) {
    show(fit.look + by)
    focusTab()
  } else if (event.key === 'F2') nameSet()
  else void run('Deleting a tool set', drop())
})

/** The row of tabs; the cards go into `panel`. */
export function layTabs(): { tabs: HTMLElement; panel: HTMLElement } {
  list.setAttribute('role', 'tablist')
  list.setAttribute('aria-label', t('dialog.tools.sets'))
  add.type = 'button'
  add.append(iconSpan('add'))
  add.setAttribute('aria-label', t('dialog.tools.setNew'))
  add.dataset.tip = t('dialog.tools.setNew')
  add.addEventListener('click', () => {
    settle?.(true)
    makeSet()
    nameSet()
  })
  panel.setAttribute('role', 'tabpanel')
  rollByWheel(line)
  onChange(paint)
  return { tabs: line, panel }
}
