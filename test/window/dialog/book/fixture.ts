// The dialog's page as it is, over a bridge that stands in for the main process.
import './standin'
import { checkChooser } from '../../../../src/window/dialog/book/choices'
import { views } from '../../../../src/window/dialog/book/draw'
import { advNumber, advSwitch } from '../../../../src/window/dialog/book/rows'
import { buttonRow, content, faultLine } from '../../../../src/window/dialog/frame'
import '../../../../src/window/dialog/main'

// A wide view with one control of each sort, where a test asks for one.
const { wide } = JSON.parse(sessionStorage.dialog ?? '{}')
const put: unknown[] = []
if (wide) {
  views.wide = () => content.replaceChildren(
    advNumber('number', { min: 1, max: 60, step: 0.05, unit: 'mm' }, 1.7, true, value => put.push(value)).box,
    advSwitch('switch', true, on => put.push(on)).box,
    checkChooser('grammar'), faultLine, buttonRow,
  )
}
Object.assign(globalThis, { put })
