/*
 * Pours made-up chapters in a real page and checks what then stands on the sheets. One page is
 * opened for all tests, and each pour replaces the sheets of the one before, so a check has to run
 * before the next pour. A typical test sends a document and a volume to pourWhole, then sends a
 * second function that reads the page, often faultsOn, where an empty list means that nothing was
 * found. Other tests call the pouring functions one at a time to check places, breaks or drawn
 * pieces. Functions sent into the page reach the tools through window.t and are handed their
 * values as arguments.
 */
import assert from 'node:assert/strict'
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { after, before, test } from 'node:test'
import { HOME } from '../../../src/main/place'
import type { Block, Doc } from '../../../src/common/editor'
import { rowKnown, TYPESET, TYPESET_KEYS, typesetDefault } from '../../../src/common/typeset'
import { openSheet, type Sheet } from '../../kit/sheet'
import { dice, motley, novel, words } from './chapters'
import type { Volume } from './fixture'
import { anyVolume } from './volumes'

/**
 * Shared by all tests here, which works because node:test runs the tests of a file one after
 * another by default.
 */
let sheet: Sheet
before(async () => { sheet = await openSheet('test/window/pour/fixture.ts') })
after(() => sheet.close())

/**
 * The order matters: tests pick from this list by index or take the first few. The second entry
 * differs from the first in its typeface and in keeping lone lines away, and the test for lone
 * lines relies on that.
 */
const VOLUMES: Volume[] = [
  { pageFormat: 'paperback' },
  { pageFormat: 'paperback', typeset: { orphans: true, bookFont: 'ebgaramond' } },
  { pageFormat: 'large', chapterHead: 'both', typeset: { lineHeight: 1, bookSize: 8.5 } },
  { kind: 'binder', pageFormat: 'a4', typeset: { outlineHeads: true, outlineFigures: true, orphans: true } },
  { kind: 'binder', pageFormat: 'a5', typeset: { lineHeight: 2.5, footLead: 1.5 } },
  { pageFormat: 'digest', paragraphs: 'space', typeset: { bookSize: 15, bookFont: 'literata' } },
]

/**
 * Makes new lists at each call, so a test may push footnotes into its chapter without touching
 * another.
 */
const chapter = (...blocks: Block[]): Doc => ({ blocks, footnotes: [], notes: [], textures: [] })
const said = (...texts: string[]) => texts.map(t => ({ runs: [{ t }] }))
/**
 * The sheets stay in the page afterwards; only the numbers and places come back.
 */
const pour = (doc: Doc, volume: Volume = {}) => sheet.run((doc, volume) => window.t.pourWhole(doc, volume), doc, volume)

test('a chapter stands on its sheets with nothing missing, doubled or cut off', async () => {
  // 24 seeds over six volumes give each volume four chapters; seed 6 falls on the first entry,
  // seed 7 on the second.
  for (let seed = 1; seed <= 24; seed++) {
    const volume = VOLUMES[seed % VOLUMES.length]
    const doc = motley(seed, 30)
    await pour(doc, volume)
    assert.deepEqual(await sheet.run(doc => window.t.faultsOn(doc), doc), [], `chapter ${seed} on ${JSON.stringify(volume)}`)
  }
})

test('a chapter of large pictures leaves the sheets reckoned for a long text about right', async () => {
  // The dice are made anew for every paragraph, so all 400 are the same 80 words, 32,000 in all.
  const text = chapter(...said(...Array.from({ length: 400 }, () => words(dice(3), 80))))
  const { sheets } = await pour(text)
  // Poured between the text and its reckoning, so that an estimate leaning on the sheets drawn
  // last would be led astray by pictures.
  await pour(chapter(...Array.from({ length: 14 }, () => ({ image: '0123456789abcdef.png', ratio: '2:3', width: 100, runs: [{ t: '' }] }))))
  // reckonEnds lists the places where one sheet gives way to the next, and one more sheet follows
  // the last of them.
  const reckoned = await sheet.run(doc => window.t.pour.reckonEnds(doc, [0, 0], window.t.endOf(doc)).length + 1, text)
  assert.ok(reckoned > sheets / 2 && reckoned < sheets * 2, `${reckoned} for ${sheets}`)
})

