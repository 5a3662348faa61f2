// The one field of a card that stands open in the window.

/** Puts the field down; `keep` is false where what was typed goes. */
type Finish = (keep: boolean) => void
let finish: Finish | null = null

export function openField(given: Finish): void {
  finish = given
}

/** Ends the field that stands open, if there is one. What was typed stays unless `keep` says otherwise. */
export function putDown(keep = true): void {
  const now = finish
  finish = null
  now?.(keep)
}
