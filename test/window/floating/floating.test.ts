/*
 * Drives floating lists in a real page with keys, pointer and scrolling, and checks what stays
 * open, where the focus goes and what the rows are told. All tests share one sheet, opened once on
 * the fixture; before each, open lists are closed, the focus returns to the text field and the log
 * is emptied. The helpers run small callbacks in the page, while clicks and keys go in as browser
 * input, so the page sees them as a user's own. The roll position and the ticked languages are not
 * reset, so they carry over from test to test.
 */
import assert from 'node:assert/strict'
import { after, before, beforeEach, test } from 'node:test'
import { until } from '../../kit/hands'
import { openSheet, type Sheet } from '../../kit/sheet'
import { inaccessible } from '../page/checkaxe'
import type { Lists } from './fixture'

declare const lists: Lists

let page: Sheet
before(async () => {
  page = await openSheet('test/window/floating/fixture.ts', { width: 1000, height: 700 })
  await page.run(() => lists.paint('light'))
})
after(() => page.close())
beforeEach(async () => {
  // The log is emptied last, because closing a list that the previous test left open writes
  // 'closed' into it.
  await page.run(() => { lists.closeFloating(); document.getElementById('text')!.focus(); lists.heard() })
})

const open = (name: string, at = {}) => page.run((list, point) => lists.open(list, point), name, at)
const heard = () => page.run(() => lists.heard())
const focus = () => page.run(() => lists.focus())
/**
 * A submenu is a box of its own, so a menu with two levels open below it counts 3.
 */
const boxes = () => page.run(() => document.querySelectorAll('.floating').length)
/**
 * Gives a point at half the height of the element and at a share of its width: 0 is the left edge,
 * 0.5 the middle.
 */
const at = (selector: string, share = 0.5) => page.run((wanted, part) => {
  const { left, top, width, height } = document.querySelector(wanted)!.getBoundingClientRect()
  return [left + width * part, top + height / 2] as [number, number]
}, selector, share)
const click = async (selector: string, share?: number) => page.click(...await at(selector, share))
const point = async (selector: string) => {
  const [x, y] = await at(selector)
  await page.order('Input.dispatchMouseEvent', { type: 'mouseMoved', x, y })
}
const rest = (milliseconds: number) => new Promise(done => setTimeout(done, milliseconds))
async function press(...keys: string[]) {
  // Enter and the space bar need their character sent along with the key; other keys here go
  // without text.
  for (const key of keys) await page.press(key, key === 'Enter' ? '\r' : key === ' ' ? ' ' : undefined)
}

test('the arrows walk a menu around both ends; Escape gives the focus back to where it came from', async () => {
  await open('menu')
  const walked = [await focus()]
  // ArrowUp on the first row wraps to the last, and ArrowDown from there wraps back to Open. The
  // separator is never a stop.
  for (const key of ['ArrowUp', 'ArrowDown', 'End', 'Home', 'ArrowDown']) {
    await press(key)
    walked.push(await focus())
  }
  assert.deepEqual(walked, ['Open', 'Move to the recycle bin', 'Open', 'Move to the recycle bin', 'Open', 'Rename'])
  await press('Escape')
  assert.equal(await focus(), 'text')
  assert.equal(await heard(), 'closed')
})

test('a pick closes the list first and tells a hand from the program', async () => {
  await open('menu')
  await click('[data-row=rename]')
  // 'hand' stands for a trusted event. The click goes in as browser input, and the Enter further
  // down must count as a hand too.
  assert.equal(await heard(), 'closed, rename hand')
  await open('menu')
  await press('End', 'Enter')
  assert.equal(await heard(), 'closed, remove hand')
  await open('lines')
  assert.equal(await heard(), 'closed')
  assert.equal(await boxes(), 0)
})

test('submenus open by key, two deep, and each closes alone', async () => {
  await open('menu')
  // Two steps down reach Colour, ArrowRight opens its submenu on Red, one more step reaches More,
  // and Enter opens the third box on Teal.
  await press('ArrowDown', 'ArrowDown', 'ArrowRight', 'ArrowDown', 'Enter')
  assert.deepEqual([await boxes(), await focus()], [3, 'Teal'])
  await press('ArrowLeft')
  assert.deepEqual([await boxes(), await focus()], [2, 'More'])
  await press('Escape')
  assert.deepEqual([await boxes(), await focus()], [1, 'Colour'])
  // The space bar opens the submenu again on Red and Enter picks it. Two boxes go, yet 'closed' is
  // told once.
  await press(' ', 'Enter')
  assert.equal(await heard(), 'closed, red hand')
})

