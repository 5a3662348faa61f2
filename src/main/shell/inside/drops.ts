/**
 * Dropped files with their paths. Chromium tells a path only from outside the page and only after the drop's own
 * turn. So the real drop is stopped, the paths are asked, and then the page gets a drop of its own with the same
 * files at the same place, whose paths are known by then.
 */
export function followDrops(pathsOf: (files: File[]) => Promise<string[]>): (file: object) => string {
  const paths = new WeakMap<object, string>()
  window.addEventListener('drop', async event => {
    const files = [...event.dataTransfer?.files ?? []]
    if (!event.isTrusted || !files.length || !event.target) return
    event.preventDefault()
    event.stopImmediatePropagation()
    const { target, clientX, clientY, screenX, screenY, ctrlKey, shiftKey, altKey, metaKey } = event
    // What else the drop carries can only be read in this turn.
    const dataTransfer = new DataTransfer()
    for (const type of event.dataTransfer!.types) if (type !== 'Files') dataTransfer.setData(type, event.dataTransfer!.getData(type))
    const found = await pathsOf(files)
    files.forEach((file, at) => {
      dataTransfer.items.add(file)
      if (found[at]) paths.set(file, found[at])
    })
    target.dispatchEvent(new DragEvent('drop', {
      bubbles: true, cancelable: true, composed: true, dataTransfer, clientX, clientY, screenX, screenY, ctrlKey, shiftKey, altKey, metaKey,
    }))
  }, true)
  return file => paths.get(file) ?? ''
}
