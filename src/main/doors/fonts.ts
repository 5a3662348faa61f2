import { facesNow } from '../addons/packages'
import { addFamily, listFamilies, lookAt, removeFamily, titlesIn } from '../library/fonts'
import { broadcast } from '../windows/desktop'
import type { Handlers } from './doors'

/** Every window reads its faces again. */
const changed = () => broadcast('fonts.onChanged')

/** The doors to the author's own typefaces, and to the faces the program offers. */
export const fontDoors = {
  fonts: {
    list: () => listFamilies(),
    entries: () => facesNow(),
    look: (_from, paths) => lookAt(paths),
    usage: (_from, family) => titlesIn(family),
    add: (_from, family, plan) => addFamily(family, plan, changed),
    remove: (_from, family) => removeFamily(family, changed),
  },
} satisfies Handlers
