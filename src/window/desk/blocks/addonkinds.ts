import { watchKinds } from '../../pour'
import { repaginate } from '../chapters'
import { desk } from '../state'
import { placeOfHost } from './hosts'

// Add-ons' elements on the desk: drawn by their add-on while it runs, and told to it when the author clicks on one.

watchKinds({
  repour: repaginate,
  listed({ id, kind, data, alt = '' }, host) {
    const at = placeOfHost(host)
    return at && { chapter: desk.view.shownDocId, id, kind, at, data, alt }
  },
})