test('a book or one endless word in a cell of a table is laid on about as many sheets as were reckoned', async () => {
  // One text can part at its spaces; the other is 32,000 letters without any.
  for (const text of [words(dice(5), 12_000), 'wort'.repeat(8000)]) {
    const row = chapter({ form: 'table', cols: 2, runs: [{ t: `a\u001F${text}\u001Fb\u001Fc` }] }, ...said('Danach'))
    // Reckoned before the row is poured, so the estimate cannot draw on the sheets of this very
    // row.
    const reckoned = await sheet.run(doc => window.t.pour.reckonEnds(doc, [0, 0], window.t.endOf(doc)).length + 1, row)
    const { sheets } = await pour(row)
    assert.deepEqual(await sheet.run(doc => window.t.faultsOn(doc), row), [])
    // An estimate need not be exact: for 30 sheets, anything from 11 to 59 passes.
    assert.ok(reckoned > sheets / 3 && reckoned < sheets * 2, `${reckoned} for ${sheets}`)
  }
})

test('a word in a cell of a table takes as much drawing a letter however long it is', async () => {
  // Answers how many letters were put into the document for each letter of the word. Text that is
  // drawn, thrown away and drawn again counts each time, so this measures work and not the result.
  const drawn = (letters: number) => sheet.run(async (row, letters) => {
    let drawn = 0
    const count = (changes: MutationRecord[]) => { for (const { addedNodes } of changes) for (const node of addedNodes) drawn += node.textContent!.length }
    const watch = new MutationObserver(count)
    watch.observe(document, { childList: true, subtree: true })
    await window.t.pourWhole(row, {})
    // Changes not yet delivered are fetched by hand, since disconnect would discard them.
    count(watch.takeRecords())
    watch.disconnect()
    return drawn / letters
  }, chapter({ form: 'table', cols: 2, runs: [{ t: `a\u001F${'w'.repeat(letters)}\u001Fb\u001Fc` }] }, ...said('Danach')), letters)
  const [short, long] = [await drawn(4000), await drawn(16_000)]
  // The long word has four times the letters. Drawing the whole rest again for every sheet would
  // cost about four times as much a letter, so staying below twice tells the two apart.
  assert.ok(short < 10 && long < 2 * short, `${long} and ${short} letters for each`)
})

test('what no sheet has room for in one piece goes on overleaf', async () => {
  const roll = dice(11)
  // Counts signs, not code units: the family takes 8 units and the accented x takes 2, so 4000
  // signs are about 10,400 units. A cut inside one of them would tear a character apart.
  const letters = (count: number) => Array.from({ length: count }, () => ['a', 'Ü', 'n', '👩‍👩‍👧', 'x\u0301'][roll(5)]).join('')
  const cases: Record<string, Doc> = {
    'a word': chapter(...said('Davor', letters(4000), 'Danach')),
    'a word with marks': chapter({ runs: [{ t: 'Hier: ' }, { t: letters(2000), b: true }, { t: letters(2000), s: 20 }, { t: ' Ende' }] }),
    'lines without a space': chapter({ runs: [{ t: Array(200).fill('Haus').join('\u2028') }] }),
    'a row': chapter(...said('Davor'), { form: 'table', cols: 4, source: 'Vorrat', runs: [{ t: ['a', 'b', 'c', 'd', 'eins', words(roll, 400), 'drei', words(roll, 300), 'letzte'].join('\u001F') }] }),
    'a word in a row': chapter({ form: 'table', cols: 2, runs: [{ t: `a\u001F${letters(3000)}\u001F\u001F${words(roll, 20)}` }] }),
    'notes that crowd the first lines': {
      blocks: [{ runs: [1, 2, 3, 4, 5].flatMap(note => [{ t: `${words(roll, 8)} ` }, { t: '\uFFFC', o: `n${note}` }]) }, ...said(words(roll, 400))],
      footnotes: [1, 2, 3, 4, 5].map(note => ({ id: `n${note}`, runs: [{ t: words(roll, 110) }] })), notes: [], textures: [],
    },
    'a word in a note': { ...chapter({ runs: [{ t: 'Eis' }, { t: '\uFFFC', o: 'n' }, { t: ' und Schnee' }] }), footnotes: [{ id: 'n', runs: [{ t: letters(6000) }] }] },
  }
  for (const [name, doc] of Object.entries(cases)) {
    // The first two volumes share a page format, once with lone lines allowed and once without.
    for (const volume of VOLUMES.slice(0, 2)) {
      // Makes sure that the case is long enough to part at all; on a single sheet the check below
      // would prove nothing.
      assert.ok((await pour(doc, volume)).sheets > 1, name)
      assert.deepEqual(await sheet.run(doc => window.t.faultsOn(doc), doc), [], name)
    }
  }
})

