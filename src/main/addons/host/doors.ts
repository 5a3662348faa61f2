import type { Plain } from '../../../common/port'
import { desktop } from '../../windows/desktop'
import { LEVELS } from '../packages'
import { ACTS, note, perform, type Act } from './acts'
import { ASKING, whoOf, type Kind, type Surface } from './identity'
import { inTurn } from './turns'

// The doors that the surfaces of add-ons knock at. No name here is one of the program's own bridge, so that a page in
// which strangers' code runs never holds a name that a window holds.

type Answer = (from: Surface, ...args: any[]) => unknown
interface Door { name: string; kinds: readonly Kind[]; answer: Answer; foreign: (name: string) => string }

const doors: Door[] = []
const fromNoSurface = (name: string) => `${name} did not come from an addon surface`
/** What a door says to others that only surfaces in the working window may knock at. */
export const fromElsewhere = (name: string) => `${name} did not come from a workspace or a panel`

/** Opens a door to surfaces of these kinds. It is answered for the add-on whose page asks, whatever stands in its arguments. */
export function surfaceDoor(name: string, kinds: readonly Kind[], answer: Answer, foreign = fromNoSurface): void {
  doors.push({ name, kinds, answer, foreign })
}

type Ear = (from: Surface, ...args: any[]) => void
const ears: { name: string; hears: Ear }[] = []
/** The same for what is only said: nobody is told what became of it. */
export function surfaceEar(name: string, hears: Ear): void {
  ears.push({ name, hears })
}
surfaceEar('log', ({ id, kind }, level, text) => {
  const known = LEVELS.find(one => one === level)
  if (known) note(id, known, kind, text)
})

/** These last as long as the network takes, and nobody else waits for them. */
export const LONG: readonly Act[] = ['netFetch', 'netDownload']
for (const act of Object.keys(ACTS) as Act[]) {
  surfaceDoor(act, ASKING, ({ id }, ...args) => LONG.includes(act) ? perform(id, act, args) : inTurn(id, () => perform(id, act, args)))
}

const kindOf = (name: string) => `host.${name}`

/** Opens them all, once the desktop stands. */
export function register(): void {
  const shell = desktop()
  for (const { name, kinds, answer, foreign } of doors) {
    shell.answer(kindOf(name), async (page, ...args) => {
      const from = whoOf(page, kinds)
      if (!from) throw new Error(foreign(`addon:${name}`))
      return await answer(from, ...args) as Plain
    })
  }
  for (const { name, hears } of ears) {
    shell.hear(kindOf(name), (page, ...args) => {
      const from = whoOf(page)
      if (from) hears(from, ...args)
    })
  }
}
