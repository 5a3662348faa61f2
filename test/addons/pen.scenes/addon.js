// The chapters of the open volume as cards on a board. Which column a chapter stands in, and what happens in it, lies as
// a note at the volume; whole boards that were put aside lie in the add-on's own folder.
const { views, writing } = addon
const TEXTS = {
  en: {
    title: 'Scenes', board: 'Board', kept: 'Put aside', shelf: 'All volumes', keep: 'Put aside', columns: ['Idea', 'Draft', 'Done'], column: 'New column',
    words: n => `${n} words`, plot: 'What happens here …', to: name => `To “${name}”`, go: 'Go to the chapter', back: 'Lay out again', away: 'Throw away',
    none: 'No volume is open.', bare: 'Nothing has been put aside yet.', done: 'Scenes that are done', open: 'Open',
  },
  de: {
    title: 'Szenen', board: 'Brett', kept: 'Beiseitegelegt', shelf: 'Alle Bände', keep: 'Beiseitelegen', columns: ['Idee', 'Entwurf', 'Fertig'], column: 'Neue Spalte',
    words: n => `${n} Wörter`, plot: 'Was hier geschieht …', to: name => `Nach „${name}“`, go: 'Zum Kapitel', back: 'Wieder auslegen', away: 'Wegwerfen',
    none: 'Kein Band ist offen.', bare: 'Noch ist nichts beiseitegelegt.', done: 'Fertige Szenen', open: 'Offen',
  },
}
let say = TEXTS[addon.lang] ?? TEXTS.en
let place = 'board'
let here = null
let colours = addon.theme
let chapters = []
let board

const sheet = document.createElement('link')
Object.assign(sheet, { rel: 'stylesheet', href: 'board.css' })
const share = document.createElement('canvas')
const desk = document.createElement('main')
share.ariaHidden = 'true'
document.head.append(sheet)
document.body.append(share, desk)

/**
 * A new board numbers its columns 0, 1 and 2 and copies their names in the language of the moment,
 * so a later change of language leaves the stored names as they are.
 */
const fresh = () => ({ columns: say.columns.map((name, id) => ({ id, name, chapters: [] })), plots: {} })
const columnOf = id => board?.columns.find(column => column.chapters.includes(id))
const last = () => board.columns.at(-1)

/**
 * Lays the open volume's chapter tree over its stored board, so that each chapter stands in a
 * column and no column names one that is gone. Without an open volume the tree call fails,
 * chapters becomes empty and board null, and the board's place then shows a note instead. What is
 * mended here lies only in memory until the next write.
 */
async function read() {
  const open = await writing.tree().catch(() => null)
  const flat = entries => entries.flatMap(entry => entry.type === 'section' ? flat(entry.items) : entry)
  chapters = open ? flat(open.tree) : []
  board = open && (await writing.bookStore.read() ?? fresh())
  if (!board) return
  const standing = new Set(chapters.map(({ id }) => id))
  for (const column of board.columns) column.chapters = column.chapters.filter(id => standing.has(id))
  // Chapters without a column join the first one. With chapters 1, 2, 3 and columns [1], [3], []
  // the 2 is added, giving [1, 2], [3], [].
  board.columns[0].chapters.push(...chapters.map(({ id }) => id).filter(id => !columnOf(id)))
}

async function write() {
  await writing.bookStore.write(board)
  await mark()
  await draw()
}

/** The same marks in the chapter tree and at the volume's tile. */
async function mark() {
  await writing.treeBadge(({ id }) => {
    const column = columnOf(id)
    return column && column !== board.columns[0] ? { dot: column === last() ? 'accent' : 'dim', tip: column.name } : null
  })
  // The shelf is read when no volume is open, so each volume's count is kept on this machine.
  const shares = JSON.parse(localStorage.getItem('shares') ?? '{}')
  const open = (await writing.library.list()).flatMap(({ books }) => books).find(({ open }) => open)
  if (open && board) shares[open.id] = `${last().chapters.length}/${chapters.length}`
  localStorage.setItem('shares', JSON.stringify(shares))
  await writing.library.badge(({ id }) => shares[id] ? { badge: shares[id], tip: say.done } : null)
}

/**
 * An unknown chapter, or a move to the column it is in, changes nothing. Undo is the same move
 * backwards, so the chapter comes back at the end of its old column and not at its former place in
 * it.
 */
async function move(id, to) {
  const from = columnOf(id)
  if (!from || from === to) return
  from.chapters = from.chapters.filter(one => one !== id)
  to.chapters.push(id)
  await write()
  const { title } = chapters.find(one => one.id === id)
  const undo = { label: { de: 'Zurück', en: 'Undo' }, run: () => move(id, from) }
  await addon.notify({ text: `${title.slice(0, 40)}: ${to.name.slice(0, 30)}`, action: undo })
  if (to === last() && to.chapters.length === chapters.length) await addon.overlay({ count: chapters.length }, { say: { de: 'Alle Szenen sind fertig', en: 'Every scene is done' } })
}

/** Asks what happens in a chapter. The form reads and writes beside this page, so only the id is laid down for it. */
async function tell(id) {
  localStorage.setItem('scene', JSON.stringify({ title: chapters.find(one => one.id === id).title, plot: board.plots[id] ?? '' }))
  const plot = await addon.dialog({
    title: { de: 'Was geschieht?', en: 'What happens?' }, size: { width: 480, height: 300 },
    buttons: [{ id: 'cancel', label: { de: 'Abbrechen', en: 'Cancel' } }, { id: 'keep', label: { de: 'Übernehmen', en: 'Keep' }, primary: true }],
  })
  // A null answer leaves the plot alone. An empty text is stored, and the card then shows the
  // prompt again, because it falls back on any empty plot.
  if (plot === null) return
  board.plots[id] = plot
  await write()
}