test('a sheet filled again from its place ends where it ended, whatever was drawn before', async () => {
  for (const volume of VOLUMES.slice(0, 4)) {
    const doc = motley(7, 25)
    const { places } = await pour(doc, volume)
    // The places go back into the page as plain lists of block and offset, one pair for each sheet
    // in order, so the same index finds the body and its place.
    const again = await sheet.run((doc, places) => {
      const { pour, endOf, drawing } = window.t
      const bodies = [...document.querySelectorAll<HTMLElement>('.sheet-body')]
      return places.flatMap(([from, to], at) => {
        // Read before the filling, which works on the same body and may replace it.
        const carry = pour.carryOf(bodies[at])
        const ends = pour.fillFrom(bodies[at], doc, from, drawing)
        // Two lists are never equal by ===, so the places are compared as text, such as "3,120".
        return String(ends) === String(to) && pour.carryOf(bodies[at]) === carry ? [] : [`sheet ${at} ends at ${ends}, not at ${to}`]
      }).concat(pour.holdsEnd(bodies.at(-1)!, endOf(doc), places.at(-1)![1]) ? [] : ['the last sheet does not hold the end'])
    }, doc, places)
    assert.deepEqual(again, [])
  }
})

test('a last line that is too tall by next to nothing is treated alike at every scale, and whatever is drawn below it', async () => {
  const roll = dice(26)
  const doc = chapter(...said(...Array.from({ length: 90 }, () => words(roll, 1 + roll(40)))))
  // Letters reach below a tight line, so a page calls it too tall where the line itself is not.
  for (const [lineHeight, missing] of [[1.5, 0.4], [1, -0.3]]) {
    const faults = await sheet.run(async (doc, lineHeight, missing) => {
      const { lay, pour, endOf } = window.t
      const { stack, drawing } = await lay(doc, { typeset: { bookSize: 12, lineHeight } }, { title: '' })
      // A second sheet, as the first carries the head and has less room for text.
      const body = pour.newSheetIn(stack)
      const below = parseFloat(getComputedStyle(body.parentElement!).paddingBottom)
      // 12 points are 16 pixels, so a line of 1.5 is 24 high. A body of 610 pixels has 10 left
      // over; with 0.4 missing the margin grows by 10.4, and 599.6 pixels remain for 25 lines that
      // need 600. A negative value leaves a little too much room instead.
      stack.style.setProperty('--margin-bottom', `${below + body.getBoundingClientRect().height % (16 * lineHeight) + missing}px`)
      return Array.from({ length: 40 }, (_, from) => from).flatMap(from => {
        // Also where the author has rolled it out of the window.
        const ends = ['scale(0.5)', 'scale(1)', 'scale(1.9)', 'translateY(-9999px)'].map(transform => {
          stack.style.transform = transform
          return String(pour.fillFrom(body, doc, [from, 0], drawing))
        })
        // The end found at scale 1, as block and offset within it.
        const [last, at] = ends[1].split(',').map(Number)
        const above = { ...doc, blocks: doc.blocks.slice(0, last) }
        // Only an end between two blocks can be tried this way. The chapter is cut off right
        // there, and the same lines must still fit when nothing follows; an offset above 0 means
        // that a paragraph goes on, and there is nothing to compare.
        const alike = at > 0 || String(pour.fillFrom(body, above, [from, 0], drawing)) === String(endOf(above))
        return new Set(ends).size === 1 && alike ? [] : [`from ${from}: ${ends.join(' ')}${alike ? '' : ', and elsewhere with nothing below'}`]
      })
    }, doc, lineHeight, missing)
    assert.deepEqual(faults, [], `lines of ${lineHeight}`)
  }
})

test('no line of a paragraph stands alone, no heading ends a sheet, and a page that goes on ends on a full line', async () => {
  const roll = dice(5)
  for (const volume of [VOLUMES[1], { pageFormat: 'trade', typeset: { orphans: true } }]) {
    const doc = novel(3, 9000)
    // Leaves three paragraphs between headings: the first goes in at 3, the next at 7, counted
    // with the headings already put in.
    for (let at = 3; at < doc.blocks.length; at += 4) doc.blocks.splice(at, 0, { form: 'h2', runs: [{ t: words(roll, 3) }] })
    await pour(doc, volume)
    const faults = await sheet.run(() => {
      const { lineTops } = window.t
      return [...document.querySelectorAll<HTMLElement>('.sheet')].flatMap((sheet, at, sheets) => {
        const body = sheet.querySelector('.sheet-body')!
        const [first, last] = [body.firstElementChild as HTMLElement, body.lastElementChild as HTMLElement]
        const next = sheets[at + 1]?.querySelector<HTMLElement>('.sheet-body > p')
        // Pieces of one paragraph carry the same block number, so equal numbers on both sides of
        // the break mean that it was cut there.
        const goesOn = next?.dataset.block === last.dataset.block
        const faults = []
        // An offset other than 0 marks a piece that began on an earlier sheet. A piece that is
        // alone on its sheet is let off, as there is no other line to keep it company.
        if (first.dataset.at !== '0' && first !== last && lineTops(first).length === 1) faults.push('begins with a lone line')
        if (goesOn && first !== last && lineTops(last).length === 1) faults.push('ends with a lone line')
        if (next && last.classList.contains('heading')) faults.push('ends with a heading')
        if (goesOn) {
          const range = document.createRange()
          range.selectNodeContents(last)
          // The last box belongs to the end of the last line. On a stretched line its right edge
          // meets that of the paragraph; 2 pixels are left for rounding.
          const gap = last.getBoundingClientRect().right - Math.max(...Array.from(range.getClientRects()).slice(-1).map(box => box.right))
          if (gap > 2) faults.push(`ends ${gap}px short of the measure`)
        }
        return faults.map(fault => `sheet ${at + 1} ${fault}`)
      })
    })
    assert.deepEqual(faults, [])
  }
})

