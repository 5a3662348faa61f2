// The words an author leans on, how often each stands in the volume, and where.
const { views, writing, net, log } = addon
const TEXTS = {
  en: {
    add: 'Watch a word', find: 'Find frequent words', fetch: 'Fetch the word list', stop: 'Stop', other: 'Suggest another word', rename: 'Change the word', away: 'No longer watch', back: 'All words',
    bare: 'No word is watched yet.', calm: 'No word stands out in this chapter.', held: 'Selected', near: 'In this paragraph', why: word => `“${word}” stands here very often.`, none: 'No other word is known for it.', far: size => `${size} bytes fetched`,
  },
  de: {
    add: 'Wort beobachten', find: 'Häufige Wörter finden', fetch: 'Wortliste holen', stop: 'Anhalten', other: 'Anderes Wort vorschlagen', rename: 'Wort ändern', away: 'Nicht mehr beobachten', back: 'Alle Wörter',
    bare: 'Noch wird kein Wort beobachtet.', calm: 'In diesem Kapitel fällt kein Wort auf.', held: 'Ausgewählt', near: 'In diesem Absatz', why: word => `„${word}“ steht hier sehr oft.`, none: 'Dafür ist kein anderes Wort bekannt.', far: size => `${size} Byte geholt`,
  },
}
let say = TEXTS[addon.lang] ?? TEXTS.en
const LIST = 'words.txt'
/**
 * The words added in the panel are in own, stored with the volume; book holds the volume's
 * settings, with more words in one string between commas. counts is keyed by word, looking is the
 * word whose places are shown or null for the whole list, and loading is null at rest and runs
 * from 0 to 1 during a download.
 */
let set = {}, book = { words: '' }, own = [], counts = {}, looking = null, loading = null

const sheet = document.createElement('link')
Object.assign(sheet, { rel: 'stylesheet', href: 'panel.css' })
const body = document.createElement('main')
const held = document.createElement('footer')
document.head.append(sheet)
document.body.append(body, held)

const button = (label, icon, on) => {
  const made = document.createElement('button')
  made.append(views.icon(icon, true), label)
  made.addEventListener('click', on)
  return made
}
/**
 * Words from the volume's settings come first, then the panel's own, each once and 50 at most.
 * Settings of "fog, sea," with the own words sea and ice give fog, sea, ice: the blank piece after
 * the last comma is dropped.
 */
const words = () => [...new Set([...book.words.split(',').map(word => word.trim()).filter(Boolean), ...own])].slice(0, 50)

/** Reads everything anew and counts: once now, and from here on after every save. */
async function count() {
  set = await addon.settings()
  book = await writing.bookStore.settings()
  own = await writing.bookStore.read() ?? []
  const ask = words().length ? { words: words(), match: set.match, spots: 50 } : null
  await writing.watch(ask)
  counts = ask ? await writing.mentions(ask) : {}
  log.debug('watched', counts)
  draw()
}

/**
 * The list has to be stored before the count, because count reads own back from the store.
 */
async function watch(next) {
  own = next
  await writing.bookStore.write(own)
  await count()
}

/** Goes to a place and lays the first other word the author's site knows for it there. */
async function suggest(word, spot) {
  await writing.reveal(spot)
  const { status, body } = await net.fetch(`${set.site}/${encodeURIComponent(word)}`, { as: 'text' })
  // From "deeply, truly" this takes "deeply". Any status but 200 gives false and a blank answer an
  // empty text, and both end in the notice below.
  const text = status === 200 && body.split(',')[0].trim()
  if (!text) return addon.notify({ kind: 'failed', text: say.none })
  await writing.suggest({ chapter: spot.chapter, from: spot.from, to: spot.to, text, why: say.why(word) })
}

