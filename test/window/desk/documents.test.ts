/*
 * Runs exports and imports in a window whose counterpart is played by the tests: `answers` holds
 * the reply to each request, `told` records the requests, and `hear` sends events the other way.
 * An export or import asks through `dialog.open` for a plan, then calls `export.run` or
 * `import.run`, and the tests act inside those replies to catch the window in the middle of its
 * work. All tests share one window and run in order. Answers stay in place from one test to the
 * next, and most imports are undone so that volume A keeps its three chapters.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Sheet } from '../../kit/sheet'
import { openWindow } from './page'

let sheet: Sheet
before(async () => {
  sheet = await openWindow()
  await sheet.run(async () => {
    const { lay, chapterOf, working, open, chapters } = window as any
    // The chapters get the ids `A-0` to `A-2` and the titles `A 1` to `A 3`, which the tests below
    // rely on.
    lay('A', [chapterOf('One.'), chapterOf('Two.'), chapterOf('Three.')])
    await working.rooms.shelf.reloadBooks()
    await open('A')
    await chapters.showing
  })
})
after(() => sheet.close())

/**
 * Writes the tree as one line: a section has its contents in brackets and a role follows its title
 * after a colon, as in `A 1 New(Prolog – Der Anfang:prologue Untitled) A 2`.
 */
const titles = () => sheet.run(() => {
  const named = (nodes: any[]): string => nodes.map(node => node.items ? `${node.title}(${named(node.items)})` : node.role ? `${node.title}:${node.role}` : node.title).join(' ')
  return named((window as any).tree.chapterTree)
})
/**
 * The labels of the buttons run straight on from the message, as in `Snow.pdf: 51 pagesShow in
 * folder`. A hidden strip gives null.
 */
const strip = () => sheet.run(() => document.querySelector('.strip:not([hidden])')?.textContent ?? null)

test('an export says how far it is, until its author puts that away or gives it up', async () => {
  const told = await sheet.run(async () => {
    const { answers, documents, hear, told } = window as any
    const said: string[] = []
    const cancel = () => document.querySelector<HTMLElement>('.strip .stripbtn')!.click()
    // Reports a page and notes at once what the strip says. A total of 0 means the length is not
    // known yet, and the strip then shows no numbers.
    const page = (at: number, all: number, round: number) => {
      hear('export.onPage', at, all, round)
      const strip = document.querySelector<HTMLElement>('.strip')!
      said.push(strip.hidden ? '' : strip.textContent!)
    }
    let second: Promise<void>
    Object.assign(answers, {
      'dialog.open': () => ({ scope: 'book' }),
      // The first is still being written as the author begins another, and gives that one up.
      'export.run': async (_dir: string, _plan: object, round: number) => {
        // `round` tells the exports apart. The test counts on 1 for the first, so no export may
        // run in this window before it.
        page(0, 0, round)
        page(10, 1200, round)
        // The second export runs from start to end inside the first. Once it has been given up,
        // the strip must follow the first again, hence `running(20)` after the empty entry.
        if (round === 1) {
          second = documents.exportBook()
          await second
          page(20, 1200, round)
        }
        cancel()
        // A page that arrives after the cancelling must not bring the strip back.
        page(30, 1200, round)
        return { cancelled: true }
      },
    })
    await documents.exportBook()
    // The stops come as 2, then 1: each click must reach the export that the strip was showing.
    return [...said, told.filter(([kind]: [string]) => kind === 'export.stop').map(([, round]: number[]) => round)]
  })
  const running = (page: number) => `Page ${page} of 1,200Cancel`
  assert.deepEqual(told, ['Exporting …Cancel', running(10), 'Exporting …Cancel', running(10), '', running(20), '', [2, 1]])
})

