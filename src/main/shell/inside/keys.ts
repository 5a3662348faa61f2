/**
 * The combination a keystroke makes, written like `Ctrl+Alt+Shift+N`: the modifiers in this order, then the
 * character in capitals or the key's name. On a Mac the Command key is the one called Ctrl.
 */
function combinationOf(event: KeyboardEvent): string {
  const mac = navigator.platform.startsWith('Mac')
  if ((mac ? event.ctrlKey : event.metaKey) || event.getModifierState('AltGraph')) return ''
  const base = event.key.length === 1 ? event.key.toUpperCase() : event.key
  return `${(mac ? event.metaKey : event.ctrlKey) ? 'Ctrl+' : ''}${event.altKey ? 'Alt+' : ''}${event.shiftKey ? 'Shift+' : ''}${base}`
}

/** Keeps held combinations from the page and tells each; answers how the list is replaced. */
export function holdKeys(pressed: (combination: string) => void): (combinations: string[]) => void {
  let held = new Set<string>()
  const stopped = new Set<string>()
  const stop = (event: KeyboardEvent) => { event.preventDefault(); event.stopImmediatePropagation() }
  window.addEventListener('keydown', event => {
    if (!event.isTrusted || !held.size) return
    const combination = combinationOf(event)
    if (!held.has(combination)) return
    stop(event)
    stopped.add(event.code)
    pressed(combination)
  }, true)
  // The page never saw the key go down, so it does not see it come up either.
  window.addEventListener('keyup', event => {
    if (stopped.delete(event.code)) stop(event)
  }, true)
  return combinations => { held = new Set(combinations) }
}
