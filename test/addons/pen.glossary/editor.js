// A term stands in the text as the word itself, underlined, and knows what it means.
const MEANS = { de: 'Was es heißt', en: 'What it means' }

/**
 * Shared by a new term and a click on an old one; the current meaning fills the field.
 */
const ask = (term, means) => host.ask({
  value: means, lines: 3, label: MEANS,
  // An empty text leaves the preview empty rather than showing the term with a bare colon.
  preview: (text, box) => { box.textContent = text && `${term}: ${text}` },
})

host.elements.define('term', {
  stand: 'inline',
  data: { term: '', means: '' },
  draw(box, { term }) {
    const word = document.createElement('span')
    word.textContent = term
    // The width comes from a variable on the root, so the menu switches the line of all terms at
    // once without drawing them again.
    word.style.borderBottom = 'var(--term-line, 1px) dotted'
    box.append(word)
  },
  text: ({ term }) => term,
  async click(element) {
    const means = await ask(element.data.term, element.data.means)
    // Null leaves the element alone, while an empty answer is a value and clears the meaning.
    if (means !== null) await host.edit(change => change.update(element, { means }))
  },
})

/**
 * No term ends it, but a missing meaning is stored as empty text, so the term is still laid. The
 * notice offers this function again for the next one.
 */
async function lay() {
  const term = await host.ask({ label: { de: 'Begriff', en: 'Term' } })
  if (!term) return
  const means = await ask(term, '')
  await host.edit(change => change.element('term', { term, means: means ?? '' }))
  await host.notify({ text: { de: `Im Glossar: ${term}`, en: `In the glossary: ${term}` }, action: { label: { de: 'Noch einer', en: 'Another' }, run: lay } })
}

const TERM = { label: { de: 'Begriff', en: 'Term' }, icon: 'dictionary' }
host.inserts.add({ ...TERM, id: 'term', also: ['glossary', 'Glossar'], run: lay })
host.tools.add({ ...TERM, id: 'term', group: 'form', run: lay })
host.keys.add({ id: 'term', key: 'Ctrl+Shift+F7', label: { de: 'Begriff einfügen', en: 'Insert a term' }, run: lay })
// The element comes without its chapter here, so the two are joined for update() to find it.
host.context.add({ on: 'element:pen.glossary/term', id: 'forget', label: { de: 'Bedeutung vergessen', en: 'Forget the meaning' }, icon: 'ink_eraser', run: ({ chapter, element }) => host.edit(change => change.update({ ...element, chapter }, { means: '' })) })
host.finds.filter({ id: 'terms', label: { de: 'Nur Begriffe', en: 'Terms only' }, match: run => Boolean(run['pen.glossary/term']) })

let lined = true
/**
 * Also called once at the start, so the variable is set before the menu is first used.
 */
const line = () => document.documentElement.style.setProperty('--term-line', lined ? '1px' : '0')
line()
host.menu.add({
  menu: 'view', id: 'lines', label: { de: 'Begriffe unterstreichen', en: 'Underline terms' }, icon: 'format_underlined', checked: () => lined,
  run() {
    lined = !lined
    line()
    // Without its line a term is told apart by its tool alone.
    host.register('tool:term:active', () => !lined)
  },
}).catch(fault => host.log('error', fault.message))