test('a submenu opens under a resting pointer after its wait, and another row closes it', async () => {
  await open('menu')
  await point('[aria-haspopup]')
  await point('[data-row=rename]')
  // Longer than the wait of a submenu, so one that was still due after the pointer had left would
  // have shown by now.
  await rest(300)
  assert.equal(await boxes(), 1, 'the pointer left before the wait was over')
  await point('[aria-haspopup]')
  await until('the submenu', async () => await boxes() === 2)
  // A submenu that closes under the focus leaves it on its head, never nowhere.
  await page.run(() => document.querySelector<HTMLElement>('[data-row=hue] input')!.focus())
  await point('[data-row=rename]')
  assert.deepEqual([await boxes(), await focus()], [1, 'Colour'])
})

test('a menu that opens over a resting pointer keeps the submenu that a key opens', async () => {
  await open('menu')
  // The menu is opened a first time to find where the row lies. The pointer then stays there while
  // the menu closes and opens again beneath it.
  await point('[data-row=rename]')
  await page.run(async () => {
    // The timeout set inside the frame callback runs after that frame's own work, so whatever the
    // frame set off has happened by then.
    const frame = () => new Promise(done => requestAnimationFrame(() => setTimeout(done)))
    lists.closeFloating()
    await frame()
    await frame()
    lists.open('menu')
    // Sent in the same run of script as the opening, before any frame can bring pointer events for
    // the new menu. The ten frames after it give such events time to arrive and do their damage.
    document.querySelector<HTMLElement>('[aria-haspopup]')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight', bubbles: true }))
    for (let frames = 0; frames < 10; frames++) await frame()
  })
  assert.deepEqual([await boxes(), await focus()], [2, 'Red'])
})

test('what closes a menu and what does not', async () => {
  // The flag says whether the menu is to stand after the act. If it stands, nothing may have been
  // told and the focus must still be on the first row.
  const cases: [what: string, act: () => Promise<unknown>, stands: boolean][] = [
    ['a press on its border', async () => { const [x, y] = await at('.floating', 0); await page.click(x + 1, y) }, true],
    ['a press on a separator', () => click('.fl-separator'), true],
    ['a press beside it', () => page.click(800, 600), false],
    ['a scroll elsewhere', () => page.run(async () => {
      await new Promise(done => requestAnimationFrame(() => setTimeout(done)))
      // Setting a box to the place it already has fires no scroll event, so the random part makes
      // a real move likely whatever earlier tests left behind.
      document.getElementById('roll')!.scrollTop = 20 + Math.random() * 50
      await new Promise(done => requestAnimationFrame(() => setTimeout(done)))
    }), false],
    ['Tab', () => press('Tab'), false],
    ['Tab in a submenu', async () => { await press('ArrowDown', 'ArrowDown', 'ArrowRight', 'Tab') }, false],
    ['a resize', () => page.run(() => window.dispatchEvent(new Event('resize'))), false],
  ]
  for (const [what, act, stands] of cases) {
    await open('menu')
    // Drops what the opening itself caused, such as the end of a menu left standing by the case
    // before, so that 'closed' below can come from the act alone.
    await heard()
    await act()
    assert.equal(await page.run(() => lists.floatingStands()), stands, what)
    assert.equal(await heard(), stands ? '' : 'closed', what)
    if (stands) assert.equal(await focus(), 'Open', what)
  }
})

test('a list stands although the page was scrolled just before it opened', async () => {
  await page.run(async () => {
    // The browser reports a scroll with the next frame, thus after the list has opened. That late
    // report must not be taken for a new roll.
    document.getElementById('roll')!.scrollTop = 80 + Math.random() * 50
    lists.open('menu', {})
    await new Promise(done => requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(done))))
  })
  assert.equal(await page.run(() => lists.floatingStands()), true)
})

