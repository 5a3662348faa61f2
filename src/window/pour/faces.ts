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
/** A word every dictionary breaks (the English one none with a capital), and how often and how long apart it is tried, in milliseconds. */
const BROKEN = 'information'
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
 * volume's face and size; `imageHome` holds its pictures; `extra` is a face about to be set. A page calls its faces ready while nobody has asked for
 * one, so a pour without this breaks where the fallback does. Answers whether a face or the hyphens had still to come.
 */
export async function loadFaces(docs: readonly Doc[], body: Element, imageHome: string, extra?: string | null): Promise<boolean> {
  const runs = docs.flatMap(runsOf)
  // Faces lie in subsets by character: each character once asks for all that the text will need.
  const sample = signsIn(runs)
  const { fontSize } = getComputedStyle(body)
  const cuts = familiesOf(runs, body, extra).flatMap(family => CUTS.map(cut => `${cut} ${fontSize} ${family}`))
  const due = cuts.some(cut => !document.fonts.check(cut, sample))
  // Another face stands in for a broken one.
  const faces = Promise.allSettled(cuts.map(async cut => {
    for (const face of await document.fonts.load(cut, sample)) awaited.add(face)
  }))
  const [hyphens] = await Promise.all([hyphensCome(body), faces, loadAddedFaces(), loadPictures(docs, imageHome)])
  return due || hyphens
}

/** What some pour has waited for. */
const awaited = new WeakSet<FontFace>()

/**
 * Hears when a typeface has come that sheets were measured without. What a paste brings along, or a sign that no text had
 * before, is asked for only as it is drawn. `standing` answers the chapters on the paper, and the body of one of their sheets.
 */
export function watchLateFaces(standing: () => { docs: readonly Doc[]; body: Element | null }, came: () => void): void {
  document.fonts.addEventListener('loadingdone', event => {
    const { fontfaces } = event as FontFaceSetLoadEvent
    // Who waited for one hears of it in this turn.
    setTimeout(() => {
      const late = fontfaces.filter(face => !awaited.has(face))
      const { docs, body } = standing()
      if (!late.length || !body) return
      const bare = (names: string) => names.replace(/['"\\]/g, '')
      const drawn = bare(familiesOf(docs.flatMap(runsOf), body).join())
      if (late.some(({ family }) => drawn.includes(bare(family)))) came()
    })
  })
}

/** The family lists that text is drawn in on the sheet of this body. */
function familiesOf(runs: readonly Run[], body: Element, extra?: string | null): string[] {
  const style = getComputedStyle(body)
  const chosen = [...new Set([extra, ...runs.map(run => run.f)])].map(id => id ? faceOf(id) : null)
  return [...new Set([style.fontFamily, ...NAMED.map(name => style.getPropertyValue(name)), ...chosen])].filter((family): family is string => Boolean(family))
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
