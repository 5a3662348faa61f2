import { stepsOf, type Steps } from '../../../common/steps'
import { api, el, fold, paintAtRest, showStrip, t } from '../../page'
import { signButton } from '../controls'
import { run, state } from '../state'
import { counted, emptyBox, listPage, lone, type ListPage } from './listpage'

// The project's own words. What is taken in or handed back here has an undo stack of its own, which outlives the page;
// while the page is not on screen its steps wait.

/** The change that puts a word back the way it stood. */
interface Step { kind: 'learn' | 'forget'; word: string }

let words: readonly string[] = []
let apply: ((step: Step) => Promise<Step | false>) | null = null
const steps: Steps<Step> = stepsOf<Step>(step => apply?.(step) ?? false)

const dir = () => state.ctx.project!.dir
export async function readWords(): Promise<void> { words = await api.spelling.words(dir()) }

/** The page is no longer drawn. */
export const dictionaryGone = (): void => { apply = null }
export const dictionaryStands = (): boolean => apply !== null

/** One word: not too long, without white space and control characters. */
const sayable = (word: string) => word.length > 0 && word.length <= 100 && !/[\s\p{Cc}]/u.test(word)

/** What a change came to: false where it did not reach the disk, which is said, and null where there was nothing to do. */
async function changed(written: Promise<boolean | null>): Promise<boolean | null> {
  const answer = await written
  if (answer) await readWords()
  if (answer === false) showStrip('name.write', { message: '' })
  return answer
}

async function takeIn(word: string): Promise<boolean | null> {
  if (!words.includes(word)) return changed(api.spelling.learn(dir(), word))
  showStrip('set.dict.already', { word })
  return null
}

const handBack = (word: string) => changed(api.spelling.forget(dir(), word))

/** Walks the page's own stack; with nothing on it nothing is said. */
export async function stepDictionary(back: boolean): Promise<void> {
  const step = await (back ? steps.undo() : steps.redo())
  if (step) showStrip(step.kind === 'forget' ? 'set.dict.gone' : back ? 'set.dict.back' : 'set.dict.again', { word: step.word })
}

export function dictionaryNodes(): ListPage {
  const field = el('input', 'takein')
  field.type = 'text'
  field.spellcheck = false
  field.autocomplete = 'off'
  field.placeholder = t('set.dict.take')
  field.setAttribute('aria-label', field.placeholder)
  const add = signButton('add', t('set.dict.take'))

  let shown: readonly string[] = []
  const page = listPage('set.dict', [field, add], needle => {
    shown = words.filter(word => fold(word).includes(needle))
    return {
      count: counted('set.dict', shown.length, words.length, needle),
      nodes: !words.length ? [emptyBox('set.dict')] : shown.length ? shown.map(chipOf) : [lone('set.dict.none')],
    }
  })
  page.list.classList.add('words')

  function chipOf(word: string): HTMLElement {
    const chip = el('span', 'word', word)
    const cross = signButton('close', t('set.dict.drop', { word }), 'cross')
    cross.addEventListener('click', () => void run(forgetWord(word)))
    chip.append(cross)
    return chip
  }

  /** After a change, onto the word itself, else whatever stands at its place now, else the search field. The next word may be pressed already. */
  const repaint = (word: string | null, at: number): void => paintAtRest(() => {
    page.paint()
    // Who is typing the next word already goes on typing it.
    if (field.value && document.activeElement === field) return
    const crosses = page.list.querySelectorAll<HTMLElement>('.cross')
    const place = word !== null && shown.includes(word) ? shown.indexOf(word) : at < 0 ? -1 : Math.min(at, crosses.length - 1)
    if (crosses[place]) crosses[place].focus()
    else page.focusFind()
  })

  async function learnWord(): Promise<void> {
    const word = field.value.trim()
    field.value = ''
    const taken = await takeIn(word)
    // What the disk refused is not lost; the author may try again.
    if (taken === false) field.value ||= word
    if (!taken) return
    steps.push({ kind: 'forget', word })
    repaint(word, 0)
    showStrip('set.dict.took', { word })
  }

  async function forgetWord(word: string): Promise<void> {
    const at = shown.indexOf(word)
    if (!await handBack(word)) return
    steps.push({ kind: 'learn', word })
    repaint(null, at)
    showStrip('set.dict.dropped', { word })
  }

  apply = async ({ kind, word }) => {
    const at = shown.indexOf(word)
    if (!await (kind === 'learn' ? takeIn(word) : handBack(word))) return false
    repaint(kind === 'learn' ? word : null, at)
    return { kind: kind === 'learn' ? 'forget' : 'learn', word }
  }

  // The next word is typed right after the last: it goes into its field, and its Enter never hands back the one before.
  page.list.addEventListener('keydown', ({ key, ctrlKey, altKey, metaKey }) => {
    if ((key.length === 1 || key === 'Dead') && key !== ' ' && !ctrlKey && !altKey && !metaKey) field.focus()
  })
  field.addEventListener('keydown', event => {
    if (event.key !== 'Enter' || event.isComposing) return
    event.preventDefault()
    if (sayable(field.value.trim())) void run(learnWord())
  })
  add.addEventListener('click', () => {
    if (sayable(field.value.trim())) void run(learnWord())
    else field.focus()
  })
  return page
}
