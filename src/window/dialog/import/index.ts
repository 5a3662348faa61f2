/*
 * Shows what an import would make, lets the reader change it, and answers with the finished plan.
 * The decisions live in one mutable object, `now`; most controls change it and call `draw()`,
 * which rebuilds the whole content from it, while the text fields only store what is typed.
 * Finding chapters by their look is asynchronous: the rule changes first, and the page follows
 * when the answer is in. Confirming waits for that answer, so the plan matches the list.
 */
import type { ImportAsked } from '../../../common/dialogs'
import { failed } from '../../../common/records'
import type { Plain } from '../../../common/port'
import { api, el, iconSpan, knownFace, loadUserFonts, number, run, t } from '../../page'
import { chooser, ticked } from '../book/choices'
import { answer, content, fitHeight, focusLater, title } from '../frame'
import { button, buttons, info, labelled, segment, tickBox, tickRow } from '../form'
import { coming, comingCount, firstChoices, headings, makesAny, NOTHING_FOUND, offerOf, planOf, single } from './plan'
import { dropsSaid, dropsTail, offerSaid } from './words'
import './import.css'

// What an import is going to make, before anything is written: how a document is cut, where its chapters go, and what the
// volume takes over. The heading and the buttons stand still and everything between them rolls.

export async function renderImport(spec: ImportAsked): Promise<void> {
  // The look of a heading is matched to the faces there are.
  await loadUserFonts().catch(() => {})
  // Null as soon as several documents come in. The questions about cutting and about the chapter's
  // title then drop out, and each control that uses `file!` is drawn only where there is one.
  const file = single(spec)
  const now = firstChoices(spec)
  const untitled = t('tree.untitled')
  /** Counts the questions for beginnings; only the answer to the last one holds. */
  let asked = 0
  // The latest search for beginnings. It starts out settled, so an import that never searched goes
  // ahead at once.
  let finding: Promise<unknown> = Promise.resolve()

  document.body.classList.add('importing')
  title.textContent = t('import.title')
  const go = button(t('import.go'), 'primary')
  go.addEventListener('click', () => void run('Importing', takeIn()))
  buttons(go)

  /** Takes a decision over and shows what follows from it. */
  const set = (change: Partial<typeof now>) => { Object.assign(now, change); draw() }

  async function takeIn(): Promise<void> {
    // What comes in is what the list shows, also where its rule has only just changed.
    await finding
    // Asked again after the wait, because the answer may have changed `now`: a rule that finds
    // nothing turns `split` off, and then only a title that is not blank makes a chapter.
    if (makesAny(spec, now)) answer(planOf(spec, now, knownFace, untitled) as unknown as Plain)
  }

  async function findBeginnings(): Promise<void> {
    // Two quick changes of the rule take numbers 1 and 2. When the answer to 1 arrives, `asked` is
    // already 2 and it is dropped, whichever comes back first.
    const mine = ++asked
    // The question gets its own copy of the rule, since the controls in `lookBox` change
    // `now.rule` in place.
    const found = await api.import.outline(file!.path, { ...now.rule })
    if (mine !== asked) return
    const held = failed(found) ? NOTHING_FOUND : found
    const split = held.outline.length > 0
    // The keys in `skip` are paragraphs of the outline before, and would leave out the wrong
    // chapters of a new one. Cutting and the section start afresh too, on when anything was found.
    set({ by: 'look', found: held, skip: new Set(), split, inSection: split })
  }
  const ask = () => { finding = run('Finding the chapters', findBeginnings()) }

  function draw(): void {
    // Read before the content is replaced, because an element that is taken out loses the focus.
    // It is found again by id, so a control without one cannot get the focus back.
    const focused = document.activeElement?.id
    content.replaceChildren(...[
      fileCard(spec), ...spec.files.filter(({ torn }) => torn).map(({ name }) => info(t('import.torn', { name }))), ...fromAddons(spec),
      file?.lookable && labelled('import.detect', segment([
        { label: t('import.byStyle'), on: now.by === 'style', pick() {
          // Outdates a search still under way; its late answer would otherwise switch the dialog
          // back to `look`.
          asked++
          const split = file.outline.length > 0
          set({ by: 'style', skip: new Set(), split, inSection: split })
        } },
        { label: t('import.byLook'), on: now.by === 'look', pick: ask },
      ])),
      file && now.by === 'look' && lookBox(),
      ...file && headings(spec, now).length ? splitting() : [],
      list(),
      file && !now.split && typed('import.chapterTitle', now.title, value => { now.title = value; go.disabled = !makesAny(spec, now) }),
      place(),
      tickRow('im-import.inSection', t('import.inSection'), now.inSection, on => set({ inSection: on })),
      now.inSection && typed('import.sectionName', now.section, value => { now.section = value }),
      ...settings(),
      dropped(),
    ].filter(part => part !== null && part !== false && part !== undefined) as HTMLElement[])
    if (focused) document.getElementById(focused)?.focus({ preventScroll: true })
    // Has to follow each redraw, since a tick, a cut or a new outline can leave no chapter at all.
    // Enter passes over a disabled button as well.
    go.disabled = !makesAny(spec, now)
    fitHeight()
  }

  function lookBox(): HTMLElement {
    const { rule } = now
    const box = el('div', 'card lookbox')
    const sizeSaid = (size: number | null) => size === null ? t('import.size.any') : t('import.size.from', { size: number(size) })
    // Null, for any size, travels through the list as an empty string: '' becomes null again, '14'
    // becomes 14. The page is drawn again only when `ask` has its answer.
    box.append(labelled('import.size', chooser('im-size', sizeSaid(rule.size),
      () => [ticked('', sizeSaid(null), rule.size === null), ...file!.sizes.map(({ size }) => ticked(String(size), sizeSaid(size), size === rule.size))],
      picked => { rule.size = picked ? Number(picked) : null; ask() })))
    const features = el('div', 'features')
    for (const [key, word] of [['b', 'bold'], ['i', 'italic'], ['u', 'underline']] as const) {
      features.append(tickRow(`im-look-${key}`, t(`import.${word}`), rule[key], on => { rule[key] = on; ask() }))
    }
    box.append(labelled('import.look', features))
    // Tells a rule that asks for nothing yet, with no size and no tick, from one that asks for
    // something no paragraph has.
    if (!now.found.outline.length) box.append(info(t(rule.size === null && !rule.b && !rule.i && !rule.u ? 'import.lookNone' : 'import.lookNoMatch')))
    return box
  }

  function splitting(): HTMLElement[] {
    // The count leaves out what is unticked and holds even while one chapter is chosen: of 12
    // beginnings with 2 unticked, the button says 10.
    const rows = [labelled('import.split', segment([
      { label: t('import.oneChapter'), on: !now.split, pick: () => set({ split: false, inSection: false }) },
      { label: counted('manyChapters', comingCount(spec, now)), on: now.split, pick: () => set({ split: true, inSection: true }) },
    ]))]
    // Only styles have levels to choose from; what is found by look is all parted at level 1.
    if (now.split && now.by === 'style' && file!.levels.length > 1) {
      const said = (level: number) => t('import.level', { level: number(level) })
      rows.push(labelled('import.splitAt', chooser('im-level', said(now.level),
        () => file!.levels.map(level => ticked(String(level), said(level), level === now.level)), picked => set({ level: Number(picked), skip: new Set() }))))
    }
    return rows
  }

  function list(): HTMLElement | null {
    const entries = coming(spec, now, untitled)
    // With fewer than two entries there is nothing to choose between, so an uncut document shows
    // no list.
    if (entries.length < 2) return null
    const box = el('ol', 'card coming')
    entries.forEach(({ title: name, words, key }, at) => {
      // An entry with a key is a label, so a click anywhere on its row ticks it. Chapters of
      // several documents have no key and cannot be left out.
      const row = box.appendChild(el('li')).appendChild(el(key === undefined ? 'div' : 'label', 'row'))
      if (key !== undefined) {
        const box = row.appendChild(tickBox(`im-${key}`, !now.skip.has(key), on => {
          if (on) now.skip.delete(key)
          else now.skip.add(key)
          // The count on the split button, the offered settings and the confirming button all
          // depend on what is ticked.
          draw()
        }))
        row.classList.toggle('out', !box.checked)
      }
      // The number is the place in the full list: with the second entry unticked, the third still
      // says 3.
      row.append(el('span', 'at', number(at + 1)), el('span', 'named', name))
      if (words !== undefined) row.append(el('span', 'hint', counted('words', words)))
    })
    return box
  }

  function place(): HTMLElement {
    const places = [
      { id: 'end', said: t('import.atEnd') },
      ...spec.sections.map(({ id, title: name }) => ({ id: `in:${id}`, said: t('import.intoSection', { name }) })),
      ...spec.behind ? [{ id: 'behind', said: t('import.behind', { name: spec.behind.title }) }] : [],
    ]
    const held = places.find(({ id }) => id === now.where) ?? places[0]
    // Written back while drawing, so that the plan names the place shown even when `where` matched
    // none and fell to the end.
    now.where = held.id
    return labelled('import.where', chooser('im-where', held.said, () => places.map(({ id, said }) => ticked(id, said, id === held.id)), picked => set({ where: picked })))
  }

  function settings(): HTMLElement[] {
    // Worked out from the chapters still ticked, so leaving one out can change the look on offer
    // or remove it.
    const found = offerOf(spec, now, knownFace)
    if (!found) return []
    const { offer, said } = found
    // A package's own settings come first. Without them, numbered headings that bring no look of
    // their own get the `head` wording, and anything else is worded as a look.
    const key = said ? 'import.settings' : !offer.head && !offer.count ? 'import.settings.head' : spec.binder ? 'import.settings.look.binder' : 'import.settings.look'
    const line = info('')
    // `info('')` leaves an empty text span as its last child, which takes the bold part here.
    line.lastElementChild!.append(el('b', '', offerSaid(offer, spec.binder).join(', ')), ...said ? [` ${t('import.settings.tail')}`] : [])
    return [tickRow('im-settings', t(key), now.settings, on => set({ settings: on })), line]
  }

  function dropped(): HTMLElement | null {
    const said = dropsSaid(spec.files)
    if (!said) return null
    const line = info('')
    line.lastElementChild!.append(el('b', '', said[0]), ` ${said[1]} ${dropsTail(spec.files)}`)
    return line
  }

  draw()
  // Comes after `draw()`, which settles whether the button is disabled; a disabled one could not
  // take the focus.
  focusLater(go)
}

