import type { Browser } from './browser'
import type { ShellOptions, Size } from './contract'
import { listeners, type Listeners } from './events'
import type { Order, Side, Sign, Space } from './signs'

export type State = 'normal' | 'minimised' | 'maximised'
interface StageEvents {
  frame: [id: string, frameId: string]    // the frame of an order to make one, as Chromium names it
  space: []; dark: []; state: [State]; close: []; gone: []
  pressed: [id: string]; restore: [id: string]; grip: [id: string]; strayed: []
  pull: [id: string, side: Side, x: number, y: number]
}

/** The one app window and the page of the layer's own in it, on which every window of the program is a frame. */
export interface Stage extends Pick<Listeners<StageEvents>, 'on'> {
  /** Orders of one turn are carried out together, in their order. */
  order(...order: Order): void
  space(): Space
  dark(): boolean
  state(): State
  setState(state: State): void
  /** The size the window has, or goes back to when it is restored. */
  normal(): Size
  resize(size: Size): void
  /** Runs an expression on the stage as if the author had pressed something there. */
  run(expression: string): Promise<any>
  /** How long the next picture takes, in ms; 0 where nobody could see it. */
  drawn(): Promise<number>
  forward(): void
  /** Opens the developer tools in a window of their own; they always show the whole stage. */
  tools(): Promise<boolean>
}

/** A stage that takes orders already, while Chromium is still on its way up with it. */
export interface ComingStage extends Stage {
  /** Brings it up on the app window's session; over once all that was ordered before is under way. */
  stand(browser: Browser, target: string, session: string): Promise<void>
}

const BEGIN = `function(orders) {
  if ('begin' in window) begin(orders)
  else if (document.readyState === 'loading') addEventListener('DOMContentLoaded', () => begin(orders))
}`

const DRAWN = `new Promise(done => {
  const from = performance.now()
  document.addEventListener('visibilitychange', () => done(0), { once: true })
  if (document.hidden) done(0)
  else requestAnimationFrame(() => done(performance.now() - from))
})`

const STATES: Record<string, State> = { normal: 'normal', minimized: 'minimised', maximized: 'maximised', fullscreen: 'maximised' }
const FRAME_MOST = 100      // pixels, title bar and borders together
const WINDOW_STATES: Record<State, string> = { normal: 'normal', minimised: 'minimized', maximised: 'maximized' }