test('who closes the window during an export is asked first', async () => {
  const told = await sheet.run(async () => {
    const { answers, documents, hear, told } = window as any
    const strip = document.querySelector<HTMLElement>('.strip')!
    // Looks every 5 ms and sets no limit of its own, so a message that is never sent would leave
    // the test waiting.
    const waited = async (kind: string) => { while (!told.some(([one]: [string]) => one === kind)) await new Promise(done => setTimeout(done, 5)) }
    const close = async () => {
      // Without this the answer to an earlier attempt would be found at once.
      told.length = 0
      hear('window.onFlush', 'close')
      await waited('window.flushed')
      return told.find(([kind]: [string]) => kind === 'window.flushed')[1]
    }
    const press = (at: number) => strip.querySelectorAll<HTMLElement>('.stripbtn')[at].click()
    const seen: unknown[] = []
    Object.assign(answers, {
      'dialog.open': () => ({ scope: 'book' }),
      'export.run': async (_dir: string, _plan: object, round: number) => {
        hear('export.onPage', 3, 9, round)
        // Arguments are evaluated from left to right, so the strip is read after the window has
        // answered. The same order matters in the pushes below.
        seen.push(await close(), strip.textContent)
        // The first button keeps the window open and brings the progress back. The next attempt to
        // close must ask again.
        press(0)
        seen.push(strip.textContent, await close())
        press(1)
        // The second button sends two messages, one to stop the export and one to close the
        // window. `told` was last emptied by the `close` before it, so nothing older is counted.
        // From here on the window no longer holds the closing up.
        seen.push(told.flatMap(([kind, what]: [string, unknown]) => ['export.stop', 'window.control'].includes(kind) ? [what] : []).length, await close())
        return { cancelled: true }
      },
    })
    await documents.exportBook()
    return [...seen, strip.hidden, await close()]
  })
  const question = 'The export is still running. If the window closes now, no file is made. Close it anyway?Keep openClose anyway'
  assert.deepEqual(told, [false, question, 'Page 3 of 9Cancel', false, 2, true, true, true])
})

test('documents come in where the author said, as one step, and the first of them is shown', async () => {
  // Plays one whole import with the given documents and plan, and answers with the fields sent to
  // `books.set`, which is an empty list if the plan carries no settings.
  const bring = (made: object[], plan: object) => sheet.run(async (made, plan) => {
    const { answers, documents, volumes, chapterOf, chapters, told } = window as any
    told.length = 0
    Object.assign(answers, {
      'import.formats': () => [{ ext: 'docx' }], pickWord: () => ['/x/a.docx'], 'import.read': () => ({ files: [{}], folder: 'x' }), 'dialog.open': () => plan,
      'import.run': (dir: string) => { for (const { id } of made as any[]) volumes.get(dir).files.set(id, { doc: chapterOf(`Text of ${id}.`), mtime: 1 }); return { made } },
      'books.set': () => ({ written: {}, back: {} }),
    })
    await documents.pickAndImport()
    await chapters.showing
    return told.filter(([kind]: [string]) => kind === 'books.set').map(([, , fields]: unknown[]) => fields)
  }, made, plan)
  const one = (id: string, title: string) => ({ id, title, words: 3 })
  // `where: 'behind'` goes by the chosen chapter, so the new section lands between `A 1` and `A
  // 2`.
  await sheet.run(() => { const { chapters, rooms } = window as any; chapters.chooseOnly('A-0'); rooms.tree.markChosen() })
  assert.deepEqual(await bring([one('i1', 'Prolog – Der Anfang'), one('i2', '')], { where: 'behind', section: 'New', settings: null }), [])
  // The title that begins with `Prolog` brings the role of a prologue, and an empty title is shown
  // as `Untitled`.
  assert.equal(await titles(), 'A 1 New(Prolog – Der Anfang:prologue Untitled) A 2 A 3')
  assert.equal(await strip(), '2 documents imported')
  assert.equal(await sheet.run(() => document.querySelector('.stack .sheet-body')!.textContent), 'Text of i1.')

  const settings = { title: 'Snowfall', language: 'en-US', lineHeight: 1.5, head: { headSize: 19 } }
  const section = await sheet.run(() => (window as any).tree.chapterTree[1].id)
  // The settings are sorted into the fields of a book: `language` becomes a list and `lineHeight`
  // goes under `typeset`. The size of the heads is not among what is sent.
  assert.deepEqual(await bring([one('i3', 'Three')], { where: `in:${section}`, section: null, settings }), [{ title: 'Snowfall', languages: ['en-US'], typeset: { lineHeight: 1.5 } }])
  assert.equal(await titles(), 'A 1 New(Prolog – Der Anfang:prologue Untitled Three) A 2 A 3')
  // Takes back the second import with its one chapter; the next undo takes the first one, section
  // and all.
  await sheet.run(() => { (window as any).rooms.tree.doUndo() })
  await sheet.run(() => { (window as any).rooms.tree.doUndo() })
  assert.equal(await titles(), 'A 1 A 2 A 3')
})

