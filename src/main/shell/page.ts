import { createHash, randomUUID } from 'node:crypto'
import { setTimeout as pause } from 'node:timers/promises'
import type { Browser } from './browser'
import { drop, fulfil, isLocalFile, type Request } from './bytes'
import type { Answer, Frame, Page, PageEvents, Plain, Size } from './contract'
import type { Doors } from './doors'
import { listeners, type Listeners } from './events'
import type { Lend } from './lending'
import { inPieces, isPiece, joining, type Message } from './pieces'
import { pack, unpack } from './plain'
import { timeOf } from './profile'
import { PING_MS, watchRest } from './rest'
import { scriptText } from './scripts'
import type { Press } from './signs'

/** What a page needs of the place it stands in: a frame on the stage, or a page of its own that is only printed. */
export interface Ground {
  go(address: string): void
  zoom(factor: number): void
  giveKeys(back?: boolean): void
  print(paper: Size): Promise<AsyncIterable<Uint8Array>>
  tools(): Promise<boolean>
}

export interface PageParts {
  name: string; script: string; given?: Plain
  bar: boolean              // whether it draws the bar of a window that can be moved
  depth: number             // how many pages stand around it
  frame: () => Frame
  ground: Ground
  doors: Doors
  serve(from: Page, path: string): Promise<Answer | null>
  localFile(path: string): Promise<Answer | null>
  lend: Lend
}

/** What happens to a page that only the layer itself listens to. */
export interface OwnSigns { bar: Press; scheme: [string]; pointer: []; tab: [] }

/** The layer's own hold on a page. */
export interface HeldPage {
  name: string
  page: Page
  own: Listeners<OwnSigns>
  attached: Promise<void>
  /** Its target came up and stands still. */
  attach(browser: Browser, session: string, frameId: string): void
  request(browser: Browser, session: string, request: Request): Promise<void>
  send(method: string, params?: object): Promise<any>
  /** The text an expression gives in the page, '' where there is none. */
  read(expression: string): Promise<string>
  /** The pointer has gone to another page. */
  leave(): void
  /** Its scripts stand still, or go on. */
  still(on: boolean): void
  /** It was found to send the keyboard away from others. */
  snatches(): void
  lose(reason: string): void
  end(): void
}

const BINDING = 'toMain'
const PORT = 'port'
/** From how many bytes on a typeface waits for the page's first frame, and how long at most, in ms. */
const HEAVY = 100_000
const HEAVY_MS = 50
/** The most that is heard of an add-on's page within a second: what it asks, loads and writes. */
const MOST_SIGNS = 3000

/** The most that may wait for an add-on's page, in characters and bytes. One that never rests takes nothing. */
const MOST_OWED = 512 * 1024 * 1024
/** How long a page is looked at that keeps the author waiting, in ms. A script that takes half of that bothers them. */
const SLOW_MS = 5000

let serial = 0
const hosts = new Map<string, number>()

/** An add-on's id holds a dot, a page's name never does. */
export const isAddon = (name: string) => name.includes('.')

/**
 * The host a page's origin stands on: one label, since Chromium takes all below one label for one site and lets
 * them share a process. Pages of one add-on share its host; every page of the program has its own.
 */
function hostOf(name: string): string {
  if (isAddon(name)) return `a${createHash('sha256').update(name).digest('hex').slice(0, 32)}`
  const count = (hosts.get(name) ?? 0) + 1
  hosts.set(name, count)
  return count > 1 ? `${name}-${count}` : name
}

const originOf = (name: string): string => `http://${hostOf(name)}.localhost`
/** Under which key the browser stores what an add-on's pages lay down: they stand on the stage, which is a file. */
export const storeOf = (addon: string): string => `${originOf(addon)}/^0file://`

