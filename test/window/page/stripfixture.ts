/*
 * Puts the strip's functions on window for the strip tests, over a clock they move by hand. The
 * clock and the bridge are imported ahead of the page, so both are evaluated before its modules.
 */
import { pass } from './clock'
import { hear, told } from './standin'
import { hideStrip, notify, realPress, say, setTexts, showStrip, startFrame, startPage, tellOwnWork, unnotify, type Held, type Line, type StripButton } from '../../../src/window/page'

startPage()
startFrame()
setTexts({ a: 'One', b: 'Two', 'strip.grammarLoad': '{done}/{all}', 'strip.grammarReady': 'Ready' }, 'en')
tellOwnWork()
// Functions do not travel from a test: its buttons get their deed here, which notes who pressed.
const page = window as any
const able = (button: StripButton): StripButton => ({ ...button, act: press => { page.pressed = realPress(press) } })
/**
 * Looked up only now, after the start calls.
 */
const strip = document.getElementById('strip')!
Object.assign(page, {
  pass, hear, told, strip, hideStrip, unnotify, say,
  showStrip: (key: string, values: null, buttons: StripButton[] | null, held: Held) => showStrip(key, values, buttons?.map(able), held),
  notify: (line: Line, ...rest: [string, boolean]) => notify({ ...line, action: line.action && able(line.action) }, ...rest),
  // Hiding leaves the old text in the element, so the hidden flag is asked first.
  stands: () => strip.hidden ? null : strip.querySelector('.stripsaid')!.textContent,
  // The wait of one microtask lets a picture that is still pending be sent before the last one is
  // read.
  picture: async () => { await Promise.resolve(); return told.filter(([kind]) => kind === 'strip.mirror').at(-1)?.[1] },
})
