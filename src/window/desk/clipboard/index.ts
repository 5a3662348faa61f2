// The clipboard of the desk: what a copied passage becomes for this program and for others, and what comes in.
import './pasting'

export { clipHtml, clipText } from './writing'
