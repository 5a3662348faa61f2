// A page with a button and a field under a title bar, whose lists are opened by name; what they answer is kept.
import { derive, themeOf, type Mode } from '../../../src/common/colours'
import * as floating from '../../../src/window/page/floating'
import type { FloatingOptions } from '../../../src/window/page/floating'
import '../../../src/window/page/page.css'

/**
 * Rows and onClose write here in the order things happen, and heard empties it. A test can
 * therefore check that 'closed' came before the pick.
 */
const told: string[] = []
/** What a row is called, and that it tells what it hears: a value, or whose click it was. */
const row = (id: string) => ({ id, act(given: string | MouseEvent) { told.push(typeof given === 'string' ? `${id}:${given}` : `${id} ${given.isTrusted ? 'hand' : 'program'}`) } })
const icon = (id: string, on: boolean) => ({ id, label: id.toUpperCase(), icon: on ? 'check' : '' })
/**
 * Lives as long as the page, not as long as a list: what is ticked in one opening is still ticked
 * in the next.
 */
const tongues = new Set(['de'])
const tongueItems = () => ['de', 'en', 'fr'].map(id => icon(id, tongues.has(id)))

/**
 * Each entry is a function, so every opening gets fresh rows and reads ticks and positions as they
 * are at that moment.
 */
const LISTS: Record<string, () => Partial<FloatingOptions>> = {
  menu: () => ({
    items: [
      { ...row('open'), icon: 'menu_book', label: 'Open', shortcut: 'Ctrl+Enter' },
      { ...row('rename'), icon: 'edit', label: 'Rename', shortcut: 'F2' },
      { label: 'Colour', icon: 'palette', items: [{ ...row('red'), label: 'Red', chips: ['#A33B2B'] }, { label: 'More', items: [{ ...row('teal'), label: 'Teal' }] }, { ...row('hue'), field: true, label: 'Hue', placeholder: 'Hue' }] },
      { ...row('count'), label: 'Counts in the table of contents', on: true },
      { separator: true, id: 'line' },
      { ...row('remove'), icon: 'delete', label: 'Move to the recycle bin', danger: true },
    ],
  }),
  picture: () => ({
    items: [
      { note: 'Between the two commas stands a subordinate clause, so the second comma belongs there.' },
      { separator: true },
      { ...row('source'), field: true, title: 'Source', hint: 'Stands under the picture in every export.', value: 'Own photograph', label: 'Source', most: 20 },
      { ...row('align'), choice: [{ id: 'left', label: 'Left', icon: 'format_align_left' }, { id: 'center', label: 'Centre', icon: 'format_align_center' }, { id: 'right', label: 'Right', icon: 'format_align_right' }], value: 'center', label: 'Alignment' },
      { ...row('form'), choice: [{ id: 'a', label: 'Line', text: 'Line' }, { id: 'b', label: 'Stars', text: 'Stars' }], value: 'a', label: 'Form', off: true },
      { ...row('weight'), range: true, min: 10, max: 300, step: 5, value: 100, unit: '‰', title: 'Weight', label: 'Weight in per mille' },
    ],
  }),
  formula: () => ({ items: [{ ...row('ask'), field: true, lines: 3, label: 'Formula', value: 'a + b', preview: (text, box) => { box.textContent = text.toUpperCase() } }] }),
  tongues: () => {
    const anchor = document.querySelector('#select')!
    const { left, bottom, width } = anchor.getBoundingClientRect()
    return {
      x: left, y: bottom + 2, width, anchor, many: true, items: tongueItems(),
      // delete answers false for an id that is not in the set, and then it is added. With de
      // ticked, a pick of en returns rows with de and en ticked, which the open list then shows.
      onPick: id => { if (!tongues.delete(id)) tongues.add(id); return tongueItems() },
    }
  },
  led: () => ({ lead: document.querySelector<HTMLElement>('#text'), items: ['one', 'two', 'three'].map(id => ({ ...icon(id, false), ...row(id) })) }),
  // Separators with no row between them: there is nothing to pick, and the test expects no box to
  // remain.
  lines: () => ({ items: [{ separator: true }, { separator: true }] }),
}

function open(name: string, at: { x?: number; y?: number } = {}): void {
  // Later spreads win: a list may replace the default place and rows, and the caller's point
  // overrides both.
  floating.openFloating({
    x: 100, y: 100, items: [],
    onClose: () => { told.push('closed') },
    ...LISTS[name]!(), ...at,
  })
}

/** Whatever was told since the last question. */
const heard = () => told.splice(0).join(', ')
const focus = () => {
  const at = document.activeElement as HTMLElement
  // The first name that is not empty counts: an id such as 'text', then a row's label such as
  // 'Open', then the aria-label, as for the buttons of a choice. Class and tag are the last
  // resort.
  return at.id || at.querySelector('.fl-label')?.textContent || at.getAttribute('aria-label') || at.className || at.tagName
}

async function paint(mode: Mode): Promise<void> {
  const palettes = await (await fetch('/assets/palettes.json')).json()
  const root = document.documentElement
  // The colours become custom properties on the root, where the page's styles can take them up.
  for (const [token, colour] of Object.entries(derive(themeOf(palettes, 'papier')!, mode))) root.style.setProperty(`--${token}`, colour)
  root.dataset.mode = root.style.colorScheme = mode
  await document.fonts.ready
}

// The box named roll shows 40 pixels of 200, so it can roll by 160 at most unless a test puts more
// into it.
document.body.innerHTML = `<button id="select" class="select" style="position:absolute;left:40px;top:60px;width:220px"><span>Deutsch</span></button>
  <input id="text" aria-label="Text" style="position:absolute;left:300px;top:60px;width:200px"><div id="roll" style="position:absolute;left:520px;top:60px;height:40px;width:60px;overflow:auto"><div style="height:200px"></div></div>`
document.querySelector('#select')!.addEventListener('click', event => {
  // If the press itself had already closed the list, nothing would be found here and the same
  // click would open it again. The anchor handed over in tongues ties the list to this button.
  if (floating.floatingOn(event.currentTarget as Element)) floating.closeFloating()
  else open('tongues')
})

const lists = { ...floating, open, row, heard, focus, paint }
export type Lists = typeof lists
// Callbacks that a test runs in the page reach the lists through this global, and the exported
// type describes it to them.
Object.assign(window, { lists })