test('an import into an empty volume is taken back and redone by its keys, with no row left to hold them', async () => {
  const key = (name: string) => sheet.press(name, undefined, 2)
  await sheet.run(async () => {
    const { lay, working, answers, volumes, chapterOf, documents, chapters } = window as any
    lay('New', [])
    await working.rooms.shelf.reloadBooks()
    await working.rooms.shelf.openBook(working.rooms.shelf.books().find((book: any) => book.title === 'New'), true)
    answers['dialog.open'] = () => ({ where: 'end', section: null, settings: null })
    answers['import.run'] = (dir: string) => {
      volumes.get(dir).files.set('only', { doc: chapterOf('Text.'), mtime: 1 })
      return { made: [{ id: 'only', title: 'Only', words: 1 }] }
    }
    await documents.pickAndImport()
    await chapters.showing
    // The keys are meant for the tree, so its one row takes the focus. The undo removes that row,
    // and the redo must be heard all the same.
    document.querySelector<HTMLElement>('.tnode')!.focus()
  })
  await key('z')
  assert.deepEqual([await titles(), await strip()], ['', 'Undone: imported'])
  await key('y')
  assert.deepEqual([await titles(), await strip()], ['Only', 'Redone: imported'])
  // The tests that follow work in volume A again.
  await sheet.run(() => (window as any).open('A'))
})

test('a window that is closed while documents come in goes once they stand in their order', async () => {
  const seen = await sheet.run(async () => {
    const { answers, documents, hear, told, volumes, chapterOf, tree, rooms } = window as any
    const heard = async (kind: string) => {
      let found: unknown[] | undefined
      while (!(found = told.find(([one]: [string]) => one === kind))) await new Promise(done => setTimeout(done, 5))
      return found[1]
    }
    // Requests of earlier tests would otherwise be taken for those awaited here.
    told.length = 0
    const seen: unknown[] = []
    answers['dialog.open'] = () => ({ where: 'end', section: null, settings: null })
    answers['import.run'] = async (dir: string) => {
      volumes.get(dir).files.set('late', { doc: chapterOf('Text.'), mtime: 1 })
      hear('window.onFlush', 'close')
      // At this point the window has answered `false` and has not asked to be closed. It may do
      // that only after `import.run` has returned and the new chapter stands in the tree.
      seen.push(await heard('window.flushed'), told.some(([kind]: [string]) => kind === 'window.control'))
      return { made: [{ id: 'late', title: 'Late', words: 1 }] }
    }
    await documents.pickAndImport()
    seen.push(await heard('window.control'), tree.chapterTree.at(-1).title)
    rooms.tree.doUndo()
    return seen
  })
  assert.deepEqual(seen, [false, false, 'close', 'Late'])
})

test('an import that takes its time says so, and can be given up', async () => {
  const seen = await sheet.run(async () => {
    const { answers, documents, told } = window as any
    told.length = 0
    const strip = document.querySelector<HTMLElement>('.strip')!
    answers['import.read'] = async () => {
      // The strip appears only when reading takes a while, so the reply is held back until it
      // does. Its button then gives the import up.
      while (!strip.textContent!.startsWith('Importing')) await new Promise(done => setTimeout(done, 20))
      strip.querySelector<HTMLElement>('.stripbtn')!.click()
      return { error: { code: 'stopped' }, file: 'a.docx' }
    }
    await documents.pickAndImport()
    // Puts the quick answer back, which the imports further down depend on.
    answers['import.read'] = () => ({ files: [{}], folder: 'x' })
    // No `dialog.open` may be among them: an import given up while reading must not go on to ask
    // where the documents belong.
    return [strip.hidden, told.flatMap(([kind]: [string]) => ['import.stop', 'dialog.open'].includes(kind) ? kind : [])]
  })
  assert.deepEqual(seen, [true, ['import.stop']])
})

