// Two chapters side by side, and a second version beside its chapter.
import { useDesk } from '../../working/volumes'
import { fill } from '../rooms'
import { forgetHalves, restoreHalves } from './halves'
import { closeSecond } from './reading'
import { fetchSeconds, loneRows, showSeconds, tellSeconds } from './seconds'

export { closeHalf, HALF_COMMANDS, halvesNow, openHalf, swapHalves, switchHalf, type Side } from './halves'

fill('halves', { forgetHalves, closeSecond, fetchSeconds, tellSeconds, showSeconds, loneRows })
useDesk({ restoreHalves })