/** A stage for which no Chromium stands yet. */
export function layStage(place?: ShellOptions['place']): ComingStage {
  let browser: Browser
  let target = ''
  let session = ''
  const events = listeners<StageEvents & { ready: [] }>()
  const send = (method: string, params?: object) => browser.send(method, params, session)
  const tell = (method: string, params?: object) => { send(method, params).catch(() => {}) }   // where nobody waits
  let space: Space = { width: 0, height: 0, scale: 1, room: { width: 0, height: 0 } }
  let dark = false
  let state: State = 'normal'
  let aim: State | null = null          // a state that is on its way; a window manager takes its time
  let normal: Size | null = place ?? null
  let asked: Size | null = null         // a size that is on its way
  let later: Size | null = null         // one that was given while the window was not restored
  let waiting: Order[] = []
  let begun = false                     // whether the page takes orders one by one
  let early: (() => void)[] | null = []       // what only a standing window can do
  const making: string[] = []
  const framed = new Set<string>()
  let windowId = 0
  let context = 0
  const ready = new Promise<void>(done => events.on('ready', done))

  const heard = (method: string, params: any) => {
    if (method === 'Runtime.bindingCalled' && params.name === 'signal') {
      const [name, ...rest] = JSON.parse(params.payload) as Sign
      if (name === 'space') { space = rest[0] as Space; readState().catch(() => {}); settle(); events.emit('space') }
      else if (name === 'dark') { dark = rest[0] as boolean; events.emit('dark') }
      else if (name === 'ready') { begun = true; waiting.splice(0, rest[0] as number); carry(); events.emit('ready') }
      else events.emit(name, ...rest as any)
    }
    if (method === 'Page.frameAttached') events.emit('frame', making.shift()!, params.frameId)
    // The page may have started without this process, so whatever of it stands is taken up, and its first signs are asked for.
    if (method === 'Runtime.executionContextCreated' && params.context.auxData.isDefault && params.context.auxData.frameId === target) {
      context = params.context.id
      tell('Runtime.addBinding', { name: 'signal' })
      tell('Runtime.callFunctionOn', { functionDeclaration: BEGIN, executionContextId: context, arguments: [{ value: waiting }] })
    }
    if (method === 'Inspector.targetCrashed') events.emit('gone')
    // Left unanswered, Chromium's own question would stay on the screen.
    if (method === 'Page.javascriptDialogOpening') {
      tell('Page.handleJavaScriptDialog', { accept: false })
      useOnce()
      if (params.type === 'beforeunload') events.emit('close')
    }
  }
  const carry = () => {
    if (!begun || !waiting.length) return
    tell('Runtime.callFunctionOn', { functionDeclaration: 'function(orders) { carry(orders) }', executionContextId: context, arguments: [{ value: waiting }] })
    waiting = []
  }
  const standing = (fn: () => void) => { if (early) early.push(fn); else fn() }

  // The question before a close is asked only on a page that was used since it was loaded or asked.
  const useOnce = () => tell('Runtime.evaluate', { expression: '1', userGesture: true })

  // Chromium tells no change of its window's state, so it is asked whenever the stage sees a change of its own.
  const readState = async () => {
    const { windowId: id, bounds } = await browser.send('Browser.getWindowForTarget', { targetId: target })
    windowId = id
    const now = STATES[bounds.windowState] ?? 'normal'
    if (now === aim) aim = null
    if (now !== state) {
      // Some window managers give a restored window its place and not the keyboard.
      if (state === 'minimised') tell('Page.bringToFront')
      state = now
      if (now === 'normal' && later) resize(later)
      events.emit('state', now)
    }
    return bounds as Size
  }
  // While maximised the window has the maximised size, so the one to go back to is kept here. The state follows the
  // size with some delay, and only a size that has stood for a while is surely none of that kind.
  let settling: NodeJS.Timeout | undefined
  const settle = () => {
    clearTimeout(settling)
    settling = setTimeout(async () => {
      const bounds = await readState().catch(() => null)
      if (!bounds || (aim ?? state) !== 'normal' || asked || later) return
      normal = { width: space.width, height: space.height }
      readFrame(bounds)
    }, 300).unref()
  }
  const setBounds = (bounds: object) => browser.send('Browser.setWindowBounds', { windowId, bounds }).catch(fault => console.error('The window does not take its place:', fault.message))

  /** Whether the stage takes another size within this time, in ms. */
  const changes = (within: number) => new Promise<boolean>(done => {
    const { width, height } = space
    const off = events.on('space', () => { if (width !== space.width || height !== space.height) end(true) })
    const late = setTimeout(() => end(false), within).unref()
    const end = (changed: boolean) => { off(); clearTimeout(late); done(changed) }
  })

  // What the system's frame takes of the window. Window and stage change one after the other, seconds apart on a busy
  // machine, so it is read while both rest, and what is too much for a frame is a change on its way.
  let frame: Size | null = null
  const readFrame = (bounds: Size) => {
    const [width, height] = [bounds.width - space.width, bounds.height - space.height]
    if (Math.min(width, height) >= 0 && Math.max(width, height) < FRAME_MOST) frame = { width, height }
  }

  // While the window's state or an earlier size is still on its way an order may miss, so it is given again once the
  // stage has come to rest. A window manager may refuse; then the author's own size counts again.
  const fit = async (wanted: Size, moving: boolean) => {
    const fits = () => wanted.width === space.width && wanted.height === space.height
    for (let orders = 0; orders < 5;) {
      const bounds = await readState()
      if (asked !== wanted) return
      if ((aim ?? state) !== 'normal') { later = wanted; break }
      if (fits() && !(moving && await changes(300))) break
      moving = false
      if (state === 'normal') {
        if (orders++ && !frame) readFrame(bounds)
        await setBounds({ width: wanted.width + (frame?.width ?? 0), height: wanted.height + (frame?.height ?? 0) })
      }
      await changes(state === 'normal' ? 1000 : 100)
      while (!fits() && await changes(200));
      // From here on every other size is the author's.
      if (fits()) break
    }
    if (asked !== wanted) return
    asked = null
    settle()
  }

  const setState = async (wanted: State) => {
    aim = wanted === state ? null : wanted
    // What was minimised while maximised comes back maximised at the first call.
    if (wanted === 'normal' && state !== 'normal') await setBounds({ windowState: 'normal' })
    await setBounds({ windowState: WINDOW_STATES[wanted] })
    await readState()
    void arrive(wanted)
  }
  /** Looks after a state that is on its way, until it is there or a window manager has surely refused it. */
  const arrive = async (wanted: State) => {
    for (let times = 0; aim === wanted && times < 50; times++) {
      await changes(100)
      await readState().catch(() => {})
    }
    if (aim === wanted) aim = null
  }

  const resize = ({ width, height }: Size) => {
    const moving = asked !== null || aim !== null
    // Where the screen has no room for it, the window has been given what there is.
    normal = { width: width > space.room.width ? space.width : width, height: height > space.room.height ? space.height : height }
    later = (aim ?? state) === 'normal' ? null : normal
    asked = later ? null : normal
    if (asked) fit(asked, moving).catch(() => {})
  }

  return {
    async stand(...at) {
      [browser, target, session] = at
      browser.hear(session, heard)
      for (const domain of ['Page', 'Runtime', 'Inspector']) tell(`${domain}.enable`)
      // The frames that wait already are laid by the page's own script: the first of them loads as early as it can.
      tell('Runtime.addBinding', { name: 'signal' })
      tell('Page.addScriptToEvaluateOnNewDocument', { source: `const laid = ${JSON.stringify(waiting)}` })
      await Promise.all([ready, place?.maximised ? readState().then(() => setState('maximised')) : readState()])
      useOnce()
      if ((aim ?? state) === 'normal') normal = { width: space.width, height: space.height }
      const waited = early ?? []
      early = null
      for (const fn of waited) fn()
    },
    on: events.on,
    space: () => space,
    dark: () => dark,
    state: () => aim ?? state,
    normal: () => normal?.width ? normal : space,
    order(...order) {
      // A frame joins the page with its first address; an empty one would load nothing first and take longer.
      if (order[0] === 'go' && !framed.has(order[1])) making.push(order[1])
      if (order[0] === 'go') framed.add(order[1])
      if (waiting.push(order) === 1) queueMicrotask(carry)
    },
    setState: wanted => standing(() => { setState(wanted).catch(() => {}) }),
    resize: size => standing(() => resize(size)),
    async run(expression) {
      const { result, exceptionDetails } = await send('Runtime.evaluate', { expression, awaitPromise: true, returnByValue: true, userGesture: true })
      if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
      return result.value
    },
    drawn: () => send('Runtime.evaluate', { expression: DRAWN, awaitPromise: true, returnByValue: true }).then(({ result }) => Number(result.value) || 0, () => 0),
    forward: () => standing(() => tell('Page.bringToFront')),
    tools: () => browser.send('Target.openDevTools', { targetId: target }).then(() => true, () => false),
  }
}
