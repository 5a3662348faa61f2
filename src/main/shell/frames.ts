/*
 * Works out stacking, visibility, place and keyboard focus from one ordered map of pieces, and
 * sends the stage only what differs. Calls of the program come in through the objects built by
 * frameOf and windowOf, the author's hand through events of the stage and of the page's bar; both
 * meet in the same few functions. These write into a piece's look through change, which passes the
 * difference on as an order. Ending a piece takes it out of the map, and calls that come later for
 * it mostly stop at isLive.
 */
import type { Abilities, Frame, FrameEvents, FrameOptions, Hole, Off, Rect, Size, Window, WindowOptions } from './contract'
import { listeners, type Listeners } from './events'
import { openKeyboard } from './keyboard'
import type { HeldPage, PageParts } from './page'
import type { Look, Press } from './signs'
import type { Stage, State } from './stage'

/** A frame as the layer holds it: a main window, an owned window, or a view inside one of them. */
interface Piece {
  id: string
  frame: Frame
  held: HeldPage
  /**
   * What the stage was last told of this piece; change compares against it, so nothing else may
   * write into it.
   */
  look: Look
  owner: Piece | null
  wanted: boolean           // shown by the program; whether it is seen hangs on its owner too
  state: State              // of an owned window; the main windows share the stage's
  normal: Rect              // where an owned window goes back to
  able: Abilities
  floor: Size               // the least size it was given; a main window's counts as far as its screen has room
  events: Listeners<FrameEvents & { close: [keep: () => void]; state: [State]; pressed: [] }>
}

export interface Frames {
  window(options: WindowOptions): Window
  view(owner: Window, options: FrameOptions): Frame
  windows(): Window[]
  /** The main window the author is looking at. */
  front(): Window | null
  /** The language a window's page speaks. */
  language(window: Window): Promise<string>
  /** The colours a window's page is drawn in, as declarations for another one. */
  colours(window: Window): Promise<string>
  /** The page in the frame with this element id. */
  held(id: string): HeldPage | null
  /** Every page, the lowest first. */
  standing(): Standing[]
}

/** A page with its place on the stage. */
export interface Standing { held: HeldPage; painted: boolean; shown: boolean; covered: boolean; holes: Hole[]; bounds: Rect }

export type FramePage = (parts: Pick<PageParts, 'name' | 'script' | 'given' | 'bar' | 'depth' | 'frame' | 'ground'>) => HeldPage

/**
 * Runs inside a page and drops the names that have no value there. With only --ink set to #222 in
 * a dark page it gives --ink:#222;color-scheme:dark.
 */
const COLOURS = `(of => ['--base', '--page', '--ink', '--accent', '--veil'].filter(name => of.getPropertyValue(name))
  .map(name => name + ':' + of.getPropertyValue(name)).concat('color-scheme:' + of.colorScheme).join(';'))(getComputedStyle(document.documentElement))`

const UNABLE: Abilities = { resize: false, minimise: false, maximise: false }
const LEAST: Size = { width: 120, height: 80 }
const BAR = 40              // how much of a window stays on the stage, so that its bar can be reached

