/**
 * Waits until every picture and paper on the sheets has come or failed, and answers how many did not come. `gone` are the addresses
 * of those that have no file: they stand on the sheets without one.
 */
export async function picturesCome(stack: HTMLElement, gone: ReadonlySet<string | null>): Promise<number> {
  const papers = [stack, ...stack.querySelectorAll<HTMLElement>('.sheet.papered')].flatMap(({ style }) => /^url\("(.*)"\)$/.exec(style.getPropertyValue('--paper'))?.[1] ?? [])
  const images = [...stack.querySelectorAll('img'), ...[...new Set(papers)].map(source => Object.assign(new Image(), { src: source }))]
  await Promise.all(images.map(image => image.complete || new Promise(done => {
    image.addEventListener('load', done)
    image.addEventListener('error', done)
  })))
  const missing = images.filter(image => !image.naturalWidth)
  // Its place stays, but nothing of a browser's is printed.
  for (const image of missing) image.style.visibility = 'hidden'
  return new Set([...gone, ...missing.flatMap(image => image.getAttribute('src') || [])]).size
}
