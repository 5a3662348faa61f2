/*
 * Runs add-on scripts beside the text in the real window and checks what they draw, ask, listen to
 * and leave behind. Each test starts its own program with one add-on, whose script is the string
 * above it or in its set-up. Results are read from the page or from the add-on's log, nearly
 * always by waiting, since script, window and log do not move in step. The tests also tell apart a
 * script that is switched off for an error from one that merely loses an entry.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { newFolder } from '../../../kit/folders'
import { until } from '../../../kit/hands'
import { openTree } from '../../../window/desk/tree/volume'
import { layAddon, openDesk } from '../host/add'

/**
 * The click handler names ask before the constant is set, which works because it is read only when
 * a click comes. The drawn element has the role of a heading so that the PDF test below can see
 * that it stays out of the outline. The last line speaks only on a page without a strip, which is
 * how the script finds itself on paper.
 */
const EDITOR = `
host.elements.define('formula', {
  stand: 'inline', data: { tex: '?' },
  draw: (box, { tex }) => { const sum = document.createElement('b'); sum.role = 'heading'; sum.textContent = 'Σ' + tex; box.append(sum) },
  text: ({ tex }) => 'formula ' + tex,
  click: element => host.notify({ text: 'Clicked ' + element.data.tex, action: { label: 'Ask', run: ask } }),
})
const ask = async () => { const said = await host.ask({ value: 'a', label: 'Formula', preview: (value, box) => { box.textContent = '= ' + value } }); console.warn('answered', said) }
host.keys.add({ id: 'ask', key: 'Ctrl+Alt+F9', label: 'Ask', run: ask })
host.register('unasked', ask)
if (!document.querySelector('#strip')) host.notify({ text: 'On paper', action: { label: 'Look', run() {} } })
`

