/*
 * Drives the dialog that arranges the panels of the rail, by pointer and by keyboard, and checks
 * the order of the icons, the undo steps, the focus and the final answer. `show` stores a spec in
 * the tab, reloads and waits until the dialog is ready; `rail` then reads the icons back as one
 * line of short names that the tests compare after each step. The page is shared, so a test that
 * resizes it has to set it back.
 */
import assert from 'node:assert/strict'
import { after, afterEach, before, test } from 'node:test'
import type { Sheet } from '../../../kit/sheet'
import { inaccessible } from '../../page/checkaxe'
import { openDialog } from '../page'

declare const told: unknown[][]

let page: Sheet
before(async () => { page = await openDialog({ width: 820, height: 760 }) })
// `splice(0)` empties the list as it reads it, so a complaint is charged to the test that caused
// it and not to the next one as well.
afterEach(() => assert.deepEqual(page.lines.splice(0), [], 'the page complained'))
after(() => page.close())

const addon = (from: string, icon: string) => ({ icon, label: `Panel of ${from}`, about: `What ${from} is for.`, from, preview: null })
const extra = { moon: addon('moon', 'dark_mode'), sun: addon('sun', 'light_mode') }
/**
 * The modifier bits of the browser's input protocol.
 */
const ALT = 1
const CTRL = 2

async function show(panels: string[] | null, settings: object = { lang: 'en' }): Promise<void> {
  const dialog = { spec: { kind: 'panels', panels, extra, addons: { moon: 'The Moon' } }, settings }
  await page.run(dialog => {
    sessionStorage.dialog = JSON.stringify(dialog)
    // The dialog before this one must not be taken for it.
    ;(globalThis as any).told = undefined
    // The reload is put off so that this call can return before its page goes away.
    setTimeout(() => location.reload())
  }, dialog)
  // Up to 200 tries with 20 ms between them, so about four seconds at least before it gives up.
  for (let tries = 0; tries < 200; tries++) {
    const ready = await page.run(() => typeof told !== 'undefined' && told.some(([kind]) => kind === 'ready') && document.activeElement?.matches('.primary')).catch(() => false)
    if (ready) return
    await new Promise(done => setTimeout(done, 20))
  }
  assert.fail('the dialog did not come up')
}
/**
 * An empty rail gives an empty string.
 */
const rail = () => page.run(() => [...document.querySelectorAll('.railicon')].map(icon => icon.getAttribute('aria-label')!.replace('Panel of ', '').replace('Advanced search', 'finds')).join(' '))
const spot = (selector: string) => page.run(selector => {
  const { left, top, width, height } = document.querySelector(selector)!.getBoundingClientRect()
  return [left + width / 2, top + height / 2] as [number, number]
}, selector)
/**
 * `buttons` tells what is still held down: 1 for the left button while pressing and moving, 0 once
 * it is released.
 */
const pointer = (type: string, [x, y]: [number, number]) => page.order('Input.dispatchMouseEvent', { type, x, y, button: 'left', buttons: type === 'mouseReleased' ? 0 : 1, clickCount: 1 })
async function drag(from: [number, number], to: [number, number]): Promise<void> {
  await pointer('mousePressed', from)
  await pointer('mouseMoved', to)
  await pointer('mouseReleased', to)
}
const icon = (at: number) => `.railicon:nth-child(${at})`
const undone = () => page.run(() => document.querySelector('[aria-label=Undo]')!.getAttribute('aria-disabled'))

test('on a small screen the dialog is as wide as its window', async () => {
  await show(null)
  const size = (width: number) => page.resize(width, 760)
  // Waits two frames, so that the layout after a resize is done before the edge is measured.
  const ends = () => page.run(() => new Promise<number>(done => requestAnimationFrame(() => requestAnimationFrame(() =>
    done(document.querySelector('.dlg-buttons > :last-child')!.getBoundingClientRect().right)))))
  // The last button ends 24 px before the window's edge: 820 - 24 = 796, and below 640 - 24 = 616.
  assert.equal(await ends(), 796)
  await size(640)
  assert.equal(await ends(), 616)
  await size(820)
})

