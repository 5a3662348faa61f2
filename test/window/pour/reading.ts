/*
 * Reads the sheets of a poured chapter back from the DOM and holds them against the document they
 * were poured from. The sheets are walked in order, and the text of each block and note is
 * gathered across them while positions and edges are measured. Only after the last sheet is the
 * gathered text compared, because a paragraph or note may run over several. Faults are collected
 * as sentences instead of thrown, so one call tells them all, and an empty array means none was
 * found.
 */
import { blockText, footOrderOf, type Doc } from '../../../src/common/editor'
import { isHollow } from '../../../src/window/pour'

/** The drawn text of a node as the chapter counts it: holds are passed over, and what stands for a space or a soft break is read as one. */
function drawnText(node: Node): string {
  const walker = document.createTreeWalker(node, NodeFilter.SHOW_TEXT)
  let text = ''
  while (walker.nextNode()) if (!isHollow(walker.currentNode)) text += walker.currentNode.nodeValue
  return text
}

/**
 * Both sides of a comparison go through this, so either form of a space or a soft break counts as
 * equal. Each replacement is one character for one, which leaves lengths as they were.
 */
const readable = (text: string) => text.replaceAll('\u00A0', ' ').replaceAll('\u2028', '\u200B')

/**
 * Reads a poured chapter back off its sheets and tells everything that is missing, doubled, out of order or not seen
 * whole.
 */
export function faultsOn(doc: Doc, sheets: readonly HTMLElement[] = [...document.querySelectorAll<HTMLElement>('.stack > .sheet')]): string[] {
  const faults: string[] = []
  const read = doc.blocks.map(() => '')
  const seen = new Set<number>()
  const notes = new Map<string, string>()
  // The same index may come again, as a paragraph goes on overleaf; a smaller one is out of order.
  let last = 0
  for (const [number, sheet] of sheets.entries()) {
    const body = sheet.querySelector<HTMLElement>(':scope > .sheet-body')!
    const box = sheet.querySelector<HTMLElement>(':scope > .footbox')
    const foot = body.getBoundingClientRect().bottom
    const tell = (fault: string) => faults.push(`sheet ${number + 1}: ${fault}`)
    const head = sheet.querySelector('.chead')
    if (!body.firstChild && !box?.firstChild && !head) tell('is empty')
    const paper = sheet.getBoundingClientRect()
    const below = parseFloat(getComputedStyle(sheet).paddingBottom)
    for (const words of head?.children ?? []) if (words.getBoundingClientRect().bottom > paper.bottom - below + 1 || words.getBoundingClientRect().top < paper.top) tell('the head is cut off')
    const range = document.createRange()
    for (const words of sheet.querySelectorAll('.runhead, .chead, .footline')) {
      range.selectNodeContents(words)
      const { left, right, top } = words.matches('.runhead') ? words.getBoundingClientRect() : range.getBoundingClientRect()
      if (left < paper.left - 1 || right > paper.right + 1 || top < paper.top) tell(`${words.className} leaves the paper`)
    }
    const figure = getComputedStyle(sheet, '::after')
    // A pseudo-element has no rectangle of its own to ask for, so its place is worked out from the
    // computed style.
    if (figure.content !== 'none' && parseFloat(figure.top) + parseFloat(figure.height) > sheet.offsetHeight) tell('the page number leaves the paper')
    for (const line of body.children as HTMLCollectionOf<HTMLElement>) {
      const index = Number(line.dataset.block)
      const at = Number(line.dataset.at)
      if (index < last) tell(`paragraph ${index} stands behind ${last}`)
      last = index
      seen.add(index)
      if (line.getBoundingClientRect().bottom > foot + 1) tell(`paragraph ${index} is cut off by ${line.getBoundingClientRect().bottom - foot}px`)
      const sides = body.getBoundingClientRect()
      const texts = line.classList.contains('form-table') ? line.querySelectorAll('.cell') : [line]
      for (const text of texts) {
        range.selectNodeContents(text)
        // Rectangles without width are passed over. The first paragraph may reach 20px to the
        // left, the others 4px.
        if (Array.from(range.getClientRects()).some(box => box.width && (box.right > sides.right + 4 || box.left < sides.left - (index ? 4 : 20)))) tell(`paragraph ${index} is wider than the sheet`)
      }
      if (doc.blocks[index].form === 'table') {
        for (const cell of line.querySelectorAll<HTMLElement>('.cell:not(.filler)')) {
          // One that goes on with the text of a cell overleaf has no separator before it.
          if (Number(cell.dataset.at) > read[index].length) read[index] += '\u001F'
          // With 5 characters read, a cell at 6 has just had its separator added and fits, and a
          // cell at 5 goes on with the one before. A cell at 8 still gets one separator and is
          // told as 8 against 6.
          if (Number(cell.dataset.at) !== read[index].length) tell(`a cell of ${index} begins at ${cell.dataset.at}, not at ${read[index].length}`)
          read[index] += drawnText(cell)
        }
      } else {
        // The offset on the line must equal what was read so far, so a gap or a doubled piece
        // shows at the very line where it happens.
        if (at !== read[index].length) tell(`paragraph ${index} goes on at ${at}, not at ${read[index].length}`)
        read[index] += drawnText(line)
      }
    }
    if (!box?.firstChild) continue
    const top = box.getBoundingClientRect()
    // The 0 keeps a sheet that holds notes but no lines from giving minus infinity.
    const lowest = Math.max(0, ...Array.from(body.children, line => line.getBoundingClientRect().bottom))
    if (lowest > top.top + 1) tell(`text runs into the notes by ${lowest - top.top}px`)
    for (const line of box.children as HTMLCollectionOf<HTMLElement>) {
      const id = line.dataset.foot!
      const before = notes.get(id) ?? ''
      if (Number(line.dataset.at) !== before.length) tell(`note ${id} goes on at ${line.dataset.at}, not at ${before.length}`)
      if (line.getBoundingClientRect().bottom > top.bottom + 1) tell(`note ${id} is cut off`)
      notes.set(id, before + drawnText(line))
    }
  }
  doc.blocks.forEach((block, index) => {
    // An empty paragraph reads as '' just as an absent one does, hence the separate set.
    if (!seen.has(index)) faults.push(`paragraph ${index} stands on no sheet`)
    else if (readable(read[index]) !== readable(blockText(block))) faults.push(`paragraph ${index} reads ${JSON.stringify(read[index].slice(0, 80))}`)
  })
  const anchored = footOrderOf(doc, true)
  for (const { id, runs } of doc.footnotes) {
    // Notes that no anchor leads to, or that have no runs, are not expected on a sheet.
    if (!anchored.has(id) || !runs) continue
    if (readable(notes.get(id) ?? '(none)') !== readable(blockText({ runs }))) faults.push(`note ${id} reads ${JSON.stringify((notes.get(id) ?? '(none)').slice(-80))}`)
  }
  return faults
}