export function openPage(parts: PageParts): HeldPage {
  const { name, doors } = parts
  const origin = originOf(name)
  const events = listeners<PageEvents>()
  const own = listeners<OwnSigns>()
  const wire: [string, string] = [randomUUID(), randomUUID()]
  let source = ''
  const port = () => source ||= portText(parts, wire)
  let live = true
  let browser: Browser | null = null
  let session = ''
  let frameId = ''
  let context = 0                       // the port's own world, 0 while no document stands
  let zoom = 1
  let keys = false
  let held: string[] = []
  let coming: { address: string; done(): void; failed(reason: Error): void } | null = null
  let worlds = new Map<string, Promise<number>>()
  /** The add-ons' worlds by their contexts, and in which of them each script stands. */
  const worldNames = new Map<number, string>()
  const scripts = new Map<string, string>()
  let pinging: NodeJS.Timeout | null = null
  /** Whether it was told to stand still for a while. */
  let stands = false

  // Chromium leaves the orders of a page that died unanswered.
  const unanswered = new Set<(reason: Error) => void>()
  const isGone = () => new Error(`the page "${name}" is gone`)
  const send = (method: string, params: object = {}) => new Promise<any>((done, failed) => {
    if (!live || !browser) return failed(isGone())
    unanswered.add(failed)
    browser.send(method, params, session).then(done, failed).finally(() => unanswered.delete(failed))
  })
  const hand = (to: number, text: string) =>
    send('Runtime.callFunctionOn', { functionDeclaration: 'function(text){take(text)}', executionContextId: to, arguments: [{ value: text }] }).catch(() => {})
  /** Has a document hold a file of the disk as if the author had chosen it in a file field: Chromium is told its path alone. */
  const choose = async (file: string, contextId: number): Promise<string> => {
    const { result: { objectId } } = await send('Runtime.evaluate', { expression: "Object.assign(document.createElement('input'), { type: 'file' })", contextId })
    await send('DOM.setFileInputFiles', { files: [file], objectId })
    return objectId
  }
  const lendTo = (to: number) => (bytes: Uint8Array) => parts.lend(bytes, async file => {
    const objectId = await choose(file, to)
    const { exceptionDetails } = await send('Runtime.callFunctionOn', {
      objectId, awaitPromise: true, functionDeclaration: 'async function(){take(new Uint8Array(await this.files[0].arrayBuffer()))}',
    })
    send('Runtime.releaseObject', { objectId }).catch(() => {})
    if (exceptionDetails) throw new Error(exceptionDetails.text)
  })
  /** The way down to each document of an add-on's page. */
  const ways = new Map<number, (message: Message) => number>()
  const down = (to: number, ...message: unknown[]) => {
    const apart: Uint8Array[] = []
    const text = pack(message, isAddon(name) ? apart : undefined)
    if (!live || !to) return
    if (!isAddon(name)) return void hand(to, text)
    if (!ways.has(to)) ways.set(to, inPieces(piece => hand(to, piece), lendTo(to)))
    if (ways.get(to)!({ text, apart }) > MOST_OWED) self.lose('flooded')
  }
  // What a page writes down names the host it stands on; an add-on's author knows another address.
  const named = (text: string) => isAddon(name) ? text.replaceAll(origin, `calvenor-addon://${name}`) : text
  const line = (level: string, text: string, source?: string, at?: number) => events.emit('line', level, named(text), source ? named(source) : undefined, at)

  const settleLoad = (fault?: Error) => {
    const load = coming
    coming = null
    if (fault) load?.failed(fault)
    else load?.done()
  }

  const page: Page = {
    id: ++serial,
    get frame() { return parts.frame() },
    get live() { return live },
    load(path) {
      if (!live) return Promise.reject(isGone())
      settleLoad(new Error('another page was loaded'))
      const address = new URL(path, origin + '/').href
      pinging ??= setInterval(() => { if (context) watch.ping() }, PING_MS).unref()
      return new Promise((done, failed) => {
        // A request names no place within the page.
        coming = { address: address.split('#')[0]!, done, failed }
        parts.ground.go(address)
        // While Chromium makes the frame.
        setImmediate(port)
      })
    },
    send: (kind, ...args) => down(context, 'send', kind, ...args),
    zoom: () => zoom,
    setZoom(factor) {
      if (!live || factor === zoom) return
      zoom = factor
      parts.ground.zoom(factor)
    },
    giveKeys: back => { if (live) parts.ground.giveKeys(back) },
    hasKeys: () => keys,
    holdKeys(combinations) {
      held = combinations
      down(context, 'hold', held)
    },
    async paste() { await send('Input.dispatchKeyEvent', { type: 'rawKeyDown', commands: ['paste'] }) },
    // A file the size of a photograph would hold up every other message on the pipe.
    async lend(file) {
      const objectId = await choose(file, context)
      const { result } = await send('Runtime.callFunctionOn', { objectId, functionDeclaration: 'function(){return URL.createObjectURL(this.files[0])}', returnByValue: true })
      return result.value as string
    },
    async world(world) {
      if (!context) throw new Error('no page is loaded')
      const known = worlds.get(world)
      const made = known ?? makeWorld(world)
      if (!known) worlds.set(world, made)
      const contextId = await made
      return {
        async run(source, address) {
          const faults = ({ exceptionDetails: fault }: any) => { if (fault) throw new Error(faultText(fault, address)) }
          const script = await send('Runtime.compileScript', { expression: source, sourceURL: address, persistScript: true, executionContextId: contextId })
          faults(script)
          faults(await send('Runtime.runScript', { scriptId: script.scriptId, executionContextId: contextId, silent: true }))
        },
      }
    },
    tools: async () => live && parts.ground.tools(),
    print: paper => parts.ground.print(paper),
    on: events.on,
  }

  const makeWorld = async (world: string): Promise<number> => {
    const { executionContextId } = await send('Page.createIsolatedWorld', { frameId, worldName: `world:${world}` })
    worldNames.set(executionContextId, world)
    // Only a debugger that listens already can look into a page that never rests.
    if (worldNames.size === 1) {
      await send('Debugger.enable')
      await send('Debugger.setBreakpointsActive', { active: false })
    }
    const ends = [randomUUID(), randomUUID()]
    await send('Runtime.evaluate', { expression: stubText([ends[1], ends[0]], true), contextId: executionContextId })
    down(context, 'world', world, ends)
    return executionContextId
  }

  const watch = watchRest({
    answer: () => send('Runtime.evaluate', { expression: '1' }),
    stuck: () => events.emit('stuck'),
    stop: () => { if (worldNames.size) send('Debugger.pause').catch(() => {}) },
    go(end) {
      send('Debugger.resume', { terminateOnResume: end !== undefined }).catch(() => {})
      // The first that the page does then, or the script would hear the author's next key.
      if (end) down(context, 'rest', end)
    },
    looping: world => events.emit('looping', world),
  })
  const paused = ({ callFrames }: any) => watch.stopped(callFrames.map(({ location }: any) => scripts.get(location.scriptId)).find(Boolean))

  // Whose code runs while the page keeps the author waiting, nobody in the page can say.
  let looking = false
  const findSlow = async () => {
    if (looking) return
    looking = true
    try {
      await send('Profiler.enable')
      await send('Profiler.start')
      await pause(SLOW_MS)
      const { profile } = await send('Profiler.stop')
      for (const [world, ms] of timeOf(profile, ({ scriptId }) => scripts.get(scriptId))) if (ms > SLOW_MS / 2) events.emit('bothering', world, 'slow')
    } catch { /* The page has gone. */ }
    looking = false
  }

  let join = joining()
  const saidPiece = (text: string) => {
    const whole = join(text)
    if (isPiece(text)) down(context, 'more')
    if (whole !== null) void said(whole)
  }

  // What the port says. Only its own world of the page's own frame is believed.
  const said = async ({ text, apart }: Message) => {
    const [act, ...rest] = unpack(text, apart) as any[]
    const from = context
    if (act === 'tell') doors.tell(page, rest[0], rest.slice(1))
    else if (act === 'ask') {
      const [id, to, ...question] = rest
      try { down(from, 'answer', id, true, await (to === 'paths' ? droppedPaths(question[0]) : doors.ask(page, question[0], question.slice(1)))) }
      catch (fault) { down(from, 'answer', id, false, fault instanceof Error ? fault.message : String(fault)) }
    }
    else if (rest[0] === 'loaded') { settleLoad(); events.emit('loaded') }
    else if (rest[0] === 'painted') events.emit('painted')
    else if (rest[0] === 'keys') { keys = rest[1]; events.emit('keys', keys, rest[2]) }
    else if (rest[0] === 'key') events.emit('key', rest[1])
    else if (rest[0] === 'released') events.emit('released', rest[1])
    else if (rest[0] === 'pointer' || rest[0] === 'tab') own.emit(rest[0])
    else if (rest[0] === 'bothers') events.emit('bothering', rest[1], rest[2])
    else if (rest[0] === 'slow') void findSlow()
    else if (rest[0] === 'scheme') own.emit('scheme', rest[1])
    else if (rest[0] === 'bar') own.emit('bar', ...rest.slice(1) as Press)
  }

  const droppedPaths = async (count: number) => {
    const paths = await Promise.all(Array.from({ length: count }, async (_, at) => {
      const { result } = await send('Runtime.evaluate', { expression: `droppedFile(${at})`, contextId: context })
      return (await send('DOM.getFileInfo', { objectId: result.objectId })).path as string
    }))
    events.emit('dropped', paths)
    return paths
  }

  // Every sign of a page costs this process time, and no page can be kept from giving them.
  let second = 0
  let signs = 0
  const floods = () => {
    const now = Math.floor(performance.now() / 1000)
    if (now !== second) [second, signs] = [now, 0]
    return ++signs > MOST_SIGNS
  }

  const heard = (method: string, params: any) => {
    if (!live) return
    if (isAddon(name) && floods()) self.lose('flooded')
    else if (method === 'Runtime.bindingCalled') {
      if (params.name === BINDING && params.executionContextId === context) saidPiece(params.payload)
    } else if (method === 'Runtime.executionContextCreated') {
      const { id, name: world, auxData } = params.context
      if (world !== PORT || auxData?.frameId !== frameId) return
      context = id
      worlds = new Map()
      join = joining()
      if (held.length) down(context, 'hold', held)
    } else if (method === 'Runtime.executionContextDestroyed') {
      ways.delete(params.executionContextId)
      if (params.executionContextId === context) context = 0
    } else if (method === 'Runtime.executionContextsCleared') context = 0
    else if (method === 'Debugger.scriptParsed') {
      const world = worldNames.get(params.executionContextId)
      if (world) scripts.set(params.scriptId, world)
    } else if (method === 'Debugger.paused') { if (!stands) paused(params) }
    else if (method === 'Runtime.consoleAPICalled') {
      const at = params.stackTrace?.callFrames[0]
      line(params.type === 'assert' ? 'error' : params.type, params.args.map(argumentText).join(' '), at?.url, at && at.lineNumber + 1)
    } else if (method === 'Runtime.exceptionThrown') {
      const fault = params.exceptionDetails
      const at = fault.stackTrace?.callFrames[0] ?? fault
      line('error', faultText(fault), at.url, at.lineNumber + 1)
    } else if (method === 'Log.entryAdded') {
      const { entry } = params
      line(entry.level, entry.text, entry.url, entry.lineNumber === undefined ? undefined : entry.lineNumber + 1)
    } else if (method === 'Inspector.targetCrashed') self.lose('crashed')
  }

  const drawn = new Promise<void>(done => events.on('painted', done))
  let isAttached = () => {}
  const attached = new Promise<void>(done => { isAttached = done })
  const self: HeldPage = {
    name, page, own, send, attached,
    read: expression => send('Runtime.evaluate', { expression }).then(({ result }) => String(result.value ?? ''), () => ''),
    attach(from, to, frame) {
      browser = from
      session = to
      frameId = frame
      from.hear(to, heard)
      const setUp = (method: string, params: object = {}) => { from.send(method, params, to).catch(() => {}) }
      for (const domain of ['Inspector', 'Page', 'Runtime', 'Log']) setUp(`${domain}.enable`)
      // A binding that names no world would stand in every one of the page, an add-on's too.
      setUp('Runtime.addBinding', { name: BINDING, executionContextName: PORT })
      setUp('Page.addScriptToEvaluateOnNewDocument', { source: stubText([wire[1], wire[0]], false) })
      // A frame's target comes up with its first document, a page's own with an empty one ahead of it.
      setUp('Page.addScriptToEvaluateOnNewDocument', { source: port(), worldName: PORT, runImmediately: parts.depth > 0 })
      isAttached()
    },
    async request(from, session, { requestId, request, resourceType }) {
      const answerer = (method: string, params: object) => from.send(method, params, session)
      const address = new URL(request.url)
      // A page that goes anywhere by itself stays where it is.
      const document = resourceType === 'Document'
      if (!live || address.origin !== origin || document && request.url !== coming?.address) return drop(answerer, requestId)
      let answer: Answer | null = null
      try {
        const path = decodeURIComponent(address.pathname)
        answer = isLocalFile(path) ? isAddon(name) ? null : await parts.localFile(path) : await parts.serve(page, path)
      } catch (fault) {
        if (!(fault instanceof URIError)) console.error(`"${address.pathname}" could not be served:`, fault)
      }
      // A typeface of this weight keeps the pipe busy for longer than a frame. It is not in the first one, which only shows that
      // the page stands.
      if (resourceType === 'Font' && answer && answer.body.length > HEAVY) await Promise.race([drawn, pause(HEAVY_MS)])
      if (!document || answer) return fulfil(answerer, requestId, answer)
      drop(answerer, requestId)
      settleLoad(new Error(`"${address.pathname}" was not found`))
    },
    leave: () => down(context, 'left'),
    still(on) {
      stands = on
      if (on) send('Debugger.enable').then(() => stands && send('Debugger.pause')).catch(() => {})
      else for (const order of ['resume', 'disable']) send(`Debugger.${order}`).catch(() => {})
    },
    snatches: () => events.emit('snatching'),
    lose(reason) {
      if (!live) return
      self.end()
      events.emit('gone', reason)
    },
    end() {
      if (!live) return
      live = false
      context = 0
      keys = false
      if (pinging) clearInterval(pinging)
      settleLoad(isGone())
      for (const failed of unanswered) failed(isGone())
    },
  }
  return self
}

