/*
 * Builds one page holding the controls, tiles, cards and form pieces that the real pages use, so
 * they can be looked at and checked together. Small makers such as button and tile return detached
 * elements, build() assembles them, and the finished tree goes into the body in a single step near
 * the end. The calls in build() depend on their order: texts are loaded before t() is asked for
 * one, and marks are fetched before a tile's foot is drawn. The bridge comes from standin,
 * imported first so that window.api is set before the page modules run. A test waits on
 * window.built and then switches colours with window.paint.
 */
import './standin'
import { applyTheme, applyTexts, el, holdTileMarks, iconSpan, loadTexts, notify, readPalettes, showStrip, startFrame, startPage, t, tellOwnWork, tileFoot, acceptDrop, renameInPlace, api, showTip } from '../../../src/window/page'

// Everything the pages are built from, on one page: to be looked at.

const row = (name: string, hint: string, control: HTMLElement) => {
  // Only the control differs from row to row. An empty hint still makes its span, so each row has
  // the same structure.
  const made = el('div', 'row')
  const text = el('label', 'rowtext')
  text.append(el('span', '', name), el('span', 'hint', hint))
  made.append(text, control)
  return made
}
/**
 * The type is set because a button inside a form would otherwise submit it. The icon goes before
 * the text, and an empty text adds no node, which leaves an icon button without any readable name:
 * its caller has to set aria-label, as the gear below does.
 */
const button = (className: string, text: string, icon?: string) => {
  const made = el('button', className)
  made.type = 'button'
  if (icon) made.append(iconSpan(icon))
  if (text) made.append(text)
  return made
}
/**
 * A switch shows no text, so its name reaches a screen reader through aria-label alone. Its state
 * is fixed here by aria-checked; no press handler is attached.
 */
const swx = (on: boolean, name: string) => {
  const made = button('swx', '')
  made.setAttribute('role', 'switch')
  made.setAttribute('aria-checked', String(on))
  made.setAttribute('aria-label', name)
  made.append(el('span', 'knob'))
  return made
}
/**
 * The tile is a div, so the role and tabIndex are what make it a button for the keyboard and for
 * assistive tools. The id is what tileFoot uses to find marks of add-ons; with the default empty
 * id a tile is drawn without naming any project.
 */
const tile = (name: string, meta: string, face: HTMLElement, id = '') => {
  const made = el('div', 'pcard')
  made.setAttribute('role', 'button')
  made.tabIndex = 0
  made.append(face, el('span', 'pname', name), tileFoot(meta, id))
  return made
}
const blank = (name: string) => { const face = el('span', 'cover'); face.append(el('span', 'cover-blank', name)); return face }

