import type { Hole, Rect, Shell } from './contract'

/** A page as a test sees it from outside; `bounds` is its place on the stage. Lists of them begin with the lowest. */
export interface SeenPage { id: number; name: string; painted: boolean; shown: boolean; covered: boolean; holes: Hole[]; zoom: number; bounds: Rect }

/** The road by which an unattended run is driven: any page of the program, and orders of the debugging protocol to it. */
export interface Driving {
  pages(): Promise<SeenPage[]>
  /** Sends an order to a page, or to the stage where `page` is 0. */
  order(page: number, method: string, params?: object): Promise<any>
  /** What the program asked of the desktop in this run. */
  asked(): Promise<unknown[]>
  /** Ends the program at once and asks nobody. */
  end(): Promise<void>
}

/** The questions as they come over the channel, each with an id of its own. */
export type Question = { drive: number; call: keyof Driving; args: unknown[] }
export type Reply = { driven: number; value?: unknown; fault?: string }

const roads = new WeakMap<Shell, Driving>()

/** The road of a shell that stands in this very process. */
export const drivingOf = (shell: Shell): Driving => roads.get(shell)!

/** Opens the road. Where another process started this one with a channel, it is open there too; no port ever is. */
export function openDriving(shell: Shell, road: Driving): void {
  roads.set(shell, road)
  if (!process.send) return
  process.on('message', async (question: Question) => {
    if (typeof question?.drive !== 'number') return
    const reply: Reply = { driven: question.drive }
    try { reply.value = await (road[question.call] as Function)(...question.args) }
    catch (fault) { reply.fault = fault instanceof Error ? fault.message : String(fault) }
    if (process.connected) process.send!(reply, () => {})
  })
  // The channel alone must not keep the program running, and the program does not outlive the one who drives it.
  process.channel?.unref()
  process.on('disconnect', () => void road.end())
  // Who drives it may have gone before the road was open.
  if (!process.connected) void road.end()
}
