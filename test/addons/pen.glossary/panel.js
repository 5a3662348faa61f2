// The terms that stand in the volume. What a term means lies with the project too, so that its next volume knows it.
const { views, writing } = addon
const german = addon.lang === 'de'
const bare = german ? 'Markiere ein Wort und wähle im Menü „Ins Glossar“.' : 'Select a word and choose “Into the glossary” in its menu.'
const search = document.createElement('input')
const sheet = document.createElement('link')
const list = document.createElement('div')
const main = document.createElement('main')
Object.assign(sheet, { rel: 'stylesheet', href: 'panel.css' })
Object.assign(search, { type: 'search', placeholder: german ? 'Begriff suchen' : 'Find a term', ariaLabel: german ? 'Begriff suchen' : 'Find a term' })
document.head.append(sheet)
main.append(search, list)
document.body.append(main)

async function draw() {
  const terms = new Map()
  // Groups the elements by term: a word marked in three places becomes one entry with three
  // elements, and their number is the row's count.
  for (const element of await writing.elements.list('term')) terms.set(element.data.term, [...terms.get(element.data.term) ?? [], element])
  const known = await addon.store.read() ?? {}
  // The first meaning that isn't empty wins, then the stored one, then empty text. Two places with
  // '' and 'a ship' give 'a ship'.
  const said = Object.fromEntries([...terms].map(([term, found]) => [term, found.find(({ data }) => data.means)?.data.means ?? known[term] ?? '']))
  // Writes only when something differs, as draw() runs on every change. Spreading the known terms
  // first keeps those that this volume lacks.
  if (Object.keys(said).some(term => said[term] !== known[term])) await addon.store.write({ ...known, ...said })
  const watcher = await addon.use('pen.words')
  // At most 50 terms are sent. Without terms, without the other add-on or without an answer, the
  // counts are an empty object and no badge is shown.
  const counts = terms.size && watcher && await watcher.call('counts', [...terms.keys()].slice(0, 50)) || {}
  const items = [...terms].filter(([term]) => term.toLowerCase().includes(search.value.toLowerCase()))
    .map(([term, found]) => ({ id: term, name: term, note: said[term] || null, badge: counts[term] ? `+${counts[term]}` : null, count: found.length }))
  // Replaces the list alone; the search field beside it keeps its text and focus while the author
  // types.
  list.replaceChildren(terms.size ? views.list({
    items: items.sort((a, b) => a.name.localeCompare(b.name)),
    // Leads to the first place of the term. The element fills one character, so the end is one
    // offset further: [4, 7] to [4, 8].
    onPick(term) { const [{ chapter, at }] = terms.get(term); return writing.reveal({ chapter, from: at, to: [at[0], at[1] + 1] }) },
  }) : views.note(bare))
}

/** Turns what is selected into a term; its meaning comes along from the project. */
async function mark() {
  const spot = await writing.selection()
  if (!spot?.text) return
  const known = await addon.store.read() ?? {}
  // A word the project already knows brings its meaning, any other starts empty. The spot tells
  // the change which text to replace.
  await writing.edit(change => change.element('term', { term: spot.text, means: known[spot.text] ?? '' }, spot))
}

const MARK = { id: 'mark', label: { de: 'Ins Glossar', en: 'Into the glossary' }, icon: 'dictionary', run: mark }
writing.context.add({ ...MARK, on: 'selection' })
writing.tools.add({ ...MARK, group: 'mark', hold: true })
writing.inserts.add({
  id: 'all', label: { de: 'Glossar des Bandes', en: 'Glossary of the volume' }, icon: 'dictionary',
  async run() {
    const spot = await writing.selection()
    // Reads the project's store and not this volume's elements, so terms of other volumes come
    // along.
    const lines = Object.entries(await addon.store.read() ?? {}).map(([term, means]) => `${term}: ${means}`)
    await writing.edit(change => change.insert(spot, lines.sort().join('\n')))
  },
})
search.addEventListener('input', draw)
// A chapter that was imported is no change of one, but the author goes into it.
writing.onChapter(draw)
writing.onChange(draw)
// With no book open draw() fails, and the list is emptied rather than left showing the terms of
// the last book.
writing.onBook(() => draw().catch(() => list.replaceChildren()))
draw().catch(fault => addon.log.error(fault))
