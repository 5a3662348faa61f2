/*
 * Works the column of chapters as an author would, by keys and mouse, in a program that openTree
 * starts for each test over a volume laid for it. What came of it is read from the outline of the
 * tree, the paper, the spoken and shown messages, and once from the stored settings. As the page
 * follows its input with some delay, comes repeats a reading until it gives the expected value. In
 * the laid volumes a string is a chapter, a pair a chapter with its text, and an object a section
 * with its entries.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { until } from '../../../kit/hands'
import { inaccessible } from '../../page/checkaxe'
import { comes, openTree, outline, pickMenu, rowAt } from './volume'

test('a binder is worked with by keyboard alone, in German, and the column keeps the width it is given', async t => {
  const { program, page } = await openTree(t, [['Eins', 'ein Wort'], { Teil: ['Zwei'] }, 'Drei'], { lang: 'de', kind: 'binder' })
  // Gives the label of the focused row, or else the class of whatever has the focus, so that a
  // failed check tells where the focus went.
  const focused = () => page.run(() => document.activeElement!.closest('.tnode')?.querySelector('.tlabel')?.textContent ?? document.activeElement!.className)
  const name = async (name: string) => {
    // Typing before the name field has the focus would send the letters somewhere else.
    await page.waitFor(() => document.activeElement?.matches('.tname-input'))
    await page.type(name)
    await page.press('Enter')
  }
  const menu = async (...labels: string[]) => {
    // A desk that still rolls to the chapter just chosen closes any menu.
    await until('the menu', async () => {
      await page.press('ContextMenu')
      return page.run(() => new Promise(done => setTimeout(() => done(document.activeElement!.matches('.fl-entry')), 100)))
    })
    for (const label of labels) {
      // Steps down until the focused entry bears the label, at most twenty times. The same loop
      // serves a menu within a menu, since Enter on the outer entry moves the focus into the inner
      // one.
      for (let tries = 0; tries < 20 && await page.run(() => document.activeElement!.querySelector('.fl-label')!.textContent) !== label; tries++) await page.press('ArrowDown')
      await page.press('Enter')
    }
  }
  // The first row is one Tab away from the volume's name.
  await page.run(() => document.querySelector<HTMLElement>('.bookedit')!.focus())
  await page.press('Tab')
  await comes(focused, 'Eins')
  // Down to Teil, left to fold it, and down again: with Teil folded, the last step passes over
  // Zwei and reaches Drei.
  for (const key of ['ArrowDown', 'ArrowLeft', 'ArrowDown']) await page.press(key)
  await comes(focused, 'Drei')
  // The step takes Teil to Drei, and Zwei inside the folded section counts as chosen too, which
  // makes three.
  await page.press('Shift+ArrowUp')
  await comes(() => page.read('#live'), '3 gewählt')
  await page.press('Escape')
  await menu('Neues Dokument')
  await name('Vier')
  // The name is given, and the new document is written in at once.
  await page.type('Fünf Wörter')
  await comes(() => page.read('.sheet-body'), 'Fünf Wörter')
  // The focus was on the paper. The row with tabindex 0 is the one the column can be entered at,
  // here the new document's.
  await page.run(() => document.querySelector<HTMLElement>('.tnode[tabindex="0"]')!.focus())
  await menu('Verschieben', 'Nach oben')
  await comes(() => outline(page), 'Eins Teil(Vier Zwei) Drei')
  await menu('Titel anzeigen')
  await comes(() => page.read('#live'), '„Vier“ trägt jetzt einen Titel')
  await page.waitFor(() => document.querySelector('.chead')?.textContent === 'Vier')
  // Four steps come back in reverse order: the title, the move, the name and the making. The words
  // written on the paper are not among them.
  for (const said of ['Rückgängig: Titel gesetzt', 'Rückgängig: nach oben', 'Rückgängig: umbenannt', 'Rückgängig: angelegt']) {
    await page.press('Ctrl+Z')
    await comes(() => page.read('#strip'), said)
  }
  await comes(() => outline(page), 'Eins Teil() Drei')
  assert.deepEqual(await inaccessible(page), [])

  const width = () => page.run(() => Math.round(document.querySelector('.treecol')!.getBoundingClientRect().width))
  // A caret blinks for ever.
  const still = () => page.waitFor(() => document.getAnimations().every(({ effect }) => effect?.getComputedTiming().endTime === Infinity))
  const [x, y] = await page.run(() => { const { left, top } = document.querySelector('.split')!.getBoundingClientRect(); return [left, top + 300] as [number, number] })
  // Goes 40 pixels to the right and 10 back. What counts is where the pointer lets go, not how far
  // it went, so the column ends 30 wider than it began, at 250.
  await page.drag([[x, y], [x + 40, y], [x + 30, y]])
  await comes(width, 250)
  // Pulls 160 pixels to the left, which would leave 90 of the 250. That is too narrow to stay
  // open, so the column shuts altogether.
  await page.drag([[x + 30, y], [x - 130, y]])
  await still()
  await comes(width, 0)
  // A chapter made while the column is shut waits for no name.
  await page.press('Ctrl+N')
  await page.waitFor(() => document.querySelectorAll('.tnode').length === 4)
  assert.equal(await page.run(() => document.querySelector('.tname-input')), null)
  // Opening by key gives back the 250 from before it was shut; the zero was not kept as the width.
  await page.press('F9')
  await still()
  await comes(width, 250)
  await page.run(() => document.querySelector<HTMLElement>('.split')!.focus())
  await page.press('ArrowLeft')
  await still()
  await comes(width, 240)
  // The width has to reach the stored settings as well, not only the page.
  await comes(() => page.run(async () => (await (window as any).api.settings.all()).sidebarWidth), 240)
  // Apart from the line about DevTools, the program must have written nothing to its log in the
  // whole run.
  assert.equal(program.log().replace(/^.*DevTools.*$/gm, '').trim(), '')
})

test('a long name is seen whole while it is written, and a click into the text goes on there', async t => {
  const { page, dir } = await openTree(t, [['A name that is much longer than the column of the chapters is wide', 'Alpha'], 'B'])
  await page.click(await rowAt(page, 'A name that is much longer than the column of the chapters is wide'))
  await page.press('F2')
  // More than 40 pixels of height means that the name wraps over several lines. The scroll sizes
  // must not exceed the visible ones, or part of the name would be hidden; one pixel is allowed
  // for rounding.
  assert.ok(await page.waitFor(() => {
    const field = document.querySelector<HTMLElement>('.tname-input')
    return field && field.clientHeight > 40 && field.scrollHeight <= field.clientHeight + 1 && field.scrollWidth <= field.clientWidth
  }))
  await page.press('Escape')
  // Letter by letter: its figure stands beside the last line, and never on one of its own.
  assert.deepEqual(await page.run(() => {
    const label = document.querySelector('.tnode > .tlabel')!
    const title = label.textContent!
    // Puts each beginning of the title into the label and measures at once, which makes the
    // browser lay it out anew. Kept are those whose figure slips below the last line or overlaps
    // its end, so an empty list is the good result.
    const alone = [...title].map((_, end) => title.slice(0, end + 1)).filter(short => {
      label.textContent = short
      const line = [...label.getClientRects()].at(-1)!
      const figure = label.parentElement!.querySelector('.twords')!.getBoundingClientRect()
      return figure.top > line.bottom - 5 || figure.left < line.right
    })
    label.textContent = title
    return alone
  }), [])
  await page.press('Ctrl+N')
  await page.waitFor(() => document.activeElement?.matches('.tname-input'))
  await page.type("C's")
  // The click leaves the name field without Enter. The name must be kept all the same, and what is
  // typed next must go into the text. In the outline the straight apostrophe has become a curly
  // one.
  await page.click('.stack p[data-block]')
  await page.type('Written')
  await page.waitFor(() => document.querySelector('.stack p[data-block]')!.textContent === 'Written')
  await comes(() => outline(page), 'A name that is much longer than the column of the chapters is wide B C’s')
  // A volume's long name leaves the chapters their room.
  await page.run((dir, title) => (window as any).api.books.set(dir, { title }), dir, 'A life by the river '.repeat(5))
  await page.waitFor(() => document.querySelector('.bookbutton')!.textContent!.length > 90)
  assert.ok(await page.run(() => document.querySelector<HTMLElement>('.bookname')!.offsetHeight) < 110)
})

test('a volume shows its own open chapter, wherever the list of the one before was rolled to', async t => {
  const { page, dir } = await openTree(t, Array.from({ length: 60 }, (_, at) => `C${at}`))
  // Cutting the volume's own path off the end leaves the folder that holds all volumes, where the
  // second one is made.
  await page.run(dir => (window as any).api.books.create(dir.slice(0, -'/books/Snow'.length), 'Ice', 'book'), dir)
  const open = async (title: string) => {
    await page.click('[data-goto="books"]')
    await page.waitFor(title => {
      const tile = [...document.querySelectorAll<HTMLElement>('[data-book]')].find(tile => tile.innerText.includes(title))
      // The tile may not be there yet, so the wait looks again and again, and clicks as soon as it
      // finds one with the title.
      tile?.click()
      return tile
    }, title)
    await page.waitFor(title => document.querySelector('.bookbutton')!.textContent === title && document.querySelector('.tnode.open'), title)
  }
  const seen = () => page.run(() => {
    // The open row must lie wholly between the top and the bottom of the side column; a row rolled
    // out of it is still in the page.
    const [row, side] = ['.tnode.open', '.side'].map(part => document.querySelector(part)!.getBoundingClientRect())
    return row.top > side.top && row.bottom < side.bottom
  })
  await page.click(await rowAt(page, 'C59'))
  await page.waitFor(() => document.querySelector('.tnode.open .tlabel')!.textContent === 'C59')
  await open('Ice')
  await comes(seen, true)
  await open('Snow')
  assert.equal(await page.read('.tnode.open .tlabel'), 'C59')
  await comes(seen, true)
})

test('several chosen chapters stand on the paper together, a box chooses, and what another device changed comes in', async t => {
  const { page, dir } = await openTree(t, [['A', 'Alpha'], ['B', 'Beta'], { S: [['C', 'Gamma'], ['D', 'Delta']] }])
  // Takes the first paragraph of each stack that is not hidden, in the order they stand on the
  // paper.
  const paper = () => page.run(() => [...document.querySelectorAll('.paper > .stack:not([hidden])')].map(stack => stack.querySelector('p')?.textContent).join(' '))
  const stands = (texts: string) => comes(paper, texts)
  const chosen = () => page.run(() => [...document.querySelectorAll('.tnode.chosen .tlabel')].map(label => label.textContent).join(''))
  await page.click(await rowAt(page, 'A'))
  await page.click(await rowAt(page, 'C'), { keys: 'Ctrl' })
  await stands('Alpha Gamma')
  await page.click(await rowAt(page, 'S'), { count: 2 })
  await stands('Gamma Delta')
  const [x, y] = await rowAt(page, 'D')
  // The box is drawn upwards from the empty space below the tree and ends just past the middle of
  // D, so it touches that row alone.
  await page.drag([[x, y + 200], [x, y + 100], [x, y - 2]])
  await comes(chosen, 'D')
  await stands('Delta')
  // Drawn further up to B, the box chooses four rows but puts only three texts on the paper, as
  // the section S has none of its own.
  await page.drag([[x, y + 200], [x, y + 100], await rowAt(page, 'B')])
  await stands('Beta Gamma Delta')
  await comes(chosen, 'BSCD')
  await page.click('.bookwords')
  await comes(chosen, '')
  await page.click(await rowAt(page, 'B', 0.9), { button: 'right' })
  await pickMenu(page, 'Move', 'Move to', 'S')
  await comes(() => outline(page), 'A S(C D B)')

  // Another device writes the order; the next change here takes it in, and an undo keeps it.
  await page.run(async dir => {
    const { api } = window as any
    const { tree, open, mtime } = await api.manuscript.read(dir)
    tree[0].title = 'Theirs'
    await api.manuscript.write(dir, tree, open, [], { tree, mtime })
  }, dir)
  // Moves B up past D. The save that follows meets the order the other device wrote, and brings
  // its title in.
  await page.press('Alt+ArrowUp')
  await comes(() => outline(page), 'Theirs S(C B D)')
  // Only the move made here is taken back; the other device's title is no part of that step and
  // stays.
  await page.press('Ctrl+Z')
  await comes(() => outline(page), 'Theirs S(C D B)')
})
