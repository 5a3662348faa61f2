/** The notes and the text of every sheet as their lines stand there. Runs in any page with sheets. */
export function linesOnSheets(): string[][] {
  // The desk empties those out of sight.
  ;(window as any).sheets?.drawSheets()
  return [...document.querySelectorAll<HTMLElement>(':not(.counting) > .stack > .sheet:not(.bibliography):has(> .sheet-body)')].map(sheet => {
    const lines: string[] = []
    for (const paragraph of sheet.querySelectorAll(':scope > .footbox > p, :scope > .sheet-body > p[data-block]')) {
      const walker = document.createTreeWalker(paragraph, NodeFilter.SHOW_TEXT)
      const range = document.createRange()
      let foot = -Infinity
      while (walker.nextNode()) {
        const text = walker.currentNode as Text
        for (const { 0: word, index } of text.data.matchAll(/\s*\S+\s*/g)) {
          range.setStart(text, index)
          range.setEnd(text, index + word.length)
          const boxes = [...range.getClientRects()].filter(({ width }) => width)
          for (const { bottom, height } of boxes) {
            if (bottom > foot + height / 2) lines.push('')
            foot = bottom
            lines[lines.length - 1] += boxes.length > 1 ? `${word}(in parts)` : word
          }
        }
      }
    }
    return lines
  })
}
