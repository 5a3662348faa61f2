/**
 * Carries glossary terms out of and into books. On export each term becomes a definition with its
 * meaning as title, or emphasised text in Markdown, and a separate format lists them with their
 * chapters. Import reads lines of the form 'term: meaning' back into a chapter of terms.
 */
const escape = text => text.replace(/[&<>"]/g, sign => `&#${sign.charCodeAt(0)};`)
const kind = 'pen.glossary/term'

const marked = ({ term, means }) => `<dfn title="${escape(means)}">${escape(term)}</dfn>`
addon.writing.exports.element('term', { html: marked, epub: marked, markdown: ({ term }) => `*${term}*` })

/** The terms of a book with their meanings, a line each, and the chapters they stand in. */
addon.writing.exports.format({
  id: 'list', label: { de: 'Glossar', en: 'Glossary' }, icon: 'dictionary', ext: 'terms',
  async write({ documents }) {
    const program = await addon.use('program')
    const { chapters } = await program.call('chapters')
    const terms = new Map()
    for (const { id, elements = [] } of documents) {
      // The key is term and meaning together, so one word with two meanings gets two lines.
      for (const { data } of elements.filter(element => element.kind === kind)) terms.set(`${data.term}: ${data.means}`, [...terms.get(`${data.term}: ${data.means}`) ?? [], chapters.find(one => one.id === id)?.title])
    }
    return [...terms].map(([line, titles]) => `${line} (${titles.join(', ')})`).sort().join('\n')
  },
})

addon.writing.imports.format({
  ext: 'terms', label: { de: 'Glossar', en: 'Glossary' },
  read(bytes) {
    const lines = new TextDecoder().decode(bytes).split('\n').filter(Boolean).map(line => line.split(': '))
    return [{
      title: 'Glossary',
      blocks: lines.map(([, means], at) => ({ runs: [{ t: '\uFFFC', [kind]: `t${at}` }, { t: `: ${means}` }] })),
      elements: lines.map(([term, means], at) => ({ id: `t${at}`, kind, data: { term, means }, alt: term })),
    }]
  },
})