test('who writes while documents come in writes on in the same place', async () => {
  const seen = await sheet.run(async () => {
    const { answers, documents, volumes, chapterOf, chapters, desk, rooms, tree, click } = window as any
    await click('A-1')
    await chapters.showing
    // Goes to whatever has the focus. If the import took it away from the text, the letter would
    // not arrive there.
    const type = (data: string) => document.activeElement!.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertText', data, bubbles: true, cancelable: true }))
    const bring = async (id: string, writes: boolean) => {
      answers['dialog.open'] = () => ({ where: 'end', section: null, settings: null })
      answers['import.run'] = (dir: string) => {
        volumes.get(dir).files.set(id, { doc: chapterOf('Text.'), mtime: 1 })
        desk.view.stack.focus()
        // Behind `Two` and in front of the full stop. With `a` typed during the import and `b`
        // after it, the text must read `Twoab.`.
        rooms.writing.setCursor([0, 3])
        if (writes) type('a')
        return { made: [{ id, title: id, words: 1 }] }
      }
      await documents.pickAndImport()
      if (writes) type('b')
      await chapters.showing
    }
    await bring('beside', true)
    const first = [desk.view.openDoc.blocks[0].runs[0].t, tree.chapterTree.at(-1).title]
    // Focus and caret are the same, but nothing is typed. Now the new chapter is shown and its row
    // takes the focus, so it is the writing that keeps the old one open, not the caret.
    await bring('after', false)
    const now = [desk.view.openDoc.blocks[0].runs[0].t, (document.activeElement as HTMLElement).dataset.id ?? document.activeElement!.textContent]
    rooms.tree.doUndo()
    rooms.tree.doUndo()
    return [...first, ...now]
  })
  assert.deepEqual(seen.slice(0, 3), ['Twoab.', 'beside', 'Text.'])
  assert.match(seen[3], /after/)
})

test('an import that ends when its author has gone to another volume, or come back, keeps its titles', async () => {
  const seen = await sheet.run(async () => {
    const { lay, chapterOf, working, open, chapters, answers, documents, volumes, tree } = window as any
    for (const title of ['B', 'C']) lay(title, [chapterOf('Other.')])
    await working.rooms.shelf.reloadBooks()
    await open('C')
    // Opens the given volumes one after another while the import is running. The documents still
    // go to `dir`, the volume it was started in.
    const away = async (id: string, ...titles: string[]) => {
      answers['dialog.open'] = () => ({ where: 'end', section: null, settings: null })
      answers['import.run'] = async (dir: string) => {
        volumes.get(dir).files.set(id, { doc: chapterOf('Text.'), mtime: 1 })
        for (const title of titles) await open(title)
        return { made: [{ id, title: id, words: 1 }] }
      }
      await documents.pickAndImport()
      await chapters.showing
    }
    const named = (order: any[]) => order.map(({ title }) => title).join()
    await away('left', 'B')
    // B is on show and must not have gained a row, though the strip tells of the import.
    const left = [named(tree.chapterTree), document.querySelector('.strip')!.textContent]
    await open('C')
    await away('back', 'B', 'C')
    // Holds the titles of both imports: `left` ended while B was open and `back` after C had been
    // opened again.
    left.push(named(tree.chapterTree))
    await open('A')
    return left
  })
  assert.deepEqual(seen, ['B 1', 'One document imported', 'C 1,left,back'])
})

