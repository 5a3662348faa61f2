import { lstatSync } from 'node:fs'
import { join } from 'node:path'

/** What the shelf of add-ons stands on: handed in once at the program's start, and anew by each test. */
export interface Ground {
  /** The user-data folder. */
  data: string
  /** The program's own version, against which every manifest is read. */
  version: string
  /** The interface language, asked afresh at every reading. */
  speaking(): string
  /** Moves a file or folder to the system's recycle bin. */
  bin(path: string): Promise<void>
  /** Where a window loads a local file from. */
  address(path: string): string
  /** Clears what the pages of an add-on of this name have stored in the browser. */
  forget?(id: string): Promise<void>
  /** Whether only archives with a seal that holds come in. */
  seals?: boolean
}

/** This build's own answer to that. The roots it then trusts stand beside the seal. */
const SEALS = false

export const ground = {} as Ground

export function layGround(given: Ground): void {
  Object.assign(ground, { seals: SEALS }, given)
}

/** One folder for each add-on, named by its id. The folder is what makes an add-on exist. */
export const addonsFolder = (): string => join(ground.data, 'addons')
export const folderOf = (id: string): string => join(addonsFolder(), id)
/** An add-on's own files lie beside its folder, so that an update leaves them standing. */
export const dataOf = (id: string): string => join(ground.data, 'addons-data', id)

/** Whether anything has this name, a link that leads nowhere included. */
export const stands = (path: string): boolean => lstatSync(path, { throwIfNoEntry: false }) !== undefined
