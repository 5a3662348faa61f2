// Two chapters side by side, and a second version beside its chapter.
import { useDesk } from '../../working/volumes'
import { fill } from '../rooms'
import { forgetHalves, restoreHalves } from './halves'

export { closeHalf, HALF_COMMANDS, halvesNow, openHalf, swapHalves, switchHalf, type Side } from './halves'

fill('halves', { forgetHalves })
useDesk({ restoreHalves })
