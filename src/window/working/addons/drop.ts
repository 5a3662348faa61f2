import { api, carriesFile, el, hovered, iconSpan, run, say, t, veiled } from '../../page'
import { bringArchives } from './taking'

// An archive of an add-on dropped anywhere on the window. A document, a cover or a typeface travels on to its own place.

const cover = el('div')
cover.id = 'addondrop'
cover.hidden = true
const what = el('p', 'dropsays')
const how = el('p')
what.dataset.t = 'addon.drop.what'
how.dataset.t = 'addon.drop.how'
cover.append(iconSpan('extension'), what, how)

const hide = () => { cover.hidden = true }

function over(event: DragEvent): void {
  if (veiled() || !carriesFile(event) || !hovered(event).zip) return
  event.preventDefault()
  event.stopPropagation()
  event.dataTransfer!.dropEffect = 'copy'
  if (!cover.hidden) return
  cover.hidden = false
  // The surface takes no focus, and nothing else would tell of it.
  say(t('addon.drop.what'))
}

function drop(event: DragEvent): void {
  if (!carriesFile(event)) return
  hide()
  const paths = [...event.dataTransfer!.files].map(file => api.filePath(file)).filter(path => /\.zip$/i.test(path))
  if (!paths.length || veiled()) return
  event.preventDefault()
  event.stopPropagation()
  void run('Add-on', bringArchives(paths))
}

/** Takes drags of archives before any view sees them. */
export function watchAddonDrops(): void {
  document.body.append(cover)
  document.addEventListener('dragover', over, true)
  document.addEventListener('dragleave', event => { if (!event.relatedTarget) hide() }, true)
  document.addEventListener('dragend', hide, true)
  document.addEventListener('drop', drop, true)
}
