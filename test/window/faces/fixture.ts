import * as faces from '../../../src/window/page/userfaces'

/** How wide a word stands in a family list, once every face it asks for is there. */
async function widthIn(family: string, cut = '400'): Promise<number> {
  await document.fonts.load(`${cut} 40px ${family}`)
  const word = document.createElement('span')
  word.textContent = 'Jagdhügel'
  word.style.font = `${cut} 40px ${family}`
  // The same on every machine, however its system fits letters to pixels.
  word.style.textRendering = 'geometricPrecision'
  document.body.append(word)
  const { width } = word.getBoundingClientRect()
  word.remove()
  return width
}

Object.assign(window, { faces, widthIn })
