import assert from 'node:assert/strict'
import { test } from 'node:test'
import { until } from '../../../kit/hands'
import { openDesk } from '../host/add'

const ID = 'maps.tex'
const EDITOR = `
const box = (node, { tex }) => { node.textContent = tex; node.style.cssText = 'padding: 0 4px; background: #e9e4f0; border-radius: 4px' }
host.elements.define('formula', { stand: 'inline', data: { tex: '' }, draw: (node, data) => box(node, data), text: ({ tex }) => tex, click: element => host.edit(e => e.update(element, { tex: 'c²' })) })
host.register('stale', spot => host.edit(e => e.insert({ ...spot, seen: 'Never' }, 'x')))
host.register('late', () => host.edit(e => { throw new Error('no such word') }))
`
const TEX = { 'addon.json': { needs: ['writing:read', 'writing:suggest', 'writing:write'], panel: { icon: 'functions', label: 'Formulas', about: 'Writes formulas.' } }, 'panel.js': '', 'editor.js': EDITOR }

test('an add-on writes and suggests in the open chapter, and the author types on', { timeout: 180_000 }, async t => {
  const { program, working, call, picture } = await openDesk(t, { [ID]: TEX })
  await call('settings', 'set', 'panels', [ID])
  await working.click(`[data-panel="${ID}"]`)
  const panel = program.page(ID)
  await panel.waitFor(() => (globalThis as any).addon?.writing)
  /** Writes by the panel's own code: \`write\` gets the recorder and what is selected. */
  const edit = (write: (e: any, spot: any) => void) => panel.run(`async () => {
    const { writing } = addon
    const spot = await writing.selection()
    return writing.edit(e => (${write})(e, spot)).then(() => 'written', fault => fault.message)
  }` as unknown as () => Promise<string>)
  const text = () => working.run(() => [...document.querySelectorAll<HTMLElement>('.stack p[data-block]')].map(line => line.textContent).join('\n'))
  const strip = (said: string) => working.waitFor(said => document.querySelector('.strip:not([hidden])')?.textContent?.includes(said), said)

  await working.click('.stack p[data-block]')
  await working.press('Ctrl+End')
  await working.press('Enter')
  // It writes into the same paragraph and the one above all the while.
  let writes = 0
  let done = false
  const writing = (async () => {
    while (!done) {
      const said = await edit((e, { chapter, from: [block], seen }) => e.insert({ chapter, from: [block, 0], to: [block, 0], seen }, '+'))
      if (said === 'written') writes++
      else assert.match(said, /change 1 was refused, and nothing was written: its paragraphs no longer read as `seen`/)
    }
  })()
  const typed = 'Then the snow lay on the isles and nobody came over the ice'
  await working.type(typed)
  await until('a few writes', () => writes > 2)
  done = true
  await writing
  assert.equal(await text(), `It snowed.\n${'+'.repeat(writes)}${typed}`)
  await strip('Atlas changed your text')
  await picture('wrote')

  // One undo takes one call back, and says whose it was.
  assert.equal(await edit((e, { chapter, from, seen }) => {
    e.insert({ chapter, from: [from[0], 0], to: [from[0], seen.length], seen }, 'One\nTwo')
    e.insert({ chapter, from: [from[0], 2], to: [from[0], 2], seen }, 'Three')
  }), 'edit(): change 2 was refused, and nothing was written: its stretch overlaps the stretch of another change of the same call')
  assert.equal(await edit((e, spot) => {
    e.element('formula', { tex: 'a²' })
    e.insert({ chapter: spot.chapter, from: [0, 3], to: [0, 9], seen: 'It snowed.' }, 'war es kalt')
  }), 'written')
  const before = `It snowed.\n${'+'.repeat(writes)}${typed}`
  await working.type(' again')
  assert.match(await text(), /^It war es kalt\.\n.*over the ice\uFFFC again$/)
  await picture('element')
  for (let step = 0; step < 5 && await text() !== before; step++) await working.press('Ctrl+z')
  assert.equal(await text(), before)
  await strip('Undone: change by Atlas')
  await working.press('Ctrl+y')
  await strip('Redone: change by Atlas')

  // A click on its element runs its script, which writes; what the window refuses there is no fault of it.
  await working.click('.elementmark[data-kind="maps.tex/formula"]')
  await until('its new data', () => panel.run(async () => (await (globalThis as any).addon.writing.elements.list('formula'))[0]?.data.tex === 'c²'))
  const hook = (name: string) => working.run(name => (window as any).api.editor.call('maps.tex', name, { chapter: 'none', from: [0, 0], to: [0, 0] }), name)
  await hook('stale')
  await until('its refusal', async () => /stale ended in a refusal: edit\(\): change 1 was refused/.test(await call('addon', 'protocol', ID)))
  assert.deepEqual(await call('editor', 'names'), [ID])

  // A suggestion is marked, and written by the author's own hand.
  const suggest = (from: number, to: number, said: string, why?: string) => panel.run(async (from, to, text, why) => {
    const { writing } = (globalThis as any).addon
    const { chapter } = await writing.selection()
    return writing.suggest({ chapter, from: [0, from], to: [0, to], text, ...why && { why } }).then(() => 'taken', (fault: Error) => fault.message)
  }, from, to, said, why)
  assert.equal(await suggest(3, 6, 'blieb', 'Stronger'), 'taken')
  assert.equal(await suggest(3, 90, 'blieb'), 'addon:suggest was refused: that place is not in the open chapter')
  await working.waitFor(() => document.querySelector('.offers path'))
  const [x, y] = await working.run(() => {
    const text = document.createTreeWalker(document.querySelector('.stack p[data-block]')!, NodeFilter.SHOW_TEXT).nextNode()!
    const range = document.createRange()
    range.setStart(text, 5)
    range.setEnd(text, 6)
    const { left, top, height } = range.getBoundingClientRect()
    return [left, top + height / 2] as [number, number]
  })
  await working.click([x, y], { button: 'right' })
  await working.waitFor(() => document.querySelector('.floating .fl-entry'))
  await picture('suggestion')
  assert.deepEqual(await working.run(() => [...document.querySelectorAll<HTMLElement>('.floating .fl-note, .floating .fl-entry')].slice(0, 3).map(row => row.querySelector('.fl-label')?.textContent ?? row.textContent)), ['Stronger', 'blieb', 'Hide this suggestion'])
  await working.run(() => [...document.querySelectorAll<HTMLElement>('.floating .fl-entry')].find(row => row.textContent!.includes('blieb'))!.click())
  await working.waitFor(() => document.querySelector('.stack p[data-block]')!.textContent!.startsWith('It blieb'))
  await working.waitFor(() => !document.querySelector('.offers path'))

  // In another view the text goes on being written, and the author comes back to the same word.
  await working.click('.stack p[data-block]')
  await working.press('Home')
  await working.press('ArrowRight')
  await working.press('ArrowRight')
  await working.click('.rail [data-goto="addons"]')
  await working.waitFor(() => document.querySelector('.view[data-view="addons"]:not([hidden])'))
  const chapter = await panel.run(async () => (await (globalThis as any).addon.writing.tree()).tree[0].id)
  const head = (await text()).split('\n')[0]
  assert.equal(await panel.run((chapter, seen) => (globalThis as any).addon.writing.edit((e: any) => e.insert({ chapter, from: [0, 0], to: [0, 0], seen }, 'Yes. ')).then(() => 'written', (fault: Error) => fault.message), chapter, head), 'written')
  await working.press('Ctrl+3')
  await working.waitFor(() => document.querySelector('.view[data-view="manuscript"]:not([hidden])'))
  await working.type('!')
  await until('the mark', async () => (await text()).startsWith('Yes. It! '))
  assert.deepEqual(program.log().match(/.*(failed|Error|could not).*/g), null)

  // What the script throws itself is its fault.
  await hook('late')
  await until('its end', async () => (await call('addon', 'list')).addons[0].on === false)
})
