import { isRow } from '../../common/row'

/** Writes the author's colours onto the page, where every style sheet can use them. Without any the page keeps what it has. */
export function paint(theme: unknown): void {
  if (!isRow(theme)) return
  const root = document.documentElement as HTMLElement | null
  if (!root) return document.addEventListener('DOMContentLoaded', () => paint(theme), { once: true })
  const { mode, ...colours } = theme
  for (const [name, value] of Object.entries(colours)) if (typeof value === 'string') root.style.setProperty(`--${name}`, value)
  if (typeof mode === 'string') root.dataset.mode = mode
}