test('a roll that is under way as a list opens takes the list along, and a later one closes it', async () => {
  const [first, moved, stood, later] = await page.run(async () => {
    const frames = async (count: number) => { for (; count; count--) await new Promise(done => requestAnimationFrame(() => setTimeout(done))) }
    const roll = document.getElementById('roll')!
    // The wide margin makes the box long enough to roll to 90 and beyond. The focus goes into this
    // field, inside the box that rolls.
    const field = roll.appendChild(document.createElement('input'))
    field.style.cssText = 'display: block; margin-top: 900px'
    roll.scrollTop = 0
    await frames(3)
    field.focus({ preventScroll: true })
    roll.scrollTo({ top: 90, behavior: 'smooth' })
    await frames(4)
    // How far the smooth roll has come as the list opens. From 30, say, 60 pixels are left, and
    // the list has to rise by those 60, give or take less than 2.
    const from = roll.scrollTop
    lists.open('menu', {})
    // A list that has closed gives NaN, and no comparison with NaN holds, so the check below fails
    // instead of passing by chance.
    const top = () => document.querySelector('.floating')?.getBoundingClientRect().top ?? NaN
    const was = top()
    // On a busy machine the roll takes more frames, and the list goes along one later.
    while (roll.scrollTop < 90) await frames(1)
    await frames(5)
    const stood = lists.floatingStands()
    const answer = [roll.scrollTop - from, was - top(), stood] as const
    roll.scrollTop = 20
    await frames(2)
    field.remove()
    return [...answer, lists.floatingStands()] as const
  })
  // Guards the test itself: had the roll been nearly over at the opening, a list that never moved
  // could pass.
  assert.ok(first > 10, `the box was still to roll ${first} pixels`)
  assert.deepEqual([Math.abs(first - moved) < 2, stood, later], [true, true, false], `${first} and ${moved}`)
})

test('a list stands although what it was opened in has just grown shorter and rolled back', async () => {
  const [was, now, stood] = await page.run(async () => {
    const frame = () => new Promise(done => requestAnimationFrame(() => setTimeout(done)))
    const roll = document.getElementById('roll')!
    const long = roll.appendChild(document.createElement('div'))
    long.style.height = '900px'
    // Focusing the field at the far end rolls the box down to it, which fires the scroll event
    // awaited below.
    roll.appendChild(document.createElement('input')).focus()
    const was = roll.scrollTop
    // A key may be handled in the midst of a frame, behind what that tells of the rolling.
    await new Promise<void>(done => roll.addEventListener('scroll', () => {
      // Taking the filler away leaves the box rolled further than its content reaches. The browser
      // pulls it back, and that second scroll arrives with the list already open.
      long.remove()
      lists.open('menu')
      done()
    }, { once: true }))
    // Reading the position makes the browser lay out the page first, so this is the place after
    // the pull back.
    const now = roll.scrollTop
    for (let frames = 0; frames < 4; frames++) await frame()
    const stood = lists.floatingStands()
    roll.lastElementChild!.remove()
    return [was, now, stood]
  })
  assert.ok(now < was)
  assert.ok(stood)
})

test('a list stays where it is while the page lays itself anew, and the author’s next roll closes it', async () => {
  const [top, now, stood, later, wheeled] = await page.run(async () => {
    const frames = async (count: number) => { for (; count; count--) await new Promise(done => requestAnimationFrame(() => setTimeout(done))) }
    const roll = document.getElementById('roll')!
    const long = roll.appendChild(document.createElement('div'))
    long.style.height = '900px'
    const field = roll.appendChild(document.createElement('input'))
    field.focus()
    lists.open('menu', {})
    await frames(5)
    const top = () => document.querySelector('.floating')?.getBoundingClientRect().top
    const was = top()
    // Has to come before the content shrinks: it announces that the coming roll is the page's own
    // doing and not the author's.
    lists.steadyFloating()
    long.remove()
    await frames(5)
    const answer = [was, top(), lists.floatingStands()] as const
    roll.scrollTop = 20
    await frames(2)
    const later = lists.floatingStands()
    lists.open('menu', {})
    await frames(5)
    lists.steadyFloating()
    // A wheel is the author's own move, so it ends the list even right after steadyFloating.
    roll.dispatchEvent(new WheelEvent('wheel', { bubbles: true }))
    field.remove()
    return [...answer, later, lists.floatingStands()] as const
  })
  assert.deepEqual([now, stood, later, wheeled], [top, true, false, false])
})