test('by pointer a panel is laid into the rail, moved in it and taken out, and every change can be taken back', async () => {
  await show(['finds', 'gone'])
  assert.equal(await rail(), 'finds', 'the panel of an add-on that is off has no icon')
  await page.click(...await spot('[data-id=moon]'))
  assert.deepEqual([await rail(), await undone()], ['finds', 'true'], 'a click only reads')
  assert.equal(await page.run(() => document.querySelector<HTMLElement>('.panelabout')!.innerText.replace(/\s+/g, ' ')), 'Panel of moon What moon is for. From the add-on The Moon')
  // The middle of the first icon is measured once and serves as the fixed point for the drops
  // below, whatever icon stands there later.
  const [x, y] = await spot(icon(1))
  // 26 px above the middle of the first icon is in front of it; 200 px below it is behind the last
  // one.
  await drag(await spot('[data-id=moon]'), [x, y - 26])
  await drag(await spot('[data-id=sun]'), [x, y + 200])
  assert.equal(await rail(), 'moon finds sun')
  await drag(await spot('[data-id=sun]'), [x, y])
  await drag([x, y], [x + 1, y + 2])
  assert.equal(await rail(), 'moon finds sun', 'what stands there is not laid in twice, and a click moves nothing')
  // “finds” is let go 12 px below the middle of the third icon and so lands behind it.
  await drag(await spot(icon(2)), [x, (await spot(icon(3)))[1] + 12])
  assert.equal(await rail(), 'moon sun finds')
  // Let go 200 px beside the rail, the icon is taken out.
  await drag(await spot(icon(1)), [x - 200, y])
  assert.equal(await rail(), 'sun finds')
  // Four changes were made, so four steps lead back to the start and the fifth finds nothing. The
  // click and the second “sun” left no step.
  for (const after of ['moon sun finds', 'moon finds sun', 'moon finds', 'finds', 'finds']) {
    await page.press('z', undefined, CTRL)
    assert.equal(await rail(), after)
  }
  assert.equal(await undone(), 'true')
  await page.press('y', undefined, CTRL)
  assert.equal(await rail(), 'moon finds')
})

test('by keyboard the rail is filled, ordered and emptied, and an empty one is an answer', async () => {
  // Without a list of its own the rail starts from the default, which here is “finds” alone.
  await show(null)
  const focused = () => page.run(() => document.activeElement!.getAttribute('aria-label') ?? document.activeElement!.textContent)
  for (const id of ['moon', 'sun', 'sun']) {
    await page.run(id => document.querySelector<HTMLElement>(`[data-id=${id}]`)!.focus(), id)
    await page.press('Enter', '\r')
  }
  assert.equal(await rail(), 'finds moon sun')
  await page.run(() => document.querySelector<HTMLElement>('.railicon')!.focus())
  await page.press('ArrowDown')
  // With Alt the arrow moves the panel instead of the focus, and the focus goes along with it.
  await page.press('ArrowDown', undefined, ALT)
  assert.deepEqual([await rail(), await focused()], ['finds sun moon', 'Panel of moon'])
  // “moon” stood last, so the focus falls to the one that is last now. When the rail is empty it
  // goes to the button for the default.
  await page.press('Delete')
  assert.deepEqual([await rail(), await focused()], ['finds sun', 'Panel of sun'])
  await page.press('Delete')
  await page.press('Delete')
  assert.deepEqual([await rail(), await focused()], ['', 'Back to the default'])
  await page.run(() => document.querySelector<HTMLElement>('.dlg-buttons > .primary')!.click())
  // The answer is an empty list and not null, since null would stand for the default.
  assert.deepEqual(await page.run(() => told.findLast(([kind]) => kind === 'done')), ['done', { panels: [] }])
})

test('anybody can read and reach all of it, in either language', async () => {
  for (const settings of [{ lang: 'de' }, { lang: 'en', mode: 'dark' }]) {
    await show(['moon', 'finds'], settings)
    const height = () => page.run(() => document.querySelector('.dlg-body')!.scrollHeight)
    const before = await height()
    // Reading about a panel fills in its text, which must not make the body any taller.
    await page.click(...await spot('[data-id=moon]'))
    assert.equal(await height(), before, 'the window keeps its height')
    assert.deepEqual(await inaccessible(page), [])
  }
})