/** Every window and view on the stage: where it lies, what it lies above, and what goes with it. */
export function openFrames(stage: Stage, openPage: FramePage, announce: (frame: Frame) => void): Frames {
  // In the order in which they were raised, the highest last.
  const pieces = new Map<string, Piece>()
  const keyboard = openKeyboard(stage)
  let pointed: Piece | null = null      // the page the pointer came to last
  // Counts up and is not set back, so a late event for an ended frame finds no piece instead of a
  // newer one.
  let serial = 0

  // Keeps the map's order, lowest first; null gives the main windows. The array is a new one, so a
  // caller may remove pieces while walking it.
  const below = (owner: Piece | null) => [...pieces.values()].filter(piece => piece.owner === owner)
  const isView = (piece: Piece) => piece.look.kind === 'view'
  const isMain = (piece: Piece) => piece.look.kind === 'main'

  // Values are compared by identity: a new holes array or least object goes out even if its
  // content is the same.
  const change = (piece: Piece, part: Partial<Look>) => {
    if (Object.entries(part).every(([key, value]) => piece.look[key as keyof Look] === value)) return
    Object.assign(piece.look, part)
    stage.order('look', piece.id, part)
  }

  /** Windows lie above their owner and what it owns below them, views above their window's page. */
  const stack = () => {
    // Windows share one count, walked owner first, while views count from 1 inside their window. A
    // main window A that owns B, followed by a main window C, gives A 1, B 2 and C 3; a view in B
    // gets 1.
    let depth = 0
    const lay = (piece: Piece) => {
      change(piece, { depth: ++depth })
      const own = below(piece)
      own.filter(isView).forEach((view, at) => change(view, { depth: at + 1 }))
      own.filter(other => !isView(other)).forEach(lay)
    }
    below(null).forEach(lay)
  }
  const isLive = (piece: Piece) => pieces.get(piece.id) === piece
  // A Map keeps the order of insertion, so taking a piece out and putting it back makes it the
  // highest. The walk in stack goes by owner, so an owned window rises only among its siblings,
  // not above a main window that lies over its owner.
  const raise = (piece: Piece) => {
    if (!isLive(piece)) return
    pieces.delete(piece.id)
    pieces.set(piece.id, piece)
    stack()
  }

  // A main window's own state stays normal here, since setState hands it to the stage; minimising
  // the stage therefore hides no main page.
  const isSeen = (piece: Piece): boolean =>
    piece.wanted && piece.state !== 'minimised' && (!piece.owner || isSeen(piece.owner))

  /** A page that goes out of sight would leave the keyboard with nobody. */
  const passKeys = (owner: Piece | null) => {
    // Climbs to the nearest owner still shown, and falls back to the front main window.
    let to = owner
    while (to && !to.look.shown) to = to.owner
    const page = to?.held.page ?? front()?.page
    page?.giveKeys()
  }
  const showAnew = (piece: Piece) => {
    // Asked before the change, as a hidden page may have lost the keyboard already. The piece is
    // hidden before those below it, so a child that gives up the keyboard climbs past it.
    const had = piece.look.shown && piece.held.page.hasKeys()
    change(piece, { shown: isSeen(piece) })
    for (const other of below(piece)) showAnew(other)
    if (had && !piece.look.shown) passKeys(piece.owner)
  }
  const want = (piece: Piece, wanted: boolean) => {
    if (!isLive(piece)) return
    piece.wanted = wanted
    showAnew(piece)
  }

  const front = (): Window | null => {
    const mains = [...pieces.values()].filter(isMain)
    // The highest one shown; if all are hidden, the lowest of them, and null only when there is
    // none.
    return (mains.findLast(piece => piece.look.shown) ?? mains[0])?.frame as Window ?? null
  }

  const boundsOf = ({ look }: Piece): Rect => {
    if (look.kind !== 'main') return { x: look.x, y: look.y, width: look.width, height: look.height }
    const space = stage.space()
    // A main window fills the stage but is not counted smaller than its least size: 640 by 300 on
    // a stage of 500 by 400 gives 640 by 400.
    return { x: 0, y: 0, width: Math.max(space.width, look.least.width), height: Math.max(space.height, look.least.height) }
  }
  const move = (piece: Piece, to: Rect) => {
    // Read before change overwrites the look, so that placed is told only when the place really
    // differs.
    const from = boundsOf(piece)
    change(piece, to)
    if (from.x !== to.x || from.y !== to.y || from.width !== to.width || from.height !== to.height) piece.events.emit('placed', boundsOf(piece))
  }
  const place = (piece: Piece, wanted: Partial<Rect>) => {
    if (!isLive(piece)) return
    // Sides left out of the wish come from the normal place, not from the maximised one on the
    // screen.
    const from = isMain(piece) ? { x: 0, y: 0, ...stage.normal() } : piece.normal
    const { least } = piece.look
    const to: Rect = {
      x: Math.round(wanted.x ?? from.x), y: Math.round(wanted.y ?? from.y),
      width: Math.max(least.width, Math.round(wanted.width ?? from.width)), height: Math.max(least.height, Math.round(wanted.height ?? from.height)),
    }
    // A maximised window only remembers the new place and takes it when it goes back to normal. Of
    // a main window just the size counts, and it resizes the whole stage.
    if (!isMain(piece)) {
      piece.normal = to
      if (piece.state !== 'maximised') move(piece, to)
    } else if (to.width !== from.width || to.height !== from.height) stage.resize(to)
  }
  // 400 by 300 within 1000 by 600 lands at 300, 150. A size larger than its surroundings would
  // start left of or above the stage, so both ways stop at 0.
  const centred = (size: Size, within: Rect): Rect => ({
    ...size, x: Math.max(0, Math.round(within.x + (within.width - size.width) / 2)), y: Math.max(0, Math.round(within.y + (within.height - size.height) / 2)),
  })
  /** The place nearest to a window's own where it lies on the stage whole, or as far as it fits. */
  const inside = ({ x, y, width, height }: Rect): Rect => {
    // On a stage 800 wide, a window 200 wide at x 700 moves to 600; one wider than the stage
    // begins at 0.
    const space = stage.space()
    return { x: Math.max(0, Math.min(x, space.width - width)), y: Math.max(0, Math.min(y, space.height - height)), width, height }
  }

  const setState = (piece: Piece, state: State) => {
    if (!isLive(piece)) return
    if (isMain(piece)) {
      if (state === 'maximised') want(piece, true)
      stage.setState(state)
      return
    }
    if (isView(piece) || piece.state === state) return
    piece.state = state
    if (state === 'maximised') piece.wanted = true
    // The title arrives later, and the window may have been restored by then, so the state is
    // looked at again before the tab is set. An empty title gives way to the page's name.
    if (state === 'minimised') void piece.held.read('document.title').then(title => { if (piece.state === 'minimised') change(piece, { tab: title || piece.held.name }) })
    else {
      change(piece, { tab: null })
      move(piece, state === 'maximised' ? { ...boundsOf(piece), x: 0, y: 0, width: stage.space().width, height: stage.space().height } : piece.normal)
    }
    // Edges can be pulled only in the normal state, since in the others the place on the screen is
    // not the window's own.
    change(piece, { sizable: piece.able.resize && state === 'normal' })
    showAnew(piece)
    piece.events.emit('state', state)
  }

  const end = (piece: Piece) => {
    if (!isLive(piece)) return
    // What lies below ends first, so each owned window and view tells of its end before its owner
    // does.
    for (const other of below(piece)) end(other)
    const had = piece.held.page.hasKeys()
    // Out of the map before the page ends: whatever calls back from here on finds the piece no
    // longer live, and end cannot run twice.
    pieces.delete(piece.id)
    piece.held.end()
    stage.order('drop', piece.id)
    if (had) passKeys(piece.owner)
    piece.events.emit('ended')
  }

  // The author's hand on a window's bar and edges. All ways count from the press, so the place at that moment is kept.
  let from: Rect = { x: 0, y: 0, width: 0, height: 0 }
  const follow = (piece: Piece) => {
    piece.held.own.on('bar', (...[act, x, y]: Press) => {
      const { x: left, y: top } = piece.look
      // The press is counted in the page's own units, so the zoom turns it into the stage's. At
      // left 100 and zoom 1.5, a press at 20 lies at 130.
      const zoom = piece.held.page.zoom()
      if (act === 'up') stage.order('loose', piece.id)
      else if (act === 'double') { if (piece.able.maximise) setState(piece, piece.state === 'maximised' ? 'normal' : 'maximised') }
      else if (piece.state === 'normal') {
        from = piece.normal
        stage.order('grab', piece.id, left + x * zoom, top + y * zoom)
      }
    })
    // A page that takes the keyboard brings its window up, however it came to it.
    piece.held.page.on('keys', taken => { if (taken) raise(piece) })
  }
  // A pull on an edge starts here, one on the bar in follow; both keep the place in the same
  // variable, so there is one pull at a time.
  stage.on('grip', id => { from = pieces.get(id)?.normal ?? from })
  stage.on('pull', (id, side, x, y) => {
    const piece = pieces.get(id)
    if (!piece) return
    const space = stage.space()
    if (side === 'bar') {
      // Its bar stays within reach.
      const left = Math.max(BAR - from.width, Math.min(from.x + x, space.width - BAR))
      // At least 40 of its width stays in view: a window 300 wide on a stage 800 wide can go from
      // x -260 to 760.
      return place(piece, { x: left, y: Math.max(0, Math.min(from.y + y, space.height - BAR)) })
    }
    const { least } = piece.look
    // With x 100, width 300 and a least width of 120, pulling the west edge 250 inwards gives 120
    // instead of 50, and x becomes 280, so the right edge stays at 400.
    const width = Math.max(least.width, side.includes('w') ? from.width - x : side.includes('e') ? from.width + x : from.width)
    const height = Math.max(least.height, side.startsWith('n') ? from.height - y : side.startsWith('s') ? from.height + y : from.height)
    // The edge across from the pulled one stays where it is, also at the least size.
    place(piece, { width, height, x: side.includes('w') ? from.x + from.width - width : from.x, y: side.startsWith('n') ? from.y + from.height - height : from.y })
  })
  stage.on('pressed', id => pieces.get(id)?.events.emit('pressed'))
  stage.on('restore', id => { const piece = pieces.get(id); if (piece) setState(piece, 'normal') })
  // The main windows share the stage's state, so every one of them hears of it.
  stage.on('state', state => { for (const piece of [...pieces.values()].filter(isMain)) piece.events.emit('state', state) })

  /** A least size as far as the screen has room for it. */
  const fitting = ({ width, height }: Size): Size => {
    const { room } = stage.space()
    // A room of 0 counts as not known and leaves the size whole. A least size of 1000 by 700 in a
    // room of 800 by 900 becomes 800 by 700.
    return { width: Math.min(width, room.width || width), height: Math.min(height, room.height || height) }
  }

  // Chromium lets its window shrink below the least size, so it is set back once the author's hand rests.
  let resting: NodeJS.Timeout | null = null
  const holdFloor = () => {
    // Each call starts the wait anew, so the work is done once, 300 milliseconds after the last
    // one. The timer does not keep the process alive.
    if (resting) clearTimeout(resting)
    resting = setTimeout(() => {
      // Before Chromium has come up there is nothing to hold; its first sign comes back here.
      if (!stage.space().width) return
      for (const piece of [...pieces.values()].filter(isMain)) {
        // Taken from the floor, not from the last fitted size, so the least size can grow back on
        // a roomier screen.
        const least = fitting(piece.floor)
        if (least.width !== piece.look.least.width || least.height !== piece.look.least.height) change(piece, { least })
      }
      const least = [...pieces.values()].find(piece => isMain(piece) && piece.look.shown)?.look.least
      const space = stage.space()
      // Only the side that is too small grows: 500 by 700 with a least size of 600 by 400 becomes
      // 600 by 700. A maximised or minimised stage is left alone.
      if (least && stage.state() === 'normal' && (space.width < least.width || space.height < least.height)) {
        stage.resize({ width: Math.max(space.width, least.width), height: Math.max(space.height, least.height) })
      }
    }, 300).unref()
  }
  let before: Size = stage.space()
  stage.on('space', () => {
    const { width, height } = stage.space()
    const smaller = width < before.width || height < before.height
    const same = width === before.width && height === before.height
    before = { width, height }
    // Owned windows are pulled back in only when a side of the stage shrinks, and growing does not
    // return them, as place has rewritten their normal place. Views are skipped because their
    // place counts from their window.
    for (const piece of [...pieces.values()]) {
      if (isMain(piece)) { if (!same) piece.events.emit('placed', boundsOf(piece)) }
      else if (isView(piece)) continue
      else if (piece.state === 'maximised') move(piece, { x: 0, y: 0, width, height })
      else if (smaller) place(piece, inside(piece.normal))
    }
    holdFloor()
  })

  const add = (kind: Look['kind'], options: FrameOptions, owner: Piece | null, size: Size, least: Size, able: Abilities): Piece => {
    const id = `f${++serial}`
    const space = stage.space()
    const place = kind === 'owned' ? centred(size, owner ? boundsOf(owner) : { x: 0, y: 0, ...space }) : { x: 0, y: 0, ...size }
    const look: Look = {
      kind, within: kind === 'view' ? owner!.id : null, ...place, least, zoom: 1, depth: 0, shown: false, painted: false,
      ground: options.ground ?? '', scheme: '', covered: false, shade: '', holes: [], sizable: kind === 'owned' && able.resize, title: '', tab: null,
    }
    // The callbacks that name piece are handed over before it exists, so they must not run until
    // openPage has returned.
    const held = openPage({
      name: options.name, script: options.script, given: options.given, bar: kind === 'owned', depth: 1, frame: () => piece.frame,
      ground: {
        go: address => stage.order('go', id, address),
        zoom: zoom => change(piece, { zoom }),
        giveKeys: back => keyboard.give(piece, back),
        print: () => Promise.reject(new Error('only a paper window can be printed')),
        tools: () => stage.tools(),
      },
    })
    const piece: Piece = { id, held, look, owner, wanted: false, state: 'normal', normal: place, able, floor: least, events: listeners(), frame: null! }
    piece.frame = kind === 'view' ? frameOf(piece) : windowOf(piece)
    pieces.set(id, piece)
    // Must go out before stack, whose look orders name this id. The stage gets a copy, since
    // change goes on writing into look.
    stage.order('make', id, { ...look })
    stack()
    held.page.on('painted', () => change(piece, { painted: true }))
    // The page the pointer was over before is told that it has left.
    held.own.on('pointer', () => {
      if (pointed !== piece) pointed?.held.leave()
      pointed = piece
    })
    // A ground given by the program wins over the scheme the page reports.
    held.own.on('scheme', scheme => { if (!look.ground) change(piece, { scheme }) })
    if (kind === 'owned') follow(piece)
    keyboard.follow(piece)
    announce(piece.frame)
    return piece
  }

  const frameOf = (piece: Piece): Frame => {
    let uncover: Off = () => {}
    return {
      page: piece.held.page,
      owner: piece.owner?.frame as Window ?? null,
      get live() { return isLive(piece) },
      bounds: () => boundsOf(piece),
      place: bounds => place(piece, bounds),
      visible: () => isSeen(piece),
      show: () => want(piece, true),
      hide: () => want(piece, false),
      raise: () => raise(piece),
      cover(pressed, shade = '') {
        // Each call replaces the listener of the one before, so a press is not answered twice;
        // null takes the cover away.
        uncover()
        uncover = pressed ? piece.events.on('pressed', pressed) : () => {}
        change(piece, { covered: pressed !== null, shade })
      },
      cutOut: holes => change(piece, { holes }),
      end: () => end(piece),
      on: (event, fn) => piece.events.on(event, fn as any),
    }
  }

  // Adds to the frame itself by descriptors. Spreading it into a new object would read live once
  // and freeze its value.
  const windowOf = (piece: Piece): Window => Object.defineProperties(frameOf(piece), Object.getOwnPropertyDescriptors({
    state: () => isMain(piece) ? stage.state() : piece.state,
    set: (state: State) => setState(piece, state),
    normalBounds: (): Rect => isMain(piece) ? { x: 0, y: 0, ...stage.normal() } : piece.normal,
    allow(able: Abilities, least: Size = piece.floor) {
      piece.able = able
      // The wish is kept whole, while the look gets what fits; holdFloor then enlarges a stage
      // that has become too small.
      piece.floor = least
      change(piece, { least: isMain(piece) ? fitting(least) : least, sizable: !isMain(piece) && able.resize && piece.state === 'normal' })
      if (isMain(piece)) holdFloor()
    },
    forward() {
      if (!isLive(piece)) return
      raise(piece)
      stage.forward()
      piece.held.page.giveKeys()
    },
    ground: (colour: string) => change(piece, { ground: colour }),
    title: (title: string) => change(piece, { title }),
    close() {
      if (!isLive(piece)) return
      let kept = false
      // Listeners run within emit, so keep counts only if it is called before they return.
      piece.events.emit('close', () => { kept = true })
      if (!kept) end(piece)
    },
    onClose: (fn: (keep: () => void) => void) => piece.events.on('close', fn),
    onState: (fn: (state: State) => void) => piece.events.on('state', fn),
  })) as Window

  const pieceOf = (frame: Frame) => [...pieces.values()].find(piece => piece.frame === frame)

  return {
    window({ owner, size, least = LEAST, abilities = UNABLE, ...options }) {
      const above = owner && pieceOf(owner)
      if (owner && !above) throw new Error('the owner of a new window is gone')
      // Asked before add puts the new piece in the map. Only the first main window sizes the
      // stage; later ones take it as it is.
      const first = !owner && ![...pieces.values()].some(isMain)
      const piece = add(owner ? 'owned' : 'main', options, above ?? null, size, least, abilities)
      if (first) place(piece, size)
      if (!owner) holdFloor()
      return piece.frame as Window
    },
    view(owner, options) {
      const above = pieceOf(owner)
      if (!above) throw new Error('the window of a new view is gone')
      // A view starts hidden and without size, and is seen only after place and show.
      return add('view', options, above, { width: 0, height: 0 }, { width: 0, height: 0 }, UNABLE).frame
    },
    windows: () => [...pieces.values()].filter(piece => !isView(piece)).map(piece => piece.frame as Window),
    front,
    // Braces and angle brackets are cut out, so a value cannot close the rule the declarations are
    // put into. A window that is gone gives an empty string.
    colours: async window => String(await pieceOf(window)?.held.read(COLOURS) ?? '').replace(/[<>{}]/g, ''),
    language: async window => await pieceOf(window)?.held.read('document.documentElement.lang') || 'en',
    held: id => pieces.get(id)?.held ?? null,
    standing: () => [...pieces.values()].map(piece => {
      const bounds = boundsOf(piece)
      // A view's place counts from its window: at 10, 20 in a window at 100, 50 it stands at 110,
      // 70 on the stage.
      const from = isView(piece) ? boundsOf(piece.owner!) : { x: 0, y: 0 }
      return { held: piece.held, painted: piece.look.painted, shown: piece.look.shown, covered: piece.look.covered, holes: piece.look.holes, bounds: { ...bounds, x: bounds.x + from.x, y: bounds.y + from.y } }
    }),
  }
}
