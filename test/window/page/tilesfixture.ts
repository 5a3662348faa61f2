/*
 * Sets up the page for the tile tests: two tiles that accept drops, an element with a tooltip, and
 * bridge answers chosen so that refusals can be seen. What the tests need is put on window, with
 * ready as the promise of the English texts. Calls into the bridge gather in told, imported paths
 * in imported and the last name written in written.
 */
import { answers, hear, told } from './standin'
import { acceptDrop, applyTheme, el, inkShown, loadTexts, markShown, paperColour, renameInPlace, startFrame, startPage, tileFoot, holdTileMarks, hideTip } from '../../../src/window/page'
import palettes from '../../../src/assets/palettes.json'
import type { Palette } from '../../../src/common/records'

startPage()
startFrame()
const tile = (id: string) => {
  const made = document.body.appendChild(el('div', 'pcard'))
  made.id = id
  made.tabIndex = 0
  made.draggable = true
  made.append(el('span', 'cover'), el('span', 'pname', 'Old'))
  return made
}
const project = tile('project')
const volume = tile('volume')
const imported: string[][] = []
acceptDrop(project, { dir: '/p' })
// Only this tile gets a function for documents, which is why the same file is imported here and
// ignored by the project.
acceptDrop(volume, { dir: '/p/books/v', kind: 'book' }, async paths => { imported.push(paths) })

// An empty path plays an image dragged out of a web page, which has no file on disk.
answers.filePath = (file: File) => file.name.startsWith('web') ? '' : `/in/${file.name}`
answers['import.formats'] = () => [{ ext: 'docx' }, { ext: 'md' }, { ext: 'scriv', owner: 'a.b', label: 'Scriv' }]
// Both cover calls fail with the same error, so a test can see the call and the message that
// follows.
answers['books.cover'] = answers['project.cover'] = () => ({ error: { code: 'noImage' } })
document.body.append(Object.assign(el('button', '', 'tip'), { id: 'tipped' }))
document.getElementById('tipped')!.dataset.tip = 'Says so'

/**
 * Filled through items, since the files list of a DataTransfer cannot be written to. The type is
 * passed on as given, including an empty one.
 */
const dragged = (files: [name: string, type: string][]) => {
  const dataTransfer = new DataTransfer()
  for (const [name, type] of files) dataTransfer.items.add(new File(['x'], name, { type }))
  return dataTransfer
}
const themed = (id: string, mode: 'light' | 'dark') => applyTheme((palettes as Palette[]).find(palette => palette.id === id)!, mode)
Object.assign(window, {
  ready: loadTexts('en', lang => fetch(`/texts/${lang}.json`).then(answer => answer.json())),
  told, hear, answers, imported, themed, colours: (hex: string) => [inkShown(hex), markShown(hex), paperColour()], tileFoot, holdTileMarks, hideTip,
  /** Drags files over a tile and drops them there; answers what the tile promised meanwhile. */
  async drag(where: string, files: [string, string][]) {
    const target = document.getElementById(where)!
    const dataTransfer = dragged(files)
    const send = (type: string) => {
      // It must be cancelable, or defaultPrevented would stay false even when the tile accepts the
      // drag.
      const event = new DragEvent(type, { bubbles: true, cancelable: true, dataTransfer })
      target.dispatchEvent(event)
      return event
    }
    const taken = send('dragover').defaultPrevented
    // Read between dragover and drop, as the promise is removed by the drop.
    const promised = target.querySelector('.tiledrop')?.textContent ?? null
    send('drop')
    // The drop is handled asynchronously; this gives its calls time to be noted.
    await new Promise(done => setTimeout(done, 20))
    return { taken, promised, left: target.querySelectorAll('.tiledrop').length }
  },
  // Notes the name and then answers with an error, whatever the name is.
  rename: (id: string) => renameInPlace(document.getElementById(id)!, 'Old', 'dialog.project.name', null, async name => { (window as any).written = name; return { error: { code: 'char', char: '$&' } } }, name => ['library', 'rename', name]),
})
