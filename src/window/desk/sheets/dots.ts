// Chromium lays text out in dots of the screen, and what it rounds there has a line end a word earlier or later than on a screen
// with other dots, or in print. So the stacks are laid out as print is, at one dot a pixel, and shown through a scale.

let asked: MediaQueryList

function layDots(): void {
  const dots = devicePixelRatio || 1
  document.documentElement.style.setProperty('--dots', String(dots))
  // Nobody says that the window went to another screen; only a question about this one gets another answer.
  if (asked) asked.onchange = null
  asked = matchMedia(`(resolution: ${dots}dppx)`)
  asked.onchange = layDots
}
layDots()
window.addEventListener('resize', layDots)
