import type { Hole, Rect, Size } from './contract'

// What crosses between the layer and its own scripts inside the pages.

/** How a frame stands on the stage; all lengths are whole window pixels. */
export interface Look extends Rect {
  kind: 'main' | 'owned' | 'view'
  within: string | null     // a view's window
  least: Size
  zoom: number
  depth: number             // counts up from the lowest window, or from the lowest view of its window
  shown: boolean
  painted: boolean          // whether the page has drawn its first frame
  ground: string            // '' is transparent
  scheme: string            // the colour scheme the frame takes from its page; '' is the system's
  covered: boolean
  shade: string             // what its cover is painted in; '' is clear
  holes: Hole[]             // where a view shows what lies below, counted from its window's corner
  sizable: boolean
  title: string             // what the system's own title bar says while this main window is shown; '' leaves it
  tab: string | null        // the label a minimised window leaves behind
}

/** What the stage is told to do. */
export type Order =
  | ['make', id: string, look: Look]
  | ['look', id: string, change: Partial<Look>]
  | ['go', id: string, address: string]
  | ['drop', id: string]
  | ['focus', id: string, anew: boolean]          // `anew` also where the stage takes it to have the keyboard already
  | ['anew', id: string]                          // the frame that the stage takes to have the keyboard gets it
  | ['grab', id: string, x: number, y: number]   // follow the pointer from here until its button comes up
  | ['loose', id: string]

/** The stage's inner area, how many points of the screen one of its pixels takes, and the most its screen has room for. */
export interface Space extends Size { scale: number; room: Size }

/** Where a window is pulled: at its bar, or at the edges named by their first letters. */
export type Side = 'bar' | 'n' | 's' | 'w' | 'e' | 'nw' | 'ne' | 'sw' | 'se'

/** What the stage tells. */
export type Sign =
  | ['ready', orders: number]                                // with how many orders it came up
  | ['space', Space]
  | ['dark', boolean]
  | ['pressed' | 'restore', id: string]
  | ['strayed']                                              // some page had sent the keyboard to the stage
  | ['grip', id: string]                                     // an edge was pressed
  | ['pull', id: string, side: Side, x: number, y: number]   // the pointer's way since the press

/** What a page tells of a press on its window's bar, in the page's own pixels. */
export type Press = ['down', x: number, y: number] | ['up'] | ['double']

/** What a picker is asked for. */
export type Wish =
  | { kind: 'files'; label: string; extensions: string[]; many: boolean }
  | { kind: 'folder'; start?: string }
  | { kind: 'save'; name: string; label: string; extension: string }

/** A folder as the picker shows it: folders first, then the files that may be chosen. */
export interface Listing { folder: string; folders: string[]; files: string[] }
/** What became of a choice: it is done, another folder is shown, or the author is told something. */
export type Verdict = { done: true } | { listing: Listing } | { told: 'missing' | 'replace' | 'unmade'; name: string }
