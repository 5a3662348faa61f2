import { hull } from './hull'
import { rename } from './naming'
import { paint } from './painting'
import { badge, count, cover, dot, fields, gap, gauge, icon, line, name, note, stack } from './parts'
import { tip } from './tip'
import { view } from './view'

// Ready parts, with which the pages of add-ons look and act like the program's own. They are built and never changed: an
// add-on that has something new to show builds the part again.

interface Setting {
  lang: string
  theme: unknown
  listen(message: string, fn: (what: unknown) => void): void
}

export function views({ lang, theme, listen }: Setting) {
  paint(theme)
  listen('theme', paint)
  // The author may choose another language while the page stands.
  let spoken = lang
  listen('lang', now => { spoken = String(now) })
  const langNow = () => spoken
  return {
    row: hull('row'), card: hull('card'), tile: hull('tile'),
    cover, icon, name, note, count, badge, gauge, fields, dot,
    line, stack, gap, rename, tip,
    list: view('list', langNow), grid: view('grid', langNow),
  }
}