test('what rolls by itself beside the box a menu speaks of leaves it standing, and the author’s wheel ends it', async () => {
  const stood = await page.run(async () => {
    const frame = () => new Promise(done => requestAnimationFrame(() => setTimeout(done)))
    // The menu is bound to the text field, which does not lie in the box that rolls. A scroll
    // there is thus no reason to close, while a wheel over the same box is.
    lists.openFloating({ x: 100, y: 100, items: [{ id: 'one', label: 'One' }], onPick() {}, within: document.getElementById('text')! })
    const stood: boolean[] = []
    await frame()
    document.getElementById('roll')!.scrollTop = 160 + Math.random() * 50
    await frame()
    stood.push(lists.floatingStands())
    document.getElementById('roll')!.dispatchEvent(new WheelEvent('wheel', { bubbles: true }))
    return [...stood, lists.floatingStands()]
  })
  assert.deepEqual(stood, [true, false])
})

test('a select list is a toggle of its control; a multiple choice stays and shows its ticks', async () => {
  await click('#select')
  const ticks = () => page.run(() => [...document.querySelectorAll<HTMLElement>('.fl-entry > .icon')].map(icon => icon.dataset.icon).join())
  // One entry per row in the order de, en, fr: 'check,,' means that de alone is ticked.
  assert.equal(await ticks(), 'check,,')
  await click('[data-row=en]')
  assert.equal(await ticks(), 'check,check,')
  await click('[data-row=de]')
  // From de alone, the pick of en gives both, the pick of de leaves en, and this one leaves none.
  // The list stays open through all three.
  await click('[data-row=en]')
  assert.equal(await ticks(), ',,')
  await click('#select')
  assert.equal(await boxes(), 0)
  await click('#select')
  // Also puts the set back to de alone, as it was when the test began.
  await click('[data-row=de]')
  assert.equal(await ticks(), 'check,,', 'a list that opened without a tick shows the first')
})

test('a led list leaves the focus in the text, is marked from there and ends with its last row', async () => {
  await open('led')
  const marked = () => page.run(() => {
    const lead = document.getElementById('text')!
    // The mark has to agree in two places, the list's own answer and the row that the field names
    // by aria-activedescendant, while the focus stays in the field.
    return [lists.markedFloating()?.textContent, document.getElementById(lead.getAttribute('aria-activedescendant') ?? '')?.textContent, document.activeElement === lead]
  })
  await page.run(() => lists.stepFloating(-1))
  assert.deepEqual(await marked(), ['THREE', 'THREE', true])
  // This list belongs to the text field, so a roll elsewhere must leave it there to take the new
  // rows.
  await page.run(() => { document.getElementById('roll')!.scrollTop = 7 })
  assert.equal(await page.run(() => lists.fillFloating([{ ...lists.row('two'), label: 'Two' }])), true)
  assert.deepEqual(await marked(), ['Two', 'Two', true])
  assert.equal(await page.run(() => lists.takeFloating()), true)
  // The row was taken by a call from script, so its click is not a trusted one and reads
  // 'program'.
  assert.equal(await heard(), 'closed, two program')

  await open('led')
  await click('[data-row=two]')
  assert.equal(await focus(), 'text')
  await open('led')
  await heard()
  // Filling with no rows ends the list and answers false, the same answer as when no list is open.
  assert.equal(await page.run(() => lists.fillFloating([])), false)
  assert.equal(await heard(), 'closed')
  assert.deepEqual(await page.run(() => [lists.takeFloating(), lists.fillFloating([]), document.getElementById('text')!.hasAttribute('aria-activedescendant')]), [false, false, false])
})

test('a field sends with Enter what is typed in it, within its limit, and keeps its own keys', async () => {
  await open('picture')
  // Home belongs to the field here and moves the caret to its front; it does not jump to the first
  // row.
  await press('Home')
  await page.type('16:9 and a long sentence')
  await press('Enter')
  // The limit is 20 and 'Own photograph' has 14 characters, so of the typed text just the six of
  // '16:9 a' fit in.
  assert.equal(await heard(), 'closed, source:16:9 aOwn photograph')

  await open('picture')
  await page.run(() => { (document.activeElement as HTMLInputElement).value = '  ' })
  await press('Enter')
  // Blanks alone are not sent, and the list stays open for another try.
  assert.equal(await heard(), '')
  await press('ArrowDown')
  assert.equal(await focus(), 'Centre', 'a hidden row is no stop')

  await open('formula')
  await heard()
  await press('End')
  await page.type(' + c')
  assert.equal(await page.run(() => document.querySelector('.fl-preview > div')!.shadowRoot!.textContent), 'A + B + C')
  // The formula is the one row, so ArrowDown has nowhere to go and Enter still sends from the
  // field.
  await press('ArrowDown', 'Enter')
  assert.equal(await heard(), 'closed, ask:a + b + c')
})

