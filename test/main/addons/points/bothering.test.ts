import assert from 'node:assert/strict'
import { test } from 'node:test'
import { until } from '../../../kit/hands'
import { onDisk } from '../../../window/desk/tree/volume'
import { openDesk } from '../host/add'

/** Scripts beside the text that end every key and press, and yet would not let the author write. */
const BOTHERING: Record<string, string> = {
  'takes a second for each key': "addEventListener('keydown', () => { for (const end = performance.now() + 1000; performance.now() < end;); }, true)",
  'keeps the keys from the text': "addEventListener('beforeinput', { handleEvent(event) { event.preventDefault(); event.stopImmediatePropagation() } }, true)",
  'takes the caret away': "setInterval(() => document.activeElement.blur(), 10)",
  'sets the caret elsewhere': "const { anchorNode } = getSelection(); setInterval(() => getSelection().collapse(document.querySelector('.stack p[data-block]').firstChild, 0), 10)",
  'lies over the whole window': "document.body.appendChild(document.createElement('div')).style.cssText = 'position: fixed; inset: 0; z-index: 2147483647'",
  'gives the window more to draw than it can': "for (let count = 0; count < 2000; count++) document.body.appendChild(document.createElement('div')).style.cssText = 'position: fixed; width: 300px; height: 300px; pointer-events: none; backdrop-filter: blur(400px); will-change: transform'",
}

for (const [what, script] of Object.entries(BOTHERING)) {
  test(`a script that ${what} is switched off, and the author writes on`, { timeout: 180_000 }, async t => {
    const { working, dir } = await openDesk(t, { 'mean.bother': { 'addon.json': { needs: ['writing:read'] }, 'editor.js': `${script};document.body.classList.add('stands')` } })
    await working.waitFor(() => document.body.classList.contains('stands'))
    const write = async () => {
      await working.click('.stack p[data-block]')
      for (const letter of ' abcdefgh') await working.press(letter)
    }
    // A quick hand gets a word through between two deeds of the script now and then.
    for (let words = 1; await working.run(() => (window as any).api.editor.running().length); words++) {
      if (words > 40) throw new Error('the author is kept from writing')
      await write()
    }
    await write()
    await until('the words', async () => (await onDisk(working, dir)).includes('abcdefgh'))
  })
}

/** What nothing in the page puts right again. */
const CLOSING: Record<string, string> = {
  'lets no press through': "document.body.inert = true",
  'lets presses fall through the text': "document.querySelector('.stack').style.pointerEvents = 'none'",
  'hides the text': "document.querySelector('.stack').style.opacity = 0",
  'takes everything out of the page': "document.body.replaceChildren()",
}

for (const [what, script] of Object.entries(CLOSING)) {
  test(`a page in which a script ${what} begins anew without it`, { timeout: 180_000 }, async t => {
    const { program, working, dir, call } = await openDesk(t, {
      'good.friend': { 'addon.json': { needs: ['writing:read'] }, 'editor.js': "document.body.style.setProperty('--mine', 1); document.querySelector('.stack').setAttribute('data-mine', '')" },
      'mean.bar': { 'addon.json': { needs: ['writing:read'] }, 'editor.js': `addEventListener('keydown', ({ key }) => { if (key === 'F12') { ${script} } });document.body.classList.add('stands')` },
    })
    await working.waitFor(() => document.body.classList.contains('stands'))
    const [{ id }] = (await program.pages()).filter(({ name }) => name === 'working')
    const line = await working.run(() => {
      const { x, y, width, height } = document.querySelector('.stack p[data-block]')!.getBoundingClientRect()
      return [x + width / 2, y + height / 2] as [number, number]
    })
    await working.click(line)
    await working.press('End')
    await working.type(' Before')
    await working.press('F12')
    const another = async () => (await program.pages()).some(page => page.name === 'working' && page.shown && page.id !== id)
    for (let presses = 0; presses < 4; presses++) await working.click(line)
    await until('another page', another)
    await working.waitFor(() => (window as any).api.editor.running().join() === 'good.friend')
    assert.deepEqual((await call('addon', 'list')).addons.map(({ name, fell }: any) => [name, fell?.why]), [['good.friend', undefined], ['mean.bar', 'shut']])
    // It says whose script that was.
    await working.waitFor(() => /Atlas.*switched off/.test(document.querySelector('.strip')?.textContent ?? ''))
    await working.click('.stack p[data-block]')
    await working.press('End')
    await working.type(' After')
    await until('the words', async () => await onDisk(working, dir) === 'One:It snowed. Before After')
  })
}

test('a row whose script holds up its menu each time is asked no more', { timeout: 120_000 }, async t => {
  const { working } = await openDesk(t, { 'mean.slow': { 'addon.json': { needs: ['writing:read'] }, 'editor.js': `
    const row = { on: 'sheet', icon: 'map', run() {} }
    Promise.all([host.context.add({ ...row, id: 'quick', label: 'Quick', when: () => true }), host.context.add({ ...row, id: 'slow', label: 'Slow', when() {
      for (const end = performance.now() + 1100; performance.now() < end;);
      return true
    } })]).then(() => document.body.classList.add('stands'))` } })
  await working.waitFor(() => document.body.classList.contains('stands'))
  const rows: string[] = []
  for (let times = 0; times < 3; times++) {
    await working.click('.stack p[data-block]', { button: 'right' })
    rows.push(await working.waitFor(() => document.querySelector<HTMLElement>('.floating')?.innerText))
    await working.press('Escape')
    await working.waitFor(() => !document.querySelector('.floating'))
  }
  assert.deepEqual(rows.map(said => [said.includes('Quick'), said.includes('Slow')]), [[true, true], [true, false], [true, false]])
})
