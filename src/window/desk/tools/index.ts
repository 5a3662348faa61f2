// Formatting on the desk: the commands that change what text looks like, and the keys that never change.
import { fill } from '../rooms'
import { disarm } from '../writing'
import './keys'
import { forgetRange } from './range'

export { alignTo, arm, colourTo, fontTo, formatTo, formTo, insertThing, missingCut, sizeTo } from './commands'
export { toolRange } from './range'

fill('tools', {
  resetTools() {
    disarm()
    forgetRange()
  },
})
