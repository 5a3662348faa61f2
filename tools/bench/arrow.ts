// Prints what an arrow key costs in a tree of 600 entries, until the rows are laid out again: `arrow <median> ms`. A held
// key comes every 33 ms.
import { openWindow } from '../../test/window/desk/page'

const sheet = await openWindow()
try {
  const times = await sheet.run(async () => {
    const { lay, chapterOf, open, working, rooms, tree } = window as any
    lay('Snow', Array.from({ length: 600 }, (_, at) => chapterOf(`Chapter ${at}.`)))
    await working.rooms.shelf.reloadBooks()
    await open('Snow')
    const side = document.querySelector<HTMLElement>('.side')!
    rooms.tree.focusRow(tree.chapterTree[0].id)
    const times: number[] = []
    for (let round = 0; round < 101; round++) {
      const start = performance.now()
      document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown', bubbles: true, cancelable: true }))
      void side.scrollHeight
      times.push(performance.now() - start)
      await new Promise(done => setTimeout(done, 33))
    }
    if (document.activeElement!.querySelector('.tlabel')?.textContent !== 'Snow 102') throw new Error('the key did not walk')
    return times
  })
  times.sort((a, b) => a - b)
  console.log(`arrow ${times[times.length >> 1].toFixed(1)} ms`)
} finally {
  await sheet.close()
}