test('a choice shows at once, wraps by key and survives a caller that takes the focus', async () => {
  await open('picture')
  // The first step reaches the choice at its chosen button, Centre. ArrowLeft then chooses Left,
  // and the next wraps to Right, each told at once without closing the list.
  await press('ArrowDown', 'ArrowLeft', 'ArrowLeft')
  assert.equal(await focus(), 'Right')
  await click('[aria-label=Left]')
  assert.equal(await heard(), 'align:left, align:right, align:left')
  // The ids name the rows to hide. The form row, hidden at first by its own off, is not among them
  // and so comes back.
  await page.run(() => lists.trimFloating(['source', 'weight']))
  await press('ArrowDown')
  assert.equal(await focus(), 'Line', 'a row shown again can be reached')

  await page.run(() => lists.openFloating({
    x: 9, y: 99, items: [{ id: 'a', choice: [{ id: 'x', label: 'X', text: 'X' }, { id: 'y', label: 'Y', text: 'Y' }], value: 'x', act: () => document.getElementById('text')!.focus() }],
  }))
  // The act moves the focus into the text field outside, and the list has to stay open and take it
  // back to the button just chosen.
  await press('ArrowRight')
  assert.deepEqual([await boxes(), await focus()], [1, 'Y'])
})

test('a range sends its slider: held to the bounds and the step, once a drag', async () => {
  await open('picture')
  // From the first row ArrowUp wraps to the last, which lands in the number field of the weight.
  await press('ArrowUp')
  const typed = async (text: string) => {
    await page.run(() => (document.activeElement as HTMLInputElement).select())
    await page.type(text)
    await press('Enter')
    return [await heard(), await page.run(() => (document.activeElement as HTMLInputElement).value)]
  }
  // The bounds are 10 to 300 in steps of 5: 900 is cut to 300, 57 falls to 55 and 57,5 rises to
  // 60, with the comma read as a decimal point. The unit may be typed along. A word sends nothing
  // and stays as typed.
  const cases: [typed: string, heard: string, shown: string][] = [
    ['900', 'weight:300', '300'], ['57', 'weight:55', '55'], ['57,5', 'weight:60', '60'], ['80‰', 'weight:80', '80'], ['much', '', 'much'],
  ]
  for (const [text, told, shown] of cases) assert.deepEqual(await typed(text), [told, shown])

  // ArrowUp goes from the number field to the slider. The word typed last changed nothing, so one
  // step to the right leads from 80 to 85.
  await press('ArrowUp', 'ArrowRight')
  assert.equal(await heard(), 'weight:85')
  const [x, y] = await at('.fl-slider', 0.3)
  const mouse = (type: string, to: number) => page.order('Input.dispatchMouseEvent', { type, x: to, y, button: 'left', buttons: 1, clickCount: 1 })
  await mouse('mousePressed', x)
  for (const step of [5, 15, 30]) await mouse('mouseMoved', x + step)
  await mouse('mouseReleased', x + 30)
  // The pattern has room for a single entry, so a value told at each of the three moves would fail
  // it. The number depends on the slider's width and is left open.
  assert.match(await heard(), /^weight:\d+$/)
})

// A menu may hold a field here, which the roles of the web do not foresee; and a list is no part of the page's outline.
const OF_NO_CONCERN = /^(aria-required-children|region|page-has-heading-one|landmark-one-main|document-title)/

test('every list can be read and reached in light and dark', async () => {
  for (const [name, mode] of [['menu', 'light'], ['menu', 'dark'], ['picture', 'dark'], ['tongues', 'light'], ['led', 'light']] as const) {
    await page.run(wanted => lists.paint(wanted), mode)
    await open(name)
    // Opens the Colour submenu too, so that its chips and its field are checked along with the
    // menu.
    if (name === 'menu') await press('ArrowDown', 'ArrowDown', 'ArrowRight')
    assert.deepEqual((await inaccessible(page)).filter(fault => !OF_NO_CONCERN.test(fault)), [], `${name}, ${mode}`)
  }
})
