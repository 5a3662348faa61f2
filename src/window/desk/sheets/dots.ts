// Chromium lays text out in dots of the screen, and what it rounds there has a line end a word earlier or later than on a screen
// with other dots, or in print. So the stacks are laid out as print is, at one dot a pixel, and shown through a scale.

const float = Math.fround
/** One, and its neighbours in single precision. */
const ABOUT_ONE = [1, 1 + 2 ** -23, 1 - 2 ** -24]

let asked: MediaQueryList | undefined

function layDots(): void {
  // A window that is drawn larger tells of it many times, and each write restyles every sheet.
  if (asked?.matches) return
  const dots = float(devicePixelRatio || 1)
  const undo = float(1 / dots)
  // Chromium reckons zooms in single precision, where a number times its inverse may miss one. By so little a line would break
  // elsewhere already, so each sheet makes up for it.
  const rest = ABOUT_ONE.find(by => float(float(dots * undo) * by) === 1) ?? 1
  for (const [name, value] of [['--dots', dots], ['--undots', undo], ['--undots-rest', rest]] as const) {
    document.documentElement.style.setProperty(name, String(value))
  }
  // Nobody says that the window went to another screen; only a question about this one gets another answer.
  if (asked) asked.onchange = null
  asked = matchMedia(`(resolution: ${dots}dppx)`)
  asked.onchange = layDots
}
layDots()
window.addEventListener('resize', layDots)
