import type { System } from '../shell/contract'

/** What the library stands on: handed in once at the program's start, and anew by each test. */
export interface Ground {
  /** The user-data folder, where the list of projects lies. */
  data: string
  system: Pick<System, 'bin' | 'picture'>
  /** Where a window loads a local picture from. */
  address(path: string): string
}

export const ground = {} as Ground

export function openLibrary(given: Ground): void {
  Object.assign(ground, given)
}
