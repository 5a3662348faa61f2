/** The pieces of text that the marks of a layer lie under, line by line. Runs in the page. */
export function underMarks(layer: 'waves' | 'hints' | 'checkmarks'): string[] {
  const marks: { left: number; right: number; bottom: number }[] = []
  for (const shape of document.querySelectorAll(`.${layer} path`)) {
    for (const d of shape.getAttribute('d')!.split(/(?=M)/)) {
      const one = shape.parentNode!.appendChild(document.createElementNS('http://www.w3.org/2000/svg', 'path'))
      one.setAttribute('d', d)
      const { x, y, width } = one.getBBox()
      const { a, e, f } = one.getScreenCTM()!
      marks.push({ left: x * a + e, right: (x + width) * a + e, bottom: y * a + f })
      one.remove()
    }
  }
  // Every letter of the sheets with a middle above one of them is under-lined by it.
  const words = marks.map(() => '')
  const walker = document.createTreeWalker(document.querySelector('.stack')!, NodeFilter.SHOW_TEXT)
  const range = document.createRange()
  while (walker.nextNode()) {
    const text = walker.currentNode as Text
    if (text.parentElement!.closest('.hollow')) continue
    for (let at = 0; at < text.length; at++) {
      range.setStart(text, at)
      range.setEnd(text, at + 1)
      const boxes = range.getClientRects()
      const box = boxes[boxes.length - 1]
      if (!box?.width) continue
      const middle = box.left + box.width / 2
      const found = marks.findIndex(({ left, right, bottom }) => left <= middle && middle <= right && bottom > box.top + box.height / 2 && bottom < box.bottom + 1)
      if (found >= 0) words[found] += text.data[at]
    }
  }
  return words
}
