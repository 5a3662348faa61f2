// Documents on their way into the open volume, and the volume on its way out.
import { hotkey, run } from '../../page'
import { state } from '../../working'
import { fill } from '../rooms'
import './dropping'
import { exportBook } from './exporting'
import { pickAndImport } from './importing'

export { exportBook, runExport } from './exporting'
export { applyImport, importFiles, pickAndImport, planImport } from './importing'

fill('documents', { pickAndImport, exportBook })

window.addEventListener('keydown', event => {
  if (event.defaultPrevented || state.view !== 'manuscript' || !state.book || hotkey(event) !== 'import') return
  event.preventDefault()
  void run('Importing', pickAndImport())
})
