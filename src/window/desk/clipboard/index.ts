// The clipboard of the desk: what a copied passage becomes for this program and for others, and what comes in.
import { fill } from '../rooms'
import './pasting'
import { clipHtml, clipText } from './writing'

export { clipHtml, clipText } from './writing'

fill('clipboard', { clipHtml, clipText })
