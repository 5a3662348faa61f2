import { writeFileSync } from 'node:fs'
import { setTimeout as pause } from 'node:timers/promises'
import type { Driving, SeenPage } from '../../src/main/shell/driving'
import { KEYS } from './sheet'

/** A place on a page: the first element that a selector finds, the first of them that holds some words, or a point. */
export type Where = string | [selector: string, words: string] | [x: number, y: number]
const isPoint = (where: Where): where is [number, number] => typeof where[0] === 'number'

/** One page of the program under an author's hands. Coordinates are the page's own pixels. */
export interface Hands {
  /** Runs a function in the page with plain arguments and answers its (awaited) plain value. */
  run<A extends unknown[], R>(fn: (...args: A) => R, ...args: A): Promise<Awaited<R>>
  /** The text an author reads in the first element that `selector` finds. */
  read(selector: string): Promise<string>
  click(where: Where, options?: { button?: 'left' | 'middle' | 'right' | 'back'; keys?: string; count?: number }): Promise<void>
  /** Presses at the first place, moves over the others and lets go at the last; `held` happens before that. */
  drag(places: Where[], held?: () => Promise<unknown>): Promise<void>
  /** Moves the pointer to a place without pressing. */
  point(where: Where): Promise<void>
  /** Drops files or folders of the disk at a place. */
  drop(where: Where, files: string[]): Promise<void>
  type(text: string): Promise<void>
  /** One keystroke, written like `Enter`, `a` or `Ctrl+Shift+N`. */
  press(combination: string): Promise<void>
  picture(file: string): Promise<void>
  /** Waits until the function answers something true in the page, and answers that. */
  waitFor<A extends unknown[], R>(fn: (...args: A) => R, ...args: A): Promise<NonNullable<Awaited<R>>>
  /** An order of the debugging protocol to this page. */
  order(method: string, params?: object): Promise<any>
}

// Both must have run out before a wait is given up: on a busy machine a question alone may take seconds.
const PATIENCE = 20_000
const TRIES = 200
const MODIFIERS: Record<string, number> = { Alt: 1, Ctrl: 2, Meta: 4, Shift: 8 }

/** Asks again and again until the answer is true enough; says what it waited for when it gives up. */
export async function until<T>(what: string, ask: () => Promise<T> | T): Promise<NonNullable<T>> {
  const end = Date.now() + PATIENCE
  for (let tries = 1; ; tries++) {
    const value = await ask()
    if (value) return value as NonNullable<T>
    if (Date.now() > end && tries > TRIES) throw new Error(`waited in vain for ${what}`)
    await new Promise(done => setTimeout(done, 15))
  }
}

const drawings = new WeakMap<Driving, string>()

/** Waits until the pointer meets the frames where they lie now: it knows them from the last picture that was drawn. */
export async function drawn(road: Driving): Promise<void> {
  const now = JSON.stringify((await road.pages()).filter(page => page.shown))
  if (drawings.get(road) === now) return
  await road.order(0, 'Page.captureScreenshot', { format: 'jpeg', quality: 1, optimizeForSpeed: true })
  drawings.set(road, now)
}

