/**
 * The message that the rules for split words and verbs pass on.
 */
export const ONE_WORD = 'Das schreibt man in einem Wort.'
