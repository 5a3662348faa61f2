// The one field of a card that stands open in the window.

/** Puts the field down; `keep` is false where what was typed goes. */
type Finish = (keep: boolean) => void
let finish: Finish | null = null
let stands = () => false

/** `card` tells whether the card still stands for what is typed. */
export function openField(given: Finish, card: () => boolean): void {
  finish = given
  stands = card
}

/** Whether the author is writing in a card that stays. */
export const fieldStands = (): boolean => finish !== null && stands()

/** Ends the field that stands open, if there is one. What was typed stays unless `keep` says otherwise. */
export function putDown(keep = true): void {
  const now = finish
  finish = null
  now?.(keep)
}