test('an outline of headings fills its sheets, and a heading goes over with the first one below it', async () => {
  const heads = (...forms: string[]) => forms.map(form => ({ form, runs: [{ t: 'Der Regen' }] }) as Block)
  // 80 headings in groups of four, with h1 at blocks 0, 4, 8 and so on.
  const outline = chapter(...Array.from({ length: 20 }, () => heads('h1', 'h2', 'h3', 'h3')).flat())
  const { sheets, places } = await pour(outline)
  assert.ok(sheets < 8, `${sheets} sheets`)
  // A sheet that begins with block 1 or 2 of a group has left the heading above it behind. Block 3
  // may begin one, since the h3 before it is of the same rank.
  assert.deepEqual(places.filter(([[from]]) => from % 4 === 1 || from % 4 === 2), [], 'a heading stays behind')

  // The headings are long enough to take several lines, while the paragraph below each is one
  // short word.
  const long = chapter(...Array.from({ length: 60 }, () => [...heads('h2').map(head => ({ ...head, runs: [{ t: 'Was der Regen in jener Nacht am Fluss von den Wegen und Gärten übrig ließ' }] })), { runs: [{ t: 'Nichts.' }] }]).flat())
  // An offset above 0 would mean that a sheet begins inside a block, and of these blocks only the
  // headings have a place to part.
  assert.deepEqual((await pour(long)).places.filter(([[, at]]) => at), [], 'a heading parts')
})

test('what is taller than a sheet waits for a long note and loses no word', async () => {
  const roll = dice(4)
  // Two narrow columns and a threefold line height make 300 words taller than a sheet.
  const row: Block = { form: 'table', cols: 2, lineHeight: 3, runs: [{ t: `${words(roll, 300)}\u001FEnde` }] }
  const noted = { runs: [{ t: 'Davor' }, { t: '\uFFFC', o: 'n' }] }
  const word: Block = { lineHeight: 3, runs: [{ t: 'Eis'.repeat(900), s: 20 }] }
  // The note hangs on a paragraph above the row, on one above the word, and last on the first cell
  // of the row itself.
  for (const doc of [chapter(noted, row), chapter(noted, word), chapter({ ...row, runs: [...noted.runs, ...row.runs] })]) {
    // 2500 words run over several sheets, so the tall piece and the rest of the note compete for
    // the same room.
    doc.footnotes.push({ id: 'n', runs: [{ t: words(roll, 2500) }] })
    await pour(doc, { typeset: { lineHeight: 1.2 } })
    assert.deepEqual(await sheet.run(doc => window.t.faultsOn(doc), doc), [])
  }
})

test('nothing is cut off above the first line of a sheet', async () => {
  const initial = chapter(...said('Über dem Fluss lag Nebel, und niemand wusste, wann er sich heben würde.'))
  // Three things that reach high above their line: a large initial, a tight line in another
  // typeface, and a capital with a ring in a heading.
  const cases: [Doc, Volume][] = [[initial, { typeset: { dropCap: true } }], [initial, { typeset: { lineHeight: 1, bookFont: 'lato' } }], [chapter({ form: 'h1', runs: [{ t: 'Århus' }] }), { kind: 'binder' }]]
  for (const [doc, volume] of cases) {
    await pour(doc, volume)
    const clip = await sheet.run(() => {
      const { left, top } = document.querySelector('.sheet-body')!.getBoundingClientRect()
      // A strip from 20 pixels above the body to 20 below its upper edge, where letters that stick
      // out would be cut.
      return { x: left, y: top - 20, width: 300, height: 40, scale: 3 }
    })
    const drawn = async () => (await sheet.order('Page.captureScreenshot', { format: 'png', clip })).data as string
    const clipped = await drawn()
    // Takes the clipping away; if the two pictures are equal, nothing had been hidden by it.
    await sheet.run(() => { document.querySelector('.sheet-body')!.setAttribute('style', 'overflow: visible; clip-path: none') })
    assert.ok(clipped === await drawn(), JSON.stringify(volume))
  }
})

