// The toolbar is one stop of the Tab key, and the arrow keys lead from tool to tool within it.

const controls = (row: HTMLElement) => [...row.querySelectorAll<HTMLElement>('[data-tool]:is(button), [data-tool] :is(button, input)')]

/** The one control of a row that Tab reaches: the one used last, or the first. */
export function layStop(row: HTMLElement, wanted: Element | null = null): void {
  const all = controls(row)
  const stop = all.find(one => one === wanted) ?? all.find(one => one.tabIndex === 0) ?? all[0]
  for (const one of all) one.tabIndex = one === stop ? 0 : -1
}

/** Whether an arrow key still has something to do in a number's text. */
function inText(target: Element, by: number): boolean {
  if (!(target instanceof HTMLInputElement)) return false
  const { selectionStart, selectionEnd, value } = target
  if (selectionStart !== selectionEnd) return selectionEnd! - selectionStart! < value.length
  return selectionStart !== (by < 0 ? 0 : value.length)
}

export function walkTools(row: HTMLElement): void {
  row.addEventListener('focusin', ({ target }) => layStop(row, target as Element))
  // Before the tools hear it: a number field keeps its keys to itself.
  row.addEventListener('keydown', event => {
    const { key, target } = event
    if (event.ctrlKey || event.altKey || event.shiftKey || event.metaKey) return
    const all = controls(row)
    const at = all.indexOf(target as HTMLElement)
    const by = { ArrowLeft: -1, ArrowRight: 1 }[key]
    const typed = target instanceof HTMLInputElement
    const to = by ? at + by : typed ? undefined : { Home: 0, End: all.length - 1 }[key]
    if (at < 0 || to === undefined || (by && inText(target as Element, by))) return
    event.preventDefault()
    event.stopPropagation()
    const next = all[(to + all.length) % all.length]
    next.focus()
    if (next instanceof HTMLInputElement) next.select()
  }, true)
}
