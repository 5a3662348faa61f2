/*
 * Writes at random in a long text of mixed paragraphs and compares the sheets as they stand with
 * the same document poured anew. Each round sets the caret, presses five keys, takes down the
 * looks of all sheets, calls `paginate` and takes them down again. Text, typesetting and keys
 * follow from the seed, which the failure message names with the last entries of the log.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { ANCHOR, CELL, SOFT, type Block, type Footnote } from '../../../src/common/editor'
import { dice, openDesk } from './writing/page'

const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '
/**
 * What stands twice comes up twice as often.
 */
const KEYS = ['Enter', 'Enter', 'Backspace', 'Backspace', '12*Backspace', 'Delete', 'Ctrl+Backspace', 'Shift+Enter', '2*Shift+ArrowDown Delete', 'Ctrl+z', 'Ctrl+y', '«y»', `«${SENTENCE}»`]
const TYPESETS = [{}, { orphans: true }, { dropCap: true, align: 'left' }, { orphans: true, hyphens: 'always', paragraphs: 'space' }, { outlineHeads: true, outlineFigures: true, bookSize: 13 }]

test('a sheet that kept its lines through what was written looks to the letter like one that was poured anew', { timeout: 300_000 }, async () => {
  const desk = await openDesk('footnotes')
  try {
    const seed = Number(process.env.SEED) || Date.now() % 100_000
    const roll = dice(seed)
    const footnotes: Footnote[] = []
    const blocks = Array.from({ length: 50 }, (_, at): Block => {
      // One to `most` sentences, never none.
      const words = (most: number) => SENTENCE.repeat(1 + roll(most))
      // Six forms for twenty rolls, so fourteen in twenty leave `form` undefined. The lines below
      // are tried in order, and a table, picture, rule or soft break wins over a form already
      // rolled.
      const [said, form] = [{ t: `${at} ${words(6)}` }, (['h1', 'h2', 'ul', 'ol', 'todo', 'quote'] as const)[roll(20)]]
      // Four cells in two columns make two rows, the last cell empty.
      if (!roll(20)) return { runs: [{ t: [words(1), 'snow', words(2), ''].join(CELL) }], form: 'table', cols: 2 }
      if (!roll(25)) return { runs: [{ t: '' }], image: '0123456789abcdef.png', ratio: '3:1', width: 30 + roll(70) }
      if (!roll(25)) return { runs: [{ t: '' }], rule: true }
      if (!roll(10)) return { runs: [{ t: words(1) + SOFT + words(2) }] }
      if (form) return { runs: form.startsWith('h') ? [{ t: `Heading ${at}` }] : [said], form }
      // One in three of these mixes in italics and a larger word, so that lines of unequal height
      // occur.
      if (roll(3)) return { runs: [said, ...roll(3) ? [] : [{ t: words(1), i: true as const }, { t: 'tall ', s: 18 }, { t: words(1) }]] }
      // One note in five may run to twelve sentences, the others to two.
      footnotes.push({ id: `n${at}`, runs: [{ t: words(roll(5) ? 2 : 12) }] })
      return { runs: [said, { t: ANCHOR, o: `n${at}` }, { t: ` ${words(2)}` }] }
    })
    // The text thus ends in a plain paragraph, whatever was rolled before it.
    blocks.push({ runs: [{ t: 'End' }] })
    const typeset = TYPESETS[seed % TYPESETS.length]
    await desk.run(async (doc, typeset) => {
      const { show, working, sheets } = window as any
      await show(doc)
      working.state.book.typeset = typeset
      sheets.layAnew()
    }, { blocks, footnotes }, typeset)
    const looks = () => desk.run(async () => {
      const { desk, sheets } = window as any
      while (!sheets.settled()) await new Promise(done => setTimeout(done, 20))
      /** All that a node shows, whatever came first. A picture is fetched, and a sheet out of sight passed over, when there is time. */
      const look = (node: Node): string => {
        if (!(node instanceof Element)) return node.textContent!
        // Attributes and classes are sorted because their order depends on what was set first,
        // which differs between a kept sheet and a new one without showing.
        const marks = [...node.attributes].filter(({ name, value }) => value && name !== 'contenteditable' && name !== 'src')
          .map(({ name, value }) => `${name}=${name === 'class' ? value.split(' ').filter(one => one !== 'far').sort().join('.') : value}`)
        return `<${[node.localName, ...marks.sort()].join(' ')}>${[...node.childNodes].map(look).join('')}`
      }
      return [...desk.view.stack.children].map(look)
    })
    const log: string[] = []
    for (let round = 0; round < (Number(process.env.ROUNDS) || 8); round++) {
      const place = await desk.run((one, other) => {
        const { desk, writing } = window as any
        const block = one % desk.view.openDoc.blocks.length
        const length = desk.view.openDoc.blocks[block].runs.reduce((sum: number, run: any) => sum + run.t.length, 0)
        // The remainder by 3 picks the start, the end or any place. With 83 letters, 301 gives the
        // end, and 200 gives 200 % 84 = 32.
        const place = [block, [0, length, other % (length + 1)][other % 3]]
        writing.setCursor(place)
        return place
      }, roll(1000), roll(1000))
      log.push(`at ${place}`)
      for (let stroke = 0; stroke < 5; stroke++) {
        log.push(KEYS[roll(KEYS.length)])
        await desk.keys(log.at(-1)!)
      }
      // Taken before `paginate`, which replaces the sheets that are being judged.
      const kept = await looks()
      await desk.run(() => { const { desk, sheets } = window as any; return sheets.paginate(desk.view.openDoc) })
      const anew = await looks()
      const at = anew.findIndex((sheet, index) => sheet !== kept[index])
      // The search runs over the new sheets, so surplus old ones at the end show up in the length
      // alone.
      if (at >= 0 || anew.length !== kept.length) {
        let from = 0
        // Where `at` is -1 both sides read undefined and agree for good; the bound ends the loop.
        while (anew[at]?.[from] === kept[at]?.[from] && from < 1e6) from++
        assert.fail(`seed ${seed}, sheet ${at} of ${anew.length} (${kept.length}), after ${log.slice(-6).join(', ')}\n…${kept[at]?.slice(Math.max(0, from - 200), from + 200)}\ninstead of\n…${anew[at]?.slice(Math.max(0, from - 200), from + 200)}`)
      }
    }
  } finally {
    await desk.close()
  }
})