test('an initial wider than the lines does not leave them', async () => {
  // Wide margins and large type leave narrow lines, and the initial is to be five of them high.
  const typeset = { dropCap: true, dropLines: 5, bookSize: 24, lineHeight: 1, marginInner: 60, marginOuter: 60 }
  for (const [said, large] of [['Wer', false], ['„Wer', false], ['Im Wald', true]] as const) {
    const doc = chapter({ runs: [{ t: `${said} war dort?` }] })
    await pour(doc, { typeset })
    assert.deepEqual(await sheet.run(doc => window.t.faultsOn(doc), doc), [], said)
    // The computed value is 'normal' when no large initial is set.
    assert.equal(await sheet.run(() => getComputedStyle(document.querySelector('p')!, '::first-letter').getPropertyValue('initial-letter') !== 'normal'), large, said)
  }
})

test('a centred line stands in the middle, whoever centres it', async () => {
  // Once the block itself asks for it, once it says nothing and the typesetting of the volume
  // decides.
  for (const [align, volume] of [['center', {}], [undefined, { typeset: { align: 'center' } }]] as const) {
    await pour(chapter(...said('Davor.'), { align, runs: [{ t: 'Ende' }] }), volume)
    const off = await sheet.run(() => {
      const line = document.querySelector('p[data-block="1"]')!
      const range = document.createRange()
      range.selectNodeContents(line)
      const [text, box] = [range.getBoundingClientRect(), line.getBoundingClientRect()]
      // Half the difference of the sums is the distance between the two middles: a text from 104
      // to 204 in a box from 50 to 250 gives (308 - 300) / 2 = 4.
      return Math.round(Math.abs(text.left + text.right - box.left - box.right) / 2)
    })
    assert.equal(off, 0)
  }
})

test('the bar beside a quotation has no gaps, and the lines of a poem begin alike', async () => {
  const verse: Block = { runs: [{ t: 'Der Mond ist aufgegangen,\u2028die goldnen Sternlein prangen' }] }
  await pour(chapter(...said('Davor.'), { ...verse, form: 'quote' }, { ...verse, form: 'quote' }, ...said('Danach.'), verse))
  // The five paragraphs are the opening line, two quotations, a line of prose and the poem; the
  // first is skipped.
  const [gap, ...lefts] = await sheet.run(() => {
    const [, above, below, prose, verse] = Array.from(document.querySelectorAll('p'), line => {
      const range = document.createRange()
      range.selectNodeContents(line)
      // toJSON is needed because a DOMRect has its values as getters on the prototype, and
      // spreading it directly would copy none of them.
      return { ...line.getBoundingClientRect().toJSON(), lefts: Array.from(range.getClientRects()).filter(({ width }) => width).map(({ left }) => Math.round(left)) }
    })
    // Three numbers: the gap between the quotations, how much further in the prose begins than the
    // poem, and how far the second line of the poem is from its first.
    return [below.top - above.bottom, prose.lefts[0] - verse.lefts[0], verse.lefts[1] - verse.lefts[0]]
  })
  assert.ok(Math.abs(gap) < 0.1 && lefts[0] > 10 && lefts[1] === 0, `${gap} ${lefts}`)
})

test('a row of the typesetting that is said to move no line moves none', async () => {
  const doc = motley(5, 25)
  for (const kind of ['book', 'binder']) {
    // Outline heads and figures are switched on in every run, so that the rows which shape them
    // have something to act on. The places stand for all the line breaks that matter here.
    const ends = async (typeset: Volume['typeset']) => String((await pour(doc, { kind, pageFormat: 'a5', typeset: { outlineHeads: true, outlineFigures: true, ...typeset } })).places)
    const before = await ends({})
    for (const key of TYPESET_KEYS) {
      const row = TYPESET[key]
      // Rows marked as pouring may move lines, and rows that the kind does not know have nothing
      // to change.
      if (row.pours || row.own || row.group === 'sources' || !rowKnown(row, kind)) continue
      const now = typesetDefault(key, kind, 148)
      // Picks a value that differs from the default: another typeface, the highest number, the
      // opposite switch, or the first other item of a list.
      const other = row.faces ? 'courierprime' : row.kind === 'num' ? row.max! : row.kind === 'switch' ? !now : row.items!.find(item => item !== now)!
      assert.ok(await ends({ [key]: other }) === before, `${key} ${other}`)
    }
  }
})

