/** Plain data: all that may cross between two processes. What crosses is a copy. */
export type Plain = null | undefined | boolean | number | string | Uint8Array | Plain[] | { [key: string]: Plain }

/**
 * What a frame's `script` is handed inside the page; the page's own scripts never see it. The script's text runs as the
 * body of a function whose one parameter is `port`, so it says `declare const port: Port` and uses that.
 */
export interface Port {
  readonly given: Plain
  ask(kind: string, ...args: Plain[]): Promise<Plain>
  tell(kind: string, ...args: Plain[]): void
  hear(kind: string, fn: (...args: Plain[]) => void): void
  filePath(file: object): string                // in the drop's own turn, else ''
  offer(name: string, members: object | Roads): void    // a global of the page; functions may pass both ways
  join(world: string, name: string, members: object): Hooks   // the same for an add-on's world
}

/**
 * A global of hundreds of members that share a few roads: each function that crosses into the page takes its time before the first
 * frame. A member's name may lead into a family, as in `window.title`. It calls its road with that name first.
 */
export interface Roads {
  members: Readonly<Record<string, string>>                          // of each road, with blanks between them
  roads: Readonly<Record<string, (member: string, ...args: any[]) => unknown>>
  later: Readonly<Record<string, (calls: unknown[][]) => void>>      // taken together, once the script that calls has ended
  own: Readonly<Record<string, unknown>>                             // members that need no road
}

/**
 * The functions that a world lays by the `register(hook, fn)` it finds beside the members it was offered. A hook that
 * is missing or throws is not `ok`; then `value` is the error, or nothing where there was no hook.
 */
export interface Hooks {
  call(hook: string, args: Plain[], box?: object): { ok: boolean; value: unknown }   // at once
  rest(): void                                  // ends all that the world's scripts hear, wait for and have put into the page
  wake(): void                                  // before a script runs there again
}