const card = ({ id, title, words }) => views.card({}, [
  views.line(views.name(title), views.gap(), id === here && views.dot()),
  views.note(board.plots[id] || say.plot),
  views.count(say.words(words)),
])

const go = id => writing.reveal({ chapter: id, from: [0, 0], to: [0, 0] })

/**
 * The keys are the sidebar's ids, which draw looks up by place. The board answers at once and the
 * other two with a promise, so draw awaits whichever it gets.
 */
const PLACES = {
  board: () => board ? views.grid({
    item: 'card', card, current: here, onPick: tell, newSection: say.column,
    sections: board.columns.map(({ id, name, chapters: ids }) => ({ id, name, items: ids.map(id => chapters.find(one => one.id === id)) })),
    onOrder: (ids, column) => { board.columns.find(({ id }) => id === column).chapters = ids; void write() },
    // The new column goes in before the last one, because last() stands for "done": Idea, Draft,
    // Done becomes Idea, Draft, New, Done. The time as its id keeps clear of the first three, 0 to
    // 2.
    onNewSection: name => { board.columns.splice(-1, 0, { id: Date.now(), name, chapters: [] }); void write() },
    onMenu: id => [
      { label: say.go, icon: 'article', on: () => go(id) }, { part: true },
      ...board.columns.filter(column => column !== columnOf(id)).map(column => ({ label: say.to(column.name), icon: 'arrow_forward', on: () => move(id, column) })),
    ],
  }) : views.note(say.none),
  async kept() {
    const files = await addon.files.list('boards') ?? []
    return files.length ? views.list({
      items: files.map(({ name }) => ({ id: `boards/${name}`, icon: 'inventory_2', name: name.replace('.json', '') })),
      // The row's id is the file's path, so it can be read and removed by it. Laying a board out
      // again also writes it to the volume, in place of the one that stood there.
      onMenu: path => [
        { label: say.back, icon: 'undo', on: async () => { board = JSON.parse(await addon.files.read(path, 'text')); place = 'board'; await write() } },
        { label: say.away, icon: 'delete', on: async () => { await addon.files.remove(path); await draw() } },
      ],
    }) : views.note(say.bare)
  },
  async shelf() {
    const projects = await writing.library.list()
    return views.grid({
      item: 'tile', current: projects.flatMap(({ books }) => books).find(({ open }) => open)?.id,
      sections: projects.map(({ id, title, books }) => ({ id, name: title, items: books })),
      tile: ({ title, open }) => views.tile({}, [views.cover(), views.line(views.name(title), views.gap(), open && views.badge(say.open))]),
    })
  },
}

/** How much of the volume stands in which column, as one ribbon in the author's colours. */
function paint() {
  // Giving a canvas a width also wipes it, so each call starts from an empty ribbon. The width is
  // in device pixels, to stay sharp on dense screens.
  const width = share.width = share.clientWidth * devicePixelRatio
  const pen = share.getContext('2d')
  let x = 0
  for (const column of board?.columns ?? []) {
    // At a width of 600, a column with one chapter of three gets 200. The 1 keeps a volume without
    // chapters from dividing by zero.
    const part = width * column.chapters.length / (chapters.length || 1)
    pen.fillStyle = column === last() ? colours.accent : column === board.columns[0] ? colours.line : colours.dim
    pen.fillRect(x, 0, part, share.height)
    x += part
  }
}

async function draw() {
  desk.replaceChildren(await PLACES[place]())
  paint()
}

const frame = () => addon.workspace({
  title: say.title,
  sidebar: [{ id: 'board', label: say.board, icon: 'dashboard' }, { id: 'kept', label: say.kept, icon: 'inventory_2' }, { id: 'shelf', label: say.shelf, icon: 'shelves' }],
  buttons: [{ id: 'keep', label: say.keep, icon: 'archive' }],
})

addon.onFrame(async id => {
  if (id !== 'keep') place = id
  else if (board) {
    // The first 16 signs of the ISO time end at the minute, in UTC. The T becomes a space and the
    // one colon left a dot, since Windows allows no colon in a file name.
    await addon.files.write(`boards/${new Date().toISOString().slice(0, 16).replace('T', ' ').replace(':', '.')}.json`, JSON.stringify(board))
    place = 'kept'
  }
  await draw()
})
addon.onLang(lang => { say = TEXTS[lang] ?? TEXTS.en; void frame(); void draw() })
addon.onTheme(theme => { colours = theme; paint() })
addon.keys.add({ id: 'plot', key: 'Ctrl+Shift+F6', label: { de: 'Was geschieht hier?', en: 'What happens here?' }, run: () => here && tell(here) })
// Past the last column the index finds nothing and last() steps in, which move then ignores as the
// column the chapter is in already.
addon.menu.add({ menu: 'file', id: 'next', label: { de: 'Szene weiterrücken', en: 'Move the scene on' }, icon: 'dashboard', run: () => here && move(here, board.columns[board.columns.indexOf(columnOf(here)) + 1] ?? last()) })
writing.context.add({ on: 'tree.chapter', id: 'plot', label: { de: 'Was geschieht hier?', en: 'What happens here?' }, icon: 'dashboard', run: ({ chapter }) => tell(chapter) })

const begin = async () => { await read(); await mark(); await draw() }
writing.onBook(() => void begin())
writing.onChapter(({ id }) => { here = id; void begin() })
addEventListener('resize', paint)
frame()
// A failed tree call is swallowed, so that begin still runs and can show that no volume is open.
// Waiting for the call lets the first drawing know the current chapter.
writing.tree().then(({ open }) => { here = open }, () => {}).then(begin)