test('notes that outlast the text have sheets of their own, one that begins there with its number', async () => {
  const roll = dice(9)
  // The second id holds a space and a percent sign, so it is found only where ids are matched
  // whole and not taken for several words or an escape.
  const doc = chapter({ runs: [{ t: 'Schnee' }, { t: '\uFFFC', o: 'long' }, { t: ' und Eis' }, { t: '\uFFFC', o: 'a b%' }, { t: '.' }] })
  doc.footnotes.push({ id: 'long', runs: [{ t: words(roll, 1500) }] }, { id: 'a b%', runs: [{ t: words(roll, 20) }] })
  const { sheets } = await pour(doc)
  assert.ok(sheets > 2)
  assert.deepEqual(await sheet.run(doc => window.t.faultsOn(doc), doc), [])
  const numbers = await sheet.run(() => [...document.querySelectorAll<HTMLElement>('.footline')].map(line => line.dataset.num ?? ''))
  // The long note has a piece on every sheet and shows its number only on the first; the short one
  // begins on the last sheet. Four sheets give '1', three empty ones and '2'.
  assert.deepEqual(numbers, ['1', ...Array(sheets - 1).fill(''), '2'])
})

test('a short note begins on the sheet of its mark, also behind a long one of the same line', async () => {
  const strays: number[] = []
  // Twelve heights for the line with the marks, so that the room left below it for notes shrinks
  // line by line.
  for (let above = 14; above < 26; above++) {
    const doc = chapter(...said(...Array(above).fill('Zeile.')), { runs: ['long', 'short'].flatMap(o => [{ t: 'Eins.' }, { t: '\uFFFC', o }]) }, ...said('Ende.'))
    doc.footnotes.push({ id: 'long', runs: [{ t: 'Vergleiche dazu die Akten, in denen der ganze Vorgang liegt. '.repeat(4) }] }, { id: 'short', runs: [{ t: 'Blatt 12.' }] })
    await pour(doc)
    // Looks for the note on the very sheet that holds its mark; a note that has moved on leaves
    // null, and the height is written down.
    if (!await sheet.run(() => document.querySelector('.footmark[data-foot=short]')!.closest('.sheet')!.querySelector('.footline[data-foot=short]'))) strays.push(above)
  }
  assert.deepEqual(strays, [])
})

test('the last line of a note does not stand alone overleaf where no line is to', async () => {
  // A long one takes another line along; one of three lines goes over whole, with the line of its mark.
  for (const [above, sentences, alone, kept] of [[37, 8, [8, 1], [7, 2]], [41, 2, [2, 1], [3]]] as const) {
    const doc = chapter(...said(...Array(above).fill('Zeile.')), { runs: [{ t: 'Eins.' }, { t: '\uFFFC', o: 'long' }] }, ...said('Ende.'))
    doc.footnotes.push({ id: 'long', runs: [{ t: 'Vergleiche dazu die Akten, in denen der ganze Vorgang liegt. '.repeat(sentences) }] })
    for (const [orphans, lines] of [[false, alone], [true, kept]] as const) {
      // Spreading false adds nothing, so only the note of two sentences gets its own footRoom.
      await pour(doc, { pageFormat: 'paperback', typeset: { orphans, ...sentences === 2 && { footRoom: 3 } } })
      assert.deepEqual(await sheet.run(() => Array.from(document.querySelectorAll<HTMLElement>('.footline'), line => window.t.lineTops(line).length)), lines)
      assert.deepEqual(await sheet.run(doc => window.t.faultsOn(doc), doc), [])
    }
  }
  // Nor on the chapter's first sheet, whose opening letter is the text's.
  const opening = chapter({ runs: [{ t: 'Eins.' }, { t: '\uFFFC', o: 'long' }, { t: ' Zeile.'.repeat(300) }] })
  opening.footnotes.push({ id: 'long', runs: [{ t: 'Vergleiche dazu die Akten. '.repeat(49) }] })
  await pour(opening, { pageFormat: 'paperback', typeset: { orphans: true, dropCap: true } })
  // 25 lines in all: without care for the last one, 24 and 1 would be left.
  assert.deepEqual(await sheet.run(() => Array.from(document.querySelectorAll<HTMLElement>('.footline'), line => window.t.lineTops(line).length)), [23, 2])
})

test('what a page may part at', async () => {
  // Breaks are offsets into the whole text, also when the search starts later. A run of spaces
  // gives one, at its first space; each soft break gives its own, so two in a row give 11 and 12.
  // Spaces that hold words together give none.
  const cases: [text: string, start: number, breaks: number[]][] = [
    ['ein Haus am See', 0, [3, 8, 11]],
    ['10\u00A0km und z.\u202FB. hier', 0, [5, 9, 15]],
    ['ein  Haus', 3, [3]],
    ['ein Haus\u2028am\u2028\u2028See', 0, [3, 8, 11, 12]],
  ]
  for (const [text, start, breaks] of cases) {
    assert.deepEqual(await sheet.run((text, start) => window.t.pour.wordBreaks(text, start), text, start), breaks, JSON.stringify(text))
  }
})