test('a script beside the text draws its elements there, is told of clicks and asks at the caret', { timeout: 120_000 }, async t => {
  const data = newFolder('worlds')
  // Laid before the program starts, so it is there from the first moment. The worker script
  // supplies the Markdown form of the element.
  layAddon(data, 'maps.tex', { 'addon.json': { needs: ['writing:read'], worker: true }, 'editor.js': EDITOR, 'worker.js': "addon.writing.exports.element('formula', { markdown: ({ tex }) => '$' + tex + '$' })" })
  const { program, page, dir } = await openTree(t, ['One', ['Two', 'So']], { data })
  const call = (family: string, member: string, ...args: unknown[]) => page.run((family, member, args) => (window as any).api[family][member](...args), family, member, args) as Promise<any>
  // Pictures are taken only when the environment names a folder for them.
  const picture = async (name: string) => { if (process.env.CALVENOR_PICTURES) await program.picture(join(process.env.CALVENOR_PICTURES, `${name}.png`)) }
  // Joined, the list equals the id only if this one script is running.
  await page.waitFor(() => (window as any).api.editor.running().join() === 'maps.tex')
  const { tree } = await call('manuscript', 'read', dir)
  // The time read with the chapter is handed back when it is written.
  const { doc, mtime } = await call('manuscript', 'chapter', dir, tree[1].id)
  // The element's place in the text is a run holding the object replacement character. Its
  // attribute is named after the kind and carries the id "f", which has to match the entry in the
  // elements below.
  doc.blocks = [{ runs: [{ t: 'So ' }, { t: '\uFFFC', 'maps.tex/formula': 'f' }, { t: ' holds.' }] }]
  doc.elements = [{ id: 'f', kind: 'maps.tex/formula', data: { tex: 'x' }, alt: 'a sum' }]
  await call('manuscript', 'writeChapter', dir, tree[1].id, doc, mtime)
  // The last row of the tree is the chapter just written, so opening it loads the new element.
  await page.run(() => [...document.querySelectorAll<HTMLElement>('.tnode')].at(-1)!.click())
  // The drawing sits in a shadow root, which a plain selector does not reach into. Σ and the data
  // x give Σx.
  await page.waitFor(() => document.querySelector('[data-element]')?.shadowRoot!.querySelector('b')?.textContent === 'Σx')

  await page.click('[data-element]')
  // The line begins with the add-on's label, and the x shows that the handler got the element's
  // own data.
  await page.waitFor(() => document.querySelector('.strip:not([hidden]) .stripsaid')?.textContent === 'Atlas: Clicked x')
  await page.click('.stripbtn')
  // The question starts with the value "a", so the preview has to read "= a" before anything is
  // typed.
  await page.waitFor(() => document.querySelector('.floating .fl-preview > *')?.shadowRoot!.textContent === '= a')
  await page.type('b')
  // Only the b is asked for, so it does not matter whether typing replaced the a or followed it;
  // the pattern for the answer allows both as well.
  await page.waitFor(() => document.querySelector('.floating .fl-preview > *')?.shadowRoot!.textContent!.includes('b'))
  await picture('worlds')
  await page.press('Enter')
  await until('the answer', async () => /WARN +editor answered \S*b/.test(await call('addon', 'protocol', 'maps.tex')))

  // Of itself it asks no second time once the author has sent it away; they may call it back.
  const unasked = () => page.run(() => void (window as any).api.editor.call('maps.tex', 'unasked'))
  const stands = () => document.querySelector('.floating .fl-preview')
  await unasked()
  await page.waitFor(stands)
  await page.press('Escape')
  // Escape answers with null. That line has to be in the log before the script asks again, since
  // the refusal depends on the author having closed a question.
  await until('no answer', async () => /answered null/.test(await call('addon', 'protocol', 'maps.tex')))
  await unasked()
  await until('the refusal', async () => /ask\(\): the author has just closed one/.test(await call('addon', 'protocol', 'maps.tex')))
  await page.press('Ctrl+Alt+F9')
  await page.waitFor(stands)
  await page.press('Escape')

  const file = join(data, 'snow.md')
  // The promise is kept rather than awaited, because the file is picked while the export runs.
  const written = call('export', 'run', dir, { format: 'md', name: 'snow', label: 'Markdown' })
  await program.pick(file)
  await written
  // The three runs join as "So ", "$x$" and " holds.", with the middle one from the worker script.
  assert.match(readFileSync(file, 'utf8'), /So \$x\$ holds\./)

  // What its script says on paper goes with the paper.
  await page.run(() => {
    // The line may be gone before the export returns, so an observer notes each text the strip
    // takes on meanwhile.
    const strip = document.querySelector('#strip')!
    const seen = (window as any).seen = [] as string[]
    new MutationObserver(() => seen.push(strip.textContent!)).observe(strip, { childList: true, attributes: true })
  })
  const printed = call('export', 'run', dir, { format: 'pdf', name: 'snow', label: 'PDF' })
  await program.pick(join(data, 'snow.pdf'))
  assert.equal((await printed).sheets, 2)
  // The volume and its two chapters: nothing that an add-on draws has a line in the outline.
  assert.equal(readFileSync(join(data, 'snow.pdf'), 'latin1').match(/\/Title \(/g)!.length, 3)
  // The text of the line and of its button run together in the strip's content.
  assert.ok((await page.run(() => (window as any).seen)).includes('Atlas: On paperLook'))
  await page.waitFor(() => !document.querySelector('.strip:not([hidden])')?.textContent!.includes('On paper'))
  // A press on a line's action counts only from the window that shows the line, and this window no
  // longer has it.
  await assert.rejects(call('addon', 'noticePress', 'maps.tex'), /did not come from the window the line of "maps.tex" stands in/)
})

test('a script that throws has its add-on switched off', { timeout: 120_000 }, async t => {
  const { working, call, picture } = await openDesk(t, { 'maps.bad': { 'addon.json': { needs: ['writing:read'] }, 'editor.js': "host.keys.add({ id: 'ask', key: '', label: 'Ask', run: () => { throw new Error('no such isle') } })" } })
  // It runs a moment before its key stands.
  await until('its end', async () => {
    // The shortcut is empty, so the handler is called by its name. The call is repeated with each
    // look, as the first may come before the key is laid.
    await working.run(() => (window as any).api.editor.call('maps.bad', 'key:ask'))
    return (await call('addon', 'list')).addons[0].on === false
  })
  assert.match(await call('addon', 'protocol', 'maps.bad'), /no such isle.*editor\.js:1:\d+[^]*switched off: its editor\.js threw/)
  assert.deepEqual(await call('editor', 'names'), [])
  // The author is told, and reads why where the add-ons are.
  await working.waitFor(() => document.querySelector('#strip:not([hidden]) .stripsaid')?.textContent?.includes('“Atlas” was switched off'))
  await picture('fell-strip')
  await working.click('.stripbtn')
  // The button on the strip leads to the add-on's card, where the error message itself can be
  // read.
  assert.match(await working.read('.addoncard .refused'), /its script beside the text had an error\.\s+Error: no such isle$/)
  await picture('fell-card')
  await call('addon', 'toggle', 'maps.bad', true, ['writing:read'])
  // Switching it on again clears the recorded error.
  assert.equal((await call('addon', 'list')).addons[0].fell, undefined)
})

/**
 * Two listeners take a real x: the capturing one adds a, then the handler on the document adds b,
 * so one press gives "ab". Both also keep the letter out of the text. The interval and the laid
 * box are further things to clear away, and the late function would add a box after its question
 * ends.
 */
const GRABBING = `
const box = document.body.appendChild(document.createElement('aside'))
box.className = 'grabbing'
const takes = word => event => { if (event.key === 'x' && event.isTrusted) { event.preventDefault(); box.textContent += word } }
addEventListener('keydown', takes('a'), true)
document.onkeydown = takes('b')
document.body.append(Object.assign(box.cloneNode(), { className: 'laid' }))
host.register('late', async () => { await host.ask({ label: 'Late' }); document.body.append(Object.assign(document.createElement('aside'), { className: 'grabbing' })) })
setInterval(() => { document.body.dataset.beats = Number(document.body.dataset.beats ?? 0) + 1 }, 10)
`

test('what a script beside the text listens to and has put there goes with it, and stands once after a run anew', { timeout: 120_000 }, async t => {
  const { working, call } = await openDesk(t, { 'maps.grab': { 'addon.json': { needs: ['writing:read'] }, 'editor.js': GRABBING } })
  const text = () => working.read('.stack p[data-block]')
  // The boxes' texts are joined with commas, so a box left from an earlier run would show up as an
  // extra part.
  const grabbed = (words: string) => working.waitFor(words => [...document.querySelectorAll('.grabbing')].map(box => box.textContent).join() === words, words)
  await grabbed('')
  await working.click('.stack p[data-block]')
  await working.press('End')
  await working.press('x')
  await grabbed('ab')
  // Running the script anew has to replace its box: the wait is for an empty one where "ab" stood.
  await working.run(() => (window as any).api.editor.load('maps.grab'))
  await grabbed('')
  await working.press('x')
  await grabbed('ab')
  // Neither x arrived in the text, as the script's listeners took both.
  assert.equal((await text()).trim(), 'It snowed.')

  // It waits for the author, and goes on with nothing once it has gone.
  await working.run(() => void (window as any).api.editor.call('maps.grab', 'late'))
  await working.waitFor(() => document.querySelector('.floating input'))
  await call('addon', 'toggle', 'maps.grab', false)
  // The script goes while its question is still open, and the question has to close with it.
  await working.run(() => (window as any).api.editor.drop('maps.grab'))
  await working.waitFor(() => !document.querySelector('.floating input'))
  await working.click('.stack p[data-block]')
  await working.press('End')
  await working.press('x')
  // With the listeners gone, the same key writes into the text again.
  await working.waitFor(() => document.querySelector('.stack p[data-block]')!.textContent!.trim() === 'It snowed.x')
  const beats = await working.run(() => document.body.dataset.beats)
  // At one beat every 10 ms, a living interval would count about ten more in this time. The boxes
  // have to be gone too, including the one the late function would have added.
  await working.run(() => new Promise(done => setTimeout(done, 100)))
  assert.deepEqual(await working.run(() => [document.body.dataset.beats, document.querySelectorAll('.grabbing, .laid').length]), [beats, 0])
})

/**
 * The first four rows differ in one thing each: shown and ticked, hidden by its when, failing in
 * its when, and laid without a function to run. Handlers log their arguments as JSON, so a key
 * leaves "key []". The filter throws only on text with "rain" in it, which lets the test choose
 * when it fails.
 */
const ROWS = `
const say = what => (...told) => console.warn(what, JSON.stringify(told))
const row = { on: 'tree.chapter', icon: 'first_page' }
host.context.add({ ...row, id: 'front', label: 'To the front', checked: () => true, run: say('tree') })
host.context.add({ ...row, id: 'never', label: 'Never', when: () => false, run: say('never') })
host.context.add({ ...row, id: 'broken', label: 'Broken', when: () => { throw new Error('no tree') }, run: say('broken') })
host.context.add({ ...row, id: 'odd', label: 'Odd' }).catch(fault => console.warn(fault.message))
host.tools.add({ id: 'tally', label: 'Tally', icon: 'functions', group: 'form', active: () => true, run: say('tool') })
host.keys.add({ id: 'count', key: 'Ctrl+Shift+M', label: 'Count', run: say('key') })
host.menu.add({ menu: 'file', id: 'all', key: 'F7', label: 'Count all', icon: 'functions', checked: ({ menu }) => menu === 'file', run: say('bar') })
host.menu.add({ menu: 'file', id: 'more', label: 'Counting', icon: 'tune', items: [{ id: 'signs', label: 'Signs too', run: say('item') }] })
host.inserts.add({ id: 'sum', label: 'Sum', icon: 'functions', also: ['total'], run: say('insert') })
host.finds.filter({ id: 'never', label: 'Never said', match: run => { if (run.t.includes('rain')) throw new Error('no rain'); return run.t.includes('never') } })
`

test('rows, tools and keys of a script beside the text are asked as they show, and run there', { timeout: 120_000 }, async t => {
  const { working, call, picture } = await openDesk(t, { 'maps.rows': { 'addon.json': { needs: ['writing:read'] }, 'editor.js': ROWS } })
  const said = (line: RegExp) => until(`${line}`, async () => line.test(await call('addon', 'protocol', 'maps.rows')))
  await until('its rows', async () => (await call('keys', 'commands')).some(({ id }: { id: string }) => id === 'maps.rows/count'))
  await working.click('.tnode.open', { button: 'right' })
  // The list is read only once it holds more than one entry.
  const rows = await working.waitFor(() => {
    const rows = [...document.querySelectorAll<HTMLElement>('.fl-entry')].map(entry => entry.querySelector('.fl-label')!.textContent!)
    return rows.length > 1 && rows
  }) as string[]
  // Of the four, one is left: a when that says no and a when that throws both hide the row, and
  // the row without a function was never laid.
  assert.deepEqual(['To the front', 'Never', 'Broken', 'Odd'].filter(label => rows.includes(label)), ['To the front'])
  const pick = async (label: string) => {
    await working.waitFor(label => {
      // Part of the text is enough here, so whatever else an entry shows beside its label does not
      // get in the way.
      const entry = [...document.querySelectorAll<HTMLElement>('.fl-entry')].find(entry => entry.textContent!.includes(label))
      for (const old of document.querySelectorAll('#picked')) old.removeAttribute('id')
      if (entry) entry.id = 'picked'
      return entry
    }, label)
    await working.click('#picked')
  }
  await pick('To the front')
  await said(/ tree \[\{.*"on":"tree.chapter"/)
  await said(/context:broken:when threw, so its entry is not shown: no tree/)
  await said(/wants run, the function the entry calls/)
  await working.click('.stack p[data-block]')
  await working.press('Ctrl+Shift+M')
  await said(/ key \[\]/)
  await call('settings', 'set', 'toolsets', [{ id: 'standard', tools: ['undo', 'maps.rows/tally'] }])
  // The selector asks for the pressed state too, so the click waits until the tool's active
  // function has been asked and said yes.
  await working.click('[data-tool="maps.rows/tally"][aria-pressed="true"]')
  await said(/ tool \[\{"chapter"/)

  const file = '#menubar button:nth-child(2)'
  await working.click(file)
  // The tick shows that the checked function was given the menu it stands in, since it compares
  // that with "file".
  await working.waitFor(() => document.querySelector('.fl-entry[aria-checked="true"] .fl-label'))
  await picture('editorbar')
  await pick('Count all')
  await working.click(file)
  await pick('Counting')
  await pick('Signs too')
  await said(/ bar \[\{"menu":"file"\}\][^]* item \[\{"menu":"file"\}\]/)
  await working.click('.stack p[data-block]')
  await working.press('F7')
  // The log is read from its start, so the row's click is the first of the two and F7 has to add
  // the second.
  await said(/( bar [^]*){2}/)
  await working.press('End')
  await working.type(' /tot')
  await picture('editorinsert')
  await pick('Sum')
  // The 10 characters of the text and the typed space put the place at 11.
  await said(/ insert \[\{"chapter":"[^"]+","from":\[0,11\]/)
  assert.equal((await working.read('.stack p[data-block]')).trim(), 'It snowed.')

  // A filter sieves what the search finds; one that fails is taken out of it, and the add-on stays on.
  const finds = (words: RegExp) => working.waitFor(words => new RegExp(words).test(document.querySelector<HTMLElement>('.finds')!.innerText), words.source)
  await working.click('.annexzone [data-panel="finds"]')
  // Typing goes to whatever has the focus, so the search field must have it first.
  await working.waitFor(() => document.activeElement?.matches('.finds input'))
  await working.type('snow')
  await finds(/One/)
  await working.click('.findsfunnel')
  await working.click('[data-filter="maps.rows/never"]')
  // No text holds "never", so the filter leaves nothing and the search says why.
  await finds(/A filter narrows the search/)
  await picture('editorfilter')
  await working.click('.stack p[data-block]')
  await working.press('End')
  // This puts "rain" into the text, on which the filter throws at the next search.
  await working.type(' Then rain.')
  await working.click('.finds input')
  // The search grows from "snow" to "snowed", which still fits the text and makes the filter run
  // again.
  await working.type('ed')
  await working.waitFor(() => !document.querySelector('[data-filter="maps.rows/never"]'))
  await finds(/One/)
  await said(/finds:never:match threw, so its filter is switched off until it is laid anew: no rain/)
  // Unlike the key handler that threw in the test further up, a failing filter costs the add-on
  // only that filter, and its script goes on running.
  assert.deepEqual((await call('editor', 'names')), ['maps.rows'])
})
