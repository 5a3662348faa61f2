import type { Laid } from '../../common/export'
import { el } from '../page/elements'
import { picturesCome } from './pictures'

// Chromium takes the longer over a sheet the more of them stand beside it. So a long book is printed in parts, each of which
// stands here as it does in the whole: with its page figures, on its side of the spread, and with every link.

/** The most pictures of a part that has more than one spread: the file of a part is held in memory while it is read. */
const PICTURES = 30

interface Book {
  stack: HTMLElement
  sheets: HTMLElement[]
  /** Where each part begins. */
  starts: number[]
  /** The links within the book. */
  links: Set<string>
  /** The addresses of the pictures that did not come. */
  gone: Set<string | null>
  answer: Omit<Laid, 'parts' | 'missing'>
}
let book: Book | null = null

/** Takes the finished book off the stack and shows its first part, of at most so many sheets. */
export async function inParts(stack: HTMLElement, most = Infinity, gone: Book['gone'], answer: Book['answer']): Promise<Laid> {
  const links = new Set(linksOn(stack).filter(link => targetOf(link)))
  const sheets = Array.from(stack.children) as HTMLElement[]
  book = { stack, sheets, starts: startsOf(sheets, most), links, gone, answer }
  return showPart(0)
}

/** Where the parts begin: always on a right-hand page, so that every sheet keeps its side. */
function startsOf(sheets: readonly HTMLElement[], most: number): number[] {
  const starts = [0]
  let pictures = 0
  for (let at = 0; at < sheets.length; at += 2) {
    const more = sheets.slice(at, at + 2).reduce((sum, sheet) => sum + sheet.getElementsByTagName('img').length + Number(sheet.classList.contains('papered')), 0)
    pictures += more
    if (at === starts.at(-1) || at + 2 - starts.at(-1)! <= most && pictures <= PICTURES) continue
    starts.push(at)
    pictures = more
  }
  return starts
}

/** Lays one part onto the stack, or the whole book. */
export async function showPart(part: number | null): Promise<Laid> {
  const { stack, sheets, starts, links, gone, answer } = book!
  const from = part === null ? 0 : starts[part]
  const own = sheets.slice(from, part === null ? undefined : starts[part + 1])
  stack.replaceChildren(...own)
  layLinks(stack, links)
  await picturesCome(stack, gone)
  return { ...answer, parts: starts.length, missing: gone.size }
}

const linksOn = (stack: HTMLElement) => [...stack.querySelectorAll('a[href^="#"]')].map(link => link.getAttribute('href')!)
const targetOf = (link: string) => document.getElementById(decodeURIComponent(link.slice(1)))

/**
 * A link is printed only if its target stands on the page, and a target is named only if a link leads there. So whatever the
 * other parts hold of either stands here, too, where nobody sees it.
 */
function layLinks(stack: HTMLElement, links: ReadonlySet<string>): void {
  document.querySelector('.elsewhere')?.remove()
  const own = new Set(linksOn(stack))
  const elsewhere = el('div', 'elsewhere')
  elsewhere.hidden = true
  for (const link of links) {
    const stands = targetOf(link) !== null
    if (own.has(link) === stands) continue
    elsewhere.append(stands ? Object.assign(el('a'), { href: link }) : Object.assign(el('i'), { id: decodeURIComponent(link.slice(1)) }))
  }
  stack.after(elsewhere)
}