test('each typed space keeps its place, and a soft break its line', async () => {
  // In the drawn form _ is a space that does not break, / an element such as a line break, and | a
  // character without width.
  const cases: [text: string, drawn: string][] = [
    ['a b', 'a b'], ['a  b', 'a _b'], ['a    b', 'a _ _b'], ['  a', '_ a'], ['a ', 'a_'], ['a \u2028 b', 'a_/|_b'], ['\u2028', '/|'],
  ]
  for (const [text, drawn] of cases) {
    const found = await sheet.run(text => {
      const line = window.t.pour.drawLine({ runs: [{ t: text }] }, 1, 0, text.length, window.t.drawing)
      // Only the direct children are read: text is taken as it is, anything else becomes one
      // stroke.
      return Array.from(line.childNodes, node => node instanceof Text ? node.data : '/').join('').replaceAll('\u00A0', '_').replaceAll('\u200B', '|')
    }, text)
    assert.equal(found, drawn, JSON.stringify(text))
  }
  // The space at which the page broke is gone, each further one stays.
  assert.equal(await sheet.run(() => window.t.pour.drawLine({ runs: [{ t: 'a   b' }] }, 1, 1, 5, window.t.drawing).textContent), ' \u00A0 b')
  // So is the line that a soft break would begin there.
  assert.equal(await sheet.run(() => window.t.pour.drawLine({ runs: [{ t: 'a\u2028b\u2028' }, { t: 'c', b: true }] }, 1, 1, 5, window.t.drawing).innerHTML), '<span>\u200Bb<br>\u200B</span><span class="mark-b">c</span>')
})

test('the last line of a page is stretched where the text goes on, and no line that the author ended', async () => {
  const text = 'eins zwei\u2028drei vier fünf'
  // Offset 4 is a space and the text goes on. Offset 9 is the soft break and 24 the end, both
  // closed by the author. The piece from 0 to 14 stays plain although it ends at a space, because
  // a soft break lies inside it; from 9 to 14 the break is at the start and does no harm.
  const cases: [start: number, end: number, stretched: boolean][] = [[0, 4, true], [0, 9, false], [0, 14, false], [9, 14, true], [9, 24, false]]
  for (const [start, end, stretched] of cases) {
    const found = await sheet.run((t, start, end) => window.t.pour.drawLine({ runs: [{ t }] }, 1, start, end, window.t.drawing).classList.contains('onward'), text, start, end)
    assert.equal(found, stretched, `${start} to ${end}`)
  }
})

test('a table that is cut keeps its rows whole and closes a short last one', async () => {
  // Five cells in two columns, the fourth of them empty: they begin at 0, 2, 4, 6 and 7, and the
  // last row lacks one.
  const table: Block = { form: 'table', cols: 2, source: 'Vorrat', runs: [{ t: 'a\u001Fb\u001Fc\u001F\u001Fe' }] }
  const drawn = await sheet.run(table => [[0, 4], [4, 8]].map(([from, to]) =>
    Array.from(window.t.pour.drawLine(table, 1, from, to, window.t.drawing).children as HTMLCollectionOf<HTMLElement>, node =>
      node.classList.contains('cell') ? `${node.classList.contains('filler') ? 'filler' : node.textContent}@${node.dataset.at}` : node.dataset.hold ?? node.textContent)), table)
  // The first piece has the head and the source, the second the tail. The empty cell still holds a
  // character without width, and the filler takes offset 8, the end of the text.
  assert.deepEqual(drawn, [['head', 'a@0', 'b@2', 'Vorrat'], ['c@4', '\u200B@6', 'e@7', 'filler@8', 'tail']])
})

test('signs, ticks and outline numbers are laid once, on the piece that begins', async () => {
  const doc = chapter({ form: 'h1', runs: [{ t: 'Eis' }] }, { form: 'ol', runs: [{ t: 'eins' }] }, { form: 'todo', done: true, runs: [{ t: 'zwei' }] }, { form: 'ul', depth: 1, runs: [{ t: 'drei' }] })
  await pour(doc)
  const laid = await sheet.run(doc => {
    const body = document.querySelector<HTMLElement>('.sheet-body')!
    // Called again on a sheet that has already been poured, so a sign or tick that is added and
    // not replaced would show up twice.
    window.t.pour.layMarks(body, doc, window.t.drawing)
    return Array.from(body.children as HTMLCollectionOf<HTMLElement>, line => [line.dataset.mark ?? '', line.querySelectorAll('.tick[aria-checked="true"]').length])
  }, doc)
  // The item to be done has a tick and no sign, and the list item one step in has the hollow dot.
  assert.deepEqual(laid, [['1.1', 0], ['1.', 0], ['', 1], ['◦', 0]])
})

