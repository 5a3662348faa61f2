/*
 * Checks links from one chapter to another: choosing the target, keys at and inside a link,
 * leading it elsewhere, and new titles reaching the links that quote them. A link is a run whose
 * `j` holds the id of a chapter, so most checks compare runs rather than plain text. `volume`
 * builds chapters that point at each other by ids known beforehand, and `filed` saves and then
 * reads what the files hold. Undo steps are counted exactly, so an action added between them
 * changes the number of presses needed.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { openThings, type Things } from './page'

let desk: Things
before(async () => { desk = await openThings() })
after(() => desk.close())

const runs = async () => (await desk.blocks())[0].runs
const ids = () => desk.run(() => (window as any).tree.chapterTree.map(({ id }: { id: string }) => id) as string[])
/** A volume of chapters, each of the texts given; `>n<` in one is a link to the chapter n. */
const volume = (...texts: string[]) => desk.run(async texts => {
  const { show, volumes } = window as any
  // The number of volumes so far names the next one, and its chapters' ids follow from that, which
  // lets a text point to a chapter that does not exist yet.
  const title = `V${volumes.size}`
  // The group in the pattern keeps the links among the pieces, and `filter` drops the empty ones.
  // Ids count from 0 and titles from 1: in volume V5, `>2<` becomes the text 'V5 3' with `j`
  // 'V5-2'.
  const runs = (text: string) => text.split(/(>\d[^<]*<)/).filter(Boolean).map(t => {
    const link = /^>(\d)([^<]*)<$/.exec(t)
    return link ? { t: link[2] || `${title} ${Number(link[1]) + 1}`, j: `${title}-${link[1]}` } : { t }
  })
  await show(...texts.map(text => ({ blocks: [{ runs: runs(text) }] })))
  return title
}, texts)
const filed = (chapter: number) => desk.run(async chapter => {
  const { volumes, desk } = window as any
  // Saved first, so that the file holds what the desk shows. The time beside the text tells
  // whether a file was written again.
  await (window as any).chapters.saveChapter()
  const volume = volumes.get(desk.view.dir)
  const file = [...volume.files.values()][chapter]
  return [file.doc.blocks[0].runs.map((run: { t: string }) => run.t).join(''), file.mtime] as [string, number]
}, chapter)

test('a chapter is chosen by its title and its link is one thing for the keys', async () => {
  const title = await volume('see ', 'b', 'c')
  const [, second] = await ids()
  await desk.at(0, 4)
  await desk.keys('«/link» Enter')
  await desk.keys(`«${title} 2» Enter`)
  assert.deepEqual(await runs(), [{ t: 'see ' }, { t: `${title} 2`, j: second }])
  await desk.keys('«x»')
  assert.deepEqual((await runs())[2], { t: 'x' })
  const length = `see ${title} 2`.length
  // Offset 6 is two letters into the link, which starts at 4. Neither the letter nor the Enter may
  // change anything there.
  await desk.at(0, 6)
  await desk.keys('«y» Enter')
  assert.deepEqual(await desk.lines(), [`see ${title} 2x`], 'nothing is written into it')
  await desk.at(0, length)
  await desk.keys('Backspace')
  assert.deepEqual(await desk.lines(), ['see x'])
  await desk.keys('Ctrl+z')
  await desk.at(0, 1)
  // The selection runs from 1 to 6 and so ends inside the link. It is widened to the link's end,
  // which leaves 's', the new 'y' and the 'x' behind.
  await desk.keys('5*Shift+ArrowRight «y»')
  assert.deepEqual(await desk.lines(), ['syx'], 'half of it taken is all of it')
  await desk.keys('Ctrl+z')

  await desk.at(0, 0)
  assert.deepEqual(await desk.menu('.chapterlink'), ['link:out', 'link:again', 'link:off'])
  await desk.pick('[data-row="link:out"]')
  assert.deepEqual((await runs())[1], { t: `${title} 2`, j: second, x: true })
  await desk.keys('«y»')
  assert.deepEqual(await desk.lines(), [`ysee ${title} 2x`], 'the next letter takes no link away')
  await desk.keys('Ctrl+z')
  await desk.menu('.chapterlink')
  await desk.pick('[data-row="link:again"]')
  await desk.keys(`«${title} 3» Enter`)
  // The strict comparison also shows that the `x` set by `link:out` is gone once a chapter is
  // chosen anew.
  assert.deepEqual((await runs())[1], { t: `${title} 3`, j: (await ids())[2] })
  await desk.menu('.chapterlink')
  await desk.pick('[data-row="link:off"]')
  assert.deepEqual(await runs(), [{ t: `see ${title} 3x` }])
  // Three steps: the link taken off, led to chapter 3, and changed by `link:out`.
  await desk.keys('3*Ctrl+z')
  assert.deepEqual(await desk.lines(), [`see ${title} 2x`])
  await desk.clickOn('.chapterlink')
  await desk.run(() => (window as any).chapters.showing)
  assert.equal(await desk.run(() => (window as any).desk.view.shownId), second)
  assert.deepEqual(desk.said, [])
})

