// People and places of a book, as an add-on's author would build them: everything is drawn anew after every change.
const { views } = addon
/**
 * The test empties this array in place with splice, so the constant and the global must go on
 * naming the same array.
 */
const told = globalThis.told = []
const people = [
  { id: 'ida', name: 'Ida Vale', note: 'Keeps the light on the north isle and writes down every ship', icon: 'person', badge: 'Main', count: 41 },
  { id: 'jon', name: 'Jon', icon: 'person', count: 7 },
  { id: 'mara', name: 'Mara of the Long Harbour, who was never there', icon: 'person', count: 0, gauge: 3, gaugeOf: 10 },
]
const places = [1, 2, 3, 4, 5].map(at => ({ id: at, name: `Isle ${at}`, note: at === 2 ? 'Where the ships turn' : null, cover: at === 1 ? 'isle.svg' : '', count: at === 3 ? 12 : null }))
let current = 'ida'
let shut = false

/**
 * Sorts the given array itself, so the next draw() reads the new order from people or places. With
 * ids 2, 1, 3 the item 2 gets index 0 and comes first.
 */
const sort = (items, ids) => items.sort((one, other) => ids.indexOf(one.id) - ids.indexOf(other.id))
/**
 * current has to change before draw(), since the new list and grid take their marked item from it.
 */
const pick = id => { told.push(['pick', id]); current = id; draw() }
/**
 * Null means no menu for that item. The last entry records which element has the focus at the
 * moment it runs, which shows whether the focus was back on the row by then.
 */
const onMenu = (id, section) => id === 'jon' ? null : [
  { label: { de: 'Umbenennen', en: 'Rename' }, icon: 'edit', key: 'F2', on: () => rename(id) },
  { part: true },
  { label: 'Tell', on: () => told.push(['tell', id, section ?? null, document.activeElement.dataset.vid]) },
]
/**
 * The node is looked up at the time of the call, because each draw() replaces the rows. The new
 * name goes into people first, and the redraw then shows it.
 */
function rename(id) {
  const node = document.querySelector(`[data-vid="${id}"] .vname`)
  node.setAttribute('aria-label', 'Name')
  views.rename(node, name => { told.push(['name', id, name]); people.find(one => one.id === id).name = name; draw() })
}

function card() {
  const field = document.createElement('input')
  field.setAttribute('aria-label', 'Says')
  const press = document.createElement('button')
  press.textContent = 'Press'
  press.addEventListener('click', () => told.push(['press']))
  return views.card({ id: 'card', onPick: id => told.push(['card', id]) }, [
    views.line(views.dot('tomato'), views.name('Storm'), views.gap(), views.tip(views.badge('Open'), 'Nobody has written this yet')),
    views.fields([['Weather', 'Rain, later snow'], ['Seen by', ['Ida', ', ', 'Jon']]]), views.gauge(0.5), field, press,
  ])
}

function draw() {
  const box = document.createElement('main')
  const title = document.createElement('h1')
  title.textContent = 'People'
  box.append(
    title,
    views.list({
      sections: [{ id: 'people', name: 'People', items: people }, { id: 'gone', name: 'Gone', shut: true, items: [{ id: 'old', name: 'Old Tom' }] }],
      onPick: pick, onMenu, current, onOrder: (ids, section) => { told.push(['order', ids, section]); sort(people, ids); draw() },
      newSection: 'New group', onNewSection: name => told.push(['section', name]),
    }),
    views.grid({ items: places, item: 'tile', onPick: pick, current, onOrder: ids => { told.push(['order', ids]); sort(places, ids); draw() } }),
    card(),
  )
  // The old page goes only once the new one is fully built. On the first draw there is none, hence
  // the optional call.
  document.querySelector('main')?.remove()
  document.body.append(box)
}
document.title = 'People'
const sheet = document.createElement('link')
sheet.rel = 'stylesheet'
sheet.href = 'look.css'
document.head.append(sheet)
draw()
