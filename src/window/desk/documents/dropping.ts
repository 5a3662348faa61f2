import { addonImports, addonTypesSaid, carriesFile, el, hovered, iconSpan, number, run, showNoWord, t, wordPaths } from '../../page'
import { state } from '../../working'
import { workspace } from '../frame'
import { importFiles } from './importing'
import './dropping.css'

// Documents dropped onto the workspace. While they hang over it only their types are known, so the surface may name a
// number and never a name. Pictures over a sheet are the sheet's.

const drop = el('div', 'droparea')
const what = el('p', 'what')
const how = el('p', 'how')
drop.hidden = true
drop.append(iconSpan('download'), what, how)
workspace.append(drop)

const hide = () => { drop.hidden = true }
/** Whether files hang over an open volume. */
const answers = (event: DragEvent) => carriesFile(event) && state.view === 'manuscript' && state.book !== null

function hover(event: DragEvent): void {
  if (!answers(event)) return
  // Otherwise the browser would write the file's name into the text.
  event.preventDefault()
  const { files, word, unsure } = hovered(event)
  // A file of no stated type may still be a document, or a typeface; its ending decides at the drop.
  if (!word && unsure) return hide()
  const maybe = !word && addonImports()
  const refused = !word && !maybe
  event.dataTransfer!.dropEffect = refused ? 'none' : 'copy'
  show(word || files, refused, maybe)
}

function show(count: number, refused: boolean, maybe: boolean): void {
  const types = addonTypesSaid()
  drop.hidden = false
  drop.classList.toggle('no', refused)
  what.textContent = maybe ? t('import.drop.maybe') : refused ? t('import.drop.no') : count === 1 ? t('import.drop.one') : t('import.drop.many', { count: number(count) })
  how.textContent = !refused && !maybe ? t('import.drop.how') : types ? t('import.drop.noHow.addons', { types }) : t('import.drop.noHow')
}

async function take(files: FileList): Promise<void> {
  const paths = await wordPaths(files)
  if (paths.length) await importFiles(paths)
  else showNoWord()
}

workspace.addEventListener('dragover', hover)
workspace.addEventListener('dragleave', event => { if (!workspace.contains(event.relatedTarget as Node | null)) hide() })
workspace.addEventListener('drop', event => {
  if (!answers(event)) return
  event.preventDefault()
  hide()
  void run('Importing', take(event.dataTransfer!.files))
})
// A picture that a sheet takes leaves no surface standing.
workspace.addEventListener('drop', hide, true)
workspace.addEventListener('dragover', event => { if (carriesFile(event) && hovered(event).cover && !hovered(event).word) hide() }, true)