async function load() {
  loading = 0
  draw()
  try {
    const { size } = await net.download(`${set.site}/${LIST}`, LIST, { onProgress: ({ loaded, total }) => { loading = total ? loaded / total : 0; draw() } })
    await addon.notify({ text: say.far(size) })
  } catch (fault) { log.warn('the word list did not come', fault) }
  // Reached after a failure too, since the catch only logs it; null brings the fetch button back
  // in place of the gauge.
  loading = null
  draw()
}

async function frequent() {
  const { open } = await writing.tree()
  const { doc } = await writing.chapter(open)
  // A block's runs are joined without a gap, as a word may be split between them, while the line
  // break keeps the last word of one block apart from the first of the next.
  const found = await addon.worker.call('frequent', doc.blocks.map(({ runs }) => runs.map(({ t }) => t).join('')).join('\n'))
  if (found.length) await watch([...own, ...found])
  else await addon.notify({ text: say.calm })
}

const places = word => views.list({
  items: counts[word].spots.map(({ line }, id) => ({ id, line })),
  row: ({ line }) => views.row({}, [views.icon('format_quote', true), views.note(line)]),
  onPick: at => writing.reveal(counts[word].spots[at]),
  onMenu: at => set.site ? [{ label: say.other, icon: 'edit_note', on: () => suggest(word, counts[word].spots[at]) }] : null,
})

const all = () => views.list({
  items: Object.entries(counts).map(([word, { count }]) => ({ id: word, name: word, gauge: count, gaugeOf: book.most, count })),
  onPick: word => { looking = word; draw() },
  // Only words in own can be renamed or dropped here; one that comes from the settings alone gets
  // no menu.
  onMenu: word => own.includes(word) && [
    { label: say.rename, icon: 'edit', on: () => views.rename(body.querySelector(`[data-vid="${CSS.escape(word)}"] .vname`), to => watch(own.map(one => one === word ? to : one))) },
    { label: say.away, icon: 'visibility_off', on: () => watch(own.filter(one => one !== word)) },
  ],
})

function draw() {
  // A new count may no longer hold the word being looked at, and places would fail on it.
  if (looking && !counts[looking]) looking = null
  if (looking) return body.replaceChildren(button(say.back, 'arrow_back', () => { looking = null; draw() }), places(looking))
  const add = views.tip(button(say.find, 'insights', frequent), say.find)
  body.replaceChildren(words().length ? all() : views.note(say.bare), add, ...set.site ? [loading === null ? button(say.fetch, 'download', load) : views.stack(views.gauge(loading), button(say.stop, 'close', () => net.stopDownload(LIST)))] : [])
}

/** What is selected, and how often it stands in its chapter's paragraph. */
async function show(spot) {
  const word = spot?.text.trim()
  // A selection with white space inside is not offered as a word and empties the footer. Splitting
  // at the word leaves one piece more than there are hits: "very cold, very dark" gives three
  // pieces, so 2.
  held.replaceChildren(word && !/\s/.test(word) ? views.stack(views.fields([[say.held, word], [say.near, spot.seen.split(word).length - 1]]), button(say.add, 'add', () => watch([...own, word]))) : '')
}

// Gives the numbers alone, such as { very: 3 }; with spots at 0 no places are asked for.
addon.provide('counts', async asked => Object.fromEntries(Object.entries(await writing.mentions({ words: asked, spots: 0 })).map(([word, { count }]) => [word, count])))
// Between two volumes there is nothing to count.
const recount = () => count().catch(fault => log.debug(fault.message))
addon.onLang(lang => { say = TEXTS[lang] ?? TEXTS.en; draw() })
addon.onSettings(recount)
writing.bookStore.onSettings(recount)
writing.onBook(recount)
writing.onMentions(next => { counts = next; draw() })
writing.onSelection(show)
writing.selection().then(show, () => {})
// The first count fills set, so the site is known only after it. The worker is asked to renew the
// list only where one was fetched before.
count().then(async () => {
  if (set.site && await addon.files.read(LIST)) await addon.worker.call('renew', set.site)
}).catch(fault => log.error('nothing was counted', fault))
