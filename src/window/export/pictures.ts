/** Waits until every picture and paper on the sheets has come or failed, and adds the addresses of those that did not come to `gone`. */
export async function picturesCome(stack: HTMLElement, gone: Set<string | null>): Promise<void> {
  const papers = [stack, ...stack.querySelectorAll<HTMLElement>('.sheet.papered')].flatMap(({ style }) => /^url\("(.*)"\)$/.exec(style.getPropertyValue('--paper'))?.[1] ?? [])
  const images = [...stack.querySelectorAll('img'), ...[...new Set(papers)].map(source => Object.assign(new Image(), { src: source }))]
  await Promise.all(images.map(image => image.complete || new Promise(done => {
    image.addEventListener('load', done)
    image.addEventListener('error', done)
  })))
  for (const image of images) {
    if (image.naturalWidth) continue
    // Its place stays, but nothing of a browser's is printed.
    image.style.visibility = 'hidden'
    const address = image.getAttribute('src')
    if (address) gone.add(address)
  }
}
