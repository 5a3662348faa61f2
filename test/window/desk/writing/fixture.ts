import '../window'
import { blockLength, blockText, CELL, compare, SOFT, type Block, type Doc, type Place } from '../../../../src/common/editor'
import { shippedFaces } from '../../../../src/common/faces'
import { desk } from '../../../../src/window/desk/state'
import { footRange } from '../../../../src/window/desk/footnotes'
import * as tools from '../../../../src/window/desk/tools'
import * as writing from '../../../../src/window/desk/writing'

const paged = window as any
paged.answers['fonts.entries'] = shippedFaces

/** A volume of these chapters stands on the desk, the caret at the head of the first. */
async function show(...docs: (Partial<Doc> & { blocks: Block[] })[]): Promise<void> {
  const title = `V${paged.volumes.size}`
  paged.lay(title, docs.map(doc => ({ notes: [], textures: [], footnotes: [], ...doc })))
  await paged.working.rooms.shelf.reloadBooks()
  await paged.open(title)
  await paged.chapters.showing
  desk.view.stack.focus()
  writing.setCursor([0, 0])
  // A column that still slides moves the sheet away from under the pointer.
  const slides = document.getAnimations().filter(one => one instanceof CSSTransition && one.transitionProperty === 'width')
  if (!slides.length) return
  await Promise.allSettled(slides.map(one => one.finished))
  await new Promise(done => requestAnimationFrame(() => setTimeout(done)))
}

/** Text as it looks: what the sheet holds a space or a soft break with may be the author's own as well. */
const looks = (text: string) => text.replaceAll('\u00A0', ' ').replaceAll('\u200B', SOFT)

/** What the sheets say that the chapter does not, or the other way round; '' where they agree. */
function disagreement(sheets = Infinity): string {
  const { openDoc, pages, stack, known } = desk.view
  const doc = openDoc!
  let behind: Place = [0, 0]
  for (const [index, { from, to }] of pages.slice(0, sheets).entries()) {
    if (index < known && compare(from, behind) !== 0) return `sheet ${index} begins at ${from} and the one before ends at ${behind}`
    behind = to
    const pieces = [...stack.children[index].querySelectorAll<HTMLElement>('.sheet-body > p[data-block]')]
    if (!pieces.length) continue
    let at: Place = from
    for (const piece of pieces) {
      const here: Place = [Number(piece.dataset.block), Number(piece.dataset.at)]
      if (at[0] < here[0] && at[1] === blockLength(doc.blocks[at[0]])) at = [at[0] + 1, 0]
      if (compare(here, at) !== 0) return `sheet ${index} shows ${here} where ${at} is due`
      const said = writing.boxesOf(piece).map(box => {
        const offset = Number(box.dataset.at)
        const length = writing.boxLength(box)
        const model = blockText(doc.blocks[here[0]]).slice(offset, offset + length)
        let drawn = ''
        const walker = document.createTreeWalker(box, NodeFilter.SHOW_TEXT)
        while (walker.nextNode()) {
          const text = walker.currentNode as Text
          if (!text.parentElement!.closest('.hollow')) drawn += text.data
        }
        return looks(drawn) === looks(model) ? drawn : null
      })
      if (said.includes(null)) return `paragraph ${here} shows ${JSON.stringify(piece.textContent!.slice(0, 80))} for ${JSON.stringify(blockText(doc.blocks[here[0]]).slice(here[1], here[1] + 80))}`
      at = [here[0], here[1] + said.join(CELL).length]
      // A table parts between two cells.
      if (blockText(doc.blocks[at[0]])[at[1]] === CELL) at[1]++
    }
    if (compare(at, to) !== 0 && !(at[0] === to[0] - 1 && to[1] === 0 && at[1] === blockLength(doc.blocks[at[0]]))) return `sheet ${index} ends at ${at} instead of ${to}`
  }
  return ''
}

Object.assign(window, {
  writing, tools, show, disagreement, footRange,
  /** The chapter's paragraphs, each with its sort in front. */
  lines: () => desk.view.openDoc!.blocks.map(block => `${block.rule ? '*** ' : block.image ? 'image ' : block.form ? `${block.form}${block.depth ?? ''} ` : ''}${blockText(block).replaceAll(CELL, '|').replaceAll(SOFT, '/')}`),
  caret: () => writing.cursorPlace(),
  range: () => writing.selectionRange(),
  bar: () => {
    const { left, top, height } = desk.half.caret.getBoundingClientRect()
    return desk.half.caret.hidden ? null : { left, top, height }
  },
})
