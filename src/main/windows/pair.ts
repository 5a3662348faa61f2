import type { Window } from '../shell/contract'

// The two main windows, of which exactly one stands on the screen: the working window and the chooser.

const pair: { working: Window | null; chooser: Window | null } = { working: null, chooser: null }

export const takeWorking = (window: Window): Window => pair.working = window
export const takeChooser = (window: Window): Window => pair.chooser = window

/** Each of them, or null before it is built, after it ended, and where the run has no chooser. */
export const workingWindow = (): Window | null => pair.working?.live ? pair.working : null
export const chooserWindow = (): Window | null => pair.chooser?.live ? pair.chooser : null

/** The one the author is looking at. Questions that belong to neither open over it. */
export const frontWindow = (): Window | null => chooserWindow()?.visible() ? chooserWindow() : workingWindow()