async function build() {
  document.title = 'Gallery'
  startPage()
  startFrame()
  tellOwnWork()
  await loadTexts('de', api.texts)
  // Set only after the texts have loaded, so a caller must await window.built before using it. The
  // palettes are read again at each call, and the id has to be one of theirs, since the result of
  // find is used unchecked.
  Object.assign(window, { paint: async (id: string, mode: 'light' | 'dark') => { const all = await readPalettes(); applyTheme(all.find(palette => palette.id === id)!, mode) } })
  await (window as any).paint('papier', 'light')
  ;(window as any).answers['marks.entries'] = () => [{ owner: 'a.b', marks: { p1: { badge: 'Neu', tip: 'Heute angelegt' } } }, { owner: 'c.d', marks: { p1: { dot: 'accent', tip: 'Gesichert' } } }]
  // The answer for marks.entries has to be in place before this asks for it, and the wait has to
  // end before the tiles are made below. Two owners mark p1, so that one tile shows a badge and a
  // dot side by side.
  await holdTileMarks(() => {})

  const bar = el('header', 'titlebar')
  const wc = el('div', 'wc')
  // These buttons get a text key in place of a label. The call to applyTexts after the bar has
  // joined the document is there for such keys, whereas the title beside them is already worded by
  // t().
  for (const [command, key] of [['minimize', 'window.minimize'], ['toggle', 'window.maximize'], ['close', 'window.close']]) {
    const made = button('', '')
    made.dataset.window = command
    made.dataset.tLabel = key
    wc.append(made)
  }
  bar.append(el('span', 'brand'), el('span', 'bartitle', t('view.settings')), wc)

  const view = el('main', 'view')
  const head = el('div', 'view-head')
  const actions = el('div', 'view-actions')
  const gear = button('iconbtn', '', 'settings')
  gear.setAttribute('aria-label', t('view.settings'))
  actions.append(gear, button('btn', t('library.add')), button('btn primary', t('library.new'), 'add'))
  head.append(el('h1', 'view-title', 'Die Farben des Winters'), actions)

  const body = el('div', 'view-body')
  const grid = el('div', 'grid')
  const fresh = el('span', 'cover new'); fresh.append(iconSpan('add'))
  const gone = el('span', 'cover'); gone.append(iconSpan('folder_off'))
  const stack = el('span', 'leafstack'); const leaf = el('span', 'cover leaf'); const ltext = el('span', 'ltext')
  // The passage is repeated six times so that the small leaf has more text than a line or two to
  // show.
  for (let at = 0; at < 6; at++) ltext.append(el('span', '', 'Am Morgen lag der Schnee so hoch, dass die Tür sich nicht mehr öffnen ließ. Sie stand am Fenster und zählte die Schritte, die niemand gegangen war, und dachte an das Haus am anderen Ufer.'))
  leaf.append(ltext); stack.append(leaf)
  const broken = tile('Nebelland', 'Ordner nicht gefunden', gone); broken.classList.add('broken')
  const renamed = tile('Umbenannt', 'gestern', blank('Umbenannt'))
  grid.append(tile('Neues Buch', '', fresh), tile('Die Farben des Winters', '2 Teile · gestern', blank('Die Farben des Winters'), 'p1'), tile('Notizen', '4 Dokumente', stack), broken, renamed)
  // Index 1 is the second tile appended above, the one with the id p1. Reordering the tiles moves
  // the drop target to another one.
  acceptDrop(grid.children[1] as HTMLElement, { dir: '/x', kind: 'book' })
  // Leaves this tile with its name field open, so the editing state is part of what is looked at.
  // The write answers an empty object, which carries no error.
  renameInPlace(renamed, 'Umbenannt', 'dialog.project.name', null, async () => ({}), name => ['library', 'rename', name])

  const form = el('div')
  form.style.cssText = 'display:grid;grid-template-columns:1fr 1fr;gap:26px;margin-top:28px'
  const card = el('div', 'card')
  const select = button('select', ''); select.append(el('span', '', 'Papier'), iconSpan('expand_more'))
  const seg = el('div', 'seg'); seg.setAttribute('role', 'tablist')
  for (const name of ['Hell', 'Dunkel', 'System']) { const tab = button('', name); tab.setAttribute('role', 'tab'); tab.setAttribute('aria-selected', String(name === 'Hell')); seg.append(tab) }
  card.append(row('Rechtschreibung', 'Unterstreicht Wörter, die kein Wörterbuch kennt', swx(true, 'Rechtschreibung')), row('Grammatik', 'Prüft auf deinem Rechner', swx(false, 'Grammatik')), row('Thema', 'Farben aller Fenster', select), row('Modus', '', seg))
  const left = el('div'); left.append(el('h2', 'cardtitle', 'Prüfen'), card)

  const right = el('div')
  right.style.cssText = 'display:grid;gap:14px;align-content:start'
  // The label is tied to the field by the id, so the two strings must stay equal.
  const field = el('div', 'fieldrow'); const label = el('label', 'fieldname', 'Name'); const input = el('input'); input.value = 'Winterreise'; input.id = 'name'; label.htmlFor = 'name'
  field.append(label, input, el('span', 'hint', 'So heißt der Ordner.'))
  const search = el('label', 'search'); const needle = el('input'); needle.type = 'search'; needle.placeholder = 'Suchen'; needle.setAttribute('aria-label', 'Suchen'); search.append(iconSpan('search'), needle)
  const ticks = el('div'); ticks.style.cssText = 'display:flex;gap:18px'
  // The radios get no name, so they form no group and checking one does not clear the other.
  for (const [type, text, on] of [['checkbox', 'Markdown', true], ['checkbox', 'Text', false], ['radio', 'Alle', true], ['radio', 'Eines', false]] as const) { const tick = el('label', 'tickrow'); const box = el('input'); box.type = type; box.checked = on; tick.append(box, text); ticks.append(tick) }
  const range = el('input'); range.type = 'range'; range.setAttribute('aria-label', 'Größe')
  const buttons = el('div'); buttons.style.cssText = 'display:flex;gap:8px;justify-content:flex-end;align-items:center'
  buttons.append(el('span', 'cap', 'Strg'), el('span', 'cap', 'N'), button('btn quiet', 'Abbrechen'), button('btn', 'Weiter'), button('btn danger', 'Löschen'))
  const wrong = el('p', 'fault', 'In einem Namen darf kein „:“ stehen.')
  right.append(field, search, wrong, ticks, range, buttons)
  form.append(left, right)
  body.append(grid, form)
  view.append(head, body)
  // Prepending puts the bar and the view ahead of whatever the start calls have already placed in
  // the body.
  document.body.prepend(bar, view)
  applyTexts()
}
// Building starts as the module loads, and built is its promise: a failure on the way reaches
// whoever awaits it. The other three are put on window to be called by hand.
Object.assign(window, { built: build(), showStrip, notify, showTip })