test('what goes out is what was typed and chosen, and its end is told', async () => {
  const write = (plan: object, result: object) => sheet.run(async (plan, result) => {
    const { answers, documents, told } = window as any
    told.length = 0
    // The dialog for the export answers with the plan, and a notice answers with null, as if it
    // had just been put away.
    Object.assign(answers, { 'export.formats': () => [{ id: 'pdf', icon: 'x' }], 'dialog.open': ({ kind }: { kind: string }) => kind === 'export' ? plan : null, 'export.run': () => result })
    await documents.exportBook()
    const [sent] = told.filter(([kind]: [string]) => kind === 'export.run')
    const notices = told.filter(([kind, spec]: [string, any]) => kind === 'dialog.open' && spec.kind === 'notice').map(([, spec]: any[]) => spec.body)
    // The plan is the third entry of the recorded request. Its `chapters` are null for the whole
    // book and a list of ids for a choice.
    return { chapters: sent?.[2].chapters, notices }
  }, plan, result)
  await sheet.run(() => { const { chapters, rooms } = window as any; chapters.chooseOnly('A-1'); chapters.chooseAlso('A-2'); rooms.tree.markChosen() })
  // Each row gives the plan, the reply to it, the chapters sent, the text of the strip and the
  // notices. A full disk has a notice of its own, picked by `why`. Missing pictures or the like
  // bring a notice beside the strip, since the file was made.
  for (const [plan, result, chapters, said, notices] of [
    [{ scope: 'selection' }, { file: '/x/Snow.pdf', sheets: 51 }, ['A-1', 'A-2'], 'Snow.pdf: 51 pagesShow in folder', []],
    [{ scope: 'book' }, { file: '/x/Snow.docx', missing: 2 }, null, 'Snow.docx exportedShow in folder', ['notice.export.gapsMany']],
    [{ scope: 'book', picked: [] }, { error: { code: 'empty' } }, [], 'No document ticked, nothing went out.', []],
    [{ scope: 'book' }, { error: { code: 'unreadable', title: 'One' } }, null, null, ['notice.export.unread']],
    [{ scope: 'book' }, { error: { code: 'write', message: 'ENOSPC', why: 'full' } }, null, null, ['notice.export.full']],
    [{ scope: 'book' }, { error: { code: 'build' } }, null, null, ['notice.export.ended']],
    [{ scope: 'book' }, { error: { code: 'unknown' } }, null, null, ['notice.export.lost']],
    [{ scope: 'book' }, { cancelled: true }, null, null, []],
  ] as const) {
    assert.deepEqual(await write(plan, result), { chapters, notices })
    // Null means the strip is not looked at for that row.
    if (said) assert.equal(await strip(), said)
  }
  // What was said before stands on: an export given up over the save dialog had said nothing.
  assert.equal(await strip(), 'No document ticked, nothing went out.')
  // The dialog counts what was typed a moment ago.
  const words = await sheet.run(async () => {
    const { answers, desk, insert, chapters, documents, told } = window as any
    // Answers with the number of words handed to the dialog. The dialog replies with null here, so
    // nothing is exported.
    const said = async () => {
      told.length = 0
      await documents.exportBook()
      return told.find(([kind, spec]: [string, any]) => kind === 'dialog.open' && spec.kind === 'export')[1].words
    }
    answers['dialog.open'] = () => null
    const before = await said()
    // Two words, put in without saving. Comparing two counts keeps the test free of what earlier
    // tests wrote into the chapter.
    insert(desk.view.openDoc, [0, 0], 'It was ')
    chapters.markDirty()
    const after = await said()
    // The next part needs a plan again, or the export would end at the dialog and prove nothing
    // about saving.
    answers['dialog.open'] = ({ kind }: { kind: string }) => kind === 'export' ? { scope: 'book' } : null
    return after - before
  })
  assert.equal(words, 2)
  // Text that stands in no file would be missing from what goes out.
  const sent = await sheet.run(async () => {
    const { disk, desk, insert, chapters, documents, told } = window as any
    // Every write is refused, so the words added below cannot reach their file. The export must
    // then stop before `export.run`.
    disk.refuses = () => true
    insert(desk.view.openDoc, [0, 0], 'New ')
    chapters.markDirty()
    told.length = 0
    await documents.exportBook()
    disk.refuses = () => false
    return told.some(([kind]: [string]) => kind === 'export.run')
  })
  assert.equal(sent, false)
  assert.match((await strip())!, /could not be saved/)
  // Once it is written nobody goes on reading that it is not.
  await sheet.run(() => (window as any).chapters.saveChapter())
  assert.equal(await strip(), null)
})
