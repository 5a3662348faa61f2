// The room where the code of add-ons runs: beside the author's book, each in a place and a process of its own, and with
// nothing but what its manifest names.
//
// To let add-ons do something new with the program's data (an act):
//   1. add its row with the permission it needs to ACTS (acts.ts), or null where any add-on that runs may do it;
//   2. `serves('tree', (id, ...args) => answer)` says what it answers. Who asks, and whether it may, is settled by then.
//   A surface asks it by `ask('tree', ...args)` (src/addon). A worker may ask only those named in SHARED (workers.ts).
//
// To let them contribute something (a point: shortcuts, menu rows, checks):
//   1. `const keys = point<Key>('key')` makes its table in the register (services/register.ts). `keys.add(id, name, value)`
//      lays an entry for its owner, `keys.list()` is what windows draw. An entry goes with its add-on by itself.
//   2. `surfaceDoor('keys.add', ['workspace', 'panel'], ({ id, kind, view }, ...args) => …)` opens the door for surfaces,
//      `workerActs('checksAdd', (id, ...args) => …)` the one for workers. First ask `mustRun(id)` or `mustHave(id, need)`,
//      then hold what came to its form: everything in `args` is a stranger's.
//   3. `follow({ built, gone, dropped, begun, … })` (following.ts) tells the point when add-ons come, change and go.
//   4. Presses go back to the page that laid the entry by `view.page.send(…)`, calls into a worker by
//      `workerCall(id, name, args, patience, kind)`; `workerReady(id)` first where the worker has to have laid something.
//   A file of the point's own in the folder `points`, named in its `index.ts`, is loaded and opened with the rest.
//
// What a refusal says begins with the call it refuses, and nothing has changed by then.
import './data'
import './events'

export { allows, grants, mustHave, mustRun, note, runs, serves, sources, type Act } from './acts'
export { isLabel } from './described'
export { hole, press } from './dialogs'
export { fromElsewhere, register, surfaceDoor } from './doors'
export { watchDrawing } from './drawing'
export { heard, listened, opened } from './events'
export { follow, tellPoints, type Follower } from './following'
export { ASKING, standing, surfaces, whoOf, type Kind, type Surface } from './identity'
export { drop, rebook, reload, repaint, rescale, respeak, stopping, tell } from './moving'
export { over } from './over'
export { unlay } from './overlays'
export { isAddonPage, serveSurface } from './pages'
export { sendPress } from './pressing'
export { barred, devtools, hang, hide, pickFrame, show, shown, showPanel } from './surfaces'
export { tellLast } from './turns'
export { stopWorker, stopWorkers, Unreached, workerActs, workerCall, workerReady, workerRuns, WORKER_PATIENCE } from './workers'
