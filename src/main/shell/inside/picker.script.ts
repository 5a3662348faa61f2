// The picker's page. It draws itself: the document it is loaded into is empty and has no scripts.
import type { Port } from '../../../common/port'
import type { Listing, Verdict, Wish } from '../signs'

declare const port: Port

const { wish, texts } = port.given as unknown as { wish: Wish; texts: Record<string, string> }
/**
 * A key with no text shows as the key itself.
 */
const t = (key: string, name = '') => (texts[key] ?? key).replace('{name}', name)

/**
 * `look` is assigned as properties, not attributes. Strings go in as text nodes, so a file name is
 * never read as markup.
 */
function element<T extends keyof HTMLElementTagNameMap>(tag: T, look: Partial<HTMLElementTagNameMap[T]>, ...inside: (Node | string)[]): HTMLElementTagNameMap[T] {
  const made = Object.assign(document.createElement(tag), look)
  made.append(...inside)
  return made
}

const place = element('bdi', {})
const heading = element('h1', { id: 'place' }, place)
const list = element('ul', { role: 'listbox', tabIndex: 0 })
list.setAttribute('aria-labelledby', heading.id)
const told = element('p', { role: 'status' })
const name = element('input', { id: 'name', ariaLabel: t('picker.path'), placeholder: t('picker.path'), value: wish.kind === 'save' ? wish.name : '' })
const many = wish.kind === 'files' && wish.many

const rows = () => [...list.querySelectorAll<HTMLLIElement>('li[role=option]')]
/**
 * The marks live only in the rows' `aria-selected`, so the answer is in list order, not in the
 * order of clicking.
 */
const marked = () => rows().filter(row => row.ariaSelected === 'true')

/**
 * Without `beside` the row becomes the only marked one; with it, the row's own mark is turned over
 * and the others stay. No row, as after a click beside the rows, changes nothing.
 */
function mark(row: HTMLLIElement | undefined, beside = false): void {
  if (!row) return
  for (const other of rows()) if (!beside && other !== row) other.ariaSelected = 'false'
  row.ariaSelected = beside && row.ariaSelected === 'true' ? 'false' : 'true'
  row.scrollIntoView({ block: 'nearest' })
  list.setAttribute('aria-activedescendant', row.id)
  // When saving, a marked folder leaves the typed name alone. Otherwise the field shows the one
  // marked title, and is emptied when none or several are marked.
  if (wish.kind !== 'save' || !row.classList.contains('folder')) name.value = marked().length === 1 ? marked()[0].title : ''
}

function draw({ folder, folders, files }: Listing): void {
  place.textContent = folder
  told.textContent = ''
  const row = (title: string, kind: string) => element('li', { title, className: kind, role: 'option', ariaSelected: 'false' }, title)
  const all = [...folders.map(one => row(one, 'folder')), ...files.map(one => row(one, 'file'))]
  all.forEach((one, at) => { one.id = `row${at}` })
  list.removeAttribute('aria-activedescendant')
  // The line for an empty folder has no `option` role, so `rows` passes over it and it cannot be
  // marked.
  list.replaceChildren(...all.length ? all : [element('li', { className: 'none' }, t('picker.empty'))])
}

/** Goes on to another folder; what was marked in the last one is no name any more. */
function enter(listing: Listing): void {
  // Makes any listing still on its way stale, also when this one came by a verdict and not through
  // `go`.
  steps++
  if (wish.kind !== 'save') name.value = ''
  draw(listing)
}

let steps = 0

const go = async (to?: string) => {
  // If A is asked for as step 1 and B as step 2, A's late answer finds `steps` at 2 and is
  // dropped.
  const step = ++steps
  const listing = await port.ask('picker.list', to) as unknown as Listing
  // A slow folder must not come up over the one that was chosen meanwhile.
  if (step !== steps) return
  // Without `to` the folder is only drawn again, so a name in the field survives, as at the start.
  if (to === undefined) draw(listing)
  else enter(listing)
}

