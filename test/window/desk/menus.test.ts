/*
 * Drives the menus and keys of the workspace and checks what each one brings about on the page, in
 * the settings or in another window. The first test runs the whole program on a book with two
 * halves: walk compares a menu's labels with a list of rows, then picks them one by one and waits
 * for their effect. State carries over from row to row and from menu to menu, so the order of the
 * lists matters. The second test uses the desk's page alone and sends raw key events and presses
 * to follow which menu and row are active.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { until } from '../../kit/hands'
import { openWindow } from './page'
import { chapter, openBook } from './volume'

test('every row of the menus and every key of the workspace does what it says', async t => {
  const { program, page } = await openBook(t, [chapter('One.', 'Two.'), chapter('Three.')], { halves: [0, 1] })
  // The count must match exactly, so a second element that fits the selector keeps this waiting
  // just as a missing one does.
  const there = (selector: string, count = 1) => until(selector, () => page.run((selector, count) => document.querySelectorAll(selector).length === count, selector, count))
  const set = (name: string, value: unknown) => page.waitFor(async (name, value) => (await (window as any).api.settings.all())[name] === value, name, value as string)
  /** A window comes up over this one and is sent away again. */
  const opens = async (name: string, heading = '') => {
    // The order matters: the other window must be up before its heading is read, and gone before
    // the veil over this page is expected to be hidden.
    await program.shown(name)
    const over = program.page(name)
    await over.waitFor(heading => !heading || document.querySelector('.dlg-title')?.textContent === heading, heading)
    if (name === 'picker') await over.click('#cancel')
    else await over.press('Escape')
    await program.gone(name)
    await page.waitFor(() => document.querySelector<HTMLElement>('#veil')!.hidden)
  }
  /** The chapters from left to right, the one with the caret starred. */
  const halves = (now: string) => page.waitFor(now => [...document.querySelectorAll('.half')].map(half =>
    `${half.contains(document.activeElement) ? '*' : ''}${half.querySelector('p[data-block]')?.textContent}`).join(' ') === now, now)
  // The name field shows that a new row was really made, since an earlier step may have left a row
  // of the same name in the tree. Escape leaves the field, and the row must stay under its default
  // name.
  const makes = async (row: string) => {
    await there('.tname-input')
    await page.press('Escape')
    await page.waitFor(row => [...document.querySelectorAll('.tnode')].some(node => node.textContent!.includes(row)), row)
  }
  const searches = () => there('.annexcol:not([inert]) [data-panel=finds] input:focus')

  // A desk that still rolls, as one does beside a column on its way, closes any menu.
  const open = (menu: number) => until('the menu', async () => {
    // This expects the menu to be shut, because a press on the button of an open menu shuts it.
    // After 60 ms the menus still standing are counted, and a count of zero leads to another
    // press.
    await page.click(`#menubar button:nth-child(${menu})`)
    return page.run(() => new Promise(done => setTimeout(() => done(document.querySelectorAll('.floating').length), 60)))
  })
  const pick = async (menu: number, path: readonly string[]) => {
    await open(menu)
    for (const label of path) {
      // Looking and clicking happen in one step inside the page. Until the entry exists nothing is
      // returned and the wait goes on, so a submenu may take its time to appear after its parent
      // was clicked.
      await page.waitFor(label => {
        const entry = [...document.querySelectorAll<HTMLElement>('.fl-entry')].find(entry => entry.querySelector('.fl-label')!.textContent === label)
        entry?.click()
        return entry
      }, label)
    }
  }
  type Row = [row: string, does: () => unknown]
  /** Walks through a menu, which must hold these rows and no other. Submenus are named with a stroke. */
  const walk = async (menu: number, rows: readonly Row[]) => {
    // A menu can close between opening and reading, which gives an empty list. It is then shut, so
    // it can be opened again.
    let said: (string | null)[] = []
    while (!said.length) {
      await open(menu)
      said = await page.run(() => [...document.querySelectorAll('.floating .fl-label')].map(label => label.textContent))
    }
    // Rows of one submenu share their first part, and the set keeps it once in its first place:
    // the three rows under UI scaling stand for a single label in the menu.
    assert.deepEqual(said, [...new Set(rows.map(([row]) => row.split('/')[0]))])
    await page.press('Escape')
    for (const [row, does] of rows) {
      await pick(menu, row.split('/'))
      await does()
    }
  }

  await halves('*One. Three.')
  // The four keys form a round trip. F6 moves the caret to the other half and F5 swaps the places
  // of the two, so the last F6 restores the stand that the row Switch half starts from below.
  for (const [key, stand] of [['F6', 'One. *Three.'], ['F5', '*Three. One.'], ['F5', 'One. *Three.'], ['F6', '*One. Three.']]) {
    await page.press(key)
    await halves(stand)
  }
  // Rows build on the ones before them: the halves are switched, swapped and then reduced to one,
  // and the scale goes from 100 to 110, back to 100 and down to 90. That last value gives Ctrl+0
  // something to reset later.
  await walk(3, [
    ['Documents', () => there('.workspace.collapsed')],
    ['Side column', () => there('.annexcol:not([inert])')],
    ['Advanced search', searches],
    ['Focus mode', async () => {
      // In focus mode these keys must do nothing. The check after Escape proves it for F9 and F10:
      // the documents are still collapsed, as the first row left them, and the side column is
      // still open.
      await there('body.focusmode')
      for (const key of ['F9', 'F10', 'Alt']) await page.press(key)
      assert.equal(await page.run(() => document.querySelectorAll('.floating').length), 0)
      await page.press('Escape')
      await there('body:not(.focusmode)')
      await there('.workspace.collapsed:not(.annexshut)')
    }],
    ['Switch half', () => halves('One. *Three.')],
    ['Swap the halves', () => halves('*Three. One.')],
    ['Close the other half', () => halves('*Three.')],
    ['Pages side by side/3 pages', () => set('sheetColumns', 3)],
    ['Pages side by side/1 page', () => set('sheetColumns', 1)],
    ['UI scaling/Zoom in', () => set('uiScale', 110)],
    ['UI scaling/Actual size', () => set('uiScale', 100)],
    ['UI scaling/Zoom out', () => set('uiScale', 90)],
    ['Customise the tools', () => opens('dialog', 'Customise the tools')],
    ['Customise the side column', () => opens('dialog', 'Customise the panels of the side column')],
  ])
  // The row Documents collapsed the tree, and the new rows that the next menu makes are looked for
  // there.
  await page.press('F9')
  await there('.workspace:not(.collapsed)')
  await walk(2, [
    ['New document', () => makes('New document')],
    ['New section', () => makes('New section')],
    ['Import', () => opens('picker')],
    ['Export', () => opens('dialog', 'Export')],
  ])
  const project: Row[] = [
    ['Project settings', () => opens('settings')],
    ['Show project folder', () => until('the folder', async () => (await program.asked()).some(({ act, target }) => act === 'open' && String(target).endsWith('Winter')))],
    ['Create backup', () => page.waitFor(() => /backup/i.test(document.querySelector('#strip:not([hidden])')?.textContent ?? ''))],
    ['New book', () => opens('dialog', 'New book')],
    ['New binder', () => opens('dialog', 'New binder')],
  ]
  // Switching comes last because it brings up the chooser, and the working window has to be back
  // before the keys below are pressed.
  await walk(1, [...project, ['Switch project', async () => {
    await program.shown('chooser')
    await program.page('chooser').run(() => (window as any).api.library.back())
    await program.shown('working')
  }]])

  // These run in order as well: the first F11 enters focus mode and the second leaves it, so that
  // the keys after it meet the ordinary desk.
  const keys: [key: string, does: () => unknown][] = [
    ['F10', () => there('.annexshut')],
    ['F8', () => set('toolbarShut', true)],
    ['Ctrl+Shift+Enter', () => makes('New document')],
    ['Ctrl+Shift+f', searches],
    ['F11', () => there('body.focusmode')],
    ['F11', () => there('body:not(.focusmode)')],
    ['Ctrl+f', () => there('.findbar input:focus')],
    ['Ctrl+0', () => set('uiScale', 100)],
    ['Ctrl+n', () => makes('New document')],
    ['Ctrl+Shift+n', () => makes('New section')],
  ]
  // The click is repeated until the text itself has the focus, so that the keys start from there
  // and not from a field left by the menus.
  await until('the caret in the text', async () => {
    await page.click('.stack p[data-block]')
    return page.run(() => document.activeElement?.matches('.stack'))
  })
  for (const [key, does] of keys) {
    await page.press(key)
    await does()
  }

  await page.press('Ctrl+2')
  await there('.view[data-view=books]:not([hidden])')
  // The bar over the shelf has two buttons. Without this wait the second button could still be the
  // desk's, whose menu holds other rows.
  await there('#menubar button', 2)
  await walk(2, [['Import as a new book', () => opens('picker')], ['Import as a new binder', () => opens('picker')]])
  await page.press('F9')
  assert.equal(await setting('sidebarWidth'), 220, 'a key of the desk means nothing over the shelf')
  assert.doesNotMatch(program.log(), /failed|Error/)

  function setting(name: string) { return page.run(async name => (await (window as any).api.settings.all())[name], name) }
})

