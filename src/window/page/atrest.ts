// What is painted anew while the author has hold of it is lost to them: a tile pressed never hears its click, a menu
// has nothing left to act on, and a field goes with the name being typed in it.

const holds: (() => boolean)[] = []
/** Keeps what stands for as long as this is so; whoever ends it says `atRest`. */
export const keepWhile = (held: () => boolean): void => { holds.push(held) }

const due = new Set<() => void>()

/** Paints now, or once the author has let go; a painting that is due already is not done twice. */
export function paintAtRest(paint: () => void): void {
  due.add(paint)
  paintDue()
}

function paintDue(): void {
  if (!due.size || holds.some(held => held())) return
  const paints = [...due]
  due.clear()
  for (const paint of paints) paint()
}

/** The author has let go. What is due is painted after all that this leads to, which may take hold again. */
export const atRest = (): void => { setTimeout(paintDue) }

let pressed = false
keepWhile(() => pressed)

/** Lays the listeners for presses; once a page, by whoever paints at rest. */
export function watchPresses(): void {
  window.addEventListener('pointerdown', () => { pressed = true }, true)
  // The click has found its element; what it does may paint.
  window.addEventListener('click', () => { pressed = false }, true)
  const letGo = () => setTimeout(() => {
    pressed = false
    paintDue()
  })
  for (const type of ['pointerup', 'pointercancel']) window.addEventListener(type, letGo, true)
  // A window that comes up under the pointer takes the release for itself.
  window.addEventListener('blur', letGo)
}
