// The dialog's page as it is, over a bridge that stands in for the main process.
import './standin'
import { el } from '../../../../src/window/page'
import { views } from '../../../../src/window/dialog/book/draw'
import { buttonRow, content, faultLine } from '../../../../src/window/dialog/frame'
import '../../../../src/window/dialog/main'

// A wide view with nothing in it but the foot, where a test asks for one.
if (JSON.parse(sessionStorage.dialog ?? '{}').wide) {
  views.wide = () => content.replaceChildren(el('p', '', 'wide'), faultLine, buttonRow)
}