const stubText = (wire: string[], hooks: boolean) => `(setup => {${scriptText('stub')}\n})(${JSON.stringify({ wire, hooks })})`

function portText({ name, script, given, depth, bar }: PageParts, wire: string[]): string {
  const setup = { given: pack(given), binding: BINDING, wire, depth, bar, pieces: isAddon(name) }
  return `(setup => {${scriptText('port')}\n})({ ...${JSON.stringify(setup)}, script: port => {${script}\n} })`
}

function argumentText(argument: any): string {
  if (argument.type === 'string') return argument.value
  const { preview } = argument
  if (preview && !argument.subtype || argument.subtype === 'array') {
    const parts = preview.properties.map((part: any) => argument.subtype === 'array' ? part.value : `${part.name}: ${part.value}`)
    return argument.subtype === 'array' ? `[${parts.join(', ')}]` : `{ ${parts.join(', ')} }`
  }
  return argument.description ?? String(argument.value ?? argument.unserializableValue ?? argument.type)
}

function faultText(fault: any, address = ''): string {
  const text = fault.exception?.description ?? `${fault.text} ${fault.exception?.value ?? ''}`.trim()
  // A script that does not parse has no stack that would name the place.
  return address && !text.includes(address) ? `${text}\n    at ${address}:${fault.lineNumber + 1}:${fault.columnNumber + 1}` : text
}