async function choose(): Promise<void> {
  // Several marked rows win over the field. With one marked, `mark` has already put its title
  // there, and the author may have changed it since.
  const names = marked().length > 1 ? marked().map(row => row.title) : name.value ? [name.value] : []
  if (!names.length && wish.kind !== 'folder') return
  follow(await port.ask('picker.choose', ...names) as unknown as Verdict)
}

function follow(verdict: Verdict): void {
  if ('listing' in verdict) enter(verdict.listing)
  else if ('told' in verdict) told.textContent = t(`picker.${verdict.told}`, verdict.name)
}

async function newFolder(): Promise<void> {
  const field = element('input', { value: t('picker.newFolder'), id: 'new' })
  list.prepend(element('li', {}, field))
  field.select()
  field.focus()
  field.addEventListener('keydown', async event => {
    // Otherwise Escape would cancel the whole picker, Enter would also choose, and the arrows
    // would move the mark.
    event.stopPropagation()
    if (event.key === 'Enter' && field.value.trim()) follow(await port.ask('picker.folder', field.value.trim()) as unknown as Verdict)
    // Listing the folder again replaces all rows, and the field goes with them.
    if (event.key === 'Escape') await go()
  })
}

/** Leads Tab from the last control to the first, and back: behind them lies the window that asks. */
function keepTab(event: KeyboardEvent): void {
  const all = [...document.querySelectorAll<HTMLElement>('button, ul, input')]
  const [end, other] = event.shiftKey ? [all[0], all.at(-1)] : [all.at(-1), all[0]]
  // Between the ends Tab takes its usual way; from the body, where nothing has the focus, it is
  // led as well.
  if (event.target !== end && event.target !== document.body) return
  event.preventDefault()
  other!.focus()
}

document.addEventListener('DOMContentLoaded', () => {
  document.title = t(wish.kind === 'save' ? 'picker.save' : wish.kind === 'folder' ? 'picker.choose' : 'picker.open')
  const button = (id: string, text: string, pressed: () => void, look = '') => {
    const made = element('button', { id, className: look, textContent: text })
    made.addEventListener('click', pressed)
    return made
  }
  const up = button('up', '↑', () => void go('..'))
  up.ariaLabel = up.title = t('picker.up')
  document.body.append(
    element('header', {}, up, heading, ...wish.kind === 'files' ? [] : [button('folder', t('picker.newFolder'), () => void newFolder())]),
    list, told,
    element('footer', {}, name, button('choose', document.title, () => void choose(), 'first'), button('cancel', t('dialog.cancel'), () => port.tell('picker.cancel'))),
  )
  list.addEventListener('click', event => mark((event.target as Element).closest<HTMLLIElement>('li[role=option]') ?? undefined, many && event.ctrlKey))
  list.addEventListener('dblclick', event => {
    const row = (event.target as Element).closest<HTMLLIElement>('li[role=option]')
    if (row?.classList.contains('folder')) void go(row.title)
    else if (row) void choose()
  })
  list.addEventListener('keydown', event => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    if (!step) return
    event.preventDefault()
    // With nothing marked this is -1: down gives row 0, and up gives -2, raised to 0. In an empty
    // list row 0 is undefined, which `mark` ignores.
    const at = rows().indexOf(marked()[0])
    mark(rows()[Math.max(0, Math.min(rows().length - 1, at + step))])
  })
  document.addEventListener('keydown', event => {
    if (event.key === 'Escape') port.tell('picker.cancel')
    if (event.key === 'Tab') keepTab(event)
    // Enter on a button already clicks it; going on would choose as well.
    if (event.key !== 'Enter' || event.target instanceof HTMLButtonElement) return
    const folder = event.target === list && marked()[0]?.classList.contains('folder') ? marked()[0].title : ''
    void (folder ? go(folder) : choose())
  })
  void go()
  name.focus()
  // While the keyboard is still on its way here, Chromium may leave the field without it and say nothing.
  let tries = 0
  // Ends once any element has the focus, so it takes none away from the author, or after about two
  // seconds.
  const again = setInterval(() => {
    if (document.activeElement !== document.body || ++tries > 40) clearInterval(again)
    else if (document.hasFocus()) name.focus()
  }, 50)
})
