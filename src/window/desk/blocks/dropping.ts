import type { Place } from '../../../common/editor'
import { carriesFile, hovered, imagePaths, run } from '../../page'
import { onStack } from '../views'
import { layerScale, placeDom, spotAt } from '../writing'
import { markDrop } from './dropmark'
import { layImages, pointPlace } from './pictures'

// Pictures dropped onto a sheet go where the pointer is. The place is marked while they hang over it, for the browser marks
// none once the page takes a drop. Documents are left to whoever takes them.

/** Only the drop tells a file's name; until then its type has to do. */
const bringsPictures = (event: DragEvent) => {
  const { cover, word } = hovered(event)
  return carriesFile(event) && cover > 0 && word === 0
}

function showPlace(place: Place | null): void {
  const position = place && placeDom(place)
  const spot = position && spotAt(...position, layerScale())
  markDrop(spot && { left: spot.left - 1, top: spot.middle - spot.line / 2, width: 2, height: spot.line })
}

onStack('dragover', event => {
  if (!bringsPictures(event)) return
  event.preventDefault()
  event.stopPropagation()
  event.dataTransfer!.dropEffect = 'copy'
  showPlace(pointPlace(event.clientX, event.clientY))
})
onStack('dragleave', () => markDrop())

onStack('drop', event => {
  markDrop()
  const paths = carriesFile(event) ? imagePaths(event.dataTransfer!.files) : []
  const place = paths.length ? pointPlace(event.clientX, event.clientY) : null
  if (!place) return
  event.preventDefault()
  event.stopPropagation()
  void run('Dropping pictures', layImages(place, paths))
})