/** The hands on the page `find` names; it may still be on its way up. */
export function handsOn(road: Driving, what: string, find: (pages: SeenPage[]) => SeenPage | undefined): Hands {
  const seen = () => until(what, async () => find(await road.pages()))
  const order: Hands['order'] = async (method, params) => road.order((await seen()).id, method, params)
  const stage = (method: string, params: object) => road.order(0, method, params)

  const run: Hands['run'] = async (fn, ...args) => {
    const { result, exceptionDetails } = await order('Runtime.evaluate', {
      expression: `(${fn})(...${JSON.stringify(args)})`, awaitPromise: true, returnByValue: true, userGesture: true,
    })
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
    return result.value
  }
  const waitFor: Hands['waitFor'] = (fn, ...args) => until(`${fn} in ${what}`, () => run(fn, ...args).catch(() => undefined)) as any

  // Keys go to the page that has the keyboard. One that is just about to get it is waited for, another takes it.
  const takeKeys = () => run(async () => {
    for (let times = 0; times < 30 && !document.hasFocus(); times++) await new Promise(done => setTimeout(done, 15))
    if (!document.hasFocus()) window.focus()
  })

  // The pointer goes over the stage, so a press meets whatever lies on top there, as the author's does.
  const placeOf = async (where: Where) => {
    const [x, y] = isPoint(where) ? where : await until(`${where} in ${what}`, async () => {
      const { bounds, zoom } = await seen()
      const asked = (await road.pages()).some(({ name }) => name === 'dialog' || name === 'settings')
      return run(async ([selector, words], wide, high, asked) => {
        const element = [...document.querySelectorAll<HTMLElement>(selector!)].find(one => !words || one.innerText.includes(words))
        // A new page is laid out once before its zoom and its window's height come to it, and there everything lies elsewhere.
        if (!element || Math.abs(innerWidth - wide) > 1 || Math.abs(innerHeight - high) > 1) return null
        // A page hears a little later than the screen that its dialog is gone, and an author's hand is later still.
        if (!asked && document.getElementById('veil')?.hidden === false) return null
        element.scrollIntoView({ block: 'nearest', inline: 'nearest' })
        const before = element.getBoundingClientRect()
        // Whatever hears of the scrolling has heard of it a frame later, and what moves is not pressed yet.
        await Promise.race([new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done))), new Promise(done => setTimeout(done, 200))])
        const { left, top, width, height } = element.getBoundingClientRect()
        return width && height && left === before.left && top === before.top ? [left + width / 2, top + height / 2] : null
      }, [where].flat(), bounds.width / zoom, bounds.height / zoom, asked).catch(() => null)
    })
    await drawn(road)
    const { bounds, zoom } = await seen()
    return { x: bounds.x + x! * zoom, y: bounds.y + y! * zoom }
  }

  /** Waits for the answer to a press. One that closes the page it meets may never be answered. */
  const pressed = async (id: number, press: Promise<unknown>) => {
    let answered = false
    const closed = async () => {
      do await pause(1000, null, { ref: false })
      while (!answered && (await road.pages()).some(page => page.id === id))
    }
    await Promise.race([press.finally(() => { answered = true }), closed()])
  }

  return {
    run, order, waitFor,
    read: selector => waitFor(wanted => document.querySelector<HTMLElement>(wanted), selector).then(() => run(wanted => {
      const element = document.querySelector<HTMLElement>(wanted)!
      return element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement ? element.value : element.innerText
    }, selector)),
    async click(where, { button = 'left', keys = '', count = 1 } = {}) {
      const modifiers = keys.split('+').reduce((sum, key) => sum + (MODIFIERS[key] ?? 0), 0)
      const at = await placeOf(where)
      const { id } = await seen()
      await stage('Input.dispatchMouseEvent', { type: 'mouseMoved', ...at, modifiers })
      for (let clickCount = 1; clickCount <= count; clickCount++) {
        for (const type of ['mousePressed', 'mouseReleased']) await pressed(id, stage('Input.dispatchMouseEvent', { type, ...at, button, modifiers, clickCount }))
      }
    },
    async drag(places, held) {
      const mouse = (type: string, at: object, buttons: number) => stage('Input.dispatchMouseEvent', { type, ...at, button: 'left', buttons, clickCount: 1 })
      let at = await placeOf(places[0]!)
      await mouse('mouseMoved', at, 0)
      await mouse('mousePressed', at, 1)
      for (const place of places.slice(1)) await mouse('mouseMoved', at = await placeOf(place), 1)
      await held?.()
      await mouse('mouseReleased', at, 0)
    },
    async point(where) { await stage('Input.dispatchMouseEvent', { type: 'mouseMoved', ...await placeOf(where) }) },
    async drop(where, files) {
      const at = await placeOf(where)
      const drag = (type: string) => stage('Input.dispatchDragEvent', { type, ...at, data: { items: [], files, dragOperationsMask: 1 } })
      await run(() => {
        Object.assign(window, { over: null })
        window.addEventListener('dragover', over => Object.assign(window, { over }), true)
      })
      // The page says while the files hover whether it takes them. Chromium still sends them elsewhere where something lay over the page a moment ago.
      for (let times = 0, taken = 0; times < 50 && taken < 2; times++) {
        if (!taken) await drag('dragEnter')
        await drag('dragOver')
        await run(() => new Promise(done => setTimeout(done, 30)))
        if (await run(() => (window as any).over?.defaultPrevented === true)) taken++
      }
      await drag('drop')
    },
    async type(text) {
      await takeKeys()
      for (const letter of text) await order('Input.dispatchKeyEvent', { type: 'char', text: letter })
    },
    async press(combination) {
      const [, words, key] = /^((?:Ctrl\+|Alt\+|Shift\+|Meta\+)*)(.+)$/s.exec(combination)!
      const modifiers = words!.split('+').reduce((sum, word) => sum + (MODIFIERS[word] ?? 0), 0)
      const letter = key!.length === 1
      const value = letter && !(modifiers & 8) ? key!.toLowerCase() : key!
      const text = key === 'Enter' ? '\r' : letter && !(modifiers & 7) ? value : undefined
      const stroke = { key: value, modifiers, code: letter && /[a-z]/i.test(key!) ? `Key${key!.toUpperCase()}` : key, windowsVirtualKeyCode: KEYS[key!] ?? key!.toUpperCase().charCodeAt(0) }
      await takeKeys()
      const { id } = await seen()
      // The key may close the page it is pressed in, and that before it is let go.
      const gone = async (fault: Error) => { if ((await road.pages()).some(page => page.id === id)) throw fault }
      await road.order(id, 'Input.dispatchKeyEvent', { ...stroke, type: text ? 'keyDown' : 'rawKeyDown', text }).catch(gone)
      await road.order(id, 'Input.dispatchKeyEvent', { ...stroke, type: 'keyUp' }).catch(gone)
    },
    async picture(file) {
      const { bounds } = await seen()
      const { data } = await stage('Page.captureScreenshot', { format: 'png', clip: { ...bounds, scale: 1 } })
      writeFileSync(file, Buffer.from(data, 'base64'))
    },
  }
}
