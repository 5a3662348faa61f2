import type { TreeEntry } from '../records'

/** A chapter with a role steps out of the counting and wears the role's word where its number stood. */
export const ROLES = ['prologue', 'epilogue'] as const
export type Role = (typeof ROLES)[number]

// The German and the English word alike, and nothing that merely begins so.
const ROLE_WORD = /^\s*(pro|epi)log(?:ue)?(?![\p{L}\p{N}])/iu

export const roleNamed = (said: unknown): Role | null => ROLES.find(role => role === said) ?? null

/** The role a title begins with, and what follows the word. */
function worded(title: unknown): { role: Role; rest: string } | null {
  const word = typeof title === 'string' ? ROLE_WORD.exec(title) : null
  return word && { role: word[1].toLowerCase() === 'pro' ? 'prologue' : 'epilogue', rest: word.input.slice(word[0].length) }
}

/** Whether a chapter steps out of the counting. */
export const uncounted = (node: TreeEntry): boolean => Boolean(node.unnumbered) || roleNamed(node.role) !== null

/** The role a chapter of that title gets: the one its document stated, else the one its title names. Binders have none. */
export function roleOf(title: unknown, kind: string | null | undefined, stated?: unknown): Role | null {
  return kind === 'binder' ? null : roleNamed(stated) ?? worded(title)?.role ?? null
}

/** Whether the title is the role's word and nothing more, so that a chapter head need not say it twice. */
export function roleAlone(title: unknown, role: unknown): boolean {
  const word = worded(title)
  return word !== null && word.role === role && /^[\s\p{P}]*$/u.test(word.rest)
}
