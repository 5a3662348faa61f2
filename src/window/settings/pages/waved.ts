import type { WavedFinding } from '../../../common/records'
import { api, el, fold, paintAtRest, showStrip, t } from '../../page'
import { signButton } from '../controls'
import { run, state } from '../state'
import { counted, emptyBox, focusEntry, listPage, lone, type ListPage } from './listpage'

// What the author waved away in the manuscript, so that the grammar marks it no longer: one wording, or a whole rule.
// Nothing else shows it any more, so this is where it is handed back.

let held: readonly WavedFinding[] = []
/** While a finding is handed back: the message it causes comes before the answer, and must not repaint the rows. */
let busy = false

const dir = () => state.ctx.project!.dir
export async function readWaved(): Promise<void> { held = await api.grammar.waved(dir()) }

/** Reads the findings again after a change elsewhere; answers whether there is anything new to paint. */
export async function wavedMoved(): Promise<boolean> {
  if (!state.ctx.project || busy) return false
  const now = await api.grammar.waved(dir())
  if (busy || JSON.stringify(now) === JSON.stringify(held)) return false
  held = now
  return true
}

function dropLabel({ text, message }: WavedFinding): string {
  const key = `set.waved.drop${text ? '' : '.whole'}${message ? '.said' : ''}`
  return t(key, { text: text ?? '', said: message ?? '' })
}

export function wavedNodes(): ListPage {
  const page = listPage('set.waved', [], needle => {
    const shown = held.filter(({ text, message }) => fold(`${text ?? ''} ${message ?? ''}`).includes(needle))
    return {
      count: counted('set.waved', shown.length, held.length, needle),
      nodes: !held.length ? [emptyBox('set.waved')] : shown.length ? [cardOf(shown)] : [lone('set.waved.none')],
    }
  })
  page.bar.hidden = !held.length

  function cardOf(shown: readonly WavedFinding[]): HTMLElement {
    const box = el('div', 'card')
    box.append(...shown.map((finding, at) => {
      const row = el('div', 'row')
      const words = row.appendChild(el('div', 'rowtext'))
      words.append(el('span', '', finding.text ? t('set.waved.wording', { text: finding.text }) : t('set.waved.whole')))
      if (finding.message) words.append(el('span', 'hint', finding.message))
      const cross = signButton('close', dropLabel(finding), 'cross')
      cross.addEventListener('click', () => void run(handBack(finding, at)))
      row.append(cross)
      return row
    }))
    return box
  }

  async function handBack({ rule, text }: WavedFinding, at: number): Promise<void> {
    busy = true
    try {
      if (!await api.grammar.unwave(dir(), rule, text)) return
      await readWaved()
    } finally {
      busy = false
    }
    // The next one may be pressed already.
    paintAtRest(() => {
      page.paint()
      page.bar.hidden = !held.length
      const crosses = page.list.querySelectorAll<HTMLElement>('.cross')
      const next = crosses[Math.min(at, crosses.length - 1)]
      if (next) next.focus()
      else if (held.length) page.focusFind()
      else focusEntry()
    })
    showStrip(text ? 'set.waved.back' : 'set.waved.back.all', { text: text ?? '' })
  }
  return page
}
