// What is painted anew between press and release never hears its click.

let pressed = false
let due: (() => void) | null = null

/** Paints now, or once the pointer is let go and its click is through; of several paintings the last one counts. */
export function paintAfterPress(paint: () => void): void {
  if (pressed) due = paint
  else paint()
}

function release(): void {
  pressed = false
  const paint = due
  due = null
  paint?.()
}

/** Lays the listeners; once a page, by whoever paints tiles. */
export function watchPresses(): void {
  window.addEventListener('pointerdown', () => { pressed = true }, true)
  // The click has found its element; what it does may paint.
  window.addEventListener('click', () => { pressed = false }, true)
  for (const type of ['pointerup', 'pointercancel']) window.addEventListener(type, () => setTimeout(release), true)
  // A window that comes up under the pointer takes the release for itself.
  window.addEventListener('blur', () => setTimeout(release))
}