test('a list opened in the text stands though the other half rolls by itself, and no letter typed for it lands in the text', async () => {
  // The two long chapters give the other half enough text to roll.
  const title = await volume('see ', ...Array(2).fill('It snowed all day long. '.repeat(800)))
  await desk.run(async () => {
    const { halves, chapters, tree, sheets } = window as any
    halves.openHalf(tree.chapterTree[1].id, 'right')
    await chapters.showing
    // Waits until the sheets are measured, so that the only roll during the test is the one made
    // below.
    while (!sheets.settled()) await new Promise(done => setTimeout(done, 10))
    halves.switchHalf()
  })
  await desk.at(0, 4)
  await desk.keys('«/link» Enter')
  // Frames pass before the roll, so that the list is up, and after it, so that the roll has been
  // told before the next letters are typed.
  const rolled = await desk.run(async () => {
    const frames = async () => { for (let frames = 0; frames < 3; frames++) await new Promise(done => requestAnimationFrame(() => setTimeout(done))) }
    await frames()
    const { desk } = window as any
    const other = desk.halves.find((half: any) => half !== desk.half).desk
    other.scrollTop += 90
    await frames()
    return other.scrollTop
  })
  // Proves that the half did roll; with too little text `scrollTop` would stay at 0 and the test
  // would show nothing.
  assert.ok(rolled >= 90)
  await desk.keys(`«${title} 3» Enter`)
  assert.deepEqual(await desk.lines(), [`see ${title} 3`])
  // Closes the second half, since the tests that follow use the same desk.
  await desk.run(() => { const { desk, halves } = window as any; halves.closeHalf(desk.halves.find((half: any) => half !== desk.half)) })
})

test('a key that moves the caret never leaves it among the words of a link', async () => {
  await volume('see >2over there< now', 'b')
  // The link covers offsets 4 to 14, so a step in from either end must come out at the other. From
  // 15 a word's step back passes the blank and the whole link. The '!' then shows where letters
  // land, hence `to + 1`.
  for (const [from, key, to] of [[4, 'ArrowRight', 14], [14, 'ArrowLeft', 4], [4, 'Ctrl+ArrowRight', 14], [15, 'Ctrl+ArrowLeft', 4]] as const) {
    await desk.at(0, from)
    await desk.keys(`${key} «!»`)
    assert.deepEqual(await desk.caret(), [0, to + 1], key)
    await desk.keys('Ctrl+z')
  }
  assert.deepEqual(await desk.lines(), ['see over there now'])
})

test('links that say a title say the new one, on the paper and in the files, and no other file is written', async () => {
  const title = await volume('first >2<', 'second >2< and >2my own words<', 'third', 'fourth')
  const [, , third] = await ids()
  // Chapters 2 and 3 have no link to the renamed one, so their files must keep these times.
  const times = await Promise.all([2, 3].map(async at => (await filed(at))[1]))
  const rename = (from: string, to: string) => desk.run((id, from, to) => (window as any).rooms.blocks.retitleLinks([{ id, from, to }]), third, from, to)
  await rename(`${title} 3`, 'The End')
  assert.deepEqual(await desk.lines(), ['first The End'])
  assert.equal((await filed(0))[0], 'first The End')
  assert.equal((await filed(1))[0], 'second The End and my own words')
  assert.deepEqual(await Promise.all([2, 3].map(async at => (await filed(at))[1])), times)
  // Words from before the renaming come back with the new title, which the next renaming finds.
  await desk.at(0, 2)
  // This letter makes an undo step that remembers the words 'The End'. Taking it back after the
  // next renaming must not bring the old title with it.
  await desk.keys('«x»')
  await rename('The End', 'The Very End')
  await desk.keys('Ctrl+z')
  assert.deepEqual(await desk.lines(), ['first The Very End'])
  // The caret stays behind the link, however long that has become.
  await desk.at(0, 'first The Very End'.length)
  await rename('The Very End', 'The Very End of it All')
  await desk.keys('«!»')
  assert.deepEqual(await desk.lines(), ['first The Very End of it All!'])
  await desk.keys('Backspace')
  await rename('The Very End of it All', 'The End')
  await rename('The End', `${title} 3`)
  assert.equal((await filed(1))[0], `second ${title} 3 and my own words`)
  assert.deepEqual(desk.said, [])
})

test('a link over words of one\'s own is led elsewhere with all that is among them, and in a table each cell has its own', async () => {
  await desk.run(async () => {
    // Worked out before `show` adds the volume, since the count then moves on.
    const { show, volumes } = window as any
    const j = `V${volumes.size}-1`
    await show({
      blocks: [{ runs: [{ t: 'see ' }, { t: 'this', i: true, j }, { t: '\uFFFC', o: 'f', j }, { t: ' now', j }] }, { form: 'table', runs: [{ t: 'a\u001Fb', j }, { t: '\u001Fc\u001Fd' }] }],
      footnotes: [{ id: 'f', runs: [{ t: 'The note.' }] }],
    }, { blocks: [{ runs: [{ t: 'second' }] }] }, { blocks: [{ runs: [{ t: 'third' }] }] })
  })
  const before = await desk.blocks()
  const [, second, third] = await ids()
  const lead = async (block: number) => {
    await desk.menu(`p[data-block="${block}"] .chapterlink`)
    await desk.pick('[data-row="link:again"]')
    await desk.pick(`[data-row="${third}"]`)
  }
  await lead(0)
  // Only `j` may change: the italics and the footnote's `o` stay on their runs.
  assert.deepEqual(await runs(), before[0].runs.map(run => run.j ? { ...run, j: third } : run))
  await lead(1)
  // The menu was opened on the link in the first cell, so 'b' keeps its old target although both
  // were one run before.
  assert.deepEqual((await desk.blocks())[1].runs, [{ t: 'a', j: third }, { t: '\u001Fb', j: second }, { t: '\u001Fc\u001Fd' }])
  await desk.at(1, 1)
  await desk.keys('«x»')
  assert.equal((await desk.lines())[1], 'table ax|b|c|d')
  // Two links led elsewhere and one letter typed.
  await desk.keys('3*Ctrl+z')
  assert.deepEqual(await desk.blocks(), before)
})