test('Alt alone opens the first menu, the arrows walk between them, and one press shuts a menu or opens the next', async t => {
  const page = await openWindow()
  t.after(() => page.close())
  await page.run(async () => {
    const { lay, chapterOf, working, open } = window as any
    lay('Snow', [chapterOf('One.')])
    await working.reloadAll()
    await open('Snow')
  })
  // Gives the open menu and the focused row as one string, such as View/Documents. Inside a
  // submenu the first part remains the name of the menu in the bar. With nothing open both parts
  // are empty and the stroke alone is left.
  const stands = () => page.run(() => [document.querySelector('#menubar [aria-expanded=true]'), document.activeElement!.closest('.fl-entry')?.querySelector('.fl-label')].map(element => element?.textContent ?? '').join('/'))
  // Down and up are sent apart, because Alt alone and Alt held for another key differ in what
  // happens between the two.
  const key = (type: string, key: string, modifiers = 0) => page.order('Input.dispatchKeyEvent', { type, key, modifiers })
  const none = '/'
  // The walk goes round at both ends: left from the first menu reaches the last, and up from the
  // top row reaches the bottom one. On a row with a submenu the right arrow enters it, and from
  // inside it goes on to the next menu. After Escape an arrow opens nothing.
  const walk: [key: string, after: string][] = [
    ['Alt', 'Project/Project settings'], ['ArrowLeft', 'View/Documents'], ['ArrowUp', 'View/Customise the side column'], ['ArrowRight', 'Project/Project settings'],
    ['ArrowRight', 'File/New document'], ['ArrowRight', 'View/Documents'], ['ArrowDown', 'View/Side column'], ['ArrowDown', 'View/Advanced search'], ['ArrowDown', 'View/Focus mode'],
    ['ArrowDown', 'View/Pages side by side'], ['ArrowRight', 'View/1 page'], ['ArrowLeft', 'View/Pages side by side'], ['ArrowRight', 'View/1 page'], ['ArrowRight', 'Project/Project settings'],
    ['Escape', none], ['ArrowRight', none],
  ]
  for (const [at, [name, after]] of walk.entries()) {
    await key('rawKeyDown', name)
    await key('keyUp', name)
    assert.equal(await stands(), after, `${at}: ${name}`)
  }
  await key('rawKeyDown', 'Alt')
  // Modifier 1 marks Alt as held in the protocol's key events.
  await key('rawKeyDown', 'ArrowUp', 1)
  await key('keyUp', 'ArrowUp', 1)
  await key('keyUp', 'Alt')
  assert.equal(await stands(), none, 'Alt was held for another key')

  // Each press starts from the stand the last one left: the same button opens, shuts and opens
  // again, then button 3 takes over from the open first menu in one press.
  for (const [at, after] of [[1, 'Project/Project settings'], [1, none], [1, 'Project/Project settings'], [3, 'View/Documents'], [3, none]] as const) {
    await page.click(...await page.run(at => {
      const { left, top } = document.querySelector(`#menubar button:nth-child(${at})`)!.getBoundingClientRect()
      return [left + 9, top + 9] as const
    }, at))
    assert.equal(await stands(), after, `a press on ${at}`)
  }
  assert.equal(await page.run(() => document.querySelectorAll('.tnode.chosen').length), 1, 'what is chosen in the tree stays so')
})
