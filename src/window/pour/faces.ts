import type { Doc, Run } from '../../common/editor'
import { el } from '../page/elements'
import { faceOf, loadAddedFaces } from '../page/userfaces'
import { loadPictures } from './pictures'

/** Every cut a face is loaded in before a sheet is measured: any may be needed by the very next command. */
export const CUTS = ['400', '700', 'italic 400', 'italic 700'] as const

/** Where a volume's typesetting names the faces of a chapter's head and of its opening letter. */
const NAMED = ['--head-font', '--count-font', '--drop-font']

/** Languages whose hyphenation was waited for. */
const hyphenated = new Set<string>()
/** A word every dictionary breaks, and how often and how long apart it is tried, in milliseconds. */
const BROKEN = 'Information'
const TRIES = 40
const PAUSE = 25

/**
 * Waits until the page breaks the words of the body's language, where it is to. Chromium finds its dictionaries a moment
 * after it has started, and a language that was asked for before stays without one: each try is a language of its own.
 */
async function hyphensCome(body: Element): Promise<boolean> {
  const lang = body.closest<HTMLElement>('[lang]')?.lang
  if (!lang || hyphenated.has(lang) || getComputedStyle(body).hyphens !== 'auto') return false
  const probe = el('div', 'hyphenprobe', BROKEN)
  document.body.append(probe)
  for (let tried = 0; tried < TRIES; tried++) {
    probe.lang = `${lang}-x-${tried}`
    if (probe.scrollHeight > parseFloat(getComputedStyle(probe).lineHeight) * 1.5) break
    await new Promise(done => setTimeout(done, PAUSE))
  }
  probe.remove()
  hyphenated.add(lang)
  return true
}

/**
 * Waits for everything the sheets of these chapters are measured in: their faces and pictures. `body` stands in the
 * volume's face and size; `extra` is a face about to be set. A page calls its faces ready while nobody has asked for
 * one, so a pour without this breaks where the fallback does. Answers whether a face or the hyphens had still to come.
 */
export async function loadFaces(docs: readonly Doc[], body: Element, extra?: string | null): Promise<boolean> {
  const style = getComputedStyle(body)
  const { fontFamily, fontSize } = style
  const runs = docs.flatMap(runsOf)
  const named = new Set(runs.map(run => run.f))
  const families = new Set([fontFamily, ...NAMED.map(name => style.getPropertyValue(name)), ...[extra, ...named].map(id => id && faceOf(id))].filter(family => typeof family === 'string' && family))
  // Faces lie in subsets by character: each character once asks for all that the text will need.
  const sample = signsIn(runs)
  const cuts = [...families].flatMap(family => CUTS.map(cut => `${cut} ${fontSize} ${family}`))
  const due = cuts.some(cut => !document.fonts.check(cut, sample))
  // Another face stands in for a broken one.
  const faces = Promise.allSettled(cuts.map(cut => document.fonts.load(cut, sample)))
  const [hyphens] = await Promise.all([hyphensCome(body), faces, loadAddedFaces(), loadPictures(docs)])
  return due || hyphens
}

/** Everything a chapter says, its notes included. */
const runsOf = ({ blocks, footnotes }: Doc): Run[] => [...blocks, ...footnotes].flatMap(({ runs }) => runs ?? [])

/** Every character of the chapters once. Their words are not joined for it, nor the table gone through: both took longer than the reading. */
function signsIn(runs: readonly Run[]): string {
  const seen = new Uint8Array(0x10000)
  const beyond = new Set<string>()
  let signs = ''
  const read = (text: string) => {
    let pairs = false
    for (let at = 0; at < text.length; at++) {
      const unit = text.charCodeAt(at)
      if (unit >= 0xD800 && unit <= 0xDFFF) pairs = true
      else if (!seen[unit]) {
        seen[unit] = 1
        signs += text[at]
      }
    }
    if (pairs) for (const sign of text.match(/[\u{10000}-\u{10FFFF}]/gu) ?? []) beyond.add(sign)
  }
  for (const { t } of runs) read(t)
  return signs + [...beyond].join('')
}
