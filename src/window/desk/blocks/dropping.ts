import type { Place } from '../../../common/editor'
import { carriesFile, el, hovered, imagePaths, run } from '../../page'
import { onStack } from '../views'
import { layerScale, placeDom, spotAt } from '../writing'
import { layImages, pointPlace } from './pictures'
import './dropping.css'

// Pictures dropped onto a sheet go where the pointer is. A bar shows the place while they hang over it, for the browser
// marks none once the page takes a drop. Documents are left to whoever takes them.

const mark = el('div', 'dropmark')

/** Only the drop tells a file's name; until then its type has to do. */
const bringsPictures = (event: DragEvent) => {
  if (!carriesFile(event)) return false
  const { cover, word } = hovered(event)
  return cover > 0 && word === 0
}

function showPlace(place: Place | null): void {
  const position = place && placeDom(place)
  const spot = position && spotAt(...position, layerScale())
  if (!spot) return mark.remove()
  Object.assign(mark.style, { left: `${spot.left}px`, top: `${spot.middle - spot.line / 2}px`, height: `${spot.line}px` })
  if (!mark.isConnected) document.body.append(mark)
}

onStack('dragover', event => {
  if (!bringsPictures(event)) return
  event.preventDefault()
  event.stopPropagation()
  event.dataTransfer!.dropEffect = 'copy'
  showPlace(pointPlace(event.clientX, event.clientY))
})
onStack('dragleave', () => mark.remove())

onStack('drop', event => {
  mark.remove()
  const paths = carriesFile(event) ? imagePaths(event.dataTransfer!.files) : []
  const place = paths.length ? pointPlace(event.clientX, event.clientY) : null
  if (!place) return
  event.preventDefault()
  event.stopPropagation()
  void run('Dropping pictures', layImages(place, paths))
})