const counted = (what: 'words' | 'paragraphs' | 'headings' | 'manyChapters', count: number): string =>
  count === 1 ? t(`import.${what}.one`) : t(`import.${what}`, { count: number(count) })

function fileCard({ files }: ImportAsked): HTMLElement {
  const [first] = files
  const words = counted('words', files.reduce((sum, { words }) => sum + words, 0))
  const [name, about] = files.length === 1
    ? [first.name, [words, counted('paragraphs', first.blocks), counted('headings', first.outline.length)]]
    : [t('import.someFiles', { count: number(files.length) }), [words, `${first.title} → ${files.at(-1)!.title}`]]
  const card = el('div', 'card filecard')
  const row = card.appendChild(el('div', 'row'))
  const lines = el('div', 'rowtext')
  lines.append(el('span', 'named', name), el('span', 'hint', about.join(' · ')))
  row.append(iconSpan('description'), lines)
  return card
}

/** One line for each format of an add-on among the documents. */
function fromAddons({ files }: ImportAsked): HTMLElement[] {
  const said = files.flatMap(({ from }) => from ? [t('import.fromAddon', { ...from })] : [])
  // Sentences are compared once worded, so three documents of one format give one line.
  return [...new Set(said)].map(info)
}

/**
 * The id is the same at each redraw, which lets `draw()` return the focus. `onType` runs at every
 * keystroke and must not redraw, or the field would be replaced under the caret.
 */
function typed(key: string, value: string, onType: (value: string) => void): HTMLElement {
  const box = el('div', 'fieldrow')
  const name = box.appendChild(el('label', 'fieldname', t(key)))
  const input = box.appendChild(el('input'))
  input.type = 'text'
  input.id = name.htmlFor = `im-${key}`
  input.autocomplete = 'off'
  input.value = value
  input.addEventListener('input', () => onType(input.value))
  return box
}
