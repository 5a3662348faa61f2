/** Plain data: all that may cross between two processes. What crosses is a copy. */
export type Plain = null | undefined | boolean | number | string | Uint8Array | Plain[] | { [key: string]: Plain }

/** What `script` is handed inside the page; the page's own scripts never see it. */
export interface Port {
  readonly given: Plain
  ask(kind: string, ...args: Plain[]): Promise<Plain>
  tell(kind: string, ...args: Plain[]): void
  hear(kind: string, fn: (...args: Plain[]) => void): void
  filePath(file: object): string                // in the drop's own turn, else ''
  offer(name: string, members: object): void    // a global of the page; functions may pass both ways
  join(world: string, name: string, members: object): Hooks   // the same for an add-on's world
}
export interface Hooks { call(hook: string, args: Plain[], box?: object): { ok: boolean; value: unknown } }   // at once
