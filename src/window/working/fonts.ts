import { failed } from '../../common/records'
import { api, carriesFile, chooseFonts, fontFault, fontPaths, hovered, loadUserFonts, number, run, showStrip, t } from '../page'
import { paint } from './paint'

// Typefaces brought in from files: dropped anywhere on the window, or picked. They belong to the program and not to a
// document, so a drop needs no target; and nothing is ever set in one before the author chooses it.

/** Looks at what the files hold, lets the author choose and brings the chosen families in. */
async function importFonts(paths: string[]): Promise<void> {
  const chosen = await chooseFonts(paths)
  if (!chosen.length) return

  const done: string[] = []
  let failure: { name: string; message: string } | null = null
  for (const { family, plan } of chosen) {
    const answer = await api.fonts.add(family, plan)
    if (!failed(answer)) done.push(family)
    else failure ??= { name: family, message: fontFault(answer.error) }
  }
  await loadUserFonts()
  paint()
  if (failure) showStrip('font.failed', failure)
  else if (done.length === 1) showStrip('font.done', { name: done[0] })
  else showStrip('font.doneMany', { count: number(done.length) })
}

export async function pickFonts(): Promise<void> {
  const paths = await api.pickFont(t('font.pick'))
  if (paths.length) await importFonts(paths)
}

const cover = () => document.getElementById('fontdrop')!

function showFontDrop(count: number): void {
  cover().querySelector('.dropsays')!.textContent = count === 1 ? t('font.drop.one') : t('font.drop.many', { count: number(count) })
  cover().hidden = false
}
function hideFontDrop(): void {
  cover().hidden = true
}

/** Takes drags of typefaces before any other surface sees them; what else hangs over the window travels on. */
export function watchFontDrops(): void {
  window.addEventListener('dragover', event => {
    if (!carriesFile(event)) return
    const { font, unsure } = hovered(event)
    if (!font && !unsure) return
    // Without this there would be no drop, and the type of a typeface is often not stated.
    event.preventDefault()
    if (!font) return
    event.stopPropagation()
    event.dataTransfer!.dropEffect = 'copy'
    showFontDrop(font)
  }, true)
  // Leaving an element inside the window enters another one.
  window.addEventListener('dragleave', event => { if (!event.relatedTarget) hideFontDrop() }, true)
  window.addEventListener('dragend', hideFontDrop, true)
  window.addEventListener('drop', event => {
    if (!carriesFile(event)) return
    hideFontDrop()
    const paths = fontPaths(event.dataTransfer!.files)
    if (!paths.length) return
    event.preventDefault()
    event.stopPropagation()
    void run('Importing a font', importFonts(paths))
  }, true)
}