test('a typeface whose file is gone keeps no chapter off the paper', async () => {
  const doc = chapter(...said('Davor'))
  await pour(doc)
  await sheet.run(async doc => {
    // The face must be used by the body, as it is just below, or loading would have no reason to
    // ask for it. There is nothing to assert: the test fails if loadFaces throws.
    document.fonts.add(new FontFace('Birke', 'url("/gone.ttf")'))
    const body = document.querySelector<HTMLElement>('.sheet-body')!
    body.style.fontFamily = 'Birke, serif'
    await window.t.pour.loadFaces([doc], body, '')
  }, doc)
})

test('no typeface has still to come when a sheet is measured, for its head, its first letter or a note', async () => {
  const doc = { ...chapter({ runs: [{ t: 'Anfang' }, { t: '\uFFFC', o: 'n' }] }), footnotes: [{ id: 'n', runs: [{ t: 'Škvorecký' }, { t: ', Prag', f: 'opensans' }] }] }
  const coming = await sheet.run(async doc => {
    const { lay, pour } = window.t
    // Head, initial and a run in the note each have a typeface of their own, none of them that of
    // the text.
    const typeset = { headFont: 'lora', dropCap: true, dropFont: 'courierprime' }
    const { stack, body, drawing } = await lay(doc, { typeset }, { title: 'Der Morgen' })
    pour.fillFrom(body, doc, [0, 0], drawing)
    // Reading the height forces a layout, which starts the loading of any face still needed. A
    // height of 0 would come back as 0 and fail the comparison too.
    return stack.offsetHeight && [...document.fonts].filter(({ status }) => status === 'loading').map(({ family }) => family)
  }, doc)
  assert.deepEqual(coming, [])
})

test('English words are known to be broken at the first look, as German ones are', async () => {
  const looks = await sheet.run(async doc => {
    const { lay, pour } = window.t
    const { stack, body } = await lay(doc, {}, { title: '' })
    let count = 0
    const seen = new MutationObserver(changes => { count += changes.length })
    seen.observe(document.body, { subtree: true, attributeFilter: ['lang'] })
    // This is the first of the two changes counted; the other is left for loadFaces, and looking
    // again and again would add more.
    stack.lang = 'en-US'
    await pour.loadFaces([doc], body, '')
    seen.disconnect()
    return count
  }, chapter(...said('It snowed.')))
  assert.equal(looks, 2, 'the stack and one probe')
})

test('a picture is measured in its own proportion before any sheet is filled', async () => {
  // One blue dot, twice as wide as high once it is stretched by its header.
  const png = Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAIAAAABCAIAAAB7QOjdAAAADUlEQVR4nGNgYPj/HwADAgH/eL9GtQAAAABJRU5ErkJggg==', 'base64')
  mkdirSync(join(HOME, '~file/volume/images'), { recursive: true })
  // The file has to lie there before the pour, since the block below gives no ratio and only the
  // picture can tell it.
  writeFileSync(join(HOME, '~file/volume/images/00000000000000aa.png'), png)
  await pour(chapter(...said('Davor'), { image: '00000000000000aa.png', width: 50, runs: [{ t: '' }] }, ...said('Danach')))
  const [wide, high, measure] = await sheet.run(() => {
    const box = document.querySelector('.pict')!.getBoundingClientRect()
    return [box.width, box.height, document.querySelector('.sheet-body')!.clientWidth]
  })
  // Width 50 is half the measure, and the picture is half as high as wide: on 400 pixels it is 200
  // by 100.
  assert.ok(Math.abs(wide - measure / 2) < 1 && Math.abs(high - wide / 2) < 1, `${wide} by ${high} on ${measure}`)
})

test('every value that the typesetting allows leaves every word on some sheet', async () => {
  for (let seed = 1; seed <= 30; seed++) {
    const roll = dice(seed)
    // The volume and then the title come from the same dice, so the seed in the message is enough
    // to make the case again. The chapter has dice of its own.
    const volume = anyVolume(roll)
    const doc = motley(seed, 4)
    const title = words(roll, 1 + roll(30))
    // Pours and checks in one go, and calls pourWhole directly because the helper above takes no
    // title.
    const faults = await sheet.run(async (doc, volume, title) => {
      await window.t.pourWhole(doc, volume, { title })
      return window.t.faultsOn(doc)
    }, doc, volume, title)
    assert.deepEqual(faults, [], `chapter ${seed} on ${JSON.stringify(volume)}`)
  }
})
