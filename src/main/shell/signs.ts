import type { Rect, Size } from './contract'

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
  sizable: boolean
  tab: string | null        // the label a minimised window leaves behind
}

/** What the stage is told to do. */
export type Order =
  | ['make', id: string, look: Look]
  | ['look', id: string, change: Partial<Look>]
  | ['go', id: string, address: string]
  | ['focus' | 'drop', id: string]

/** The stage's inner area and what the system's own frame adds around it. */
export interface Space extends Size { scale: number; frame: Size }

/** What the stage tells. */
export type Sign =
  | ['ready']
  | ['space', Space]
  | ['dark', boolean]
  | ['pressed' | 'restore', id: string]
  | ['edge', id: string, side: string, act: 'start' | 'move', x: number, y: number]

/** What a page tells of its window's bar, in places on the screen. */
export type Drag = ['start' | 'move' | 'end', x: number, y: number] | ['double']

/** What a picker is asked for. */
export type Wish =
  | { kind: 'files'; label: string; extensions: string[]; many: boolean }
  | { kind: 'folder'; start?: string }
  | { kind: 'save'; name: string; label: string; extension: string }

/** A folder as the picker shows it: folders first, then the files that may be chosen. */
export interface Listing { folder: string; folders: string[]; files: string[] }
/** What became of a choice: it is done, another folder is shown, or the author is told something. */
export type Verdict = { done: true } | { listing: Listing } | { told: 'missing' | 'replace'; name: string }
