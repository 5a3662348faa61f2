// Two chapters side by side, and a second version beside its chapter.
import { fill } from '../rooms'
import { forgetHalves } from './halves'
import { closeSecond } from './reading'
import { fetchSeconds, loneRows, showSeconds, tellSeconds } from './secondversions'

export { leaveBeside } from './secondversions'
export { closeHalf, closeOther, halvesNow, openHalf, restoreHalves, swapHalves, switchHalf, type Side } from './halves'

fill('halves', { forgetHalves, closeSecond, fetchSeconds, tellSeconds, showSeconds, loneRows })
